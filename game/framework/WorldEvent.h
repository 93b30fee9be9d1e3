#pragma once
#include <memory>
#include <unordered_map>
#include <utility>

#include "engine/tasks/Event.h"
#include "engine/world/World.h"

namespace Velmora {

/// The handlers of all events that are named like static members, for one World.
class WorldEvents {
 public:
  template <class Handlers>
  Handlers& Of(const void* name) {
    std::shared_ptr<void>& found = handlers[name];
    if (!found) found = std::make_shared<Handlers>();
    return *static_cast<Handlers*>(found.get());
  }

 private:
  std::unordered_map<const void*, std::shared_ptr<void>> handlers;
};

/// An event that is reached by its name from anywhere, while its handlers live and end with the World:
///
///     static inline const WorldEvent<Ref<Dialog>> DialogClosed;
template <class... Arguments>
class WorldEvent {
 public:
  WorldEvent() = default;
  WorldEvent(const WorldEvent&) = delete;
  WorldEvent& operator=(const WorldEvent&) = delete;

  /// As `Event::Subscribe`: a function, or a member function of the owner.
  template <class Owner, class Function>
  Subscription Subscribe(Owner& owner, Function function) const {
    return Get().Subscribe(owner, std::move(function));
  }
  template <class Owner, class Function>
  void Unsubscribe(Owner& owner, Function function) const {
    Get().Unsubscribe(owner, function);
  }
  bool HasSubscribers() const { return Get().HasSubscribers(); }
  void Clear() const { Get().Clear(); }
  void Raise(const Arguments&... arguments) const { Get().Raise(arguments...); }

 private:
  Event<Arguments...>& Get() const { return The<WorldEvents>().Of<Event<Arguments...>>(this); }
};

/// Raises a WorldEvent when it is called like a function.
template <class... Arguments>
class Raiser {
 public:
  constexpr explicit Raiser(const WorldEvent<Arguments...>& event) : event(event) {}
  void operator()(const Arguments&... arguments) const { event.Raise(arguments...); }

 private:
  const WorldEvent<Arguments...>& event;
};

}  // namespace Velmora

/// Declares, inside a class, the event `Name` with what it tells, and `OnName(...)`, which raises it.
#define HUB_EVENT(Name, ...)                                   \
  static inline const ::Velmora::WorldEvent<__VA_ARGS__> Name; \
  static constexpr ::Velmora::Raiser<__VA_ARGS__> On##Name { Name }
