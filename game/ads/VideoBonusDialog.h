#pragma once
#include "engine/value/Decimal.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// Offers chips and points for watching a video.
class VideoBonusDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  /// `answer` hears of the choice when the dialog has closed; of any other end it hears nothing.
  void SetupDialog(Decimal chips, Decimal loyalty, Callback<bool> answer);
  void OnOk() override;

 private:
  void noButtonPressed();
  void Choose(bool watches);

  Ref<RichText> ChipsText, LoyaltyText;
  Callback<bool> answer;
};

}  // namespace Velmora
