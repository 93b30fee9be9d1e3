#pragma once
#include "game/dialogs/Dialog.h"

// Dialogs that throw away what this device has kept. Their templates' buttons call them.
namespace Velmora {

/// Offers to delete all that was downloaded.
class ClearCacheDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  void OnYesButtonPressed();
};

/// Deletes it, and ends the game.
class ClearCacheAreYouSureDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  void OnYesButtonPressed();
};

/// The server doesn't know the player's account: he can try again, or begin with a new one.
class AccountResetDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  void RetryButtonPressed();
  void ResetAccountButtonPressed();
  void Awake() override;
};

}  // namespace Velmora
