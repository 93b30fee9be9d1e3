#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// The ways out to help; its template's buttons call it, and that for the questions is a `URLButton`. It
/// stays open meanwhile.
class HelpDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  void OnFanPageClick();
  void OnPrivacyClick();
  void OnTermsClick();
#ifndef NDEBUG
  /// Logs the names of what goes with a support ticket, never the values.
  void TestSupportMetadata();
#endif
};

}  // namespace Velmora
