#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class HyperLinkRichText;

/// Asks the player to accept the terms of service and the privacy policy. It closes only when the server has
/// his yes.
class GDPRDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  Ref<HyperLinkRichText> tancUrl, privacyUrl;
  /// Shows for a moment when the server didn't take the yes.
  Ref<RichText> errorMsg;

  /// The callback is dropped when the dialog ends in another way.
  void SetupGDPRDialog(const std::string& termsUrl, const std::string& privacyPolicyUrl, Callback<> accepted);

  void Awake() override;
  void OnOk() override;

 private:
  FrameTask coAccept();
  FrameTask coShowError();

  Callback<> onAcceptedCb;
  TaskHandle communicating, showingError;
};

}  // namespace Velmora
