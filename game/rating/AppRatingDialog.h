#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class RichText;

/// Rate, no, or later; any other way out counts as later. Sound effects rest while it is open.
class AppRatingDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  /// Shows the manager's incentive; may be missing.
  Ref<RichText> ChipTotal;

  void Awake() override;
  void Start() override;
  void OnDestroy() override;

  void RateButtonPressed();
  void NoButtonPressed();
  void LaterButtonPressed() { OnClose(false); }
};

}  // namespace Velmora
