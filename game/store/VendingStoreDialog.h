#pragma once
#include "game/store/ProductDialog.h"

namespace Velmora {

/// The chip store, which `MainView::DisplayStore` opens. Its "Body/Base" holds the "VendingStoreList", and
/// may hold a "StoreEffectPlacement". A "promostore" in the store's bundle dresses it.
class VendingStoreDialog : public ProductDialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Start() override;

 protected:
  FrameTask coShowPackages() override;
  std::string ErrorSource() const override { return "store"; }
  FrameTask coAnimateOut() override;
};

}  // namespace Velmora
