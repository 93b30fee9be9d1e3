/*
 * Takes a visit to a trigger location from the choice of an experience to the payment of its
 * reward. The configuration fills `kinds` with experiences by ad type, and the first qualifying
 * one of each type is current. A visit picks from these, passes the checks of IsAvailable, may
 * make an offer, and shows the ad through MediationAdInterface, whose final state decides between
 * reward, notice and nothing. The lock `cycle` is held while an ad and its aftermath last, and
 * keeps a second ad from starting. AdStateChanged tells listeners to ask again.
 */
#include "game/ads/BlackjackAdManager.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "game/ads/VideoBonusDialog.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/Levels.h"
#include "game/net/models/TimedBonuses.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/player/TimedBonusManager.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {
namespace {

constexpr float END_OF_CYCLE_SECONDS = 1;
/// After the video bonus has fallen due, so that the server thinks so too.
constexpr double FAUCET_NOTICE_SECONDS = 0.5;

/// By `AdType`: the log's words for its current experience and its cheats.
constexpr struct {
  // The rows must follow the order of the enumerators of AdType, as int(type) picks the row.
  const char *current, *forced, *reset;
} WORDS[] = {
    {"Rewarded", "Rewarded", "Rewarded to reset config"},
    {"Interstitial", "INTERSTITIALs", "Intersitial configs to reset"},
};

constexpr KQLog::Category Trace{KQLog::LogFilter::VIDEOADS};
constexpr KQLog::Category TraceConfiguration{KQLog::LogFilter::CONFIGURATION};

// ReasonOf("timeout", 5) gives: for reason: 'timeout', with error-code: 5.
std::string ReasonOf(const std::string& description, int code) {
  return fmt::format("for reason: '{}', with error-code: {}", description, code);
}

const LevelInfo& Level() { return *PlayerProgressManager::GetInstance()->levelInfo; }
Decimal UpgradeAmount() {
  return TimedBonusManager::GetInstance()->DailyBonusController().SelectedPrize().upgradeBaseChipAmount;
}

// The amount goes out without its fraction, 1500.75 as 1500. An early close sends st3 before v,
// the other events v before st3.
void LogUpgrade(TrackingCommon event) {
  const bool isComplete = TimedBonusManager::GetInstance()->IsDailyBonusChallengeComplete();
  TrackingParameters parameters = {{"v", UpgradeAmount().Truncate().Text()},
                                   {"st3", isComplete ? "bonus" : "no_bonus"}};
  if (event == TrackingCommon::DailyBonusVideoCloseEarly) std::ranges::reverse(parameters);
  UniversalAnalyticsManager::LogEvent(event, parameters);
}

}  // namespace

/// It keeps its experience, also when the configuration is read anew meanwhile.
struct BlackjackAdManager::Visit {
  Experience experience;
  std::string location;

  // Type, Placement and Log need an experience. Faucet also works without one and then answers
  // NoReward.
  AdType Type() const { return experience->ExperienceAdType; }
  std::string Placement() const { return experience->GetAdPlacementIdForLocation(location); }
  RewardFaucet Faucet() const {
    return experience ? experience->GetFaucetForLocation(location) : RewardFaucet::NoReward;
  }
  void Log(TrackingEvent event) const {
    UniversalAnalyticsManager::LogEvent(event, {{"st2", experience->Id}, {"st3", location}});
  }
};

void BlackjackAdManager::Awake() {
  Manager::Awake();
  // The interface sits on the same object and has to exist before ListenToInterface subscribes to
  // its events.
  AdInterface = Object()->GetOrAdd<MediationAdInterface>();
  ListenToInterface();
  PromoManager::GetInstance()->ads.AddListener(
      *this, [this](const std::string& location) { return TriggerLocationForAds(location); });
  EventManager::ConfigurationReset.Subscribe(*this, &BlackjackAdManager::resetConfigData);
  EventManager::ConfigurationUpdate.Subscribe(
      *this, [this] { processConfigData(LiteConfigDataController::Get()->GetVideoAdConfig()); });
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    // The permission is set before the date, because setting the date starts the wait that ends in
    // AdStateChanged.
    defaultRewardedVideoFaucetAvailable = info->canHaveVideoAd;
    Trace(fmt::format("User is allowed to receive a reward from the default Rewarded Video Ad faucet: {}",
                      FlagText(info->canHaveVideoAd)));
    SetDefaultRewardedVideoAdBonusDate(info->nextVideoBonusCollectAt);
  });
}

