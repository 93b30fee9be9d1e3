#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "game/net/requests/ApiController.h"
#include "game/net/requests/ServerCall.h"

namespace Velmora {

class Decimal;
struct DrelmJackGameState;
struct FreeBetGameState;
struct ModelWithCommon;
struct ProgressiveGameState;
struct SingleDeckGameState;

/// All tables of one kind, each in its room. TState is what every move answers: the whole table.
///
/// No move is played twice. When an answer is lost, the server is asked how the table stands now. If that is
/// not how the player last saw it, it is the answer to the move; otherwise the move is sent again.
template <class TState>
class BlackjackController : public ApiController {
 public:
  BlackjackController();

  ServerCall<TState> GetState(std::string_view roomId) const;
  /// With the swing that the player has left unfinished, if there is one.
  ServerCall<TState> GetRecoveryState(std::string_view roomId) const;
  /// The lists have an entry for each seat. Without allowed side seats they only have the middle one's.
  ServerCall<TState> Deal(std::string_view roomId, const std::vector<Decimal>& wagers,
                          const std::vector<Decimal>& sideBets, int allowedActiveSeatCount) const;
  ServerCall<TState> Hit(std::string_view roomId) const;
  ServerCall<TState> Stand(std::string_view roomId) const;
  ServerCall<TState> DoubleDown(std::string_view roomId) const;
  ServerCall<TState> Split(std::string_view roomId) const;
  ServerCall<TState> Insurance(std::string_view roomId, const std::vector<bool>& insuranceAccepted) const;
  /// The player has seen how the swing ended. Only now he is told what experience it has brought, and the new
  /// level.
  ServerCall<ModelWithCommon> AcknowledgeSwingResolution(std::string_view roomId) const;

 private:
  struct LastSeen;
  ServerCall<TState> Read(std::string_view roomId, Transaction request) const;
  ServerCall<TState> Play(std::string_view roomId, Transaction move) const;
  template <class T>
  ServerCall<T> Once(std::string_view roomId, ServerCall<T> move) const;

  std::shared_ptr<LastSeen> lastSeen;
};

extern template class BlackjackController<SingleDeckGameState>;
extern template class BlackjackController<FreeBetGameState>;
extern template class BlackjackController<ProgressiveGameState>;
extern template class BlackjackController<DrelmJackGameState>;

/// One of a controller's operations under a name of its own, called like a function.
template <auto OPERATION>
class TableMove;
template <class Controller, class Answer, class... Arguments,
          Answer (Controller::*OPERATION)(Arguments...) const>
class TableMove<OPERATION> {
 public:
  TableMove(const Controller& controller) : controller(controller) {}
  Answer operator()(Arguments... arguments) const { return (controller.*OPERATION)(arguments...); }

 private:
  const Controller& controller;
};

}  // namespace Velmora
