#include "game/social/signin/WelcomeDialogs.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"
#include "game/localization/Language.h"

namespace Velmora {

void DeviceSyncedDialog::Init(const std::string& serviceName) {
  SetMessage(false, Localized("SOCIAL_SYNCED_MESSAGE", serviceName));
}

void DeviceSyncedDialog::OnOk() {
  PlayMainSound(SoundList::SFX_message_click_vanish_generic);
  OnClose(false);
}

void SocialSignInBonusChipDialog::Init(std::int64_t numChips) {
  bodyTransform->Find<RichText>("ChipAmountText")->text =
      Util::formatNumber(numChips) + " " + ToUpper(BlackJackConfig::CURRENCY_NAME) + "!";
}

void SocialSignInBonusChipDialog::OnAnimateInComplete() {
  // It is gone when the dialog comes back from behind another.
  if (const Ref<SceneObject> chips = bodyTransform->Find("NP-ChipStack"))
    effect = ChipPurchaseEffectControllerScript::Create(chips->WorldPosition(), chips);
  Dialog::OnAnimateInComplete();
}

/// Also when it is closed in a hurry the meter gets its chips, and no stars stay behind.
void SocialSignInBonusChipDialog::OnAnimateOutComplete() {
  if (effect) Destroy(effect->Object());
  EventManager::OnUpdateChipDisplay(true, false);
  Dialog::OnAnimateOutComplete();
}

}  // namespace Velmora
