#pragma once
// For the sources that hold rows of the server's operations, and only for them: it is heavy.
//
//     ServerCall<Balances> GameServer::GetBalances() const { return balances.Get(); }
//     ServerCall<> GameServer::AcceptTermsOfService() const {
//       return termsOfService.Post({"accept"}).With(Recovery::Token);
//     }
//
// What spends something also says how to find out whether a lost answer was given:
//
//     ServerCall<State> hit = table.Post({roomId, "Hit"}).With(Recovery::Blackjack);
//     return hit.AskFirst<State>(GetRecoveryState(roomId), [before](const std::shared_ptr<State>& now) {
//       return HasMovedOn(before, *now) ? now : nullptr;
//     });
//
// What its answer can't do without is `.MustTell({"Balances"})`; an answer that lacks it is as good as lost,
// but with `.OrNothing()` an empty one is as good as any.
// And what the game asks for by itself is `.With(Handles::Answers)`, so that no refusal ends the session.
//
// The answer is any type that JsonType can read: a model, a std::vector of models, a Decimal. Reading has no
// side effects. A model that brings news for others than the caller, balances or a new level, has a function
// `Announce()`; it is called once, when the whole answer has been read and before anybody else has it.
#include "engine/value/json/ModelTable.h"
#include "game/events/EventManager.h"
#include "game/net/models/Common.h"
#include "game/net/requests/ApiController.h"
#include "game/net/requests/ServerCall.h"

namespace Velmora {

/// How an answer is read and announced by those who don't know its type.
struct AnswerType {
  /// None for answers that nobody reads.
  std::shared_ptr<void> (*read)(const Json& json);
  void (*announce)(void* answer);
  /// The balances that it tells, or none.
  const Balances* (*balances)(const void* answer);
};

/// Wherever a model has them.
template <class T>
const Balances* BalancesIn(const T& answer) {
  if constexpr (std::is_same_v<T, Balances>) {
    return &answer;
  } else if constexpr (requires { answer.commonValue; }) {
    return answer.commonValue ? answer.commonValue->balances.get() : nullptr;
  } else if constexpr (requires { answer.balances.get(); }) {
    return answer.balances.get();
  } else if constexpr (requires { answer.balances.credits; }) {
    return &answer.balances;
  } else if constexpr (requires { answer.balance.credits; }) {
    return &answer.balance;
  } else {
    return nullptr;
  }
}

/// Read as a Model, a subclass of the T that callers see, if both are named.
template <class T, class Model = T>
inline constexpr AnswerType ANSWER_TYPE{
    [](const Json& json) -> std::shared_ptr<void> {
      return std::shared_ptr<T>(std::make_shared<Model>(As<Model>(json)));
    },
    [](void* answer) {
      T& model = *static_cast<T*>(answer);
      if constexpr (requires { model.Announce(); }) {
        model.Announce();
      } else if (const Balances* told = BalancesIn(model)) {
        EventManager::OnBalancesUpdate(std::make_shared<Balances>(*told));
      }
    },
    [](const void* answer) { return BalancesIn(*static_cast<const T*>(answer)); }};
template <>
inline constexpr AnswerType ANSWER_TYPE<void>{nullptr, [](void*) {},
                                              [](const void*) -> const Balances* { return nullptr; }};

template <class T>
ServerCall<T>::ServerCall(Transaction transaction, const AnswerType& answerType)
    : ServerCallBase(std::move(transaction), answerType) {}
template <class T>
ServerCall<T>::ServerCall(Transaction transaction) : ServerCall(std::move(transaction), ANSWER_TYPE<T>) {}

}  // namespace Velmora
