/*
 * Shows one ad at a time through AdMediation and tells the game what becomes of it. Reports may
 * come from other threads, so they are queued, and Update handles one per frame: Handle brings
 * `showing` up to date through Follow and raises the events. coShow starts the ad, waits for what
 * Follow notes, and settles the final state that it returns. Init must have run for reports to
 * arrive, and a second coShow must not begin while one runs, since both would share `showing`.
 */
#include "game/ads/MediationAdInterface.h"

#include <fmt/format.h>

#include "engine/tasks/MainThreadQueue.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

using News = AdMediation::News;
using enum AdState;

constexpr float WAIT_REWARD_SIGNAL_AFTER_CLOSE_SECS = 1.5f;
constexpr double MOST_OPENING_SECONDS = 10;

constexpr KQLog::Category Trace{KQLog::LogFilter::VIDEOADS};

}  // namespace

void MediationAdInterface::Awake() {
  Component::Awake();
  EventManager::TermsAndPrivacyAcceptedByPlayer.Subscribe(*this, [this](bool accepted) {
    // Kept as well, since consent given before Init has to go along with it.
    hasConsent = accepted;
    if (initialized) The<AdMediation>().SetConsent(accepted);
  });
}

void MediationAdInterface::OnApplicationPause(bool paused) {
  if (initialized) The<AdMediation>().SetPaused(paused);
}

void MediationAdInterface::Init() {
  if (std::exchange(initialized, true)) return;
  Trace("Initializing the ad mediation");
  The<AdMediation>().Init({.appKey = ConfigManager::getConfigModel().services.adMediationAppKey,
                           .userId = PlayerProgressManager::GetInstance()->accountSupportCode,
                           .hasConsent = hasConsent},
                          FromAnyThread(Callback<Report>(*this, [this](const Report& report) {
                            // Only queues the report, so that no game event is raised from inside
                            // the mediation's callback.
                            queueOfCallbacksToHandle.push_back(report);
                          })));
}

void MediationAdInterface::PrepInterstitials() const {
  if (IsLoaded(AdType::Interstitial)) return;
  Trace("Loading an interstitial");
  The<AdMediation>().LoadInterstitial();
}

bool MediationAdInterface::IsLoaded(AdType type) const { return The<AdMediation>().IsLoaded(type); }

FrameTask MediationAdInterface::WaitForAdLoaded(AdType type) {
  Trace(fmt::format("Waiting for a {} ad", NameOf(type)));
  co_await Until([type] { return The<AdMediation>().IsLoaded(type); });
  Trace(fmt::format("The {} ad is loaded", NameOf(type)));
}

bool MediationAdInterface::IsAvailableForPlacement(AdType type, const std::string& placement) const {
  // Without a placement there is no cap to ask about.
  return placement.empty() || !The<AdMediation>().IsCapped(type, placement);
}

Task<std::optional<MediationAdInterface::Ad>> MediationAdInterface::coShow(AdType type,
                                                                           std::string placement) {
  Trace(fmt::format("Show {} Ad with {}", type == AdType::Interstitial ? "Interstitial" : "Rewarded Video",
                    placement.empty() ? "no placement" : "placement " + placement));
  const auto record = placement.empty() ? std::nullopt : The<AdMediation>().GetPlacementInfo(placement);
  if (!placement.empty()) Trace(record ? "The placement was found" : "The placement was not found");
  // A placement that wasn't found becomes a default one, and the ad is shown all the same.
  showing = Ad{type, record.value_or(AdMediation::Placement())};
  SetState(AdStarted);
  The<AdMediation>().Show(type, placement);

  const auto isOver = [this] { return showing->wasClosed || showing->state == AdFailed; };
  const double limit = RealTime() + MOST_OPENING_SECONDS;
  co_await Until([&] {
    // Giving up needs an empty queue too: a start at 100 s has its limit at 110, but at 111 a
    // report still queued may be the one of the opening.
    return isOver() || showing->wasOpened || (RealTime() > limit && queueOfCallbacksToHandle.empty());
  });
  // Goes the way of a real report, so the state becomes AdFailed and the failure event is raised.
  // An ad that has opened has no time limit.
  if (!isOver() && !showing->wasOpened) Handle({type, News::ShowFailed, "It has not opened"});
  co_await Until(isOver);

  // The reward's report may come after the closing. A video closed unrewarded therefore waits 1.5
  // seconds, during which Follow can still set AdRewardSeen.
  if (type == AdType::RewardedVideo && showing->state == AdStarted)
    co_await RealSeconds(WAIT_REWARD_SIGNAL_AFTER_CLOSE_SECS);
  if (showing->state == AdRewardSeen) SetState(AdRewardInProgress);
  if (showing->state == AdStarted) SetState(type == AdType::RewardedVideo ? AdClosedEarly : AdClosed);
  // Emptied, so that late reports no longer touch this ad.
  co_return std::exchange(showing, {});
}