// The permission and date of the video bonus are not part of the configuration, so they outlast a
// reset.
void BlackjackAdManager::resetConfigData() {
  for (auto& kind : kinds) kind = {};
}

void BlackjackAdManager::processConfigData(const Json& area) {
  resetConfigData();
  for (const AdType type : AllOf<AdType>()) {
    std::vector<Experience>& all = kinds[int(type)].all;
    for (const Json& entry : area["Experiences"][NameOf(type)].Items())
      all.push_back(std::make_shared<BlackjackAdExperience>(entry, type));
    // The mediation is started only when the configuration lists an experience. Further calls
    // change nothing, because Init returns at once after its first run.
    if (!all.empty()) AdInterface->Init();
  }
  // The reset has left no current experience, so this has to come before listeners are told; they
  // would otherwise find no ad at any location.
  reevaluateCurrentAdExperiences();
  AdStateChanged.Raise();
}

void BlackjackAdManager::reevaluateCurrentAdExperiences() {
  for (const AdType type : {AdType::Interstitial, AdType::RewardedVideo}) {
    auto& [all, current] = kinds[int(type)];
    // Experiences are tried in the order of the configuration. If A doesn't qualify but B and C
    // do, B becomes current; if none does, current is null.
    const auto found = std::ranges::find_if(all, &BlackjackAdExperience::DoesAdExperienceQualify);
    const Experience before = std::exchange(current, found == all.end() ? nullptr : *found);
    if (current == before) continue;
    TraceConfiguration(fmt::format("{} Experience has been changed from {} to {}", WORDS[int(type)].current,
                                   before ? before->Id : "null", current ? current->Id : "null"));
    // A change from one experience to another passes on the state of the view settings, so that
    // the change by itself doesn't start them afresh.
    if (current && before) current->viewSettings.SetStateFrom(before->viewSettings);
  }
  // No interstitial is requested while an ad runs; coVisit does so once an interstitial's visit is
  // over.
  if (GetCurrentExperience(AdType::Interstitial) && IsAdInterfaceReady()) AdInterface->PrepInterstitials();
}

void BlackjackAdManager::Force(AdType type) {
  // Without a current experience of this type there is nothing to prime, and nothing is logged.
  if (!GetCurrentExperience(type)) return;
  KQLog::Log(fmt::format("CHEAT FORCE {} to show next visit!", WORDS[int(type)].forced));
  GetCurrentExperience(type)->ForceAdSettingsToTriggerNextVisit();
}

void BlackjackAdManager::Reset(AdType type) {
  if (!GetCurrentExperience(type)) return;
  KQLog::Log(fmt::format("CHEAT FORCE {}!", WORDS[int(type)].reset));
  GetCurrentExperience(type)->ForceAdSettingsToReset();
}

BlackjackAdManager::Visit BlackjackAdManager::VisitTo(const std::string& location) const {
  // A location that both current experiences serve gets the interstitial, and the video is not
  // considered there.
  for (const AdType type : {AdType::Interstitial, AdType::RewardedVideo}) {
    const Experience experience = GetCurrentExperience(type);
    if (experience && experience->IsExperienceConfiguredForLocation(location)) return {experience, location};
  }
  return {nullptr, location};
}

BlackjackAdManager::Experience BlackjackAdManager::GetAdExperienceForLocation(const std::string& location,
                                                                              bool reevaluate) {
  if (reevaluate) reevaluateCurrentAdExperiences();
  return VisitTo(location).experience;
}

