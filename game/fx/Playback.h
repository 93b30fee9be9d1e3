#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Keeps what is on and below its object going while the game is paused.
class UnpausableEffect : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Plays all particle systems on and below its object.
  void AppendToChildren();

  void Awake() override;
};

/// The same, for the clips of its object's animator.
class UnpausableAnimation : public UnpausableEffect {
 public:
  static void Describe(ClassTable& table);
  void PlayAnimation(std::string clipName);
};

/// Each time it is enabled, switches objects on or off one after the other, with pauses drawn by chance.
class ActivationSwitch : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<SceneObject>> switchActivityOnThese;
  // In seconds of play.
  float minStartDelay = 0, maxStartDelay = 0;
  float minDelayBetweenSwitch = 0, maxDelayBetweenSwitch = 0;
  /// Exactly one of them.
  bool activate = true, deactivate = false;

  void OnEnable() override;

 private:
  FrameTask coSwitch();
};

/// Keeps an object switched on, from so many seconds after its own start.
class DelayedActivation : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> activateThis;
  float delay = 2;

  void Update() override;

 private:
  float delaytime = 0;
};

/// Gives what its object shows a sorting order.
class EffectsLayering : public Component {
 public:
  static void Describe(ClassTable& table);

  int sortingLayer = 0;

  void Start() override;
};

}  // namespace Velmora
