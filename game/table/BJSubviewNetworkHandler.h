#pragma once
#include <memory>
#include <variant>

#include "game/net/Ledger.h"
#include "game/net/operations/BlackjackController.h"
#include "game/table/GameState.h"
#include "game/views/SubViewController.h"

namespace Velmora {

/// The lowest layer of a table's page: it asks the server and keeps its last answer. All kinds of table make
/// the same requests, each at its own `Endpoint`.
class BJSubviewNetworkHandler : public SubViewController {
 public:
  /// None until the server has first answered.
  std::shared_ptr<const GameState> state;
  /// The chips that the player has put down since: they go with the next move.
  Stake stake;

  /// The player has seen how the swing ended.
  Task<bool> AcknowledgeSwingResolutionRequest();
  // The game that is offered: pays for it, or asks again how it went; and has its prize paid. When they
  // answer none, the session is about to be restarted.
  Task<std::shared_ptr<const BonusGamePlayResponse>> coPlayBonusGameRequest(bool isRecovery);
  Task<std::shared_ptr<const BonusGamePlayResponse>> coClaimBonusGame();

 protected:
  using TableEndpoint = std::variant<
      const BlackjackController<SingleDeckGameState>*, const BlackjackController<FreeBetGameState>*,
      const BlackjackController<ProgressiveGameState>*, const BlackjackController<DrelmJackGameState>*>;
  virtual TableEndpoint Endpoint() const = 0;
  /// Before every move and acknowledgement.
  virtual void OnRequest() {}
  /// At once with every answer, when it has become `state`.
  virtual void ProcessState() {}

  // Each ends when the network has done all it can, and answers whether the table may go on. If not, the
  // session is about to be restarted.

  /// What the player has left on the table.
  Task<bool> GetState();
  Task<bool> coRequest(GameActions move);

  std::string roomId;
  /// For each seat: what goes with the next deal, and with the next answer to an offered insurance.
  std::vector<Decimal> wager, sideBets;
  std::vector<bool> insureList;

 private:
  template <class TState>
  ServerCall<TState> CallFor(const BlackjackController<TState>& endpoint, GameActions move) const;
  Task<bool> coAsk(GameActions move);
  Task<std::shared_ptr<const BonusGamePlayResponse>> coSend(ServerCall<BonusGamePlayResponse> call);
  void TakeAnswer(const BlackjackGameState& answer, GameActions move);
  void HandleError();

  /// Failed attempts at the request under way.
  int errorCount = 0;
};

}  // namespace Velmora
