/*
 * Enters the sign-in dialogs and the panhandling timer in the class list that the caller hands in,
 * with one Add for each class; it keeps nothing itself.
 */
#include "engine/scene/ClassList.h"
#include "game/social/signin/AccountChoiceDialogs.h"
#include "game/social/signin/Panhandling.h"
#include "game/social/signin/SignInAgainDialog.h"
#include "game/social/signin/WelcomeDialogs.h"

namespace Velmora {

void InstallSignIn(ClassList& classes) {
  classes.Add<AlreadyPlayingDialog>();
  classes.Add<DeviceSyncedDialog>();
  classes.Add<ManageDataDialog>();
  classes.Add<PanhandleFriendsTimer>();
  classes.Add<PanhandlingLoginDialog>();
  classes.Add<SignInAgainDialog>();
  classes.Add<SocialSignInBonusChipDialog>();
}

}  // namespace Velmora
