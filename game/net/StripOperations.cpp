/*
 * Asks the server for the Blackjack strip; a failed call may recover by a refresh if the caller
 * allows it.
 */
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/ServerRow.h"
#include "game/net/models/Challenges.h"

namespace Velmora {

ServerCall<Challenges::State> GameServer::Strip_GetState(bool allowRecovery) const {
  return challenges.Get({"strip", NameOf(GameType::Blackjack)})
      .With(allowRecovery ? Recovery::Refresh : Recovery::None);
}

}  // namespace Velmora
