#pragma once
#include "game/events/EventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/videopoker/VPGamePlayController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"
#include "testserver/Casino.h"
#include "testserver/areas/VideoPoker.h"

namespace Velmora {

/// The whole game, played at video poker. A coin is worth 10 chips at first.
class VideoPokerTest : public GameTest {
 public:
  Ref<VideoPokerSubView> page;

  void SitDown(Newcomer player = {.level = 30, .chips = 5000}) {
    Start(std::move(player));
    Enter();
  }
  void Enter() {
    EventManager::OnTransitionToGame("VideoPoker", {}, ViewTransitionType::GAME, false);
    UntilSeated();
  }
  void UntilSeated() {
    page = Find<VideoPokerSubView>();
    Until([&] { return CanTap("Deal") && CanTap("BackButton"); });
  }

  void TapTimes(std::string_view button, int times) {
    while (times-- > 0) Tap(button);
  }
  void Deal(std::string_view cards, std::string_view button = "Deal") {
    server.DealNext(cards);
    Tap(button);
    Until([&] { return page->currentPlayState == VideoPokerPlayState::Hold; });
  }
  void Hold(std::initializer_list<int> places) {
    for (const int place : places)
      TapAt(PointOf(page->gameplayController->mainPlayer->Cards[place]->Object()));
  }
  /// The first cards that each hand draws.
  void Draw(std::deque<std::string> hands = {}) {
    OnServer<ServerSide::RiggedDraws>().hands = hands;
    Tap("Deal");
  }

  static Ref<RollUpRichTextField> Meter() { return ViewManager::GetInstance()->GetMainView()->chipsRollUp; }
  /// Waits for the end of the round and for the meter, and expects that balance and meter are the server's.
  Decimal ChipsAtRest() {
    Until([&] { return !page || CanTap("BetMaxButton"); });
    return SettledChips();
  }
};

}  // namespace Velmora
