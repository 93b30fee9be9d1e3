/*
 * Provides what the bonus pages of machines have in common: the bundles they need, the few HUD
 * items they keep, a quiet and locked view at the start, and the way back to the machine. A
 * derived page sets isReadyToExit when its game is over; the next tap then calls its Exit, which
 * can use ReturnToMachine.
 */
#include "game/slots/bonus/BonusSubView.h"

#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"

namespace Velmora {

std::vector<std::string> BonusSubView::GetBundleDependencies() const {
  return {BlackJackConfig::GetBundleForGame(GameName())};
}

std::vector<std::string> BonusSubView::GetAccessories() const {
  std::vector<std::string> bundles = SubViewController::GetAccessories();
  bundles.emplace_back(BlackJackConfig::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC);  // the sounds of celebrations
  return bundles;
}

void BonusSubView::ShowFacebookShareDialog(std::int64_t winTotal, std::optional<std::string> title) {
  // The dialog is filled in by a callback, so the win and the title are captured by value and
  // outlive this call.
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      "main", "prefabs/Dialogs/FreeSpinShareDialog", [=](Ref<Dialog> dialog) {
        dialog->shouldPauseGame = true;
        dialog->SetTitle(false, title.value_or(Localized("BONUS_HUGE_WIN")));
        dialog->SetMessage(false, Util::formatNumber(winTotal));
      });
}

bool BonusSubView::IsMainViewHUDItemVisible(HUDElementType type) const {
  using enum HUDElementType;
  return type == HeaderBar || type == Chips || type == Loyalty || type == XP;
}

void BonusSubView::OnViewWillAppear() {
  SubViewController::OnViewWillAppear();
  SoundManager::GetInstance()->stopMusic();
  EventManager::OnLockView();
}

FrameTask BonusSubView::PlayOpeningAnimation() {
  // The HUD items come in alongside the opening animation, which does not wait for them.
  StartTask(ShowSubViewHUDItems());
  co_await SubViewController::PlayOpeningAnimation();
}

void BonusSubView::Update() {
  SubViewController::Update();
  if (!isReadyToExit || IsCovered() || !The<Touches>().Primary().wentDown) return;
  // Cleared before the call, so that another tap doesn't exit twice and Exit itself may set it
  // again.
  isReadyToExit = false;
  Exit();
}

void BonusSubView::DestroyView() {
  // Not before: what celebrates the win stays until the next scene covers it.
  EffectsManager::GetInstance()->ClearAllEffects();
  SubViewController::DestroyView();
}

void BonusSubView::ReturnToMachine() {
  if (ViewManager::GetInstance()->GetMainController()->IsTransitioning()) return;  // elsewhere already
  isReadyToExit = false;
  EventManager::OnTransitionToGame(GameName(), {}, ViewTransitionType::BONUSGAME_OUT, true);
}

}  // namespace Velmora
