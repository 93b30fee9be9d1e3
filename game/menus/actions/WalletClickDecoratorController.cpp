/*
 * Opens the rewards wallet on a tap: Build subscribes to the card's click, and the handler logs,
 * plays its sound and opens the wallet only between an activation and the next deactivation.
 */
#include "game/menus/actions/WalletClickDecoratorController.h"

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/menus/MenuCard.h"
#include "game/rewards/RewardsManager.h"

namespace Velmora {

void WalletClickDecoratorController::Build() {
  if (card) card->OnClick.Subscribe(*this, &WalletClickDecoratorController::HandleClick);
  // It loads nothing, so it is ready at once, even without a card.
  SetState(DecoratorState::Ready);
}

void WalletClickDecoratorController::HandleClick() {
  if (!isListening) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::MenuWalletClick);
  PlayMainSound(SoundList::SFX_card_click_generic);
  RewardsManager::GetInstance()->OpenWallet();
}

}  // namespace Velmora
