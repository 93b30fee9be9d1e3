#pragma once
#include "game/events/EventManager.h"

namespace Velmora {

namespace VideoPoker {
struct Hand;
}

/// The hub's events of the blackjack game: what the player's level unlocks at the table, the table's own
/// displays, card skins, video-poker hands.
class BlackjackEventManager : public EventManager {
 public:
  static Ref<BlackjackEventManager> GetInstance() {
    return Manager::GetInstance<BlackjackEventManager, EventManager>();
  }

  // What has become available at the table
  HUB_EVENT(BetMaxUnlocked);
  HUB_EVENT(BoldPlayUnlocked);
  HUB_EVENT(CollectiblesUnlocked);
  HUB_EVENT(SeatLeftUnlocked);
  HUB_EVENT(SeatRightUnlocked);
  HUB_EVENT(GameUnlocked, std::string /*gameName*/);
  HUB_EVENT(Bet2xUnlocked);
  HUB_EVENT(AutoBetUnlocked);
  static inline const WorldEvent<> ClearBetsUnlocked;
  static constexpr Raiser OnBClearBetsUnlocked{ClearBetsUnlocked};

  // At the table
  HUB_EVENT(BettingButtonsActive);
  HUB_EVENT(GameActionButtonsActive);
  /// The bold-play meter pays out; the game rests until it ends.
  HUB_EVENT(BoldPlayDischargeStart);
  HUB_EVENT(BoldPlayDischargeEnd);
  HUB_EVENT(TransitionToTableBonus);
  HUB_EVENT(TransitionFromTableBonus);
  /// The server grants a gift.
  HUB_EVENT(LadyLuckBonus, Decimal /*chipAmount*/);
  HUB_EVENT(PokerHandDealt, std::shared_ptr<const VideoPoker::Hand>);
  HUB_EVENT(PokerHandHeld, std::shared_ptr<const VideoPoker::Hand>);
  HUB_EVENT(PokerHoldComplete, std::vector<std::shared_ptr<const VideoPoker::Hand>>);

  // Collections and card skins
  HUB_EVENT(CollectionCardPageSlide, int /*pageDelta*/);
  HUB_EVENT(SwapToCollectionContent, std::string /*gameName*/, std::string /*roomName*/);
  HUB_EVENT(SwapToStampBookContent);
  HUB_EVENT(UpdateCardBack, Ref<SceneObject> /*cardBackTemplate*/);
  HUB_EVENT(UpdateCardFront, Ref<SceneObject> /*cardFrontTemplate*/);
};

}  // namespace Velmora