// The checks build on each other: the experience must exist before it is asked, and CanTriggerAd
// needs a location that the experience serves, which VisitTo has made sure of. A check that fails
// through `no` logs its reason and yields false.
bool BlackjackAdManager::IsAvailable(const Visit& visit) const {
  const auto no = [](const std::string& reason, const std::function<void(std::string_view)>& log = Trace) {
    log("IsAdLocationAvailable " + reason);
    return false;
  };
  const std::string here = "is false because location " + visit.location;
  if (!IsAdInterfaceReady()) return no("is false because the ad interface is not ready.");
  if (!visit.experience) return no(here + " is not in the configuration for ads.", TraceConfiguration);
  if (!visit.experience->CanTriggerAd(visit.location)) return no(here + " has no more adsViews available.");
  if (!AdInterface->IsAvailableForPlacement(visit.Type(), visit.Placement())) {
    return no(here + " has a placement that the mediation does not offer; it is likely configured wrong.",
              [](std::string_view text) { KQLog::LogWarning(text); });
  }
  if (!AdInterface->IsLoaded(visit.Type())) return no("is false because the ad is not loaded.");
  // The video bonus also needs its permission and its date. `no` returns false, so the right side
  // both logs and gives the result.
  if (visit.Faucet() == RewardFaucet::DefaultRewardedVideoFaucet)
    return isDefaultRewardedVideoAdFaucetAvailable() ||
           no("fails for rewarded video because Faucet is not available");
  // These faucets have no waiting time to check here. A missing or unusable faucet reads as
  // NoReward and so passes too.
  return visit.Faucet() == RewardFaucet::DailyBonusUpgrade || visit.Faucet() == RewardFaucet::NoReward;
}

bool BlackjackAdManager::IsAdTriggerLocationAvailable(const std::string& location) const {
  return IsAvailable(VisitTo(location));
}

bool BlackjackAdManager::IsAdTriggerLocationPrimedToTriggerNextVisit(const std::string& location) const {
  const Visit visit = VisitTo(location);
  // IsAvailable is false without an experience, so the right side is reached only when there is
  // one.
  return IsAvailable(visit) && visit.experience->viewSettings.WillVisitingLocationTriggerNextTime(location);
}

Decimal BlackjackAdManager::GetRewardChipValueForAdLocation(const std::string& location) const {
  // A location that no current experience serves gives NoReward, and hence 0.
  const RewardFaucet faucet = VisitTo(location).Faucet();
  if (faucet == RewardFaucet::DefaultRewardedVideoFaucet) return Level().creditsAwardedForVideoBonus;
  return faucet == RewardFaucet::DailyBonusUpgrade ? UpgradeAmount() : 0;
}

Decimal BlackjackAdManager::GetRewardLoyaltyValueForAdLocation(const std::string& location) const {
  const bool isBonus = VisitTo(location).Faucet() == RewardFaucet::DefaultRewardedVideoFaucet;
  return isBonus ? Level().loyaltyAwardedForVideoBonus : 0;
}

double BlackjackAdManager::SecondsToUntilNextRewardedVideoAdBonus() const {
  return TimedBonusManager::GetInstance()->TimeUntil(nextDefaultRewardedVideoAvailableDate).TotalSeconds();
}

bool BlackjackAdManager::isDefaultRewardedVideoAdFaucetAvailable() const {
  const double seconds = SecondsToUntilNextRewardedVideoAdBonus();
  // Both must hold. The logged flag stands for the time alone: true with -5 seconds means that the
  // permission is missing, false with 30 that the bonus isn't due yet.
  if (defaultRewardedVideoFaucetAvailable && seconds <= 0) return true;
  Trace(fmt::format("isDefaultRewardedVideoAdFaucetAvailable: Not ready!, {} with {} secs remaining, ",
                    FlagText(seconds <= 0), seconds));
  return false;
}

void BlackjackAdManager::SetDefaultRewardedVideoAdBonusDate(DateTime date) {
  nextDefaultRewardedVideoAvailableDate = date;
  ReplaceTask(awaitingFaucet, coTellWhenDue());
}

