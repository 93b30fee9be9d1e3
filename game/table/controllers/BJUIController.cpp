#include "game/table/controllers/BJUIController.h"

#include "game/dialogs/DialogManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

void BJUIController::Describe(ClassTable& table) { Component::Describe(table); }

void BJUIController::EnableButton(Ref<ScalingButton> button) {
  if (button) button->SetButtonEnabled(true);
}

void BJUIController::DisableButton(Ref<ScalingButton> button) {
  if (button) button->SetButtonEnabled(false);
}

void BJUIController::DisableAllButtons() {
  for (const auto& button : {buttonDeal, buttonHit, buttonStand, buttonSplit, buttonDoubleDown, buttonClear,
                             buttonBet, buttonBet2X, buttonBetMax, buttonClearBets})
    DisableButton(button);
}

void BJUIController::UpdateBetButtons(bool shouldDelay) { UpdateBetMaxButton(); }

void BJUIController::UpdateBetMaxButton() { EnableButton(buttonBetMax); }

void BJUIController::setInsureDoneToDone() {
  if (buttonInsureDone) buttonInsureDone->SetButtonText("DONE");
}

void BJUIController::FlyOutInsureText() { Destroy(insureText); }

void BJUIController::LaunchSidebetRulesDialog() {
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/BlackjackRulesDialog");
}

}  // namespace Velmora
