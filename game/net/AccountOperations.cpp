/*
 * Posts acceptance of the terms, with no recovery when it fails.
 */
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/ServerRow.h"

namespace Velmora {

ServerCall<> Server::AcceptTermsOfService() const {
  return termsOfService.Post({"accept"}).With(Recovery::None);
}

}  // namespace Velmora
