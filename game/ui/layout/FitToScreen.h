#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BoxCollider;

/// Keeps its object so large that it covers the screen from where it stands, whatever the screen's shape. A
/// page's background does it by starting from the template "ui/Backdrop".
class FitToScreen : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Heeds how large the object's pictures are; off, they are taken to be 2 units wide and high.
  bool fitTexture = false;
  bool fitX = true, fitY = true;
  float scaleFactor = 1;
  /// With `fitTexture`: half of the size that counts instead of the pictures'. 0: the pictures are taken to
  /// be 2 units.
  bool useOverrideBounds = false;
  float overrideWidth = 0, overrideHeight = 0;
  /// With both axes fitted, the larger of both scales serves for both.
  bool fixedScaleByHeight = false;
  /// The same, and with one axis fitted, its scale serves for both.
  bool keepRatio = false;
  /// What is large enough stays as it was drawn.
  bool neverShrinks = false;

  /// Measures the pictures below it anew.
  void Readjust();

  void Awake() override;
  void LateUpdate() override;

 private:
  void Fit();
  std::optional<Vector2> Reach();

  std::optional<Vector2> measured;
};

/// Its collider covers the whole screen, to keep touches from what lies behind. No template uses it yet.
class FitBoxColliderToScreen : public Component {
 public:
  static void Describe(ClassTable& table);
  bool fitX = true, fitY = true;

  void Awake() override;
  void LateUpdate() override;
};

/// Shows or hides its object on some screens only. What isn't set isn't asked; exactly one action counts, and
/// where the conditions don't hold its opposite is done.
class ReactBasedOnScreenCondition : public Component {
 public:
  static void Describe(ClassTable& table);

  bool Action_SetActive = false, Action_SetInactive = false;
  /// A hole or round corner takes a part of the screen.
  bool Condition_SafeArea_Smaller_Then_Device = false;
  /// Width by height.
  float Condition_ScreenRatio_Greater_Equal_Than = -1, Condition_ScreenRatio_Less_Equal_Than = -1;
  /// In pixels.
  int Condition_Screen_Width_Greater_Equal_Than = -1, Condition_Screen_Height_Greater_Equal_Than = -1;

  void Awake() override;
  void OnEnable() override;

 private:
  void React();
  bool IsMet() const;
};

}  // namespace Velmora
