#include <fmt/format.h>
#include <gmock/gmock.h>

#include "game/ads/BlackjackAdManager.h"
#include "game/ads/DirectNetworkAdObject.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/TimedBonusManager.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/Balances.h"
#include "tests/support/TestWorld.h"
#include "testserver/Casino.h"
#include "testserver/areas/bonuses/DailyBonus.h"

namespace Velmora {
namespace {

using News = AdMediation::News;
constexpr int VIDEO_CHIPS = 650, VIDEO_POINTS = 25;

/// Tells what the test wants it to.
struct ScriptedAds : AdMediation {
  // The listener handed over in Init. A test calls it to play the service's part, so it is empty
  // until the game has initialised the service.
  std::function<void(Report)> tell;
  Settings settings;
  int shown = 0, inits = 0;
  std::string placement;
  // With opens off, Show is counted but nothing is ever reported, like an ad that hangs.
  bool opens = true, isLoaded = true;

  void Init(const Settings& given, std::function<void(Report)> listener) override {
    settings = given, tell = listener, ++inits;
  }
  void SetConsent(bool hasConsent) override { settings.hasConsent = hasConsent; }
  bool IsLoaded(AdType) const override { return isLoaded; }
  // The placement's name alone decides: "capped" is always used up, and "known" below is the one
  // with a reward of its own.
  bool IsCapped(AdType, const std::string& placement) const override { return placement == "capped"; }
  std::optional<Placement> GetPlacementInfo(const std::string& placement) const override {
    if (placement != "known") return {};
    return Placement{"known", "chips", 7};
  }
  // Opened is reported before Show returns, so the caller must be ready for news while it is still
  // calling.
  void Show(AdType type, const std::string& where) override {
    ++shown, placement = where;
    if (opens) tell({type, News::Opened});
  }
};

/// An experience for the location "Here".
std::string Entry(std::string_view id, std::string_view group = "", std::string_view conditions = "") {
  // Doubled braces stand for single ones in fmt. The group is put in front of "SettingsId", so
  // unless empty it must end with a comma; the conditions go inside their own braces without one.
  // The SettingsId is the same for all entries.
  return fmt::format(R"({{"Id": "{}", "Conditions": {{{}}}, "ViewSettings": [
      {{{} "SettingsId": "same", "LocationConfigs": [{{"Locations": ["Here"]}}]}}]}})",
                     id, conditions, group);
}

struct AdTest : BonusTest {
  AdTest() { hasAds = true; }
  void StartWithAVideoDue() {
    Start(WithBonuses());
    StopLoyaltyTimer();
  }
  ScriptedAds& StartScripted() {
    // Has to happen before anything asks for the service: a world makes it on first use and then
    // refuses another with an exception.
    beforeFirstScene = [] { World::Get().Provide<AdMediation>(std::make_unique<ScriptedAds>()); };
    StartWithAVideoDue();
    return static_cast<ScriptedAds&>(The<AdMediation>());
  }
  // The box is rigged to level 0, so that an upgrade by video is offered, and the video is then
  // closed too soon. What follows, the notice or his leaving, is up to the caller.
  void LeaveTheUpgradesVideo() {
    StartWithAVideoDue();
    OnServer<ServerSide::RiggedBox>().level = 0;
    for (const char* button :
         {"DailyBonus", "CHECK IT OUT", "PICK NOW", "Box3", "WatchButton", "StandInSheet/Close early"})
      Tap(button);
  }
  void CloseTheUpgradeEarly() {
    LeaveTheUpgradesVideo();
    Sees("So Close!");
    Seconds(1);
  }
  static Ref<BlackjackAdManager> Ads() { return BlackjackAdManager::GetInstance(); }
  // Takes the entries as JSON, several of them separated by commas, and replaces what was
  // configured. Without a second argument there are no interstitials.
  static void Configure(std::string_view videos, std::string_view interstitials = "") {
    Ads()->processConfigData(Json::Parse(fmt::format(
        R"({{"Experiences": {{"RewardedVideo": [{}], "Interstitial": [{}]}}}})", videos, interstitials)));
  }
  static TaskHandle Visit(std::string location = "RewardedVideoButton") {
    return PromoManager::GetInstance()->TriggerLocationForEvents(location);
  }
  void UntilOver(const TaskHandle& visit) {
    // Any end will do, finished or not: what matters is that nobody is left waiting.
    Until([&] { return !visit.IsRunning(); });
  }
};

