#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// While it is enabled, sends out copies of whole objects as its children. All between a `min` and a `max` is
/// drawn by chance for each.
class ObjectSpawnerBase : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Each is a copy of one of these, with copies of all of those on it.
  std::vector<Ref<SceneObject>> objectsToSpawn, particleSystemsAttachedToObjects;
  float spawnDelay = 0, systemDuration = 1;
  bool loop = false;
  /// Half the size of the box in which they begin.
  Vector3 shape;
  float minSize = 1, maxSize = 1, minLifeTime = 1, maxLifeTime = 1;
  float fadeInTime = 0, fadeOutTime = 0;
  Vector3 minStartRotation, maxStartRotation;
  // As a `Body` has them.
  Vector3 minDirectionVelocity, maxDirectionVelocity, minRotationVelocity, maxRotationVelocity;
  float minDragAmount = 0, maxDragAmount = 0;
  bool useGravity = false;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual FrameTask coSpawn() = 0;
  FrameTask coDelay();
  void Spawn();

  /// On the way to what comes next, in seconds; it goes on from there when it was switched off meanwhile.
  float timeIncrement = 0;
};

/// One after the other, one in a frame at most.
class ObjectSpawner : public ObjectSpawnerBase {
 public:
  static void Describe(ClassTable& table);

  ObjectSpawner() { loop = true; }

  /// A second.
  float rate = 1;

 protected:
  FrameTask coSpawn() override;
};

/// Many at once, up to five times in each `systemDuration`.
class ObjectSpawnerBurst : public ObjectSpawnerBase {
 public:
  static void Describe(ClassTable& table);

  /// To be used from the first on, without gaps.
  int burstAmount01 = 1, burstAmount02 = 0, burstAmount03 = 0, burstAmount04 = 0, burstAmount05 = 0;
  float burstActivationTime01 = 0, burstActivationTime02 = 0, burstActivationTime03 = 0,
        burstActivationTime04 = 0, burstActivationTime05 = 0;

 protected:
  FrameTask coSpawn() override;

 private:
  FrameTask coBurst(int amount, float afterSeconds);
};

}  // namespace Velmora
