#include "game/player/FetchBalances.h"

#include "game/events/EventManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/models/Balances.h"

namespace Velmora {

FrameTask coFetchBalances() {
  const std::shared_ptr<const Balances> balances = co_await GameServer::GetInstance()->GetBalances();
  if (!balances) co_return;
  EventManager::OnBalancesUpdate(balances);
  EventManager::OnUpdateChipDisplay(true, false);
  EventManager::OnUpdateLoyaltyDisplay();
}

}  // namespace Velmora