TEST_F(AdTest, TheCornerOffersAVideoWhenItIsDueAndWatchingPaysOnce) {
  Start({.level = 3});
  StopLoyaltyTimer();
  EXPECT_FALSE(CanTap("VideoAd"));
  Seconds(115);
  const AnalyticsLines told(Listener());
  Tap("VideoAd");
  Sees("650");
  Seconds(1);
  Picture("video_offer");
  Tap("VideoBonusDialog/OKButton");
  Sees("It ends in 2 s");
  Picture("video_ad");
  // Waits for the server and not for the screen, so the reward is pictured after it has really
  // been paid.
  Until([&] { return server.Chips() > 5000; });
  Seconds(1.5);
  Picture("video_reward");
  ExpectSettled(5000 + VIDEO_CHIPS, VIDEO_POINTS);
  Seconds(5);
  EXPECT_FALSE(CanTap("VideoAd"));
  EXPECT_EQ(Sent("bonus/video").size(), 1u);
  told.ExpectOnce({{"RewardedVideoOfferViewed", "videos.*RewardedVideoButton"},
                   {"RewardedVideoAdStarted", "videos.*RewardedVideoButton"},
                   {"RewardedVideoAdCompleted", "v: 650.*video_lp: 25"}});
  // The countdown began anew with the reward. Some seconds have gone by since, not all of them
  // fixed, hence the wide margin.
  EXPECT_NEAR(Ads()->SecondsToUntilNextRewardedVideoAdBonus(), 110, 8);
}

struct Ending {
  const char* name;
  /// Told a second apart.
  std::vector<AdMediation::Report> reports;
  // Used as a factor below: true gives 5000 + 650 chips and 25 points, false leaves 5000 and 0.
  bool pays;
  // Null where nothing is shown or logged; endings that leave them out get null too.
  const char *notice, *error;
};
struct VideoEndingTest : AdTest, testing::WithParamInterface<Ending> {};

TEST_P(VideoEndingTest, PaysAtMostOnceAndLetsTheWaiterGo) {
  const Ending& ending = GetParam();
  if (ending.error) ExpectError(ending.error);
  ScriptedAds& ads = StartScripted();
  const TaskHandle visit = Visit();
  Tap("VideoBonusDialog/OKButton");
  // Reports make sense only once the ad has been asked for, as a tap on OK doesn't promise that
  // Show has been called yet.
  Until([&] { return ads.shown == 1; });
  for (const AdMediation::Report& report : ending.reports) {
    ads.tell(report);
    Seconds(1);
  }
  if (ending.notice) {
    Sees(ending.notice);
    Seconds(0.5);
    Picture("video_closed_early");
    // The notice offers another try, and the visit goes on until it is dismissed.
    DialogManager::GetInstance()->DismissAllDialogs();
  }
  UntilOver(visit);
  ExpectSettled(5000 + ending.pays * VIDEO_CHIPS, ending.pays * VIDEO_POINTS);
  // A paid video uses up the offer until the next is due. One that paid nothing leaves it open.
  EXPECT_EQ(BlackjackAdManager::GetInstance()->IsAdTriggerLocationAvailable("Card_Video"), !ending.pays);
}

constexpr AdType VIDEO = AdType::RewardedVideo;
// With a second between reports, RewardedJustAfterTheClose gets its reward 1 second after the
// close and is paid. In RewardedTooLate the click in between makes it 2 seconds, and by then the
// case is closed with "So Close!". The names become part of the test names, so they must be unique
// and without spaces.
INSTANTIATE_TEST_SUITE_P(
    , VideoEndingTest,
    testing::Values(
        Ending{
            "RewardedTwice", {{VIDEO, News::Rewarded}, {VIDEO, News::Closed}, {VIDEO, News::Rewarded}}, true},
        Ending{"RewardedJustAfterTheClose", {{VIDEO, News::Closed}, {VIDEO, News::Rewarded}}, true},
        Ending{"RewardedTooLate",
               {{VIDEO, News::Closed}, {VIDEO, News::Clicked}, {VIDEO, News::Rewarded}},
               false,
               "So Close!"},
        Ending{"Failed",
               {{VIDEO, News::ShowFailed}},
               false,
               nullptr,
               "error-code: -1, for adGroup:videos for adType:RewardedVideo"},
        Ending{"AnotherAdFailsMeanwhile",
               {{AdType::Interstitial, News::LoadFailed}, {VIDEO, News::Rewarded}, {VIDEO, News::Closed}},
               true,
               nullptr,
               "Error loading an interstitial ad"}),
    [](const auto& info) { return info.param.name; });

