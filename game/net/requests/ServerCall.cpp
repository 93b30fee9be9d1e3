/*
 * Keeps the description of a call and sends it through the NetworkManager. Copies of a call share
 * one Transaction until one of them is changed, and Perform passes on that same object. IsOver has
 * to come before Waiters and Outcome, which read the result it stores in sent.
 */
#include "game/net/requests/ServerCall.h"

#include "game/net/NetworkManager.h"
#include "game/net/requests/Transaction.h"

namespace Velmora {

ServerCallBase::ServerCallBase(Transaction description, const AnswerType& answerType)
    : transaction(std::make_shared<Transaction>(std::move(description))) {
  transaction->answerType = &answerType;
}

Transaction& ServerCallBase::Change() {
  // Another call or a request under way may hold the same description. It must not change under
  // them, so this call gets its own copy first.
  if (transaction.use_count() > 1) transaction = std::make_shared<Transaction>(*transaction);
  return *transaction;
}

void ServerCallBase::Take(Stake stake) { Change().stake = std::make_shared<Stake>(std::move(stake)); }

std::shared_ptr<const Transaction> ServerCallBase::AsQuestion(const Transaction& request) {
  const auto question = std::make_shared<Transaction>(request);
  question->isQuestion = true;
  // The server may then tell again what was news in that answer. Whether it does is left to it.
  question->request.headers.Set("X-Lost-Answer", "true");
  return question;
}

TaskResult<ServerAnswer<>> ServerCallBase::Perform(Success success, Failure failure) const {
  const auto network = NetworkManager::GetInstance();
  return network->StartTask(network->PerformRequest(transaction, std::move(success), std::move(failure)));
}

bool ServerCallBase::IsOver() const {
  // An awaited call is asked more than once, but only the first time sends it.
  if (!sent) sent = Perform({}, {});
  return sent->IsOver();
}

}  // namespace Velmora
