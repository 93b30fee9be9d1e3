#pragma once
#include "engine/scene/ClassTable.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/Balances.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

/// Thanks the player for a rating, with chips.
class ThanksDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) {
    Dialog::Describe(table);
    table.Fields<&ThanksDialog::goodbyeSeconds>();  // what templates may set
    table.Operations<&ThanksDialog::Collect>();     // what buttons may call
  }
  float goodbyeSeconds = 1;

  void Collect() {
    okButton->SetButtonEnabled(false);
    // Not on this dialog: "no connection" would hide it, which ends its tasks, and he could collect again.
    GetManager()->StartTask(coCollect(this));
  }

 private:
  static FrameTask coCollect(Ref<ThanksDialog> dialog) {
    const auto balances = co_await GameServer::GetInstance()->RatingBonus_Collect();
    if (!balances) co_return;  // the session begins anew
    EventManager::OnUpdateChipDisplay(true, true);
    if (!dialog) co_return;  // he has closed it
    dialog->SetTitle(true, "THANKS_GOODBYE");
    co_await RealSeconds(dialog->goodbyeSeconds);
    if (dialog) dialog->OnOk();
  }
};

}  // namespace Velmora
