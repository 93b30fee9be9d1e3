#pragma once
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/buttons/SceneObjectButton.h"

namespace Velmora {

/// A button with two sides; each press turns it over. The children "inactive" and "active" show them, each
/// with what a `SceneObjectButton` has. One that is animated gets the flag "on" instead.
class ToggleButton : public SceneObjectButton {
 public:
  static void Describe(ClassTable& table);

  bool isButtonActive = false;
  Ref<SceneObject> inactiveContainer, activeContainer;
  ButtonVisualStates inactiveVisualStates, activeVisualStates;
  /// Before the handlers of the press.
  Event<Ref<ToggleButton>> ButtonToggledEvent;

  void SetButtonActive(bool active, bool fireToggleEvent);

  void OnEnable() override;

 protected:
  void SetupDerivedButton() override;
  void ButtonPressed(bool playSound, bool fireEvent) override;
  virtual void OnButtonActiveChanged() {}

 private:
  void ToggleVisual();
};

/// Of a group's tabs one is active. That one can't be pressed.
class TabButton : public ToggleButton {
 public:
  static void Describe(ClassTable& table);

 protected:
  void OnButtonActiveChanged() override { SetButtonEnabled(!isButtonActive); }
};

/// Keeps exactly one of the tabs below it active.
class TabButtonGroup : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Active at the start.
  Ref<TabButton> selectedButton;

  void SelectButton(std::string_view buttonName, bool fireEvent);
  std::size_t Count() const { return buttons.size(); }
  /// None when no tab has that name.
  Ref<TabButton> Button(std::string_view buttonName) const;

  void Start() override;

 private:
  void TabButtonToggledPressed(Ref<ToggleButton> pressed);
  std::vector<Ref<TabButton>> buttons;
};

/// A scaling button whose fill has one of two colourings. No template uses it yet.
class ScalingToggleButton : public ScalingButton {
 public:
  /// Which side has the colours that the template gives to the fill.
  NAMED_MEMBER_ENUM(ScalingToggleButtonDefaultColorEnum, ActiveIsDefaultColors, InActiveIsDefaultColors,
                    IgnoreDefaultColors);
  static void Describe(ClassTable& table);

  bool isButtonActive = false;
  ScalingToggleButtonDefaultColorEnum defaultColorUseEnum =
      ScalingToggleButtonDefaultColorEnum::IgnoreDefaultColors;
  ColorGradient activeGradientColors{.start = Color::Black(), .end = Color::Black()};
  ColorGradient inActiveGradientColors{.start = Color::Black(), .end = Color::Black()};
  Event<Ref<ScalingToggleButton>> ButtonToggledEvent;

  void SetButtonActive(bool active, bool fireToggleEvent);
  void UpdateToggleButtonVisual();

 protected:
  void SetupDerivedButton() override;
  void ButtonPressed(bool playSound, bool fireEvent) override;
  void ButtonUp(bool playSound, bool fireEvent) override;
};

}  // namespace Velmora
