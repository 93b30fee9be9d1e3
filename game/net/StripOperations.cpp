#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/ServerRow.h"
#include "game/net/models/Challenges.h"

namespace Velmora {

ServerCall<Challenges::State> Server::Strip_GetState(bool allowRecovery) const {
  return challenges.Get({"strip", NameOf(GameType::Blackjack)})
      .With(allowRecovery ? Recovery::Refresh : Recovery::None);
}

}  // namespace Velmora
