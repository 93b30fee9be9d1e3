/*
 * Keeps the World's one manager for each base class and finds or makes the root object that holds
 * them. GetInstance in the header looks into the slot first and comes to Fill only when that is
 * empty.
 */
#include "game/framework/Manager.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

struct ManagerSlots {
  std::unordered_map<std::uint32_t, Ref<Manager>> ofBase;
};

}  // namespace

void Manager::Describe(ClassTable& table) { Component::Describe(table); }

Ref<SceneObject> Manager::GetManagersContainer() {
  if (const Ref<SceneObject> container = The<Scene>().Root(CONTAINER_NAME)) return container;
  KQLog::LogError("Manager.GetManagersContainer: containerGO was null! This should never happen!");
  return NewObject(CONTAINER_NAME);
}

Ref<Manager>& Manager::SlotOf(const TypeKey& base) { return The<ManagerSlots>().ofBase[base.id]; }

void Manager::Fill(const TypeKey& base, Ref<Manager> manager) {
  Ref<Manager>& slot = SlotOf(base);
  if (slot == manager) return;  // asked for while it woke: filled then
  // Stored before Initialize runs, so that a manager asked for again from there is found in its
  // slot and not initialized twice.
  slot = manager;
  manager->Initialize();
}

}  // namespace Velmora
