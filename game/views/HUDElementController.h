#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "game/views/HUDElementType.h"

namespace Velmora {

class Animator;
class BaseButton;

/// One element of the main view's heads-up display: it comes and goes with the pages, and its buttons rest
/// while the view is locked. This base has no animation.
class HUDElementController : public Component {
 public:
  using Type = HUDElementType;
  static void Describe(ClassTable& table);

  /// The main view leaves a `Generic` one to whoever owns it.
  Type type = Type::Generic;

  /// The last of these calls counts. `active`: there is something to collect.
  TaskHandle Show(bool active = true);
  TaskHandle Hide();
  void ToggleShow();
  /// It changes when the animation is over.
  bool IsShowing() const { return isShowing; }
  /// Whether it was last asked to show.
  bool IsWanted() const { return isWanted; }

  void Awake() override;

 protected:
  virtual FrameTask coAnimateIn(bool active);
  virtual FrameTask coAnimateOut();
  /// All on and below its object, unless a subclass knows better.
  virtual void SetButtonsEnabled(bool enable);
  /// A second for each clip that is playing.
  FrameTask coWaitForClips();

  /// Its own, else the first below it; none when there is none.
  Ref<Animator> animator;

 private:
  FrameTask coChange(FrameTask animation);

  bool isShowing = false, isWanted = false;
  TaskHandle changing;
};

/// Comes and goes by its animator's flag "In".
class GenericHUDElementController : public HUDElementController {
 public:
  static void Describe(ClassTable& table) { HUDElementController::Describe(table); }

 protected:
  FrameTask coAnimateIn(bool active) override;
  FrameTask coAnimateOut() override;

 private:
  FrameTask coSetIn(bool in);
};

/// What drops from the settings button. Its own buttons aren't locked with the view.
class SettingsPanelHUDElementController : public GenericHUDElementController {
 public:
  static void Describe(ClassTable& table);

  /// The one that is; may be missing.
  Ref<BaseButton> button;

 protected:
  void SetButtonsEnabled(bool enable) override;
};

/// Like the generic one without waiting, for the place of a bonus. The buttons below it are locked by their
/// own elements.
class CollectButtonHUDElementController : public HUDElementController {
 public:
  static void Describe(ClassTable& table) { HUDElementController::Describe(table); }

 protected:
  FrameTask coAnimateIn(bool active) override;
  FrameTask coAnimateOut() override;
  void SetButtonsEnabled(bool enable) override;
};

/// A button that shows whether it has something to give; its animator has a trigger for each stage.
class ButtonHUDElementController : public HUDElementController {
 public:
  NAMED_MEMBER_ENUM(Stage, None, Ready, Idle, Outro);
  static void Describe(ClassTable& table) { HUDElementController::Describe(table); }

 protected:
  FrameTask coAnimateIn(bool active) override;
  FrameTask coAnimateOut() override;

 private:
  FrameTask coSetStage(Stage next);

  Stage stage = Stage::None;
};

}  // namespace Velmora