FrameTask BlackjackAdManager::coTellWhenDue() {
  // The bonus counts as due from 0 on, but listeners are told at -0.5: at -0.3 this still waits.
  co_await Until([this] { return SecondsToUntilNextRewardedVideoAdBonus() <= -FAUCET_NOTICE_SECONDS; });
  AdStateChanged.Raise();
}

void BlackjackAdManager::ListenToInterface() {
  const Ref<MediationAdInterface> ads = AdInterface;
  // A video that comes or goes can change the answer of IsAvailable, so listeners have to ask
  // again.
  for (Event<>* event : {&ads->RewardedVideoAdLoadedEvent, &ads->RewardedVideoAdNotLoadedEvent})
    event->Subscribe(*this, [this] { AdStateChanged.Raise(); });
  ads->RewardedVideoAdRewardedSuccessfullyEvent.Subscribe(*this, [](const std::string& placement, int) {
    Trace("BlackjackAdManager sees rewarded Video Ad for placement: " + placement);
  });
  // These subscriptions only write to the log. What follows a closed ad is decided in coShowAd, by
  // the state that coShow returns.
  const auto logClose = [this](Event<>& event, const std::string& state) {
    event.Subscribe(*this,
                    [state] { Trace("BlackjackAdManager sees Video Ad closed in currentstate: " + state); });
  };
  logClose(ads->RewardedVideoAdClosedEvent, "AdRewarded");
  logClose(ads->RewardedVideoAdClosedEarlyEvent, "AdStarted");
  logClose(ads->InterstitialAdClosedEvent, "AdStarted");
  // Failures too are just logged here; the visit learns of them from the state AdFailed.
  ads->RewardedVideoAdFailedEvent.Subscribe(*this, [this](const std::string& text, int code) {
    handleAdSeenError(AdType::RewardedVideo, ReasonOf(text, code));
  });
  ads->InterstitialAdFailedEvent.Subscribe(*this, [this](const std::string& text, int code) {
    handleAdSeenError(AdType::Interstitial, ReasonOf(text, code));
  });
  ads->InterstitialAdLoadFailedEvent.Subscribe(*this, [](const std::string& text, int code) {
    KQLog::LogError("Error loading an interstitial ad " + ReasonOf(text, code));
  });
}

void BlackjackAdManager::handleAdSeenError(AdType type, const std::string& reason) const {
  // This is the current experience at the time of the error. A new configuration may have replaced
  // or removed it since the ad began, hence the check for null.
  const Experience experience = GetCurrentExperience(type);
  KQLog::LogError(fmt::format(
      "Error showing video ad {}, {}", reason,
      experience ? fmt::format("for adGroup:{} for adType:{} and placementId:{}", experience->Id,
                               NameOf(type), experience->GetAdPlacementIdForLocation(activeAdLocation))
                 : "current experience is not set, and is likely a failed interstitial load"));
}

// The location is taken by value because the task may outlive the caller's string.
TaskHandle BlackjackAdManager::TriggerLocationForAds(std::string location) {
  return StartTask(coVisit(std::move(location)));
}

FrameTask BlackjackAdManager::coVisit(std::string location) {
  const Visit visit{GetAdExperienceForLocation(location, true), location};
  // The order matters: DoesVisitingLocationTriggerAd counts the visit, so it runs only when an ad
  // could be shown. A visit during another ad, or before one is loaded, isn't counted.
  if (!IsAvailable(visit) || !visit.experience->DoesVisitingLocationTriggerAd(location)) co_return;

  // An interstitial, or a video without a reward, is shown without asking.
  if (visit.Type() == AdType::RewardedVideo && visit.Faucet() != RewardFaucet::NoReward) {
    const bool watches = co_await (
        visit.Faucet() == RewardFaucet::DailyBonusUpgrade ? coOfferUpgrade() : coOfferVideoBonus(visit));
    if (!watches) co_return visit.experience->AdOptedOut(location);
    // Another visit may have had its ad while this offer stood.
    if (!IsAvailable(visit)) co_return;
  }
  // coShowAd has given up the lock by the time it returns. So the next interstitial is requested,
  // and listeners are told, when IsAdInterfaceReady can be true again.
  co_await coShowAd(visit);
  if (visit.Type() == AdType::Interstitial) AdInterface->PrepInterstitials();
  AdStateChanged.Raise();
}

