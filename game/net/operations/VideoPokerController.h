#pragma once
#include <vector>

#include "game/net/requests/ApiController.h"
#include "game/net/requests/ServerCall.h"

namespace Velmora {

class Decimal;
struct Paytable;
struct PayTableEntry;
struct WireFormatSwingState;

/// Video poker at the server.
class VideoPokerController : public ApiController {
 public:
  using ApiController::ApiController;

  ServerCall<WireFormatSwingState> Deal(Decimal perHandWager, int betLine,
                                        int numberOfHandsBeingPlayed) const;
  /// `discards` are positions in the dealt hand.
  ServerCall<WireFormatSwingState> Draw(const std::vector<int>& discards) const;
  ServerCall<std::vector<PayTableEntry>> GetPayTable() const;
  /// What is shown without asking the server.
  static Paytable GetState();
  /// With the deal that the player has left unfinished, if there is one.
  ServerCall<WireFormatSwingState> GetRecoveryState() const;
  /// The player has seen how it ended.
  ServerCall<> AcknowledgeSwingResolution() const;
};

}  // namespace Velmora
