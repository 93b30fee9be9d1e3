#include "game/ads/BlackjackAdManager.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "game/ads/VideoBonusDialog.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/models/Levels.h"
#include "game/net/models/TimedBonuses.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/remoteconfig/ConfigReading.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {
namespace {

constexpr float END_OF_CYCLE_SECONDS = 1;
/// After the video bonus has fallen due, so that the server thinks so too.
constexpr double FAUCET_NOTICE_SECONDS = 0.5;

void LogUpgrade(TrackingEvent event) {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  UniversalAnalyticsManager::LogEvent(
      event, {{"v", bonuses->DailyBonusController().SelectedPrize().upgradeBaseChipAmount.Truncate().Text()},
              {"st3", bonuses->IsDailyBonusChallengeComplete() ? "bonus" : "no_bonus"}});
}

}  // namespace

/// It keeps its experience, also when the configuration is read anew meanwhile.
struct BlackjackAdManager::Visit {
  Experience experience;
  std::string location;

  AdType Type() const { return experience->ExperienceAdType; }
  std::string Placement() const { return experience->GetAdPlacementIdForLocation(location); }
  RewardFaucet Faucet() const { return experience->GetFaucetForLocation(location); }
  void Log(TrackingEvent event) const {
    UniversalAnalyticsManager::LogEvent(event, {{"st2", experience->Id}, {"st3", location}});
  }
};

void BlackjackAdManager::Awake() {
  Manager::Awake();
  AdInterface = Object()->GetOrAdd<MediationAdInterface>();
  AdInterface->RewardedVideoAvailabilityChanged.Subscribe(*this, [this] { AdStateChanged.Raise(); });
  PromoManager::GetInstance()->ads.AddListener(
      *this, [this](const std::string& location) { return TriggerLocationForAds(location); });
  EventManager::ConfigurationReset.Subscribe(*this, [this] {
    for (auto& kind : kinds) kind = {};
  });
  EventManager::ConfigurationUpdate.Subscribe(*this, &BlackjackAdManager::ReadConfiguration);
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    defaultRewardedVideoFaucetAvailable = info->canHaveVideoAd;
    SetDefaultRewardedVideoAdBonusDate(info->nextVideoBonusCollectAt);
  });
}

// ---- Whether an ad comes

void BlackjackAdManager::ReadConfiguration() {
  const Json& experiences = LiteConfigDataController::Get()->GetVideoAdConfig()["Experiences"];
  if (experiences.HasValue() && !experiences.Is(Json::Kind::Object)) {
    return KQLog::LogError("VideoAdConfig: Experiences Config not setup properly or missing.");
  }
  for (const AdType type : AllOf<AdType>()) {
    std::vector<Experience>& all = kinds[int(type)].all;
    all.clear();
    ReadEach(experiences[NameOf(type)], "an ad experience",
             [&](const Json& entry) { all.push_back(std::make_shared<BlackjackAdExperience>(entry, type)); });
    if (!all.empty()) AdInterface->Init();
  }
  ReevaluateCurrentAdExperiences();
  AdStateChanged.Raise();
}

void BlackjackAdManager::ReevaluateCurrentAdExperiences() {
  for (auto& [all, current] : kinds) {
    const auto found = std::ranges::find_if(all, &BlackjackAdExperience::DoesAdExperienceQualify);
    const Experience chosen = found == all.end() ? nullptr : *found;
    if (chosen && current && chosen != current) chosen->SetAdExperienceStateFromOtherExperience(*current);
    current = chosen;
  }
  if (GetCurrentExperience(AdType::Interstitial) && !cycle.IsLocked()) AdInterface->PrepInterstitials();
}

BlackjackAdManager::Experience BlackjackAdManager::GetAdExperienceForLocation(
    std::string_view location) const {
  for (const AdType type : {AdType::Interstitial, AdType::RewardedVideo}) {
    const Experience experience = GetCurrentExperience(type);
    if (experience && experience->GetViewSettingsByLocation(location)) return experience;
  }
  return nullptr;
}

