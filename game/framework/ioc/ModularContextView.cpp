/*
 * Starts a context, gives views their mediators and ends it. StartContext lets the modules record
 * their bindings, puts these into the binder in the modules' order, hangs up the commands and then
 * serves the views that came too early. Modules must be added before the start, and start and
 * launch can each happen only once.
 */
#include "game/framework/ioc/ModularContextView.h"

#include <fmt/format.h>
#include <stdexcept>

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// So far above a context its parent may stand.
constexpr int MOST_LEVELS = 100;

struct FirstContext {
  Ref<ModularContextView> view;
};

void CheckValue(const InjectionBinding& binding) {
  if (binding.make || binding.isUnbinding) return;
  throw std::logic_error(
      fmt::format("Cannot Get Bindings because a binding has no value: binding keys[{}] name[{}]",
                  fmt::join(binding.types, " "), binding.name));
}

template <class Binding>
void TakeOver(const std::vector<Binding>& recorded, std::vector<Binding>& bound) {
  for (const Binding& binding : recorded) {
    if (binding.action) {
      bound.push_back(binding);
    } else {
      // Takes off only what came before: with A, an unbinding and B recorded in this order for one
      // type, B alone stays.
      std::erase_if(bound, [&](const Binding& earlier) { return earlier.type == binding.type; });
    }
  }
}

}  // namespace

void ModularContextView::Describe(ClassTable& table) { Component::Describe(table); }

void ModularContextView::AddBindingModule(std::unique_ptr<ContextBindingModule> module) {
  if (isStarted) throw std::logic_error("Cannot add module after starting Context");
  modules.push_back(std::move(module));
}

void ModularContextView::StartContext(bool autoLaunch) {
  if (std::exchange(isStarted, true)) throw std::logic_error("Cannot start context twice");
  FindParentContext();
  binder.Bind<ContextDestroyedSignal>().To<ContextDestroyedSignal>().ToSingleton();

  for (const auto& module : modules) module->OnBind();
  for (const auto& module : modules) MapBindings(*module);
  // Only after all modules are mapped, so that a later module can still take off an earlier one's
  // command, and before OnPostBind, so that signals raised there find their commands.
  for (const CommandBinding& command : commands) command.action(binder, *this);
  for (const auto& module : modules) module->binder = &binder;
  for (const auto& module : modules) module->OnPostBind();
  isBound = true;
  // isBound must be true by now, or AddView would put each view back into earlyViews.
  for (const Ref<Component>& view : std::exchange(earlyViews, {})) AddView(view);
  if (autoLaunch) LaunchContext();
}

void ModularContextView::LaunchContext() {
  if (std::exchange(isLaunched, true)) throw std::logic_error("Cannot launch context twice");
  for (const auto& module : modules) module->OnLaunch();
}

void ModularContextView::FindParentContext() {
  Ref<ModularContextView>& first = The<FirstContext>().view;
  if (!first) first = this;
  if (first == Ref<ModularContextView>(this)) return;
  Ref<ModularContextView> parent;
  Ref<SceneObject> above = Object()->Parent();
  for (int level = 0; above && !parent && level < MOST_LEVELS; ++level, above = above->Parent())
    parent = above->Get<ModularContextView>();
  if (!parent) throw std::logic_error(Object()->name + " context couldn't find parent context");
  binder.parent = &parent->binder;
}

void ModularContextView::MapBindings(const ContextBindingModule& module) {
  // All are checked before one is applied, so a module with a bad binding leaves none of its own
  // in the binder.
  for (const auto& binding : module.injections) CheckValue(*binding);
  for (const auto& binding : module.injections) binder.Apply(binding);
  TakeOver(module.commands, commands);
  TakeOver(module.mediators, mediators);
}

void ModularContextView::AddView(Ref<Component> view) {
  if (!isBound) return earlyViews.push_back(view);
  if (!view) return;
  for (const MediationBinding& mediator : mediators) mediator.action(view);
}

void ModularContextView::OnDestroy() {
  Component::OnDestroy();
  // Still false when the start never came or threw before all modules were through OnPostBind;
  // then no OnRemove is called either.
  if (!isBound) return;
  binder.GetInstance<ContextDestroyedSignal>()->Raise();
  for (const auto& module : modules) module->OnRemove();
}

}  // namespace Velmora
