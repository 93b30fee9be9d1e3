#pragma once
#include "game/dialogs/Dialog.h"

// Asking friends for gifts.
namespace Velmora {

/// For a player who isn't logged in to Facebook: OK and each of its two pictures begin the log-in.
class PanhandlingLoginDialog : public Dialog {
 public:
  void Start() override;
};

/// Its button "NP-AskFriends" clears the screen of dialogs.
class PanhandleFriendsTimer : public Component {
 public:
  /// How an ask can stand.
  enum class phState { NO_PH, PH_READY, PH_WAITING, PH_NOT_ENOUGH_FRIENDS };

  void Awake() override;
};

}  // namespace Velmora
