#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Keeps its object at another's place.
class FollowTransform : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> transformToFollow;
  Vector3 followOffest;

  void Update() override;
};

/// Turns its object's forward axis to a target.
class SmoothLookAt : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> target;
  /// The part of the turn that it makes in a second, while that is small.
  float damping = 16;
  /// Off: at once, and with its back.
  bool smooth = true;

  void Update() override;
};

/// Keeps its object turned as the main camera is.
class CameraFacingObject : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void LateUpdate() override;
};

/// On a flat camera: trails after what flies, within limits.
class SmoothFollowProjectile : public Component {
 public:
  static void Describe(ClassTable& table);

  enum class CameraFollowState { Idle, FollowCurrentTarget, TransitionToNextTarget };

  float smoothTime = 0.1f;
  float minX = 3, minY = 3, maxX = 3, maxY = 3;
  CameraFollowState currentState = CameraFollowState::Idle;

  /// It goes there, and waits.
  void RegisterObjectToFollow(Ref<SceneObject> object);
  void BeginFollowing() { currentState = CameraFollowState::FollowCurrentTarget; }

  void Start() override;
  void Update() override;

 private:
  /// A step of a spring that doesn't swing over.
  Vector2 Approach(Vector2 from, Vector2 to);

  Ref<SceneObject> currentTarget;
  Vector2 velocity;
};

}  // namespace Velmora
