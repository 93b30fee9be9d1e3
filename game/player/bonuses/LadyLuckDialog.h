#pragma once
#include "engine/value/Decimal.h"
#include "game/dialogs/Dialog.h"
#include "game/framework/Manager.h"

namespace Velmora {

class ChipPurchaseEffectControllerScript;

/// A gift of chips after a bad run. It has closed only when they have flown to the meter.
class LadyLuckDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  void SetNumberChips(Decimal chips);

  void OnOk() override { OnClose(false); }
  bool OnAndroidBackButtonPressed() override { return true; }
  void Start() override;

 protected:
  void OnAnimateInComplete() override;
  FrameTask coAnimateOut() override;

 private:
  Ref<ChipPurchaseEffectControllerScript> effect;
};

/// Queues the dialog for every gift that the server grants.
class LadyLuckFlow : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
