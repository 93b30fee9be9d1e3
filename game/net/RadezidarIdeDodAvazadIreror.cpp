#include "game/net/RadezidarIdeDodAvazadIreror.h"

#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/Index.h"

namespace Velmora {

void Server::InitializeDynamicEndpointControllers(const Index& index) {
  if (!index.paths.Size()) {
    KQLog::LogError("api/index failed to return endpoints.");
    return;
  }
  const std::pair<std::string_view, ApiController&> areas[] = {
      {"TermsOfService", termsOfService},
  };
  for (const auto& [name, area] : areas) area.SetBasePath(index.GetPath(name));
}

Task<bool> Server::RecoverForBlackjack() { co_return co_await NetworkManager::GetInstance()->AppRefresh(); }

Task<bool> Server::RecoverForSlotGameAction() {
  co_return co_await NetworkManager::GetInstance()->AppRefresh();
}

}  // namespace Velmora
