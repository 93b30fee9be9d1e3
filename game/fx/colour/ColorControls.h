#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"

namespace Velmora {

/// Each time it is enabled: waits, tints what an object shows to one colour, pauses, and tints it to another.
class Sprite2DSpriteColorControl : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> imageToAnimate;
  Color targetColor1, targetColor2;
  float startDelay = 0, animDuration1 = 1, timeBetweenAnims = 0, animDuration2 = 1;
  /// When it is disabled.
  bool resetImageColorAfterwards = true;
  /// The tints go on while the game is paused; the pause between them doesn't.
  bool ignorePause = false;

  void OnEnable() override;
  void OnDisable() override;

 private:
  FrameTask coTint();
  Tween TintTo(Color color, float seconds);

  Ref<Renderer> element;
  Color startColor;
  Tween tint;
};

/// The same, under the name that templates use for a sliced sprite.
class Sprite2DSlicedSpriteColorControl : public Sprite2DSpriteColorControl {
 public:
  static void Describe(ClassTable& table) { Sprite2DSpriteColorControl::Describe(table); }
};

/// Templates may call its object `TextToAnimate`.
class Sprite2DTextMeshColorControl : public Sprite2DSpriteColorControl {
 public:
  static void Describe(ClassTable& table);
};

/// Fades all sprites and texts on and below its object, each time from one end to the other.
class Sprite2DFade : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Looks anew for those that are switched on; it does so by itself when it starts.
  void GetAlphableComponents();
  void FadeInTo1(float time) { Fade(1, time); }
  void FadeOutTo0(float time) { Fade(0, time); }

  void Start() override;

 private:
  void Fade(float alpha, float seconds);
  void SetAlpha(float alpha);

  std::vector<Ref<Renderer>> elements;
  float currentAlpha = 1;
};

}  // namespace Velmora
