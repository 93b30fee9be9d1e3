#pragma once
#include "engine/tasks/FrameTask.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Single icons that swing to their meter and let it pulse. They carry no amount.
class ResourceFlyOffManager : public Manager {
 public:
  NAMED_MEMBER_ENUM(ResourceFlyOffType, Chip, Loyalty);
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<ResourceFlyOffManager> GetInstance() { return Manager::GetInstance<ResourceFlyOffManager>(); }

  void CreateResourceFlyOff(Ref<SceneObject> start, ResourceFlyOffType type);
  /// Twenty a second.
  FrameTask ResourceFlyoffMultiples(Ref<SceneObject> start, ResourceFlyOffType type, int count);
};

}  // namespace Velmora