Task<bool> BlackjackAdManager::coOfferVideoBonus(Visit visit) {
  Answer<std::optional<bool>> answer;
  // Visit, callback and amounts are captured by value for the setup of the dialog. It shows the
  // amounts as they were when the offer was requested.
  DialogManager::GetInstance()->ShowDialogInAssetBundle<VideoBonusDialog>(
      "main", "prefabs/Dialogs/VideoBonusDialog",
      [visit, give = answer.Callback(), chips = GetRewardChipValueForAdLocation(visit.location),
       loyalty = GetRewardLoyaltyValueForAdLocation(visit.location)](Ref<VideoBonusDialog> dialog) {
        visit.Log(TrackingCommon::RewardedVideoOfferViewed);
        dialog->SetupDialog(chips, loyalty, give);
      });
  // There are three outcomes: true leads on to the ad, false is an explicit refusal, and empty is
  // an offer that ended without a choice. The empty case logs nothing here but counts as a refusal
  // for coVisit.
  const std::optional<bool> watches = co_await answer;
  if (watches)
    visit.Log(*watches ? TrackingCommon::RewardedVideoAdStarted
                       : TrackingCommon::RewardedVideoAdDeclinedExplicitly);
  co_return watches.value_or(false);
}

/// The daily bonus's overlay makes this offer, and may be sent away without an answer.
Task<bool> BlackjackAdManager::coOfferUpgrade() {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  Answer<> watches;
  bonuses->DailyBonusController().UpgradeOfferCallBack = watches.Callback();
  // Without the second condition, an overlay that is closed unanswered would leave the visit
  // waiting for good.
  co_await Until([&] { return watches.IsOver() || !bonuses->IsShowingDailyBonusOverlay(); });
  // Taken back, so that the overlay can't answer an offer that is over.
  bonuses->DailyBonusController().UpgradeOfferCallBack = nullptr;
  co_return watches.Outcome();
}

FrameTask BlackjackAdManager::coShowAd(Visit visit) {
  // Held until the coroutine ends, whichever branch it takes, and taken before AdStateChanged is
  // raised, so that listeners already find no ad available.
  const CountedLock running(cycle);
  activeAdLocation = visit.location;
  AdStateChanged.Raise();
  const bool isVideo = visit.Type() == AdType::RewardedVideo;
  if (!isVideo) visit.Log(TrackingCommon::InterstitialAdStarted);
  // Reported before the ad opens, so the way it ends plays no part in this.
  visit.experience->AdSuccessfullyTriggered(visit.location);
  const auto ad = co_await AdInterface->coShow(visit.Type(), visit.Placement());
  EventManager::OnAdEnded();

  if (ad->wasClicked && ad->state != AdState::AdFailed) {
    UniversalAnalyticsManager::LogEvent(
        isVideo ? TrackingCommon::RewardedVideoAdClicked : TrackingCommon::InterstitialAdClicked,
        {{"st2", visit.experience->Id}, {"st3", visit.experience->Id}});
  }
  // coShow ends in one of four states: reward in progress, closed early, closed or failed. The
  // last branch is therefore the failure, which neither pays nor shows a notice.
  if (ad->state == AdState::AdRewardInProgress) {
    Trace("BlackjackAdManager sees Video Ad has moved from started to Reward in Progress: ");
    co_await coReward(visit);
  } else if (ad->state == AdState::AdClosedEarly) {
    Trace("BlackjackAdManager sees rewarded Video Ad has moved from started to closed, without rewarding.");
    co_await coTellOfEarlyClose(visit);
  } else if (ad->state == AdState::AdClosed) {
    Trace("BlackjackAdManager sees interstitial Video Ad has moved from started to closed.");
  } else {
    Trace("BlackjackAdManager sees Video Ad has moved from started to FAILED!!!");
  }
  // Reached after each of these outcomes, so that input and view are released even when the ad has
  // failed.
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  // The lock stays for this second too: a location visited now gets no ad.
  co_await RealSeconds(END_OF_CYCLE_SECONDS);
  KQLog::Log(fmt::format("Recently launched {} ad successfully finished!", NameOf(visit.Type())));
}