std::string_view BlackjackAdManager::ObstacleAt(const std::string& location) const {
  const Visit visit{GetAdExperienceForLocation(location), location};
  if (cycle.IsLocked()) return "the ad interface is not ready";
  if (!visit.experience) return "it is not in the configuration for ads";
  if (!visit.experience->GetViewSettingsByLocation(location)->CanTriggerView())
    return "it has no more views available";
  if (!AdInterface->IsAvailableForPlacement(visit.Type(), visit.Placement()))
    return "its placement is capped or configured wrong";
  if (!AdInterface->IsLoaded(visit.Type())) return "the ad is not loaded";
  const bool isBonusDue =
      defaultRewardedVideoFaucetAvailable &&
      TimedBonusManager::GetInstance()->TimeUntil(nextDefaultRewardedVideoAvailableDate) <= TimeSpan();
  const RewardFaucet faucet = visit.Faucet();
  const bool isOpen = faucet == RewardFaucet::DailyBonusUpgrade || faucet == RewardFaucet::NoReward ||
                      (faucet == RewardFaucet::DefaultRewardedVideoFaucet && isBonusDue);
  return isOpen ? "" : "its faucet is not available";
}

bool BlackjackAdManager::IsAdTriggerLocationAvailable(const std::string& location) const {
  const std::string_view obstacle = ObstacleAt(location);
  if (!obstacle.empty())
    KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, fmt::format("No ad at {}: {}.", location, obstacle));
  return obstacle.empty();
}

bool BlackjackAdManager::IsAdTriggerLocationPrimedToTriggerNextVisit(const std::string& location) const {
  return IsAdTriggerLocationAvailable(location) &&
         GetAdExperienceForLocation(location)->WillVisitingLocationTriggerAdNextTime(location);
}

void BlackjackAdManager::SetDefaultRewardedVideoAdBonusDate(DateTime date) {
  nextDefaultRewardedVideoAvailableDate = date;
  ReplaceTask(awaitingFaucet, coTellWhenDue(date));
}

FrameTask BlackjackAdManager::coTellWhenDue(DateTime date) {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  co_await Until([=] { return bonuses->TimeUntil(date).TotalSeconds() <= -FAUCET_NOTICE_SECONDS; });
  AdStateChanged.Raise();
}

// ---- The ad

TaskHandle BlackjackAdManager::TriggerLocationForAds(std::string location) {
  return StartTask(coVisit(std::move(location)));
}

FrameTask BlackjackAdManager::coVisit(std::string location) {
  ReevaluateCurrentAdExperiences();
  if (!IsAdTriggerLocationAvailable(location)) co_return;
  const Visit visit{GetAdExperienceForLocation(location), location};
  if (!visit.experience->GetViewSettingsByLocation(location)->TryToTriggerLocation(location)) co_return;

  if (visit.Type() == AdType::RewardedVideo && visit.Faucet() != RewardFaucet::NoReward) {
    const bool watches = co_await (
        visit.Faucet() == RewardFaucet::DailyBonusUpgrade ? coOfferUpgrade() : coOfferVideoBonus(visit));
    if (!watches) co_return visit.experience->AdOptedOut(location);
    // Another visit may have had its ad while this offer stood.
    if (!IsAdTriggerLocationAvailable(location)) co_return;
  }
  co_await coShowAd(visit);
  if (visit.Type() == AdType::Interstitial) AdInterface->PrepInterstitials();
  AdStateChanged.Raise();
}

Task<bool> BlackjackAdManager::coOfferVideoBonus(Visit visit) {
  Answer<std::optional<bool>> answer;
  DialogManager::GetInstance()->ShowDialogInAssetBundle<VideoBonusDialog>(
      "main", "prefabs/Dialogs/VideoBonusDialog",
      [visit, give = answer.Callback()](Ref<VideoBonusDialog> dialog) {
        visit.Log(TrackingCommon::RewardedVideoOfferViewed);
        const LevelInfo& level = *PlayerProgressManager::GetInstance()->levelInfo;
        dialog->SetupDialog(level.creditsAwardedForVideoBonus, level.loyaltyAwardedForVideoBonus, give);
      });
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
  co_await Until([&] { return watches.IsOver() || !bonuses->IsShowingDailyBonusOverlay(); });
  bonuses->DailyBonusController().UpgradeOfferCallBack = nullptr;
  co_return watches.Outcome();
}

