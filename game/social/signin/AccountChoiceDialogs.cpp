/*
 * Fills the two dialogs for a player whose identity already has an account, and passes on what he
 * chooses. Show() puts the figures of a CredentialsPreview into the texts; the buttons then call
 * `agreed` or `chosen`, which whoever opens the dialog has to set beforehand. AlreadyPlayingDialog
 * also takes the name and picture from FacebookManager when a user is known there.
 */
#include "game/social/signin/AccountChoiceDialogs.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/net/models/Account.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr auto SetText = RichTextHelper::SetTextWithUnderlay;
/// So many letters of a name have room.
constexpr int LONGEST_NAME = 22;

void ShowFigures(Ref<SceneObject> account, const std::optional<CredentialsPreview::GameProgress>& progress) {
  // The texts keep what they had when there is no progress to show.
  if (!progress) return;
  const std::pair<const char*, std::int64_t> figures[] = {
      {"LoyaltyValueText", progress->balances.loyalty.ToInt64()},
      {"VIPLevelValueText", progress->level},
      {"ChipsValueText", progress->balances.credits.ToInt64()},
  };
  for (const auto& [text, value] : figures) SetText(account->Find<RichText>(text), Util::formatNumber(value));
}

}  // namespace

void AlreadyPlayingDialog::Describe(ClassTable& table) {
  using Self = AlreadyPlayingDialog;
  Dialog::Describe(table);
  table.Fields<&Self::chipText, &Self::loyaltyText, &Self::levelText, &Self::facebookNameText,
               &Self::profilePic>();
}

void AlreadyPlayingDialog::Show(const CredentialsPreview& preview) {
  if (!preview.progress) return;
  // Binds by position: GameProgress needs exactly these two members, in this order.
  const auto& [balances, level] = *preview.progress;
  SetText(chipText,
          ExtensionUltilities::FormatNumberWithSeperators(balances.credits, CommonConfig::CHIP_FORMAT));
  SetText(loyaltyText,
          ExtensionUltilities::FormatNumberWithSeperators(balances.loyalty, CommonConfig::LOYALTY_FORMAT));
  SetText(levelText, Localized("SOCIAL_LEVEL", level));
  const std::optional<FacebookUserInfo>& user = FacebookManager::GetInstance()->CurrentUser();
  // Name and picture go together: without a picture control the name isn't set either.
  if (!user || !profilePic) return;
  // Counts code points and not bytes, so "Zoë" is 3 long, not 4. A name of 22 still fits; one of
  // 23 is shortened.
  const bool fits = CodePoints(user->name).size() <= LONGEST_NAME;
  // Escaped last, so that shortening can't cut an escape in two and escapes don't use up the room.
  SetText(facebookNameText,
          EscapeMarkup(fits ? user->name : Util::FirstNameLastInitial(user->name, LONGEST_NAME)));
  profilePic->SetPlayerFacebookInfo(*user, level);
}

void AlreadyPlayingDialog::OnOk() {
  // OnCancel() closes with the same `true`, so this call is what tells the two answers apart.
  agreed();
  OnClose(true);
}

void ManageDataDialog::Describe(ClassTable& table) {
  using Self = ManageDataDialog;
  Dialog::Describe(table);
  table.Fields<&Self::mergeProgressButton, &Self::overwriteProgressButton, &Self::serverAccount,
               &Self::deviceAccount>();
}

void ManageDataDialog::Show(const CredentialsPreview& preview, bool isFacebook) {
  // The preview holds separate progress for a Facebook account, and isFacebook picks it for the
  // server's side.
  ShowFigures(serverAccount, isFacebook ? preview.facebookProgress : preview.progress);
  ShowFigures(deviceAccount, preview.anonymousProgress);
}

void ManageDataDialog::Start() {
  Dialog::Start();
  mergeProgressButton->ButtonPressedEvent.Subscribe(*this, &ManageDataDialog::KeepAccountDataPressed);
  overwriteProgressButton->ButtonPressedEvent.Subscribe(*this, &ManageDataDialog::OverwriteDataButtonPressed);
}

void ManageDataDialog::KeepAccountDataPressed() {
  chosen(Choice::KeepAccountData);
  OnClose(true);
}

void ManageDataDialog::OverwriteDataButtonPressed() {
  // Turned off before `chosen` runs, so that no second choice can follow while this one is being
  // carried out.
  for (const auto& button : {mergeProgressButton, overwriteProgressButton, backButton})
    button->SetButtonEnabled(false);
  closeButtonAvailable = false;
  chosen(Choice::OverwriteData);
}

void ManageDataDialog::OnBack() {
  // Reported before Dialog::OnBack() acts, so `chosen` hears of it ahead of whatever the base
  // class does.
  chosen(Choice::Back);
  Dialog::OnBack();
}

}  // namespace Velmora
