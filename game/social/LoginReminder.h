#pragma once
#include "engine/tasks/Callback.h"

namespace Velmora {

/// The home page invites a guest to sign in: at once, then after ever longer pauses, and five times at most.
struct LoginReminder {
  /// After the last time he has closed it.
  static constexpr int FACEBOOK_CONNECT_REMIND_DAYS[] = {0, 1, 2, 3, 5};

  static constexpr std::string_view COUNT_KEY = "INSTALL_FACEBOOK_BLOCKER";

  static bool OkToShowFacebookConnectBlocker();
  /// On the choreography's queue.
  static void Queue(Callback<> shown);
};

}  // namespace Velmora
