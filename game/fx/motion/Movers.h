#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Each time it is enabled, moves its object straight to five places of the world, with pauses between.
class ObjectControlMovementLinear : public Component {
 public:
  static void Describe(ClassTable& table);

  float startDelay = 0;
  Vector3 targetLocation1, targetLocation2, targetLocation3, targetLocation4, targetLocation5;
  float movementDuration1 = 1, movementDuration2 = 1, movementDuration3 = 1, movementDuration4 = 1,
        movementDuration5 = 1;
  float timeBetweenMovement1 = 0, timeBetweenMovement2 = 0, timeBetweenMovement3 = 0,
        timeBetweenMovement4 = 0, timeBetweenLoops = 0;
  bool loop = false, resetLocationOnDisable = true;
  /// The moves go on while the game is paused; the pauses between them don't.
  bool ignorePause = false;

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  FrameTask coMove();

  /// What its template gives as its position counts as a place of the world, as the others do.
  Vector3 startLocationHolder;
  Tween move;
};

/// Lets its object wander along its own y axis, turning by chance, whatever the game does.
class Coas : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Units a second.
  float speed = 10, backingUpSpeed = 10;
  /// Where it may head, in degrees of the world, and how many seconds a turn takes.
  Vector3 minRotation{0, 0, -360}, maxRotation{0, 0, 360};
  float minRotationDuration = 1, maxRotationDuration = 3;
  float bumperWaitTime = 1, backingUpTime = 0.5f;
  bool BounceLeftOrRightOnCollision = true;

  /// It swerves, stands still, backs up, and wanders on.
  void PushDirection();

  void OnEnable() override;
  void Update() override;

 private:
  FrameTask coTurn();
  FrameTask coBePushed();

  /// What it walks after, as seen from itself.
  Vector3 carrot;
  TaskHandle turning, pushed;
};

}  // namespace Velmora
