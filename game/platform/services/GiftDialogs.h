#pragma once
#include "engine/value/Decimal.h"
#include "game/dialogs/PromptDialog.h"

namespace Velmora {

// What the player sees of a gift that another maker's service brings. It may come at any moment, so both wait
// for their turn, on whatever page he is by then.

/// `collected` brings the balance up to date: at the OK, or when the dialog is closed without one.
void QueueChipGift(Decimal chips, Callback<> collected);
/// Why there is no gift.
void QueueGiftNotice(PromptDialog notice);

}  // namespace Velmora
