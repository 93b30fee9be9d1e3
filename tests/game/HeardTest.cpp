// What a player hears over time. That every prize is heard, the roads of game/restless tell.
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/slots/SlotsSubView.h"
#include "tests/game/slots/SlotsTest.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/SoundDiary.h"

namespace Velmora {
namespace {

using testing::HasSubstr;
using testing::Not;

using HeardInTheLobby = GameTest;
using HeardAtTables = TableTest;
using HeardAtMachines = SlotsTest;

TEST_F(HeardInTheLobby, MusicBeginsThoughTheStoreGreetsHim) {
  hasStoreBlocker = true;
  Start({.level = 8, .chips = 5000});
  Restart();
  Seconds(8);
  EXPECT_THAT(Heard().Now(), HasSubstr("LobbyTheme"));
}

// The time is taken anew before each tap, so a click from an earlier button can't count for a
// later one.
TEST_F(HeardInTheLobby, AButtonThatGoesAwayWithItsPressIsHeardAllTheSame) {
  Start({.level = 3, .hasBonusesDue = true});
  for (const char* button : {"DailyBonus", "CHECK IT OUT", "PICK NOW"}) {
    Seconds(2);
    const double before = RealTime();
    Tap(button);
    Seconds(0.3);
    EXPECT_THAT(Heard().Since(before), HasSubstr("click")) << button;
  }
}

TEST_F(HeardInTheLobby, ABoxIsTickedInSilenceWhileEffectsAreOff) {
  Start({.level = 5});
  Tap("SettingsElement/SettingsButton");
  Tap("Buttons/SettingsButton");
  Tap("TABLE");
  for (const char* box : {"Insurance/Never", "Insurance/Always"}) {
    Seconds(1);
    const double before = RealTime();
    Tap(box);
    Seconds(0.3);
    // Holds whichever way the setting stands at first: one box is ticked with effects on, the
    // other with them off. The second toggle puts the setting back as it was.
    EXPECT_EQ(Heard().Since(before).empty(), !SoundManager::IsSoundEnabled());
    SoundManager::GetInstance()->toggleSound();
  }
}

TEST_F(HeardAtMachines, TheReelsRestWhileANewLevelIsCelebrated) {
  Open("Rurezozu", {.level = 13, .chips = 50000, .levelsUp = true});
  ComeNearLevel(14);
  Tap("SpinButton");
  // Waits until a loop is really playing; otherwise the silence expected at the end would prove
  // nothing.
  Until([&] { return !Heard().LoopsNow().empty(); });
  Sees("Level Up!");
  Seconds(5);
  EXPECT_EQ(Heard().Now(), "");
}

TEST_F(HeardAtMachines, ABonusGameIsWithoutMusicWhereverHeComesFrom) {
  const auto expectSilence = [&](std::string_view from) {
    // The cards can be tapped once the bonus game is ready, and the seconds after that give late
    // music time to begin.
    Until([&] { return CanTap("Card0"); });
    Seconds(6);
    EXPECT_EQ(Heard().Now(), "") << from;
  };
  Open();
  Spin("123 AXB CXD 1P2 341");
  UntilGone("BonusTransition");
  expectSilence("the machine");
  // The bonus game begun above is still open after a restart, so going to the machine leads back
  // to its cards. One round leaves the lobby at once, the other after 10 seconds.
  for (const int seconds : {0, 10}) {
    Restart();
    Seconds(seconds);  // its music is on its way, or has begun
    EventManager::OnTransitionToGame("Rurezozu", {}, ViewTransitionType::GAME, false);
    expectSilence("the lobby");
  }
}

TEST_F(HeardAtMachines, WithoutMusicNoPagePlaysATune) {
  Start({.level = 13, .chips = 50000});
  SoundManager::GetInstance()->toggleMusic();
  // Taken after the music is switched off, so what the lobby played before doesn't count.
  const double before = RealTime();
  for (const char* machine : {"Rizazed", "Rurezozu"}) {
    EventManager::OnTransitionToGame(machine, {}, ViewTransitionType::GAME, false);
    Find<SlotsSubView>();
    Seconds(4);
    Tap("BackButton");
    Find("SlotsView");
  }
  EventManager::OnTransitionToStrip();
  Find("Strip");
  Seconds(4);
  // "heme" without its first letter matches both "Theme" and "theme", as in "LobbyTheme".
  for (const char* tune : {"heme", "music"}) EXPECT_THAT(Heard().Since(before), Not(HasSubstr(tune)));
}

TEST_F(HeardAtTables, AHandsValueGivesWayToBoldPlayAndToTheWelcome) {
  SitDown();
  Bet(100);
  for (int i = 0; i < 4; ++i) {
    Deal("5S 9H 6D 8C 9S");
    Tap("Double");
    ChipsAtRest();
    Seconds(2);
  }
  EXPECT_THAT(Heard().Since(0), HasSubstr("voice_boldplay"));
  // This hand is left while he can still stand, so that coming back meets a hand in progress
  // together with the welcome.
  Deal("TS 9H 6D 7C");
  Until([&] { return CanTap("Stand"); });
  Tap("BackButton");
  Seconds(8);
  Enter();
  Seconds(5);
  // Covers the whole evening, the four doubled hands as well as the return: no two voices may have
  // overlapped.
  EXPECT_EQ(Heard().SpokenAtOnce(), "");
}

}  // namespace
}  // namespace Velmora
