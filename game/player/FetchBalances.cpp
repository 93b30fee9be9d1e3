#include "game/player/FetchBalances.h"

#include "game/events/EventManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"

namespace Velmora {

FrameTask coFetchBalances() {
  if (!co_await GameServer::GetInstance()->GetBalances()) co_return;
  EventManager::OnUpdateChipDisplay(true, false);
  EventManager::OnUpdateLoyaltyDisplay();
}

}  // namespace Velmora
