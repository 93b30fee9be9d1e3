/*
 * Shows the two amounts on offer and passes on one yes or no. SetupDialog fills in the texts and
 * keeps the callback; OnOk and noButtonPressed both end in Choose, which ties that callback to the
 * closing of the dialog.
 */
#include "game/ads/VideoBonusDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundList.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {
namespace {

// Empty below 1, so 0.9 shows nothing rather than a zero.
std::string AmountText(Decimal amount, std::string_view format) {
  return amount < 1 ? "" : ExtensionUltilities::FormatNumberWithSeperators(amount.Truncate(), format);
}

}  // namespace

void VideoBonusDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&VideoBonusDialog::ChipsText, &VideoBonusDialog::LoyaltyText>();
  table.Operations<&VideoBonusDialog::noButtonPressed>();
}

void VideoBonusDialog::SetupDialog(Decimal chips, Decimal loyalty, Callback<bool> newAnswer) {
  ChipsText->text = AmountText(chips, CommonConfig::CHIP_FORMAT);
  LoyaltyText->text = AmountText(loyalty, CommonConfig::LOYALTY_FORMAT);
  answer = std::move(newAnswer);
}

void VideoBonusDialog::OnOk() { Choose(true); }
void VideoBonusDialog::noButtonPressed() { Choose(false); }

void VideoBonusDialog::Choose(bool watches) {
  if (!GuiWidgetManager::GetInstance()->IsInputEnabled() || !answer) return;
  // Must be in place before OnBack. The exchange leaves answer empty, so a second press returns
  // above and the choice is told once.
  dismissedCallback = [tell = std::exchange(answer, {}), watches] { tell(watches); };
  PlayMainSound(watches ? SoundList::SFX_ui_clickthru_generic2 : SoundList::SFX_message_click_vanish_generic);
  OnBack();
}

}  // namespace Velmora
