/*
 * Sends a table's requests to the server and keeps the last accepted answer in `state`. Moves and
 * the plain question of how the table stands share one path: `coAsk` has `CallFor` pick the call
 * for the table's own endpoint, and `TakeAnswer` checks what comes back, stores it and runs
 * `ProcessState`. Bonus games and the acknowledgement of a swing leave `state` alone and report
 * their result directly. Chips waiting in `stake` are moved into the request that pays them.
 */
#include "game/table/BJSubviewNetworkHandler.h"

#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/games/BonusGames.h"
#include "game/player/BlackjackGameManager.h"

namespace Velmora {
namespace {

/// In place of a move: only asks how the table stands.
constexpr GameActions NO_MOVE = GameActions::None;

}  // namespace

template <class TState>
ServerCall<TState> BJSubviewNetworkHandler::CallFor(const BlackjackController<TState>& endpoint,
                                                    GameActions move) const {
  switch (move) {
    case GameActions::Deal:
      return endpoint.Deal(roomId, wager, sideBets, GameState::AllowedActiveSeatCount());
    case GameActions::Hit:
      return endpoint.Hit(roomId);
    case GameActions::Stand:
      return endpoint.Stand(roomId);
    case GameActions::DoubleDown:
      return endpoint.DoubleDown(roomId);
    case GameActions::Split:
      return endpoint.Split(roomId);
    case GameActions::Insurance:
      return endpoint.Insurance(roomId, insureList);
    // `NO_MOVE` ends up here, as does a move without a case of its own: both merely ask for the
    // table's present state.
    default:
      return endpoint.GetRecoveryState(roomId);
  }
}

Task<bool> BJSubviewNetworkHandler::GetState() { return coAsk(NO_MOVE); }

Task<bool> BJSubviewNetworkHandler::coRequest(GameActions move) {
  errorCount = 0;
  OnRequest();
  return coAsk(move);
}

// Success is read from the pointer, not from the contents: `state` is replaced when an answer is
// accepted and stays as it was otherwise. Holding `before` keeps the old object alive, so its
// address can't be reused and mistaken for no change.
Task<bool> BJSubviewNetworkHandler::coAsk(GameActions move) {
  const std::shared_ptr<const GameState> before = state;
  const auto send = [this, move](const auto* endpoint) {
    return CallFor(*endpoint, move)
        .Paying(std::exchange(stake, {}))
        .Then(
            this, [this, move](const BlackjackGameState& answer) { TakeAnswer(answer, move); },
            [this, move] {
              // A failed question isn't counted. `state` stays the same, so the caller gets false.
              if (move != NO_MOVE) HandleError();
            });
  };
  co_await std::visit(send, Endpoint());
  co_return state != before;
}

void BJSubviewNetworkHandler::TakeAnswer(const BlackjackGameState& answer, GameActions move) {
  std::shared_ptr<const GameState> checked = GameState::From(answer);
  // The server may have acted, and nobody can show what came of it: a new session asks again.
  if (!checked || (move != NO_MOVE && !checked->HasSwing())) return NetworkManager::FatalFailure();
  // `state` must be in place first, since overrides of `ProcessState` read it.
  state = std::move(checked);
  ProcessState();
}

Task<bool> BJSubviewNetworkHandler::AcknowledgeSwingResolutionRequest() {
  errorCount = 0;
  OnRequest();
  const auto isDone = std::make_shared<bool>(false);
  const auto send = [this, isDone](const auto* endpoint) {
    return endpoint->AcknowledgeSwingResolution(roomId).Then(
        this, [isDone] { *isDone = true; }, [this] { HandleError(); });
  };
  co_await std::visit(send, Endpoint());
  co_return *isDone;
}

Task<std::shared_ptr<const BonusGamePlayResponse>> BJSubviewNetworkHandler::coPlayBonusGameRequest(
    bool isRecovery) {
  // Recovery pays nothing and leaves `stake` as it is; a fresh game empties it.
  const std::string& game = BlackjackGameManager::GetInstance()->gameID;
  if (isRecovery) return coSend(GameServer::GetInstance()->Game_RecoverBonusGame(game, roomId));
  return coSend(GameServer::GetInstance()->Game_PlayBonusGame(game, roomId).Paying(std::exchange(stake, {})));
}

Task<std::shared_ptr<const BonusGamePlayResponse>> BJSubviewNetworkHandler::coClaimBonusGame() {
  return coSend(
      GameServer::GetInstance()->Game_ClaimBonusGame(BlackjackGameManager::GetInstance()->gameID, roomId));
}

Task<std::shared_ptr<const BonusGamePlayResponse>> BJSubviewNetworkHandler::coSend(
    ServerCall<BonusGamePlayResponse> call) {
  errorCount = 0;
  const auto answer = std::make_shared<std::shared_ptr<const BonusGamePlayResponse>>();
  co_await call.Then(
      this, [answer](const std::shared_ptr<BonusGamePlayResponse>& came) { *answer = came; },
      [this] { HandleError(); });
  // Still null if no answer has come.
  co_return *answer;
}

/// The first failure is the network's to mend.
void BJSubviewNetworkHandler::HandleError() {
  if (++errorCount > 1) NetworkManager::FatalFailure();
}

}  // namespace Velmora
