#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// Rate, no, or later; any other way out counts as later. Sound effects rest while it is open.
class AppRatingDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  void Awake() override;
  void Start() override;
  void OnDestroy() override;

  void RateButtonPressed();
  void NoButtonPressed();
  void LaterButtonPressed() { OnClose(false); }
};

}  // namespace Velmora
