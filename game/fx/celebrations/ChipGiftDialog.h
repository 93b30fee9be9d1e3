#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class ChipPurchaseEffectControllerScript;

/// Base of the dialogs that give a stack of chips: the body goes first, then the chips fly to the meter, and
/// only then has it closed.
class ChipGiftDialog : public Dialog {
 protected:
  FrameTask coAnimateOut() override;

  /// None once the chips are on their way.
  Ref<ChipPurchaseEffectControllerScript> effect;
};

}  // namespace Velmora
