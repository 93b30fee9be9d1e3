/*
 * Wires up the buttons of two components as they start. In the log-in dialog both pictures and OK
 * lead to the same Connect, which notes where the log-in came from and then begins it.
 */
#include "game/social/signin/Panhandling.h"

#include "game/dialogs/DialogManager.h"
#include "game/social/LoginButtons.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

void Connect() {
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  facebook->lastFacebookConnectSource = "PH_Blocker";
  facebook->lastFacebookConnectLocation = "";
  LogInWithFacebook();
}

}  // namespace

void PanhandlingLoginDialog::Start() {
  Dialog::Start();
  for (const std::string name : {"FacebookImage1", "FacebookImage2"}) {
    // A picture that isn't found is passed over, so the dialog can still be used through OK.
    if (const auto picture = Object()->Find<BaseButton>("Body/InnerContentArea/InnerTextBackground/" + name))
      picture->ButtonPressedEvent.Subscribe(*this, Connect);
  }
  okCallback = [](Ref<Dialog>) { Connect(); };
}

void PanhandleFriendsTimer::Awake() {
  Component::Awake();
  if (const auto askFriends = Object()->Find<BaseButton>("NP-AskFriends"))
    askFriends->ButtonPressedEvent.Subscribe(*this,
                                             [] { DialogManager::GetInstance()->DismissAllDialogs(); });
}

}  // namespace Velmora
