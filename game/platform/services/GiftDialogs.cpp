/*
 * Puts gift dialogs into the choreography's queue with one shared set of options, so that they are
 * shown by priority and not bound to a page.
 */
#include "game/platform/services/GiftDialogs.h"

#include "game/choreography/ChoreographyManager.h"
#include "game/player/bonuses/coupons/CouponRedeemedSuccessfullyDialog.h"

namespace Velmora {
namespace {

SequenceOptions OnAnyPage() { return {.priority = PriorityConfig::GENERAL_DIALOG, .viewIndependent = true}; }

}  // namespace

void QueueChipGift(Decimal chips, Callback<> collected) {
  ChoreographyManager::GetInstance()->AddDialogSequence(
      "main", CouponRedeemedSuccessfullyDialog::PATH,
      [chips, collected](Ref<Dialog> dialog) {
        dialog.As<CouponRedeemedSuccessfullyDialog>()->SetNumberChips(chips);
        dialog->dismissedCallback = collected;
        // Taking the callback out before calling it lets it run once: after an OK, the closing
        // finds none.
        dialog->okCallback = [](Ref<Dialog> self) { std::exchange(self->dismissedCallback, {})(); };
      },
      OnAnyPage());
}

void QueueGiftNotice(PromptDialog notice) {
  ChoreographyManager::GetInstance()->AddDialogSequence(std::move(notice), OnAnyPage());
}

}  // namespace Velmora
