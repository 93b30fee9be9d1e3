/*
 * Handles the buttons of the panel that drops from the settings button, and folds it again.
 * Showing and hiding belong to the HUDElementController on the same object, which must be there,
 * as it is used without a check. Each button's method also hides the panel.
 */
#include "game/settings/SettingsPanelController.h"

#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/rewards/RewardsManager.h"
#include "game/settings/BlackjackSettingsDialog.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/HUDElementController.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr const char* WALLET = "RewardsWallet";

}  // namespace

void SettingsPanelController::Describe(ClassTable& table) {
  using Self = SettingsPanelController;
  Component::Describe(table);
  table.Operations<&Self::OnSettingsButtonPressed, &Self::OnCollectionsButtonPressed,
                   &Self::OnWalletButtonPressed, &Self::Hide>();
}

void SettingsPanelController::Update() {
  Component::Update();
  // IsWanted is asked first, so Hide is called only for a panel that is out and not on each update
  // while the page is covered.
  if (Object()->Get<HUDElementController>()->IsWanted() && !GuiWidgetManager::GetInstance()->IsPageFree())
    Hide();
}

void SettingsPanelController::Hide() { Object()->Get<HUDElementController>()->Hide(); }

void SettingsPanelController::OnSettingsButtonPressed() {
  BlackjackSettingsDialog::Queue();
  Hide();
}

void SettingsPanelController::OnCollectionsButtonPressed() {
  CollectionDialog::CreateWithStampBookContent();
  Hide();
}

// Hides before the check, so the panel folds even if the wallet is already open; in that case
// nothing is logged, played or opened again.
void SettingsPanelController::OnWalletButtonPressed() {
  Hide();
  if (ViewManager::GetInstance()->GetMainController()->IsSubViewCurrentlyLoaded(WALLET)) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::MenuWalletClick);
  PlayMainSound(SoundList::SFX_card_click_generic);
  RewardsManager::GetInstance()->OpenWallet();
}

}  // namespace Velmora
