#pragma once
#include "game/dialogs/Dialog.h"

// What a player sees whose account has just been given to his identity.
namespace Velmora {

class ChipPurchaseEffectControllerScript;

class DeviceSyncedDialog : public Dialog {
 public:
  void Init(const std::string& serviceName);
  void OnOk() override;
};

/// The chips for a first log-in; they fly to the meter when it closes.
class SocialSignInBonusChipDialog : public Dialog {
 public:
  void Init(std::int64_t numChips);
  void OnOk() override;

 protected:
  void OnAnimateInComplete() override;
  FrameTask coAnimateOut() override;
  void OnAnimateOutComplete() override;

 private:
  Ref<ChipPurchaseEffectControllerScript> effect;
};

}  // namespace Velmora
