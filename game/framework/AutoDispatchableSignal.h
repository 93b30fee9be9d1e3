#pragma once
#include <memory>
#include <optional>
#include <tuple>
#include <utility>

#include "game/framework/WorldEvent.h"

namespace Velmora {

/// Like a WorldEvent, for something that one part of the game announces and others await: it has listeners
/// for one time only, and a signal that stands for a lasting state also calls those who come late.
template <class... Arguments>
class AutoDispatchableSignal {
 public:
  AutoDispatchableSignal() = default;
  AutoDispatchableSignal(const AutoDispatchableSignal&) = delete;
  AutoDispatchableSignal& operator=(const AutoDispatchableSignal&) = delete;

  /// A function, or a member function of the owner, as for `Event::Subscribe`.
  template <class Owner, class Function>
  Subscription AddListener(Owner& owner, Function function) const {
    CallAtOnce(owner, function);
    return Get().listeners.Subscribe(owner, std::move(function));
  }
  template <class Owner, class Function>
  Subscription AddOnce(Owner& owner, Function function) const {
    if (CallAtOnce(owner, function)) return {};
    return Get().onceListeners->Subscribe(owner, std::move(function));
  }
  template <class Owner, class Function>
  void RemoveListener(Owner& owner, Function function) const {
    Get().listeners.Unsubscribe(owner, function);
    Get().onceListeners->Unsubscribe(owner, function);
  }
  void RemoveAllListeners() const {
    Get().listeners.Clear();
    Get().onceListeners->Clear();
  }

  /// Calls those who stay, then those who listen once.
  void Dispatch(const Arguments&... arguments) const {
    Get().listeners.Raise(arguments...);
    // Taken out first: a dispatch from inside a listener doesn't call them again.
    const auto once = std::exchange(Get().onceListeners, std::make_unique<Event<Arguments...>>());
    once->Raise(arguments...);
  }

  /// From now on new listeners are called at once with these values, those for one time only then.
  void StartAutoDispatching(const Arguments&... arguments) const { Get().lasting.emplace(arguments...); }
  void StopAutoDispatching() const { Get().lasting.reset(); }

 private:
  struct State {
    Event<Arguments...> listeners;
    std::unique_ptr<Event<Arguments...>> onceListeners = std::make_unique<Event<Arguments...>>();
    std::optional<std::tuple<Arguments...>> lasting;
  };
  State& Get() const { return The<WorldEvents>().Of<State>(this); }

  template <class Owner, class Function>
  bool CallAtOnce(Owner& owner, const Function& function) const {
    if (!Get().lasting) return false;
    Event<Arguments...> now;
    now.Subscribe(owner, function);
    const std::tuple<Arguments...> values = *Get().lasting;  // the listener may end the state
    std::apply([&now](const Arguments&... arguments) { now.Raise(arguments...); }, values);
    return true;
  }
};

}  // namespace Velmora