TEST_F(AdTest, AnyEndOfTheOfferButYesIsARefusal) {
  ScriptedAds& ads = StartScripted();
  // The two buttons, the back key, and the game itself clearing its dialogs away. Each must end
  // the visit without showing an ad.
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

TEST_F(AdTest, TheNextVideoIsAnnouncedAlsoWhileADialogPausesTheGame) {
  Start({.level = 3});
  DialogManager::GetInstance()->ShowDialog({.title = "WAIT", .okText = "OK"});
  Seconds(2);
  // Set only when the event comes, not by asking, so it stays false if the dialog's pause also
  // stops the countdown.
  bool isOffered = false;
  Ads()->AdStateChanged.Subscribe(Listener(),
                                  [&] { isOffered = Ads()->IsAdTriggerLocationAvailable("Card_Video"); });
  Seconds(Ads()->SecondsToUntilNextRewardedVideoAdBonus());
  EXPECT_FALSE(isOffered);
  Seconds(2);  // the server tells its clock in whole seconds
  EXPECT_TRUE(isOffered);
}

TEST_F(AdTest, AnUpgradeThatIsGivenUpAfterAnEarlyClosePaysTheSmallBox) {
  // The small box holds 500. The upgrade would have brought 1000, as the second try further down
  // shows.
  CloseTheUpgradeEarly();
  Tap("DLBS_BonusUpgradeFailed/CloseButton");
  Tap("CollectButton");
  ExpectSettled(5000 + 500);
}

TEST_F(AdTest, WhoHasLeftTheDailyBonusIsNotAskedToTryTheVideoAgain) {
  LeaveTheUpgradesVideo();
  // Long enough for the sheet to close, and short enough to leave before the offer to try again
  // appears.
  Seconds(0.5);
  Back();
  UntilGone("BJ_FT__DBO_Dialog");
  Seconds(3);
  EXPECT_FALSE(Has("DLBS_BonusUpgradeFailed"));
}

TEST_F(AdTest, AnAdThatNeverOpensLetsTheWaiterGoAndTheNextOneCome) {
  ExpectError("It has not opened");
  ScriptedAds& ads = StartScripted();
  ads.opens = false;
  // No news ever comes from this ad, so the visit can end only because the manager gives up
  // waiting, which it logs as the expected error.
  UntilOver(Visit("LeavingCrossPromo"));
  EXPECT_TRUE(Ads()->IsAdTriggerLocationAvailable("Card_Video"));
}

TEST_F(AdTest, AVideoWithoutARewardIsShownUnaskedAndPaysNothing) {
  ScriptedAds& ads = StartScripted();
  // No "Faucet" is configured, so no reward is due and no dialog asks him first.
  Configure(Entry("plain", R"("Data": {"AdPlacementId_android": "lobby"},)"));
  for (const News news : {News::Rewarded, News::Ended}) {
    const TaskHandle visit = Visit("Here");
    // Gives the visit time to reach Show, since the reports are meant for an ad already on screen.
    Frames(5);
    ads.tell({VIDEO, news});
    ads.tell({VIDEO, News::Closed});
    UntilOver(visit);
  }
  EXPECT_EQ(ads.shown, 2);
  EXPECT_EQ(ads.placement, "lobby");
  // Neither the new configuration nor the second ad may initialise the service again.
  EXPECT_EQ(ads.inits, 1);
  ExpectSettled(5000);
}

TEST_F(AdTest, AnOfferOutlastsANewConfigurationAndARefusalCountsWhereThatIsConfigured) {
  ScriptedAds& ads = StartScripted();
  // Ends inside an open "Data" object, which the format string below completes and closes.
  const std::string once = R"("ViewsPerSession": 1, "Data": {"Faucet": "DefaultRewardedVideoFaucet", )";
  for (const bool counts : {true, false}) {
    Configure(Entry("bonus", fmt::format(R"({} "OptOutStillCausesTrigger": {}}},)", once, counts)));
    const TaskHandle visit = Visit("Here");
    Tap("NoButton");
    UntilOver(visit);
    // With one view per session, a refusal that counts uses it up and the location has nothing
    // more to offer. One that doesn't count leaves it, which the visit after the loop relies on.
    EXPECT_EQ(Ads()->IsAdTriggerLocationAvailable("Here"), !counts);
  }
  Visit("Here");
  Find("VideoBonusDialog");
  // Takes the experience away while its offer is still open. Saying yes must show the video all
  // the same.
  Configure("");
  Tap("VideoBonusDialog/OKButton");
  Until([&] { return ads.shown == 1; });
}

TEST_F(AdTest, TheFirstExperienceForThePlayerServesAndInheritsTheCounts) {
  ScriptedAds& ads = StartScripted();
  const char* third = R"("TriggersNeeded": 3, "ViewsPerSession": 1,)";
  // "rich" comes first but asks for 6000 chips. With 5000 he is served by "all", and after the
  // grant of 1000 by "rich".
  Configure(Entry("video"),
            Entry("rich", third, R"("RequiredMinChipBalance": 6000)") + "," + Entry("all", third));
  EXPECT_EQ(Ads()->GetExperiences(AdType::Interstitial).size(), 2u);
  // This visit counts under "all" and the next under "rich". The third shows the ad, as both need
  // 3: had "rich" begun at zero, it would be only its second.
  UntilOver(Visit("Here"));
  EXPECT_FALSE(Ads()->IsAdTriggerLocationPrimedToTriggerNextVisit("Here"));
  Grant(1000);
  UntilOver(Visit("Here"));
  EXPECT_EQ(Ads()->GetCurrentExperience(AdType::Interstitial)->Id, "rich");

  const AnalyticsLines told(Listener());
  const TaskHandle visit = Visit("Here");
  Until([&] { return ads.shown == 1; });
  for (const News news : {News::Clicked, News::Closed}) ads.tell({AdType::Interstitial, news});
  UntilOver(visit);
  told.ExpectOnce({{"InterstitialAdStarted", "rich.*Here"}, {"InterstitialAdClicked", "rich.*rich"}});
  // Its one view per session has been used.
  EXPECT_FALSE(Ads()->IsAdTriggerLocationAvailable("Here"));
}

TEST_F(AdTest, CheatsMakeTheNextVisitShowAnAdOrBeginAnew) {
  StartScripted();
  const auto isPrimed = [] { return Ads()->IsAdTriggerLocationPrimedToTriggerNextVisit("Here"); };
  // Nine visits are needed, so the location isn't primed unless a cheat makes it so.
  const std::string rare = Entry("rare", R"("TriggersNeeded": 9,)");
  for (const bool isVideo : {true, false}) {
    Configure(isVideo ? rare : "", isVideo ? "" : rare);
    // First the cheat for the kind that isn't configured, which must change nothing, and then the
    // right one.
    isVideo ? Ads()->CHEAT_ForceInterstitial() : Ads()->CHEAT_ForceRewarded();
    EXPECT_FALSE(isPrimed());
    isVideo ? Ads()->CHEAT_ForceRewarded() : Ads()->CHEAT_ForceInterstitial();
    EXPECT_TRUE(isPrimed());
    isVideo ? Ads()->CHEAT_ResetRewarded() : Ads()->CHEAT_ResetInterstitials();
    EXPECT_FALSE(isPrimed());
  }
  // No number of triggers is asked for here, so it is the service's cap on the placement that
  // holds the ad back.
  Configure(Entry("capped", R"("Data": {"AdPlacementId_android": "capped"},)"));
  EXPECT_FALSE(isPrimed());
}

TEST_F(AdTest, TheServiceHasNoConsentUntilThePlayerHasAccepted) {
  beforeFirstScene = [] { World::Get().Provide<AdMediation>(std::make_unique<ScriptedAds>()); };
  Launch({.hasTermsToAccept = true});
  Find("GDPRDialog");
  Configure(Entry("video"));
  const ScriptedAds& ads = static_cast<ScriptedAds&>(The<AdMediation>());
  // The service is already running before he has answered, so consent has to reach it later, and
  // it must have begun without.
  ASSERT_EQ(ads.inits, 1);
  EXPECT_FALSE(ads.settings.hasConsent);
  Tap("GDPRDialog/OKButton");
  Until([&] { return ads.settings.hasConsent; });
}

TEST_F(AdTest, TheInterfaceTellsOfEachAdWithWhatTheServiceKnowsOfItsPlacement) {
  ScriptedAds& ads = StartScripted();
  const Ref<MediationAdInterface> port = Ads()->Object()->Get<MediationAdInterface>();
  std::string told;
  port->RewardedVideoAdRewardedSuccessfullyEvent.Subscribe(
      Listener(), [&](std::string name, int amount) { told += fmt::format("{}:{} ", name, amount); });
  port->RewardedVideoAdClosedEvent.Subscribe(Listener(), [&] { told += "closed "; });
  port->InterstitialAdStartedEvent.Subscribe(Listener(), [&] { told += "started "; });
  port->InterstitialAdClickedEvent.Subscribe(Listener(),
                                             [&](std::string name) { told += "clicked:" + name; });
  const struct {
    AdType type;
    const char* placement;
    News news;
  } SHOWS[] = {{VIDEO, "known", News::Rewarded},
               {VIDEO, "", News::Rewarded},
               {AdType::Interstitial, "known", News::Clicked}};
  for (const auto& [type, placement, news] : SHOWS) {
    // Goes straight to the interface, past the offers and counts of the manager. The reports
    // follow without a frame in between, so the task must have come as far as Show by the time
    // StartTask returns.
    const TaskHandle showing = port->StartTask(port->coShow(type, placement));
    ads.tell({type, news});
    ads.tell({type, News::Closed});
    UntilOver(showing);
  }
  // "known" is rewarded with the 7 the service tells of it, an unknown placement with an empty
  // name and 1. "started" comes from the Opened that Show reports, and closing the interstitial
  // isn't told as the closing of a video.
  EXPECT_EQ(told, "known:7 closed :1 closed started clicked:known");
}

TEST_F(AdTest, ABonusWhoseAnswerWasLostIsPaidOnceAndShownByTheNextSession) {
  for (const char* error : {"Error collecting default video bonus", "bonus/video"}) ExpectError(error);
  StartWithAVideoDue();
  // The server pays and only the answer is lost, so the game has to ask again without being paid
  // twice.
  server.Fail({.path = "bonus/video", .noAnswer = true});
  Visit();
  Tap("VideoBonusDialog/OKButton");
  Sees("NO CONNECTION");
  Tap("InformationDialog/OKButton");
  Until([&] { return Sent("bonus/video").size() == 2; });
  Seconds(1);
  Tap("OKButton");
  // The game's own balance catches up later than the server's, so it is awaited before the two are
  // compared.
  Until([&] { return PlayerProgressManager::GetInstance()->CreditsBalance() > 5000; });
  EXPECT_EQ(server.Chips(), 5000 + VIDEO_CHIPS);
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), server.Chips());
}

