#pragma once
#include <memory>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/framework/ioc/ContextBindingModule.h"

namespace Velmora {

/// Raised when the context ends, while its services are still there.
struct ContextDestroyedSignal : Event<> {};

/// A context: the services that its modules bind, alive as long as this component. A context below another's
/// object also has that one's services.
class ModularContextView : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Before the start only.
  void AddBindingModule(std::unique_ptr<ContextBindingModule> module);
  template <class T>
  void AddValueBinding(std::shared_ptr<T> value) {
    binder.Bind<T>().SetValue(std::move(value));
  }
  /// All modules bind, then all that they have bound can be had, then all do what they have to do after it.
  void StartContext(bool autoLaunch);
  void LaunchContext();
  bool IsContextStarted() const { return isStarted; }
  bool IsContextLaunched() const { return isLaunched; }

  const InjectionBinder& Services() const { return binder; }
  /// Gives a component the mediators that are bound to its class; at the start, if that is still to come.
  void AddView(Ref<Component> view);

  void OnDestroy() override;

 private:
  void FindParentContext();
  void MapBindings(const ContextBindingModule& module);

  InjectionBinder binder;
  std::vector<std::unique_ptr<ContextBindingModule>> modules;
  std::vector<CommandBinding> commands;
  std::vector<MediationBinding> mediators;
  std::vector<Ref<Component>> earlyViews;
  bool isStarted = false, isBound = false, isLaunched = false;
};

}  // namespace Velmora
