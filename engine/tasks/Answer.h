#pragma once
#include <exception>
#include <memory>
#include <utility>

#include "engine/tasks/TaskRules.h"
#include "engine/tasks/WaitList.h"

namespace Velmora {

/// Turns a callback into something to wait for:
///
///     Answer<Ref<Asset>> answer;
///     GetAsset(path, answer.Callback());
///     const Ref<Asset> asset = co_await answer;
///
/// It is "none" when everyone has dropped the callback without calling it, so nobody waits for ever. Copies
/// are the same answer. Without a type it only tells whether the callback was called.
template <class T = bool>
class Answer {
  static_assert(CanSayNone<T>,
                "An answer may never come, so it must be able to say \"none\": std::optional, Ref ...");

  struct Sender;
  struct State {
    WaitList waiters;
    T value{};
    std::exception_ptr error;
    bool over = false;
    /// None as long as nobody has asked for a callback, and when all have been dropped.
    std::weak_ptr<const Sender> sender;

    void End() {
      over = true;
      waiters.Wake();
    }
  };
  struct Sender {
    const std::shared_ptr<State> state;
    explicit Sender(std::shared_ptr<State> state) : state(std::move(state)) {}
    ~Sender() { state->End(); }
  };

 public:
  /// The first call counts.
  class Giver {
   public:
    void operator()() const
      requires std::same_as<T, bool>
    {
      (*this)(true);
    }
    template <class Value>
      requires std::constructible_from<T, Value>
    void operator()(Value&& value) const {
      if (sender->state->over) return;
      sender->state->value = T(std::forward<Value>(value));
      sender->state->End();
    }
    /// Whoever waits gets the error thrown at the waiting line.
    void Fail(std::exception_ptr error) const {
      if (sender->state->over) return;
      sender->state->error = std::move(error);
      sender->state->End();
    }

   private:
    friend class Answer;
    explicit Giver(std::shared_ptr<const Sender> sender) : sender(std::move(sender)) {}
    std::shared_ptr<const Sender> sender;
  };

  /// For the main thread; `FromAnyThread` of MainThreadQueue.h makes one for others.
  Giver Callback() {
    std::shared_ptr<const Sender> shared = state->sender.lock();
    if (!shared) state->sender = shared = std::make_shared<const Sender>(state);
    return Giver(std::move(shared));
  }

  bool IsOver() const { return state->over || state->sender.expired(); }
  WaitList& Waiters() const { return state->waiters; }
  T Outcome() const {
    if (state->error) std::rethrow_exception(state->error);
    if constexpr (std::copy_constructible<T>) {
      return state->value;
    } else {
      return std::move(state->value);
    }
  }

 private:
  std::shared_ptr<State> state = std::make_shared<State>();
};

}  // namespace Velmora
