#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// The ways out to help; its template's buttons call it. It stays open meanwhile.
class HelpDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  void OnFanPageClick();
  void OnFaqClick();
  void OnPrivacyClick();
  void OnTermsClick();
#ifndef NDEBUG
  /// Logs the names of what goes with a support ticket, never the values.
  void TestSupportMetadata();
#endif
};

}  // namespace Velmora
