#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/tasks/Event.h"
#include "game/framework/ioc/InjectionBinder.h"

namespace Velmora {

/// What a module hangs on a signal or on a class of views. Without an action it takes off all that was hung
/// there before.
template <class... Arguments>
struct ActionBinding {
  std::string_view type;
  std::function<void(Arguments...)> action;
};
using CommandBinding = ActionBinding<InjectionBinder&, const TaskHost&>;
using MediationBinding = ActionBinding<Ref<Component>>;

/// A part of a context: the services that belong together, and what happens with them when the context
/// starts and ends.
class ContextBindingModule {
 public:
  virtual ~ContextBindingModule() = default;

 protected:
  /// Says what is bound. No service can be had yet.
  virtual void OnBind() = 0;
  /// The services of all modules can be had.
  virtual void OnPostBind() {}
  virtual void OnLaunch() {}
  virtual void OnRemove() {}

  /// The types under which the service is had.
  template <class... Types>
  BindingWords<Types...> Bind() {
    return BindingWords<Types...>(Record());
  }
  template <class T>
  void Unbind(std::string_view name = {}) {
    Bind<T>().ToName(name);
    injections.back()->isUnbinding = true;
  }
  /// Whenever the signal, an Event that every service can have, is raised, a new command executes it.
  template <class Signal, class Command>
  void BindCommand() {
    const auto bind = [](InjectionBinder& binder, const TaskHost& context) {
      if (!binder.TryGetInstance<Signal>()) binder.Bind<Signal>().template To<Signal>().ToSingleton();
      binder.GetInstance<Signal>()->Subscribe(context, [&binder](const auto&... arguments) {
        MakeService<Command>(binder)->Execute(arguments...);
      });
    };
    commands.push_back({FullNameOf<Signal>(), bind});
  }
  template <class Signal>
  void UnbindCommand() {
    commands.push_back({FullNameOf<Signal>()});
  }
  /// Every view of that class gets the mediator, a component, beside it.
  template <class View, class Mediator>
  void BindMediator() {
    const auto mediate = [](Ref<Component> view) {
      if (view.As<View>()) view->Object()->template Add<Mediator>();
    };
    mediators.push_back({FullNameOf<View>(), mediate});
  }
  template <class View>
  void UnbindMediator() {
    mediators.push_back({FullNameOf<View>()});
  }

  /// From the post-binding on.
  template <class T>
  std::shared_ptr<T> GetInstance(std::string_view name = {}) const {
    if (!binder) throw std::logic_error("Cannot GetInstance before Binding.");
    return binder->GetInstance<T>(name);
  }

 private:
  friend class ModularContextView;
  std::shared_ptr<InjectionBinding> Record() {
    return injections.emplace_back(std::make_shared<InjectionBinding>());
  }

  std::vector<std::shared_ptr<InjectionBinding>> injections;
  std::vector<CommandBinding> commands;
  std::vector<MediationBinding> mediators;
  const InjectionBinder* binder = nullptr;
};

}  // namespace Velmora
