#pragma once
#include "game/fx/celebrations/ChipGiftDialog.h"

// What a player sees whose account has just been given to his identity.
namespace Velmora {

/// Tells him that his progress is safe with the service now.
class DeviceSyncedDialog : public Dialog {
 public:
  void Init(const std::string& serviceName);
  void OnOk() override;
};

/// The chips for a first log-in; they fly to the meter when it closes.
class SocialSignInBonusChipDialog : public ChipGiftDialog {
 public:
  void Init(std::int64_t numChips);
  void OnOk() override { OnClose(false); }

 protected:
  void OnAnimateInComplete() override;
  void OnAnimateOutComplete() override;
};

}  // namespace Velmora
