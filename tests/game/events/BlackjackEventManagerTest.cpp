#include <gmock/gmock.h>

#include "game/events/BlackjackEventManager.h"
#include "tests/game/events/ChoreographyTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct BlackjackEventManagerTest : ChoreographyTest {
  BlackjackEventManagerTest() {
    The<UnlockTracking>().log = [this](TrackedUnlock unlock) {
      story("tracked" + std::to_string(int(unlock)));
    };
    The<UnlockTracking>().logGame = [](const std::string& game) { return game == "FreeBet"; };
  }
};

TEST_F(BlackjackEventManagerTest, TellsAnalyticsOfUnlocksBeforeTheTable) {
  BlackjackEventManager::SeatLeftUnlocked.Subscribe(*actor, [this] { story("seat"); });
  BlackjackEventManager::OnSeatLeftUnlocked();
  EXPECT_EQ(story.Told(), "tracked1022 seat");

  BlackjackEventManager::GameUnlocked.Subscribe(*actor, [this](const std::string& game) { story(game); });
  BlackjackEventManager::OnGameUnlocked("FreeBet");
  EXPECT_THAT(log, ElementsAre());
  BlackjackEventManager::OnGameUnlocked("Blackjack");
  EXPECT_EQ(story.Told(), "FreeBet Blackjack");
  EXPECT_THAT(
      log, ElementsAre(HasSubstr("Game Unlocked Event seen for unknown game for BI to Track - Blackjack")));
}

TEST_F(BlackjackEventManagerTest, PresentsGiftsOneAfterAnotherUntilTheirChipsHaveFlownOrNeverWill) {
  constexpr const char* DIALOG = "prefabs/Dialogs/LadyLuckDialog";
  BlackjackEventManager::OnLadyLuckBonus(1);
  EXPECT_EQ(Play(5), "") << "Without a manager nobody presents it";

  managers->Add<BlackjackEventManager>();
  EXPECT_EQ(EventManager::GetInstance(), BlackjackEventManager::GetInstance());
  Callback<> flown;
  The<DialogOpener>().fillLadyLuck = [&](const auto&, Decimal chips, Callback<> callback) {
    story(chips.Text());
    flown = std::move(callback);
  };
  BlackjackEventManager::OnLadyLuckBonus(5000);
  BlackjackEventManager::OnLadyLuckBonus(700);
  choreography->AddSequence(actor->coTell("next", 1));
  EventManager::OnTransitionToHome();
  choreography->AddSequence(actor->coTell("home", 1));
  EXPECT_EQ(Play(5), DIALOG + std::string(" 5000"));

  Close(DIALOG);
  EXPECT_EQ(Play(5), "") << "The chips are still on their way";
  flown();
  EXPECT_EQ(Play(5), DIALOG + std::string(" 700"));
  Close(DIALOG);
  flown = nullptr;
  EXPECT_EQ(Play(5), "home1 home-") << "A dialog that goes without them holds up nobody";
}

}  // namespace
}  // namespace Velmora
