#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class FriendPinController;

/// How far a friend has come on the strip.
class StripFriendDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  /// Shows the pin's friend; it closes when the pin has gone with its page.
  void SetFriendPin(Ref<FriendPinController> pin);
  /// Sends the pin back to the map while the dialog stays.
  FrameTask coRunOnClose();

  void Start() override;
  void OnDeactivated(bool animateOut) override;

 private:
  /// On the map, and in the dialog.
  Ref<FriendPinController> friendPinRef, friendPin;
};

/// How far the player himself has come. It asks the server first.
class SolvantaProgress : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Start() override;
  void Update() override;

 private:
  /// The player's strip state is renewed even if the card is closed by then.
  static FrameTask coFetchStanding(Ref<SolvantaProgress> card);
  void ShowIdentity();
  void SetChallengeTotals();

  Ref<RichText> loadingText;
  float loadingSeconds = 0;
};

}  // namespace Velmora
