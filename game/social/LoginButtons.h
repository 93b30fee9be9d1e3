#pragma once
#include "game/analytics/TrackingIds.h"
#include "game/framework/WorldEvent.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

class Dialog;
class SocialLogin;

/// In the bundle "main": tells what a log-in is good for, and has both buttons.
constexpr const char* LOGIN_BENEFITS_DIALOG = "prefabs/Dialogs/LoginBenefitsDialog";

/// Opens that dialog at once, for a player who has asked for something that needs a log-in.
void AskToLogIn(const std::string& connectLocation);

/// For whoever offers nothing but Facebook. Who is signed in already sees that dialog instead, and with whom.
void LogInWithFacebook();

/// Queues that dialog, once its own has closed.
class SignInButton : public ScalingButton {
 public:
  static void Describe(ClassTable& table);
  Ref<Dialog> dialogToClose;

 protected:
  void ButtonPressed(bool playSound, bool fireEvent) override;
};

/// Logs in, or out when the player is in. It is off while he is logged in with the other service. Somebody
/// who listens to its presses does that in its place.
class SocialLoginButton : public ScalingButton {
 public:
  static void Describe(ClassTable& table);
  std::string BI_LastConnect_Source = "SignIn_Blocker";
  Ref<Dialog> dialogToClose;

  void Start() override;

 protected:
  struct Service {
    Ref<SocialLogin> login;
    const WorldEvent<bool>& loginChange;
    TrackingCommon viewEvent;
    bool isLoggedIn, isOtherLoggedIn;
    std::string signInText, disconnectText;
    bool greysAtLogin = false, closesDialogAtLogout = false;
  };
  virtual Service GetService() const = 0;

  void ButtonPressed(bool playSound, bool fireEvent) override;

 private:
  void Enable(bool enable);
  void ShowBacker(bool enable);
  void ShowState(bool isLoggedIn);
  void CloseDialog();
};

/// Signs in with Facebook.
class FacebookLoginButton : public SocialLoginButton {
  Service GetService() const override;
};

/// Signs in with Apple.
class AppleLoginButton : public SocialLoginButton {
  Service GetService() const override;
};

}  // namespace Velmora
