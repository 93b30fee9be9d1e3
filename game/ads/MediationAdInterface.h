#pragma once
#include <deque>
#include <optional>

#include "engine/device/AdMediation.h"
#include "engine/scene/Component.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// How far an ad has come. A video ends as `AdRewardInProgress` or `AdClosedEarly`, an interstitial as
/// `AdClosed`, and either as `AdFailed`.
NAMED_ENUM(AdState, AdStarted, AdFailed, AdRewardSeen, AdRewardInProgress, AdClosedEarly, AdClosed);

/// Stands between the game and the ad service: takes its reports, one a frame, and makes one ending of them
/// for each ad that is shown.
class MediationAdInterface : public Component {
 public:
  using Report = AdMediation::Report;

  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
  void Update() override;
  void OnApplicationPause(bool paused) override;

  /// Only the first call counts.
  void Init();
  /// Loads one, unless there is one.
  void PrepInterstitials() const;
  bool IsLoaded(AdType type) const;
  static FrameTask WaitForAdLoaded(AdType type);
  bool IsAvailableForPlacement(AdType type, const std::string& placement) const;

  Event<> RewardedVideoAdLoadedEvent, RewardedVideoAdNotLoadedEvent, RewardedVideoAdClosedEvent,
      RewardedVideoAdClosedEarlyEvent;
  Event<> InterstitialAdLoadedEvent, InterstitialAdStartedEvent, InterstitialAdClosedEvent;
  Event<std::string /*placementName*/> RewardedVideoAdClickedEvent, InterstitialAdClickedEvent;
  Event<std::string /*placementName*/, int /*rewardAmount*/> RewardedVideoAdRewardedSuccessfullyEvent;
  Event<std::string /*description*/, int /*code*/> RewardedVideoAdFailedEvent, InterstitialAdFailedEvent,
      InterstitialAdLoadFailedEvent;

  struct Ad {
    AdType type;
    /// Nameless when it is shown without one.
    AdMediation::Placement placement;
    AdState state = AdState::AdStarted;
    bool wasOpened = false, wasClicked = false, wasClosed = false;
  };
  /// One at a time. Answers with the ad as it has ended; one that the service never opens has failed.
  Task<std::optional<Ad>> coShow(AdType type, std::string placement);

 private:
  void Handle(const Report& report);
  void Follow(AdMediation::News news);
  void SetState(AdState state);

  bool initialized = false;
  /// Not before the player has accepted the terms and the privacy policy.
  bool hasConsent = false;
  std::deque<Report> queueOfCallbacksToHandle;
  std::optional<Ad> showing;
};

}  // namespace Velmora
