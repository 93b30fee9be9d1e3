#include "game/ads/MediationAdInterface.h"

#include <fmt/format.h>

#include "engine/tasks/MainThreadQueue.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

constexpr float WAIT_REWARD_SIGNAL_AFTER_CLOSE_SECS = 1.5f;

}  // namespace

void MediationAdInterface::Awake() {
  Component::Awake();
  EventManager::TermsAndPrivacyAcceptedByPlayer.Subscribe(*this, [this](bool accepted) {
    hasConsent = accepted;
    if (initialized) The<AdMediation>().SetConsent(accepted);
  });
}

void MediationAdInterface::OnApplicationPause(bool paused) {
  if (initialized) The<AdMediation>().SetPaused(paused);
}

void MediationAdInterface::Init() {
  if (std::exchange(initialized, true)) return;
  using Report = AdMediation::Report;
  The<AdMediation>().Init(
      {.appKey = ConfigManager::getConfigModel().services.adMediationAppKey,
       .userId = PlayerProgressManager::GetInstance()->accountSupportCode,
       .hasConsent = hasConsent},
      FromAnyThread(Callback<Report>(*this, [this](const Report& report) { Handle(report); })));
}

void MediationAdInterface::PrepInterstitials() const {
  if (!IsLoaded(AdType::Interstitial)) The<AdMediation>().LoadInterstitial();
}

bool MediationAdInterface::IsLoaded(AdType type) const { return The<AdMediation>().IsLoaded(type); }

bool MediationAdInterface::IsAvailableForPlacement(AdType type, const std::string& placement) const {
  return placement.empty() || !The<AdMediation>().IsCapped(type, placement);
}

FrameTask MediationAdInterface::coShow(AdType type, std::string placement) {
  showing = type;
  outcome = {};
  The<AdMediation>().Show(type, placement);
  co_await Until([this] { return outcome.isClosed || outcome.hasFailed; });
  if (type == AdType::RewardedVideo && !outcome.hasFailed && !outcome.isRewarded) {
    co_await RealSeconds(WAIT_REWARD_SIGNAL_AFTER_CLOSE_SECS);
  }
  showing.reset();
}

void MediationAdInterface::Handle(const AdMediation::Report& report) {
  using enum AdMediation::News;
  const std::string news = fmt::format("{} ad: {}", NameOf(report.type), NameOf(report.news));
  const bool isFailure = report.news == LoadFailed || report.news == ShowFailed;
  if (isFailure) {
    KQLog::LogError(
        fmt::format("{} for reason: '{}', with error-code: {}", news, report.description, report.code));
  } else {
    KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, news);
  }
  if (report.type == AdType::RewardedVideo && (report.news == Loaded || report.news == NotLoaded)) {
    RewardedVideoAvailabilityChanged.Raise();
  }
  // What becomes of an ad of the other kind meanwhile doesn't concern the one that the player watches.
  if (report.type != showing) return;
  outcome.hasFailed |= isFailure;
  outcome.isRewarded |= report.news == Rewarded;
  outcome.isClicked |= report.news == Clicked;
  outcome.isClosed |= report.news == Closed;
}

}  // namespace Velmora