TEST_F(AdTest, ABonusThatTheServerRefusesEndsTheCycle) {
  ExpectError("Error collecting default video bonus");
  ExpectError("400");
  StartWithAVideoDue();
  // Enough refusals for all repetitions, so none of them can succeed by chance.
  server.Fail({.path = "bonus/video", .refusal = 400, .times = 100});
  const TaskHandle visit = Visit();
  Tap("VideoBonusDialog/OKButton");
  Until([&] {
    // Whatever messages come up are confirmed, however many there are, until the visit ends by
    // itself.
    if (CanTap("OKButton")) Tap("OKButton");
    return !visit.IsRunning();
  });
  EXPECT_EQ(server.Chips(), 5000);
}

TEST_F(AdTest, TheDailyBoxGrowsByAVideoAtTheSecondTry) {
  CloseTheUpgradeEarly();
  Picture("video_upgrade_failed");
  Tap("TRY AGAIN");
  Seconds(2);
  Tap("WatchButton");
  Tap("CollectButton");
  // The second video was watched to its end, so the box pays 1000 where giving up pays 500.
  ExpectSettled(5000 + 1000);
}

TEST_F(AdTest, HisFirstTapAfterTryAgainCountsThoughTheNextVideoIsntThereYet) {
  CloseTheUpgradeEarly();
  for (const char* button : {"TRY AGAIN", "WatchButton", "StandInSheet/Close early", "TRY AGAIN"})
    Tap(button);
  // Time for a video to start unasked after the second "TRY AGAIN". It must not: he has to tap
  // "WatchButton" each time.
  Seconds(3);
  EXPECT_FALSE(Has("StandInSheet")) << "he is asked each time";
  for (const char* button : {"WatchButton", "StandInSheet/Close early", "TRY AGAIN", "DeclineButton"})
    Tap(button);
  Tap("CollectButton");
  ExpectSettled(5000 + 500);
}

