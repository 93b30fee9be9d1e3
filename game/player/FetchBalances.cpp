#include "game/player/FetchBalances.h"

#include "game/events/EventManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"

namespace Velmora {
namespace {

constexpr float RETRY_SECONDS = 30;

}  // namespace

FrameTask coFetchBalances() {
  const Ref<GameServer> server = GameServer::GetInstance();
  if (!co_await server->GetBalances()) {
    server->StartTask(After(RealSeconds(RETRY_SECONDS), [server] { server->StartTask(coFetchBalances()); }));
    co_return;
  }
  EventManager::OnUpdateChipDisplay(true, false);
  EventManager::OnUpdateLoyaltyDisplay();
}

}  // namespace Velmora
