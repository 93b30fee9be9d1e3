#pragma once
#include <optional>

#include "engine/device/AdMediation.h"
#include "engine/scene/Component.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Turns the ad service's reports into one outcome for each ad that is shown.
class MediationAdInterface : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
  void OnApplicationPause(bool paused) override;

  /// Only the first call counts.
  void Init();
  /// Loads one, unless there is one.
  void PrepInterstitials() const;
  bool IsLoaded(AdType type) const;
  bool IsAvailableForPlacement(AdType type, const std::string& placement) const;
  /// A video has become available, or isn't any more.
  Event<> RewardedVideoAvailabilityChanged;

  struct Outcome {
    bool isRewarded = false, isClicked = false, isClosed = false, hasFailed = false;
  };
  /// One at a time. Then `LastOutcome` tells what came of it.
  FrameTask coShow(AdType type, std::string placement);
  Outcome LastOutcome() const { return outcome; }

 private:
  void Handle(const AdMediation::Report& report);

  bool initialized = false;
  /// Not before the player has accepted the terms and the privacy policy.
  bool hasConsent = false;
  std::optional<AdType> showing;
  Outcome outcome;
};

}  // namespace Velmora
