#pragma once
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Base of the components of which the scene holds one, below its root object "Managers", for the whole run:
///
///     class CameraManager : public Manager {
///      public:
///       static Ref<CameraManager> GetInstance() { return Manager::GetInstance<CameraManager>(); }
///
/// A subclass that answers for its base, placed in the scene or asked for first, names both:
/// `Manager::GetInstance<BlackjackEventManager, EventManager>()`.
class Manager : public Component {
 public:
  static constexpr std::string_view CONTAINER_NAME = "Managers";
  static void Describe(ClassTable& table);

  static Ref<SceneObject> GetManagersContainer();

  /// Called once, when somebody first asks for the manager; not when the scene loads.
  virtual void Initialize() {}

 protected:
  template <class TManager, class TBaseManager = TManager>
  static Ref<TManager> GetInstance() {
    Ref<Manager>& slot = SlotOf(KeyOf<TBaseManager>());
    if (slot) return slot.template As<TManager>();

    const std::string_view name = WithoutNamespace(FullNameOf<TBaseManager>());
    const Ref<SceneObject> container = GetManagersContainer();
    Ref<TBaseManager> found = container->Get<TBaseManager>();
    if (!found) found = container->Find<TBaseManager>(name);
    if (!found) found = NewObject(name, container)->Add<TManager>();
    Fill(KeyOf<TBaseManager>(), found);
    return found.template As<TManager>();
  }

 private:
  /// The World's instance for this base class, none before it is first asked for.
  static Ref<Manager>& SlotOf(const TypeKey& base);
  static void Fill(const TypeKey& base, Ref<Manager> manager);
};

}  // namespace Velmora