TEST_F(AdTest, AnInterstitialComesAsOftenAsConfigured) {
  Start({.level = 3});
  const TaskHandle visit = Visit("LeavingCrossPromo");
  Tap("StandInSheet/Close");
  UntilOver(visit);
  // The second visit shows nothing and must end by itself, as nobody is there to close a sheet.
  UntilOver(Visit("LeavingCrossPromo"));
  EXPECT_FALSE(Has("StandInSheet"));
}

TEST_F(AdTest, WithoutTheServiceNothingIsOfferedAndNothingWaits) {
  hasAds = false;
  StartWithAVideoDue();
  for (const char* location : {"RewardedVideoButton", "LeavingCrossPromo", "DAILY_BONUS_UPGRADE"}) {
    const TaskHandle visit = Visit(location);
    // A few frames must do, for a visit without a service has nothing to wait for.
    Frames(3);
    EXPECT_FALSE(visit.IsRunning()) << location;
  }
}

using AdExperienceTest = TestWorld;

TEST_F(AdExperienceTest, WhatALocationBringsIsSaidByItsOwnSettings) {
  // The placement of "A" is a number where a text is expected, and it is read as empty, not as
  // "7". "B" and "C" have no "Data" and so bring no reward.
  BlackjackAdExperience experience(Json::Parse(R"({"ViewSettings": [
      {"LocationConfigs": [{"Locations": ["A"]}], "Data": {"Faucet": "DailyBonusUpgrade", "AdPlacementId_android": 7}},
      {"LocationConfigs": [{"Locations": ["B", "C"]}]}]})"),
                                   VIDEO);
  EXPECT_EQ(experience.GetFaucetForLocation("A"), RewardFaucet::DailyBonusUpgrade);
  EXPECT_EQ(experience.GetAdPlacementIdForLocation("A"), "");
  EXPECT_EQ(experience.GetFaucetForLocation("B"), RewardFaucet::NoReward);
  EXPECT_THAT(experience.viewSettings.GetListOfAssociatedLocations(), testing::ElementsAre("A", "B", "C"));
}

