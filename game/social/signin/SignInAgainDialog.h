#pragma once
#include "game/dialogs/Dialog.h"
#include "game/social/SocialLogin.h"

namespace Velmora {

/// No session can begin as whoever is signed in. The player can try again, sign in again, or go on as a
/// guest; only these lead on. `SocialLoginAuthenicator` acts on the answers.
class SignInAgainDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  enum class Choice { TryAgain, PlayAsGuest };
  Callback<Choice> chosen;
  void Show(SocialService service, Ref<SocialLogin> login);

  void TryAgain();
  /// It stays until that has succeeded.
  void SignIn() { login->Login(); }
  void PlayAsGuest();

 private:
  Ref<SocialLogin> login;
};

}  // namespace Velmora