FrameTask BlackjackAdManager::coReward(Visit visit) {
  // The upgrade is paid through TimedBonusManager, the video bonus through a request to the
  // server. A video with NoReward passes through without effect.
  if (visit.Faucet() == RewardFaucet::DailyBonusUpgrade) {
    TimedBonusManager::GetInstance()->VideoAdCompletedSuccessfullyForUpgrade();
    LogUpgrade(TrackingCommon::DailyBonusVideoOfferCompleted);
  }
  if (visit.Faucet() == RewardFaucet::DefaultRewardedVideoFaucet)
    co_await UseDefaultRewardedVideoFaucet(visit);
}

FrameTask BlackjackAdManager::UseDefaultRewardedVideoFaucet(Visit visit) {
  const auto bonus = co_await GameServer::GetInstance()->VideoBonus_Collect();
  if (!bonus) {
    KQLog::LogError("Error collecting default video bonus reward from server!");
    // The server may have paid although the request failed here. The balances are then fetched;
    // repeating the request could pay twice.
    if (bonus.WhyNot().mayHaveActed) co_await coFetchBalances();
    co_return;
  }
  // From here on the server's next date holds, also while the celebration still runs.
  SetDefaultRewardedVideoAdBonusDate(bonus->nextCollectAt);
  // The amounts celebrated and logged come from the server's answer, not from the offer, and take
  // in only changes with the reason VideoBonus.
  const std::int64_t chips =
      bonus->balances.GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::VideoBonus).ToInt64();
  const std::int64_t loyalty =
      bonus->balances.GetDeltaTotal(DeltaCurrencyType::Loyalty, DeltaReason::VideoBonus).ToInt64();
  Trace(fmt::format("Default rewarded video faucet rewarded: {}", chips));
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardedVideoAdCompleted,
                                      {{"st2", visit.experience->Id},
                                       {"v", std::to_string(chips)},
                                       {"st3", visit.location},
                                       {"video_lp", std::to_string(loyalty)}});
  Answer<> celebrated;
  EffectsManager::GetInstance()->CreateBonusCelebration(chips, loyalty, celebrated.Callback());
  // The celebration belongs to the ad's cycle; without this wait the lock could be released while
  // it still runs.
  co_await celebrated;
}

FrameTask BlackjackAdManager::coTellOfEarlyClose(Visit visit) {
  Ref<Dialog> notice;
  if (visit.Faucet() == RewardFaucet::DefaultRewardedVideoFaucet) {
    visit.Log(TrackingCommon::RewardedVideoAdClosedEarly);
    notice = DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                                       .title = "VIDEO_CLOSED_TITLE",
                                                       .message = "VIDEO_CLOSED_MESSAGE",
                                                       .okText = "ALERT_GENERIC_OK",
                                                       .hideCloseButton = true,
                                                       .type = DialogType::Information});
  } else if (visit.Faucet() == RewardFaucet::DailyBonusUpgrade) {
    // Loading the template can take time, in which the player may go elsewhere.
    const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(
        BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS),
        "prefabs/DLBS_BonusUpgradeFailed", {.forceBundleLoad = true});
    // Who has left the daily bonus meanwhile has nothing to try again.
    if (!TimedBonusManager::GetInstance()->IsShowingDailyBonusOverlay()) co_return;
    notice = DialogManager::GetInstance()->ShowDialog(found);
    if (!notice) co_return;
    LogUpgrade(TrackingCommon::DailyBonusVideoCloseEarly);
    // The next try begins with the player's OK, not with the notice itself.
    notice->okCallback = [](Ref<Dialog>) { TimedBonusManager::GetInstance()->TryDailyBonusUpgradeAgain(); };
  }
  co_await UntilClosed(notice);
}

}  // namespace Velmora
