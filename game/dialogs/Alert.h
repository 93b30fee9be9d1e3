#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// A dialog that interrupts all others, shown by `AlertManager`.
class Alert : public Dialog {
 public:
  static void Describe(ClassTable& table);

  /// It closes, whatever its tag and prompt say, before the callback runs.
  void OnOk() override { CloseAndTell(okCallback); }
  void OnCancel() override { CloseAndTell(cancelCallback); }

 protected:
  Ref<DialogManager> GetManager() const override;
  void RaiseOpened() override;
  void OnAnimateOutComplete() override;

 private:
  void CloseAndTell(const Callback<Ref<Dialog>>& callback);
};

/// Says for what the player waits. While it blocks, it darkens the screen and stops the game.
class WaitingAlert : public Alert {
 public:
  static void Describe(ClassTable& table);

  /// "Body/Spinner": turns as long as it waits.
  Ref<SceneObject> spinner;

  void SetBlocking(bool blocking);
  bool IsBlocking() const { return isBlocking; }
  /// While it blocks, the key does nothing.
  bool OnAndroidBackButtonPressed() override;

  void Awake() override;
  void OnEnable() override;

 private:
  FrameTask coTurnSpinner();

  bool isBlocking = true;
};

}  // namespace Velmora
