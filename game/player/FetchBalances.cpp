/*
 * Asks the server for the balances and raises the display events once they are there.
 */
#include "game/player/FetchBalances.h"

#include "game/events/EventManager.h"
#include "game/net/GameServer.h"

namespace Velmora {
namespace {

constexpr float RETRY_SECONDS = 30;

FrameTask coFetch(void (*show)()) {
  const Ref<GameServer> server = GameServer::GetInstance();
  if (co_await server->GetBalances()) co_return show();
  // The retry is a new task of the server object, so the first one ends here. Each failure plans
  // another, with no limit.
  server->StartTask(After(RealSeconds(RETRY_SECONDS), [=] { server->StartTask(coFetch(show)); }));
}

}  // namespace

FrameTask coFetchBalances() {
  return coFetch([] {
    EventManager::OnUpdateChipDisplay(true, false);
    EventManager::OnUpdateLoyaltyDisplay();
  });
}

FrameTask coFetchPoints() {
  return coFetch([] { EventManager::OnUpdateLoyaltyDisplay(); });
}

}  // namespace Velmora
