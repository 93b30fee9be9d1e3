#pragma once
// How the game talks to its server, for those who call. Every operation of the facade answers a call, a value
// that does nothing until it is awaited or given actions:
//
//     const auto state = co_await server->SingleDeckBlackjack_Hit(roomId);     // in a frame task
//     if (!state) co_return;                                                   // state.WhyNot() says why
//     Show(state->allowedMoves);
//
//     server->SingleDeckBlackjack_Hit(roomId).Then(this, &TablePage::OnState, &TablePage::HandleError);
//
// An awaited call answers once, with what came out in the end, after retry and recovery. Of the actions, the
// one for failures runs at every failed attempt, and the one for success may still follow. Both are skipped
// when their owner is gone, and when the session is restarted.
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/Ledger.h"

namespace Velmora {

struct AnswerType;
struct Transaction;

// The statuses of a refusal that mean something of their own.
constexpr int UNAUTHORIZED = 401, FORBIDDEN = 403, FIRST_SERVER_ERROR = 500;

/// Why a server call has no answer.
struct ServerFailure {
  enum class Reason {
    Abandoned,   ///< the session has ended meanwhile
    NotSent,     ///< there was nothing sensible to send
    NoAnswer,    ///< the server can't be reached, or its answer was lost
    Refused,     ///< the server answered with `errorCode`
    Unreadable,  ///< the server has acted, but nobody understands its answer
  };
  Reason reason = Reason::Abandoned;
  std::optional<int> errorCode;
  std::string errorString;
  /// The server's own explanation, if there is one:
  /// `AsOrDefault<CouponError>(Json::ParseOrNone(failure.json))`.
  std::string json;
  /// The server may have done it all the same, unheard: now, or when it was asked before.
  bool mayHaveActed = false;
};

/// What a server call answers: a T that may be kept and passed on, or none.
template <class T = void>
struct ServerAnswer : std::shared_ptr<T> {
  ServerAnswer() = default;
  ServerAnswer(std::shared_ptr<T> answer) : std::shared_ptr<T>(std::move(answer)) {}
  ServerAnswer(ServerFailure failure) : failure(std::move(failure)) {}
  template <class Other>
  explicit ServerAnswer(const ServerAnswer<Other>& other)
      : std::shared_ptr<T>(std::static_pointer_cast<T>(other)), failure(other.WhyNot()) {}

  const ServerFailure& WhyNot() const { return failure; }

 private:
  ServerFailure failure;
};

/// The part of a call that doesn't depend on its answer.
class ServerCallBase {
 public:
  const Transaction& Request() const { return *transaction; }
  /// For `co_await`, which asks this first: it sends the call.
  bool IsOver() const;
  WaitList& Waiters() const { return sent->Waiters(); }

 protected:
  using Success = Callback<const std::shared_ptr<void>&>;
  using Failure = Callback<const ServerFailure&>;

  ServerCallBase(Transaction transaction, const AnswerType& answerType);
  TaskResult<ServerAnswer<>> Perform(Success success, Failure failure) const;
  Transaction& Change();
  void Take(Stake stake);
  static std::shared_ptr<const Transaction> AsQuestion(const Transaction& request);

  std::shared_ptr<Transaction> transaction;
  mutable std::optional<TaskResult<ServerAnswer<>>> sent;
};

/// One operation of the server with its arguments. Without a T the server only says that it is done.
template <class T = void>
class [[nodiscard("Nothing is sent until the call is awaited or given actions")]] ServerCall
    : public ServerCallBase {
 public:
  /// For rows only, with ServerRow.h.
  ServerCall(Transaction transaction);
  ServerCall(Transaction transaction, const AnswerType& answerType);

  /// Sends it. The actions are functions, or member functions of the owner. The first may take the answer, as
  /// T& or as std::shared_ptr<T>, the second the ServerFailure. The handle ends with the call.
  template <class Owner, class OnSuccess, class OnFailure>
  TaskHandle Then(Owner* owner, OnSuccess onSuccess, OnFailure onFailure) const {
    return Perform({*owner,
                    [action = ActionOf(owner, onSuccess)](const std::shared_ptr<void>& answer) {
                      Tell(action, std::static_pointer_cast<T>(answer));
                    }},
                   {*owner, [action = ActionOf(owner, onFailure)](const ServerFailure& failure) {
                      if constexpr (std::is_invocable_v<decltype(action), const ServerFailure&>) {
                        action(failure);
                      } else {
                        action();
                      }
                    }});
  }
  template <class Owner, class OnSuccess>
  TaskHandle Then(Owner* owner, OnSuccess onSuccess) const {
    return Then(owner, onSuccess, [] {});
  }
  /// For who wants to know nothing.
  void Send() const { Perform({}, {}); }

  ServerAnswer<T> Outcome() const { return ServerAnswer<T>(sent->Outcome()); }

  /// For what spends chips: they go with it, and the balance that its answer tells takes their place. They
  /// are back when there is no answer in the end.
  ServerCall& Paying(Stake stake) {
    Take(std::move(stake));
    return *this;
  }

  /// For rows: what the facade itself does with an answer, before the caller has it.
  ServerCall& Note(std::function<void(const std::shared_ptr<T>&)> note) {
    Change().noted = [note](const std::shared_ptr<void>& answer) {
      note(std::static_pointer_cast<T>(answer));
    };
    return *this;
  }
  /// For rows that spend something. When an answer was lost, the server may have acted all the same; so its
  /// state is asked for before the request is sent again. `lostAnswer` makes of the state the answer that was
  /// lost, or none when the server has not acted. It throws when the server has acted, but nobody can say any
  /// more what came of it: then the session is restarted, and shows it.
  template <class State>
  ServerCall& AskFirst(const ServerCall<State>& question,
                       std::function<std::shared_ptr<T>(const std::shared_ptr<State>&)> lostAnswer) {
    Change().question = AsQuestion(question.Request());
    Change().lostAnswer = [lostAnswer](const std::shared_ptr<void>& state) -> std::shared_ptr<void> {
      return lostAnswer(std::static_pointer_cast<State>(state));
    };
    return *this;
  }
  /// For rows that have to know something first: this is only sent when the other has been answered.
  ServerCall& After(const ServerCallBase& preparation) {
    Change().preparation = std::make_shared<const Transaction>(preparation.Request());
    return *this;
  }

 private:
  template <class Owner, class Action>
  static auto ActionOf(Owner* owner, Action action) {
    if constexpr (std::is_member_pointer_v<Action>) {
      return [owner, action](const auto&... arguments) -> decltype((owner->*action)(arguments...)) {
        return (owner->*action)(arguments...);
      };
    } else {
      return action;
    }
  }
  template <class Action>
  static void Tell(const Action& action, const std::shared_ptr<T>& answer) {
    if constexpr (std::is_void_v<T>) {
      action();
    } else if constexpr (std::is_invocable_v<const Action&, const std::shared_ptr<T>&>) {
      action(answer);
    } else if constexpr (std::is_invocable_v<const Action&, T&>) {
      action(*answer);
    } else {
      action();
    }
  }
};

}  // namespace Velmora
