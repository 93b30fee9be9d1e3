/*
 * Checks when the rating prompt comes and what each answer does to the next one. A moment worth a
 * prompt is reported to RatingManager, and the prompt itself opens at the end of a round, if
 * enough time has passed since another dialog. What the player answered lives in KeyValueStore, so
 * the tests restart the game to see it last, and rewrite its entries to imitate time, versions or
 * damage.
 */
#include "engine/device/Browser.h"
#include "engine/device/DeviceFacts.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/audio/PlayerSwitch.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/models/StartUpInfo.h"
#include "game/rating/AppRatingDialog.h"
#include "game/rating/RatingManager.h"
#include "tests/support/GameTest.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using Keys = RatingManager::Keys;
using enum RatingManager::WinningEnum;

class RatingTest : public GameTest {
 protected:
  /// When the moment has come, and some time later a round is over.
  bool Asks(RatingManager::WinningEnum moment = LevelUpAndProgressive) {
    // The order is that of play: the moment, then the pause that is kept after another dialog,
    // then the end of a round, which opens the prompt. If this returns true the dialog is still
    // open, and Say must close it.
    RatingManager::GetInstance()->Check2ShowRatingDialog(moment);
    Seconds(RatingManager::SECONDS_AFTER_OTHER_DIALOGS);
    EventManager::OnWagerComplete();
    Seconds(0.5);
    return Has("RateDialog");
  }
  void Say(std::string_view answer) {
    Tap(answer);
    UntilGone("RateDialog");
  }
};

TEST_F(RatingTest, ARatingOpensTheStoreAndHoldsUntilANewVersion) {
  Start();
  // An epic win alone doesn't bring the prompt here.
  EXPECT_FALSE(Asks(EpicWin));
  ASSERT_TRUE(Asks());
  Seconds(0.6);
  Picture("rating");
  // The open dialog silences the game without touching the player's own switch, and closing it
  // gives the sound back.
  EXPECT_FALSE(SoundManager::IsSoundEnabled());
  EXPECT_TRUE(SOUND_EFFECTS.IsOn());
  Say("RATE US");
  EXPECT_TRUE(SoundManager::IsSoundEnabled());
  EXPECT_EQ(dynamic_cast<NoBrowser&>(The<Browser>()).opened,
            std::vector{std::string(BlackJackConfig::AppStoreURL)});
  The<KeyValueStore>().SetInteger(Keys::RATING_HOURLY_COUNT, 4);
  // A higher build number under the same version isn't a new version, so the rating still holds.
  beforeFirstScene = [] { The<DeviceFacts>().buildNumber += 1; };
  Restart();
  EXPECT_EQ(RatingManager::GetInstance()->MyHourlyPressed, 4) << "the account is the same";
  EXPECT_FALSE(Asks());
  beforeFirstScene = [] {
    The<DeviceFacts>().applicationVersion = "1.10.0";
    The<DeviceFacts>().buildNumber += 1;
  };
  for (const auto& [rated, asks] : {std::pair("1.10.0.3", false), {"1.11", false}, {"1.9.7", true}}) {
    The<KeyValueStore>().SetText(Keys::LAST_RATED_VERSION, rated);
    Restart();
    EXPECT_EQ(Asks(), asks) << rated;
  }
}

TEST_F(RatingTest, AClockThatIsSetBackHoldsItBackNoLonger) {
  Start();
  ASSERT_TRUE(Asks());
  Say("Later");
  EXPECT_FALSE(Asks());
  // A stamp that lies a day ahead is what remains when the clock was put forward and then set
  // back. Waiting for it to pass would hold the prompt back too long, so it doesn't count. The
  // stamp is in ticks of local time.
  const DateTime tomorrow = UtcNow().ToLocal() + TimeSpan::FromDays(1);
  The<KeyValueStore>().SetText(Keys::LAST_ASKED_TIMESTAMP, std::to_string(tomorrow.Ticks()));
  EXPECT_TRUE(Asks());
}

TEST_F(RatingTest, ANoIsAskedOnceMoreInTheNextSession) {
  Start();
  // Two sessions ask once each and are refused; after the second refusal a new session doesn't ask
  // either.
  for (int session = 0; session < 2; ++session) {
    ASSERT_TRUE(Asks());
    Say("No, thanks");
    EXPECT_FALSE(Asks());
    Restart();
  }
  EXPECT_FALSE(Asks());
}