FrameTask BlackjackAdManager::coShowAd(Visit visit) {
  const CountedLock running(cycle);
  AdStateChanged.Raise();
  const bool isVideo = visit.Type() == AdType::RewardedVideo;
  if (!isVideo) visit.Log(TrackingCommon::InterstitialAdStarted);
  visit.experience->AdSuccessfullyTriggered(visit.location);
  co_await AdInterface->coShow(visit.Type(), visit.Placement());
  const MediationAdInterface::Outcome ad = AdInterface->LastOutcome();
  EventManager::OnAdEnded();

  if (ad.isClicked && !ad.hasFailed) {
    UniversalAnalyticsManager::LogEvent(
        isVideo ? TrackingCommon::RewardedVideoAdClicked : TrackingCommon::InterstitialAdClicked,
        {{"st2", visit.experience->Id}, {"st3", visit.experience->Id}});
  }
  if (isVideo && !ad.hasFailed) co_await (ad.isRewarded ? coReward(visit) : coTellOfEarlyClose(visit));
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  co_await RealSeconds(END_OF_CYCLE_SECONDS);
  KQLog::Log(fmt::format("Recently launched {} ad successfully finished!", NameOf(visit.Type())));
}

FrameTask BlackjackAdManager::coReward(Visit visit) {
  if (visit.Faucet() == RewardFaucet::DailyBonusUpgrade) {
    TimedBonusManager::GetInstance()->VideoAdCompletedSuccessfullyForUpgrade();
    LogUpgrade(TrackingCommon::DailyBonusVideoOfferCompleted);
  }
  if (visit.Faucet() != RewardFaucet::DefaultRewardedVideoFaucet) co_return;

  const auto bonus = co_await GameServer::GetInstance()->VideoBonus_Collect();
  if (!bonus) co_return KQLog::LogError("Error collecting default video bonus reward from server!");
  SetDefaultRewardedVideoAdBonusDate(bonus->nextCollectAt);
  const std::int64_t chips =
      bonus->balances.GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::VideoBonus).ToInt64();
  const std::int64_t loyalty =
      bonus->balances.GetDeltaTotal(DeltaCurrencyType::Loyalty, DeltaReason::VideoBonus).ToInt64();
  PlayerProgressManager::GetInstance()->UpdateBalances(chips, loyalty, 0);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardedVideoAdCompleted,
                                      {{"st2", visit.experience->Id},
                                       {"v", std::to_string(chips)},
                                       {"st3", visit.location},
                                       {"video_lp", std::to_string(loyalty)}});
  Answer<> celebrated;
  EffectsManager::GetInstance()->CreateBonusCelebration(chips, loyalty, celebrated.Callback());
  co_await celebrated;
}

FrameTask BlackjackAdManager::coTellOfEarlyClose(Visit visit) {
  Ref<Dialog> notice;
  if (visit.Faucet() == RewardFaucet::DefaultRewardedVideoFaucet) {
    visit.Log(TrackingCommon::RewardedVideoAdClosedEarly);
    notice = DialogManager::GetInstance()->ShowDialog(
        {.title = "UNABLE TO REWARD!",
         .message = "You closed the Video Ad before it completed, please watch the entire Video Ad to earn "
                    "your chip bonus!",
         .okText = "OK",
         .hideCloseButton = true,
         .type = DialogType::Information});
  } else if (visit.Faucet() == RewardFaucet::DailyBonusUpgrade) {
    LogUpgrade(TrackingCommon::DailyBonusVideoCloseEarly);
    Answer<Ref<Dialog>> loaded;
    DialogManager::GetInstance()->ShowDialogInAssetBundle(
        BlackJackConfig::GetBundleForGame(BlackJackConfig::GAME_DAILY_BONUS),
        "prefabs/DLBS_BonusUpgradeFailed", loaded.Callback());
    notice = co_await loaded;
    if (notice)
      notice->okCallback = [](Ref<Dialog>) { TimedBonusManager::GetInstance()->TryDailyBonusUpgradeAgain(); };
  }
  co_await Until([notice] { return !notice; });
}

}  // namespace Velmora
