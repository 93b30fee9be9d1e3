#include <gmock/gmock.h>

#include "game/ads/BlackjackAdManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/TimedBonusManager.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "tests/support/TestWorld.h"
#include "testserver/Casino.h"
#include "testserver/areas/DailyBonus.h"

namespace Velmora {
namespace {

using News = AdMediation::News;
constexpr int VIDEO_CHIPS = 650, VIDEO_POINTS = 25;

/// Tells what the test wants it to.
struct ScriptedAds : AdMediation {
  std::function<void(Report)> tell;
  int shown = 0;
  void Init(const Settings&, std::function<void(Report)> listener) override { tell = listener; }
  bool IsLoaded(AdType) const override { return true; }
  void Show(AdType, const std::string&) override { ++shown; }
};

struct AdTest : BonusTest {
  AdTest() { hasAds = true; }
  void StartWithAVideoDue() {
    Start(WithBonuses());
    StopLoyaltyTimer();
  }
  ScriptedAds& StartScripted() {
    beforeFirstScene = [] { World::Get().Provide<AdMediation>(std::make_unique<ScriptedAds>()); };
    StartWithAVideoDue();
    return static_cast<ScriptedAds&>(The<AdMediation>());
  }
  static TaskHandle Visit(std::string location = "RewardedVideoButton") {
    return PromoManager::GetInstance()->TriggerLocationForEvents(location);
  }
  void UntilOver(const TaskHandle& visit) {
    Until([&] { return !visit.IsRunning(); });
  }
};

TEST_F(AdTest, TheCornerOffersAVideoWhenItIsDueAndWatchingPaysOnce) {
  Start({.level = 3});
  StopLoyaltyTimer();
  EXPECT_FALSE(CanTap("VideoAd"));
  Seconds(115);
  Tap("VideoAd");
  Sees("650");
  Seconds(1);
  Picture("video_offer");
  Tap("VideoBonusDialog/OKButton");
  Sees("It ends in 2 s");
  Picture("video_playing");
  Until([&] { return server.Chips() > 5000; });
  Seconds(1.5);
  Picture("video_reward");
  ExpectSettled(5000 + VIDEO_CHIPS, VIDEO_POINTS);
  Seconds(5);
  EXPECT_FALSE(CanTap("VideoAd"));
  EXPECT_EQ(Sent("bonus/video").size(), 1u);
}

struct Ending {
  const char* name;
  /// Told a second apart.
  std::vector<AdMediation::Report> reports;
  bool pays;
  const char *notice, *error;
};
struct VideoEndingTest : AdTest, testing::WithParamInterface<Ending> {};

TEST_P(VideoEndingTest, PaysAtMostOnceAndLetsTheWaiterGo) {
  const Ending& ending = GetParam();
  if (ending.error) ExpectError(ending.error);
  ScriptedAds& ads = StartScripted();
  const TaskHandle visit = Visit();
  Tap("VideoBonusDialog/OKButton");
  Until([&] { return ads.shown == 1; });
  for (const AdMediation::Report& report : ending.reports) {
    ads.tell(report);
    Seconds(1);
  }
  if (ending.notice) {
    Sees(ending.notice);
    Seconds(0.5);
    Picture("video_closed_early");
    DialogManager::GetInstance()->DismissAllDialogs();
  }
  UntilOver(visit);
  ExpectSettled(5000 + ending.pays * VIDEO_CHIPS, ending.pays * VIDEO_POINTS);
  EXPECT_EQ(BlackjackAdManager::GetInstance()->IsAdTriggerLocationAvailable("Card_Video"), !ending.pays);
}

constexpr AdType VIDEO = AdType::RewardedVideo;
INSTANTIATE_TEST_SUITE_P(
    , VideoEndingTest,
    testing::Values(
        Ending{
            "RewardedTwice", {{VIDEO, News::Rewarded}, {VIDEO, News::Closed}, {VIDEO, News::Rewarded}}, true},
        Ending{"RewardedJustAfterTheClose", {{VIDEO, News::Closed}, {VIDEO, News::Rewarded}}, true},
        Ending{"RewardedTooLate",
               {{VIDEO, News::Closed}, {VIDEO, News::Clicked}, {VIDEO, News::Rewarded}},
               false,
               "UNABLE TO REWARD!"},
        Ending{"Failed", {{VIDEO, News::ShowFailed}}, false, nullptr, "ShowFailed"},
        Ending{"AnotherAdFailsMeanwhile",
               {{AdType::Interstitial, News::LoadFailed}, {VIDEO, News::Rewarded}, {VIDEO, News::Closed}},
               true,
               nullptr,
               "LoadFailed"}),
    [](const auto& info) { return info.param.name; });

TEST_F(AdTest, AnyEndOfTheOfferButYesIsARefusal) {
  ScriptedAds& ads = StartScripted();
  const std::function<void()> ends[] = {[&] { Tap("NoButton"); }, [&] { Tap("CloseButton"); },
                                        [&] { Back(); },
                                        [] { DialogManager::GetInstance()->DismissAllDialogs(); }};
  for (const auto& end : ends) {
    const TaskHandle visit = Visit();
    Until([&] { return CanTap("NoButton"); });
    end();
    UntilOver(visit);
    UntilGone("VideoBonusDialog");
  }
  EXPECT_EQ(ads.shown, 0);
}

TEST_F(AdTest, ABonusThatTheServerRefusesEndsTheCycle) {
  ExpectError("Error collecting default video bonus");
  ExpectError("400");
  StartWithAVideoDue();
  server.Fail({.path = "bonus/video", .refusal = 400, .times = 100});
  const TaskHandle visit = Visit();
  Tap("VideoBonusDialog/OKButton");
  Until([&] {
    if (CanTap("OKButton")) Tap("OKButton");
    return !visit.IsRunning();
  });
  EXPECT_EQ(server.Chips(), 5000);
}

TEST_F(AdTest, TheDailyBoxGrowsByAVideoAtTheSecondTry) {
  StartWithAVideoDue();
  server.Rig([](ServerSide::Casino& casino) { casino.The<ServerSide::RiggedBox>().level = 0; });
  for (const char* button :
       {"DailyBonus", "CHECK IT OUT", "PICK NOW", "Box3", "WatchButton", "StandInSheet/Close early"})
    Tap(button);
  Sees("So Close!");
  Seconds(1);
  Picture("video_upgrade_failed");
  Tap("TRY AGAIN");
  Seconds(2);
  Tap("WatchButton");
  Tap("CollectButton");
  ExpectSettled(5000 + 1000);
}

TEST_F(AdTest, AnInterstitialComesAsOftenAsConfigured) {
  Start({.level = 3});
  const TaskHandle visit = Visit("LeavingCrossPromo");
  Tap("StandInSheet/Close");
  UntilOver(visit);
  UntilOver(Visit("LeavingCrossPromo"));
  EXPECT_FALSE(Has("StandInSheet"));
}

TEST_F(AdTest, WithoutTheServiceNothingIsOfferedAndNothingWaits) {
  hasAds = false;
  StartWithAVideoDue();
  for (const char* location : {"RewardedVideoButton", "LeavingCrossPromo", "DAILY_BONUS_UPGRADE"}) {
    const TaskHandle visit = Visit(location);
    Frames(3);
    EXPECT_FALSE(visit.IsRunning()) << location;
  }
}

using AdExperienceTest = TestWorld;

TEST_F(AdExperienceTest, ALocationBelongsToItsFirstGroupAndOddDataMeansNoReward) {
  BlackjackAdExperience experience(Json::Parse(R"({"ViewSettings": [
      {"LocationConfigs": [{"Locations": ["A"]}], "Data": {"Faucet": "DailyBonusUpgrade", "AdPlacementId_android": 7}},
      {"LocationConfigs": [{"Locations": ["A", "B"]}]},
      {"LocationConfigs": [{"Locations": ["C"]}], "Data": {"Faucet": "dailybonusupgrade"}}]})"),
                                   VIDEO);
  EXPECT_EQ(experience.GetFaucetForLocation("A"), RewardFaucet::DailyBonusUpgrade);
  EXPECT_EQ(experience.GetAdPlacementIdForLocation("A"), "");
  EXPECT_FALSE(experience.GetViewSettingsByLocation("B"));
  EXPECT_EQ(experience.GetFaucetForLocation("C"), RewardFaucet::NoReward);
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("location:A already defined")));
  EXPECT_THROW(BlackjackAdExperience(Json::Parse(R"({"ViewSettings": []})"), VIDEO), JsonError);
}

}  // namespace
}  // namespace Velmora
