/*
 * Offers three ways on and reports two of them through `chosen`, each time before the dialog
 * closes. Signing in goes to the stored login instead and reports nothing here.
 */
#include "game/social/signin/SignInAgainDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/localization/Language.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

void SignInAgainDialog::Describe(ClassTable& table) {
  using Self = SignInAgainDialog;
  Dialog::Describe(table);
  table.Operations<&Self::TryAgain, &Self::SignIn, &Self::PlayAsGuest>();
}

void SignInAgainDialog::Show(SocialService service, Ref<SocialLogin> withLogin) {
  // SignIn calls through this reference, so Show has to come before that button is pressed.
  login = withLogin;
  const std::string name(NameOf(service));
  SetMessage(false, Localized("SOCIAL_AGAIN_MESSAGE", name));
  bodyTransform->Find<ScalingButton>("SignInButton")->SetButtonText(Localized("SOCIAL_AGAIN_SIGN_IN", name));
}

void SignInAgainDialog::TryAgain() {
  chosen(Choice::TryAgain);
  OnClose(false);
}

void SignInAgainDialog::PlayAsGuest() {
  chosen(Choice::PlayAsGuest);
  OnClose(false);
}

}  // namespace Velmora
