#pragma once
#include "game/social/AuthManager.h"
#include "game/social/LoginButtons.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// Signs the player in as Mara Quill, by taps: he keeps his account and has 2,500 chips more. The service is
/// "Facebook" or "Apple".
inline void SignIn(GameTest& test, const std::string& service = "Facebook") {
  AskToLogIn("");
  test.Tap("Sign in with " + service);
  test.Tap("StandInSheet/Mara Quill");
  test.Tap("AuthLoginDeviceSyncedDialog/OKButton");
  test.Tap("SocialSignInBonusChipDialog/OKButton");
  test.UntilGone("SocialSignInBonusChipDialog");
}

/// Whoever follows on him plays afterwards.
inline void SignOut(GameTest& test, const std::string& service = "Facebook") {
  AskToLogIn("");
  test.Tap("Disconnect " + service);
  test.Until([] { return !AuthManager::GetInstance()->IsAnyAuthLoggedIn(); });
  test.Seconds(5);
}

}  // namespace Velmora
