#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// Up as long as the server can't be reached: OK tries again, and it closes itself when the server answers.
class ConnectionErrorDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  Callback<> retryAction;

  void Awake() override;
  void OnOk() override;

 private:
  void OnNetworkError();
  void OnNetworkRestored();
  FrameTask coOfferRetry();

  double connectionErrorTimer = 0, retryTime = 0;  // in real time
  TaskHandle offering;
};

}  // namespace Velmora
