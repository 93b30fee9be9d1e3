#pragma once
#include "engine/device/AdMediation.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

/// Always has an ad: a sheet, which for a video counts down.
class AdStandIn : public AdMediation {
 public:
  void Init(const Settings& settings, std::function<void(Report)> listener) override;
  void LoadInterstitial() override;
  bool IsLoaded(AdType type) const override { return type == AdType::RewardedVideo || hasInterstitial; }
  void Show(AdType type, const std::string& placement) override;

 private:
  static FrameTask coPlayVideo(std::function<void(Report)> tell);

  std::function<void(Report)> tell;
  bool hasInterstitial = false;
  struct Playing : Owner {};
  Owned<Playing> playing = MakeOwned<Playing>();
};

}  // namespace Velmora
