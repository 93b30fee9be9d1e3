#pragma once
#include "engine/motion/Tween.h"
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

class RichText;

/// Base of the transitions that cover the screen with clouds. The new page is shown while they still draw
/// back, also behind a dialog that pauses the game; when they have gone, the transition goes with its loader.
class CloudTransition : public ViewTransition {
 public:
  static void Describe(ClassTable& table);

  /// Hidden while the network rests.
  Ref<RichText> loadingText;

  void Awake() override;

 protected:
  enum Side { LEFT = -1, RIGHT = 1 };

  /// From beyond the screen's edge to the middle, and back.
  static Tween SlideIn(Ref<SceneObject> cloud, Side side);
  static Tween SlideOut(Ref<SceneObject> cloud, Side side, float seconds, Ease ease);
  /// It takes its plain size while it fades.
  static Tween FadeLogo(Ref<SceneObject> logo);
  static void PlayCloudsIn();

  void ShowLoadingText();

  /// Starts all that leaves the screen, and answers what takes longest.
  virtual Tween DrawBack() = 0;
  virtual void RaiseComplete() const = 0;

 private:
  FrameTask PrepareToExit() final;
  FrameTask coUpdateLoadingText();

  TaskHandle counting;
};

/// Before the map of the strip, and after it.
class StripTransition : public CloudTransition {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> leftCloudLayer, rightCloudLayer;
  /// May be missing.
  Ref<SceneObject> stripLogo;

  void Awake() override;

 private:
  FrameTask PrepareToLoad() override;
  Tween DrawBack() override;
  void RaiseComplete() const override;
};

}  // namespace Velmora
