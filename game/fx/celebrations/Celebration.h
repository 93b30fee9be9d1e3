#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class RichText;

NAMED_ENUM(CelebrationType, Small, Medium, Large, Super);

/// Base of pop-ups with a won amount that are built, played and closed by their caller.
class Celebration : public Component {
 public:
  static void Describe(ClassTable& table);

  CelebrationType celebrationType = CelebrationType::Small;
  Ref<RichText> winMessageMesh, winAmountMesh;

  TaskHandle BuildCelebration() { return StartTask(BuildCelebrationHelper()); }
  TaskHandle PlayCelebration() { return StartTask(AnimateCelebration()); }
  void SetWinAmount(std::int64_t amount);
  virtual void CloseCelebration() { Destroy(Object()); }

 protected:
  virtual FrameTask BuildCelebrationHelper() { co_await NextFrame(); }
  virtual FrameTask AnimateCelebration() { co_await NextFrame(); }
};

/// One whose core springs open.
class LargeCelebration : public Celebration {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> scalingCore;

 protected:
  FrameTask BuildCelebrationHelper() override;
  FrameTask AnimateCelebration() override;
};

/// Base of a celebration's parts that take a while to end.
class CelebrationEffect : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  virtual FrameTask EndEffect() { co_await NextFrame(); }
};

}  // namespace Velmora
