#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class CardSliderPageIndicator;
class Slider;

/// For subclasses whose pages are choices. The game doesn't use it yet.
struct SliderElementModel {
  std::string id;
  bool isSelected = false;
};

/// A dialog of pages that lie side by side, `CARD_OFFSET` apart, in a slider. A swipe or an arrow turns one
/// page. They show only within the sprite "Body/NP-frame"; a row of dots anywhere in it follows them.
class SliderDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  Ref<Slider> slider;
  std::vector<Ref<SceneObject>> cards;
  float CARD_OFFSET = 1750;
  /// Slides in a second.
  float SLIDE_SPEED = 3;
  /// From the middle of the body.
  float ARROW_BUTTON_OFFSET = 920;
  bool shouldCreateLeftRightButtons = true, shouldCreateDialogMask = true;

  /// For subclasses that fill `cards` after the dialog has started.
  void UpdateSlider();
  /// Off, the page stays, and there are no arrows.
  void SetAllowSliding(bool allow);
  virtual void LeftButtonPressed();
  virtual void RightButtonPressed();

  void Awake() override;
  void Start() override;

 protected:
  /// With the way of the finger.
  virtual void OnSliderEndDrag(Vector2 dragOffset);
  /// Slides to the page `cardIndex`.
  void UpdateUI();

  int cardIndex = 0;

 private:
  bool CanSlide() const { return allowSliding && cards.size() > 1; }
  Ref<SceneObject> CreateArrow(std::string_view path, float x);
  void PressArrow(int pageDelta);
  void ReactivateRLButtons();

  Ref<CardSliderPageIndicator> pageIndicator;
  Ref<SceneObject> leftButton, rightButton;
  bool allowSliding = true;
};

}  // namespace Velmora