using AdServiceTest = TestWorld;

TEST_F(AdServiceTest, WhoWaitsForAnAdGoesOnWhenItIsLoaded) {
  auto& ads = static_cast<ScriptedAds&>(world.Provide<AdMediation>(std::make_unique<ScriptedAds>()));
  ads.isLoaded = false;
  // Nothing is reported to the waiting task here: it has to notice by itself that IsLoaded has
  // changed, within the two frames given below.
  const TaskHandle waiting =
      managers->Add<MediationAdInterface>()->StartTask(MediationAdInterface::WaitForAdLoaded(VIDEO));
  Frames(3);
  EXPECT_TRUE(waiting.IsRunning());
  ads.isLoaded = true;
  Frames(2);
  EXPECT_TRUE(waiting.HasFinished());
}

TEST_F(AdServiceTest, AnAdOfASingleNetworkPassesOnWhatItHearsToThoseWhoListen) {
  std::string heard;
  // No handler is given for a click, so HandleAdClicked must cope with an empty one and still set
  // isClicked.
  auto ad = DirectNetworkAdObject::CreateVideoAd(
      "unit", {.onAdLoaded = [&](bool isLoaded) { heard += isLoaded ? "loaded;" : ""; },
               .onAdRewarded = [&] { heard += "rewarded;"; }});
  ad.HandleAdLoaded();
  ad.HandleAdClicked();
  ad.HandleAdRewarded();
  EXPECT_EQ(heard, "loaded;rewarded;");
  EXPECT_TRUE(ad.isClicked && !ad.isClosed);
}

}  // namespace
}  // namespace Velmora
