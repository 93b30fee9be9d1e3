#pragma once
#include "engine/value/Decimal.h"
#include "game/framework/Manager.h"
#include "game/fx/celebrations/ChipGiftDialog.h"

namespace Velmora {

/// A gift of chips after a bad run.
class LadyLuckDialog : public ChipGiftDialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  void SetNumberChips(Decimal chips);

  void OnOk() override { OnClose(false); }
  bool OnAndroidBackButtonPressed() override { return true; }
  void Start() override;

 protected:
  void OnAnimateInComplete() override;
};

/// Queues the dialog for every gift that the server grants.
class LadyLuckFlow : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