TEST_F(RatingTest, EachLaterMakesItWaitLonger) {
  Start();
  // The minutes to wait after each answer. The cross counts like "Later", and the wait grows from
  // the third answer on: 60, 60, 120, 180.
  const std::pair<const char*, int> answers[] = {
      {"Later", 60}, {"RateDialog/CloseButton", 60}, {"Later", 120}, {"Later", 180}};
  const auto letPass = [](int minutes) {
    // The stored stamp is moved back instead of the clock forward, which to the manager is the
    // same as time gone by.
    const auto stamp = std::stoll(The<KeyValueStore>().GetText(Keys::LAST_ASKED_TIMESTAMP));
    The<KeyValueStore>().SetText(Keys::LAST_ASKED_TIMESTAMP,
                                 std::to_string(stamp - TimeSpan::FromMinutes(minutes).Ticks()));
  };
  for (const auto& [answer, minutes] : answers) {
    ASSERT_TRUE(Asks());
    Say(answer);
    // One minute short it must not ask. The last minute follows below, and the next round of the
    // loop expects the prompt.
    letPass(minutes - 1);
    EXPECT_FALSE(Asks()) << minutes;
    letPass(1);
  }
}

TEST_F(RatingTest, DamagedValuesCountAsNone) {
  Start();
  The<KeyValueStore>().SetText(Keys::LAST_ASKED_TIMESTAMP, "yesterday");
  // A step this large can't have been counted, so it is taken as none, and closing the prompt by
  // Back makes it 1.
  The<KeyValueStore>().SetInteger(Keys::RATING_STEP_KVALUE, 2'000'000'000);
  ASSERT_TRUE(Asks());
  Until([this] { return CanTap("RateDialog/CloseButton"); });
  Back();
  UntilGone("RateDialog");
  EXPECT_EQ(The<KeyValueStore>().GetInteger(Keys::RATING_STEP_KVALUE), 1);
}

TEST_F(RatingTest, HeIsAskedBetweenRoundsAndNotRightAfterAnotherDialog) {
  Start();
  // Unlike Asks this neither reports a moment nor waits, so the test decides how long ago the
  // other dialog was.
  const auto isAskedAfterRound = [this] {
    EventManager::OnWagerComplete();
    Seconds(0.5);
    return Has("RateDialog");
  };
  Leave(600);
  RatingManager::GetInstance()->Check2ShowRatingDialog(LevelUpAndProgressive);
  Seconds(1);
  EXPECT_FALSE(Has("RateDialog")) << "the round isn't over";
  Tap("TOPNAV_XPMeter");
  Tap("LevelUpEducationDialog/CloseButton");
  UntilGone("LevelUpEducationDialog");
  Seconds(50);
  // The other dialog closed too short a time ago. The moment isn't lost by this: ten seconds later
  // the next round brings the prompt without a new report.
  EXPECT_FALSE(isAskedAfterRound());
  Seconds(10);
  EXPECT_TRUE(isAskedAfterRound());
  Say("Later");
  Leave(600);
  EXPECT_FALSE(isAskedAfterRound()) << "once is enough";
}

using RatingWithoutContentTest = TestWorld;

TEST_F(RatingWithoutContentTest, APromptThatCannotOpenDoesNotCount) {
  const auto rating = RatingManager::GetInstance();
  // The start is announced by hand, as no game is started here. There is no dialog to open either,
  // and without a stamp the manager is free to ask again later.
  EventManager::AppStart.Dispatch(std::make_shared<StartUpInfo>());
  Seconds(RatingManager::SECONDS_AFTER_OTHER_DIALOGS);
  rating->Check2ShowRatingDialog(LevelUpAndProgressive);
  EventManager::OnWagerComplete();
  Seconds(1);
  EXPECT_FALSE(The<KeyValueStore>().Has(Keys::LAST_ASKED_TIMESTAMP));
}

TEST_F(RatingTest, ADialogWithAPlaceForItShowsTheIncentive) {
  Start();
  const auto source = The<TemplateLibrary>().Template("Bundles/main/prefabs/Dialogs/RateDialog");
  // The field is added to the template, before the prompt is made from it, so that the dialog has
  // a place for the amount.
  source->Get<AppRatingDialog>()->ChipTotal = NewObject("Chips", source)->Add<RichText>();
  RatingManager::GetInstance()->Incentive = 750;
  ASSERT_TRUE(Asks());
  EXPECT_EQ(Find<AppRatingDialog>()->ChipTotal->text, "750");
}

}  // namespace
}  // namespace Velmora