void MediationAdInterface::Update() {
  if (queueOfCallbacksToHandle.empty()) return;
  const Report report = queueOfCallbacksToHandle.front();
  queueOfCallbacksToHandle.pop_front();
  Handle(report);
}

void MediationAdInterface::Handle(const Report& report) {
  const auto& [type, news, description, code] = report;
  const bool isVideo = type == AdType::RewardedVideo;
  Trace(fmt::format("{} ad: {}", NameOf(type), NameOf(news)));
  // What becomes of an ad of the other kind meanwhile doesn't concern the one that the player watches.
  if (showing && showing->type == type) Follow(news);
  // Follow has run by now, so listeners of these events find the new state.
  if (news == News::Loaded) (isVideo ? RewardedVideoAdLoadedEvent : InterstitialAdLoadedEvent).Raise();
  if (news == News::NotLoaded && isVideo) RewardedVideoAdNotLoadedEvent.Raise();
  if (news == News::LoadFailed && !isVideo) InterstitialAdLoadFailedEvent.Raise(description, code);
  if (news == News::ShowFailed)
    (isVideo ? RewardedVideoAdFailedEvent : InterstitialAdFailedEvent).Raise(description, code);
}

void MediationAdInterface::Follow(News news) {
  const bool isVideo = showing->type == AdType::RewardedVideo;
  const AdMediation::Placement& placement = showing->placement;
  if (news == News::Opened || news == News::Started) {
    // Opened and Started may both arrive; the start event is raised for the first alone.
    if (!std::exchange(showing->wasOpened, true) && !isVideo) InterstitialAdStartedEvent.Raise();
  } else if (news == News::Clicked) {
    showing->wasClicked = true;
    (isVideo ? RewardedVideoAdClickedEvent : InterstitialAdClickedEvent).Raise(placement.placementName);
  } else if (news == News::Rewarded && showing->state == AdStarted) {
    // As this needs AdStarted, a repeated report of the reward has no effect.
    SetState(AdRewardSeen);
    RewardedVideoAdRewardedSuccessfullyEvent.Raise(placement.placementName, placement.rewardAmount);
  } else if (news == News::Closed) {
    // The state stays as it is: whether this was early depends on the reward, and coShow decides
    // that.
    showing->wasClosed = true;
  } else if (news == News::LoadFailed || news == News::ShowFailed) {
    SetState(AdFailed);
  }
}

void MediationAdInterface::SetState(AdState state) {
  showing->state = state;
  Trace(fmt::format("{} Ad state Changed to: {}", NameOf(showing->type), NameOf(state)));
  // A failure raises nothing here; Handle does that, as it has the text and code.
  if (state == AdRewardInProgress) RewardedVideoAdClosedEvent.Raise();
  if (state == AdClosedEarly) RewardedVideoAdClosedEarlyEvent.Raise();
  if (state == AdClosed) InterstitialAdClosedEvent.Raise();
}

}  // namespace Velmora
