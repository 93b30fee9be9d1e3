/*
 * Adds the login buttons, the profile picture and the two components that bind scenes to the
 * sign-in state to the given class list.
 */
#include "engine/scene/ClassList.h"
#include "game/social/LoginBinders.h"
#include "game/social/LoginButtons.h"
#include "game/social/ProfilePicController.h"

namespace Velmora {

void InstallSocial(ClassList& classes) {
  classes.Add<AppleLoginButton>();
  classes.Add<AuthBoolDataSource>();
  classes.Add<AuthEventListenerInvoker>();
  classes.Add<FacebookLoginButton>();
  classes.Add<ProfilePicController>();
  classes.Add<SignInButton>();
}

}  // namespace Velmora
