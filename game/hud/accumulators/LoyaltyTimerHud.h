#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/DateTime.h"

namespace Velmora {

class ProgressBarController;
class RichText;

/// A bar that fills until the server has loyalty points for the time played, and then claims them by itself.
class LoyaltyTimerHud : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<ProgressBarController> lpBar;
  /// Tells what has come.
  Ref<SceneObject> timerBanner;
  Ref<RichText> timerBannerLPText;
  /// In the bar's place when the day's points are used up.
  Ref<SceneObject> timerCheckMark;

  void Awake() override;
  void Update() override;

 private:
  void handleLoyaltyTimerUpdate(DateTime next, bool available);
  FrameTask coCollectLoyalty();
  FrameTask coShowCollectLoyalty(std::int64_t amount);

  DateTime lastCollectTime, nextCollectTime;
  bool loyaltyCollectionAvailable = true;
  /// After a claim in vain, none is sent before this real time, unless the server has news of the timer.
  double retryTime = 0;
  TaskHandle collecting;
};

}  // namespace Velmora
