#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

class HintTextScript;
class WedgeEffectScript;
class WheelCalculationWindowScript;

/// What a wheel game shows beside its wheel: won wedges that fly into a window, hints, a glint. No machine
/// has such a game yet.
class WheelGameEffectsController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }
  static Ref<WheelGameEffectsController> Get();

  struct WedgeShow {
    /// It was won before the page opened.
    bool instant = false;
    /// It flies, and the window rises.
    bool shouldShowAnimation = true;
    /// Its value counts.
    bool shouldAdd = true;
  };
  void CreateWedgeEffect(Ref<SceneObject> wedge, std::string_view gameName, WedgeShow how);
  /// A copy of the effect lies just before the wedge, turned like it, until the page goes.
  static Ref<SceneObject> SpawnPassedEffectOnPassedWedge(Ref<SceneObject> wedge, Ref<SceneObject> effect);
  /// The window's sum becomes this one; then its number may fly to the middle of the screen. Nothing before
  /// the first wedge.
  void SetTextValue(std::int64_t value);
  void PlayTextAnimation();
  /// In the place of the last one.
  void DisplayHintText(std::string text, bool goAway, float width = 1500, float offset = 0);
  /// From the middle of the screen.
  void PlayGlintAnimation(Vector3 offset);
  /// Makes room for the next spin; the window keeps its sum.
  void ClearWheelEffects();

  bool IsClearedWithAll() const override { return true; }

 private:
  Ref<SceneObject> Make(std::string_view name, Vector3 position);
  FrameTask coShowWindow(bool rises);

  Ref<WheelCalculationWindowScript> window;
  Ref<WedgeEffectScript> flyingWedge;
  Ref<HintTextScript> hint;
  TaskHandle showingWindow;
};

}  // namespace Velmora
