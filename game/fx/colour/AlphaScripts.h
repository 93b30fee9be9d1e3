#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"
#include "game/fx/EffectsControllerScriptBase.h"

namespace Velmora {

class Renderer;

// Each of these fades what its own object shows.

/// From `minAlpha` to `maxAlpha` in 1 / `frequency` seconds, and back.
class PingPongSpriteAlpha : public Component {
 public:
  static void Describe(ClassTable& table);

  bool loop = true, playOnStart = true;
  float minAlpha = 0, maxAlpha = 1, frequency = 1;

  /// Without `loop`, until the end of the first round after `frequency` seconds.
  void Play();

  void Start() override;
  void Update() override;

 private:
  bool playing = false;
  double startTime = 0;
  /// 1 is the way up, 2 there and back.
  float phase = 0;
};

/// The same for ever, with a colour of the material.
class PingPongMaterialAlpha : public Component {
 public:
  static void Describe(ClassTable& table);

  float minAlpha = 0, maxAlpha = 1, frequency = 1;
  Color color;

  void Update() override;

 private:
  double time = 0;
};

/// Once, from the alpha that it has.
class AutoFadeIn : public Component {
 public:
  static void Describe(ClassTable& table);

  float TimeToFade = 1, Delay = 0;

  void Start() override;
};

/// Fades its object's sprite out, once, after a delay.
class AutoFadeOut : public Component {
 public:
  static void Describe(ClassTable& table);

  float TimeToFade = 1, Delay = 1;
  bool DestroyWhenFinished = false;

  void Start() override;

 private:
  FrameTask coFadeOut(Ref<Renderer> sprite);
};

/// Comes, stays, goes and is away, in a colour, for its `LifeTime`.
class SpriteCycleScript : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table);

  float FadeTime = 0, ShowingTime = 0, HidingTime = 0, DelayTime = 0;
  Color color;

 protected:
  void controllerUpdate() override;
};

/// A white glow that swells about every two seconds.
class SpriteGlow : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Update() override;
};

/// A beam of light that slowly comes and goes.
class SpotlightFlicker : public Component {
 public:
  static void Describe(ClassTable& table);

  bool leaveLightsOn = false;

  void Update() override;
};

/// Shows or hides all that is drawn on and below its object, at once.
class FadeOut : public Component {
 public:
  static void Describe(ClassTable& table);

  void BringIn() { applyAlphaRecursively(1); }
  void FadeOutForSeconds() { applyAlphaRecursively(0); }
  void applyAlphaRecursively(float alpha);
};

}  // namespace Velmora
