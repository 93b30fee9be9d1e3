#pragma once
#include <array>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/tasks/TaskHost.h"

namespace Velmora {

template <class T>
class Task;

/// One handler of an event, whatever it is called with.
struct EventHandler {
  /// Object and member function, for a handler that is one.
  struct Identity {
    const void* object = nullptr;
    std::array<unsigned char, 2 * sizeof(void*)> function{};
    bool operator==(const Identity&) const = default;
  };

  virtual ~EventHandler() = default;
  std::weak_ptr<const void> owner;
  Identity identity;
  /// On the clock of `Now`; a raise that began before still reaches the handler.
  std::uint64_t endedAt = UINT64_MAX;

  bool IsSubscribed() const { return endedAt == UINT64_MAX && !owner.expired(); }
  bool IsCalledBy(std::uint64_t raise) const { return endedAt > raise && !owner.expired(); }
  void End() {
    if (IsSubscribed()) endedAt = Now();
  }
  /// Counts the raises and the ends of handlers, of all events together.
  static std::uint64_t Now();
};

/// One handler's place in an event. Only who wants to end it before its owner ends keeps it.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::weak_ptr<EventHandler> handler) : handler(std::move(handler)) {}
  /// From the next raise on the handler isn't called any more.
  void End() {
    if (const auto held = handler.lock()) held->End();
  }

 private:
  friend class ScopedSubscription;
  std::weak_ptr<EventHandler> handler;
};

/// Ends a subscription with the block that it stands in, at once: its handler may use the block's locals.
class [[nodiscard]] ScopedSubscription {
 public:
  ScopedSubscription(Subscription subscription) : subscription(std::move(subscription)) {}
  ~ScopedSubscription() {
    if (const auto held = subscription.handler.lock()) held->owner.reset();
  }
  ScopedSubscription(const ScopedSubscription&) = delete;
  ScopedSubscription& operator=(const ScopedSubscription&) = delete;

 private:
  Subscription subscription;
};

/// The part of an event that doesn't depend on what its handlers are called with.
class EventBase {
 public:
  EventBase() = default;
  EventBase(const EventBase&) = delete;
  EventBase& operator=(const EventBase&) = delete;

  bool HasSubscribers() const;
  /// Ends all subscriptions.
  void Clear();

 protected:
  using Handlers = std::vector<std::shared_ptr<EventHandler>>;
  Subscription Add(const TaskHost& owner, std::shared_ptr<EventHandler> handler);
  void End(const EventHandler::Identity& identity);
  static void LogFailure();

  /// Shared with the raises under way, and replaced instead of changed while there are any.
  std::shared_ptr<Handlers> handlers;
};

/// Something that happens again and again, and those who want to hear of it:
///
///     DialogClosed.Subscribe(*this, [this](Ref<Dialog> dialog) { ... });
///     DialogClosed.Subscribe(*this, &Lobby::OnDialogClosed);
///
/// Handlers are called in the order of subscription, as the list was when the raise began. One whose owner
/// has ended is not called any more; one that throws is logged, and the others run.
template <class... Arguments>
class Event : public EventBase {
 public:
  /// The handler may leave out the arguments.
  template <class Function>
    requires(!std::is_member_pointer_v<Function>)
  Subscription Subscribe(const TaskHost& owner, Function function) {
    return Add(owner, MakeHandler(std::move(function)));
  }

  template <class Object, class Class, class Function>
  Subscription Subscribe(Object& owner, Function Class::* function) {
    const std::shared_ptr<Handler> handler = MakeHandler(
        [&owner, function](const auto&... arguments) -> decltype((owner.*function)(arguments...)) {
          return (owner.*function)(arguments...);
        });
    handler->identity = Identify(owner, function);
    return Add(owner, handler);
  }
  /// Ends the last such subscription; none is no error.
  template <class Object, class Class, class Function>
  void Unsubscribe(Object& owner, Function Class::* function) {
    End(Identify(owner, function));
  }

  void Raise(const Arguments&... arguments) const {
    if (!handlers) return;
    const std::shared_ptr<const Handlers> present = handlers;
    const std::uint64_t now = EventHandler::Now();
    for (const std::shared_ptr<EventHandler>& handler : *present) {
      if (!handler->IsCalledBy(now)) continue;
      try {
        static_cast<const Handler&>(*handler).call(arguments...);
      } catch (...) {
        LogFailure();
      }
    }
  }

 private:
  struct Handler : EventHandler {
    std::function<void(const Arguments&...)> call;
  };

  template <class Function>
  static std::shared_ptr<Handler> MakeHandler(Function function) {
    const auto handler = std::make_shared<Handler>();
    if constexpr (std::is_invocable_v<Function, const Arguments&...>) {
      CheckResult<std::invoke_result_t<Function, const Arguments&...>>();
      handler->call = std::move(function);
    } else {
      CheckResult<std::invoke_result_t<Function>>();
      handler->call = [function = std::move(function)](const Arguments&...) mutable { function(); };
    }
    return handler;
  }

  template <class Result>
  static void CheckResult() {
    static_assert(!IS_TASK<Result>, "Nobody would play this task: subscribe a function that starts it");
  }
  template <class>
  static constexpr bool IS_TASK = false;
  template <class T>
  static constexpr bool IS_TASK<Task<T>> = true;

  template <class Function>
  static EventHandler::Identity Identify(const TaskHost& owner, Function function) {
    EventHandler::Identity identity{&owner};
    static_assert(sizeof(function) == sizeof(identity.function));
    std::memcpy(identity.function.data(), &function, sizeof(function));
    return identity;
  }
};

}  // namespace Velmora
