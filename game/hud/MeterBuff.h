#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

class Sprite;
class TimeSpan;

/// The bar of double experience, which slides out from under the meter. It is the object
/// "DoubleXP/BarObject", with an "Icon" and the effects "idle" and "activate"; "burst" lies beside it.
class BlackjackXPMeterBuffController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// None before the header bar is built.
  static Ref<BlackjackXPMeterBuffController> Find();

  /// Shows or hides it, as the server's clock says.
  void CheckForDoubleXPBuff();
  // These three do nothing while it slides.
  void ShowBuff(bool activateBuff = true);
  void HideBuff();
  void HideBuffImmediate();
  bool IsBuffShowing() const { return bar && container->IsActive(); }
  Ref<SceneObject> GetBuffIcon() const { return bar ? bar->Find("Icon") : nullptr; }
  void ShowBuffIcon(bool showIcon) { SetActive(GetBuffIcon(), showIcon); }

  void Awake() override;
  void OnEnable() override;

 private:
  /// It is there, and doesn't slide. `who` begins the warning about a meter without it.
  bool CanMove(std::string_view who) const;
  FrameTask coShow(bool activateBuff);
  FrameTask coHide();

  Ref<SceneObject> container, bar;
  Vector3 shownPlace;
  TaskHandle sliding;
};

/// The bar's text: how long double experience lasts. When it has run out, the bar goes.
class DoubleXPRewardTimer : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// "2 Days", "1 Hour", "4:05 Minutes", "Expired!"
  static std::string TextFor(TimeSpan left);

  void Awake() override;
  void Update() override;

 private:
  /// A conversion is waiting or playing.
  bool holdTimer = false;
  TaskHandle expiry;
};

/// On the bar: when the server turns the time that is left into chips, it flies to the middle of the screen
/// and bursts into them.
class DoubleXPConversion : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Darkens the page meanwhile; may be none.
  Ref<Sprite> AlphaMask;

  void ConvertDoubleXPTimer(int chipAmount);
  void Awake() override;

 private:
  FrameTask coConvertDoubleXPTimer(int chipAmount, MeterClaim ending);
  void EndConversion();
};

}  // namespace Velmora
