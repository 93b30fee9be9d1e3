#pragma once
#include <optional>

#include "game/store/ProductDialog.h"

namespace Velmora {

/// Offers one pack of chips, or the way to the store, to who has run out.
class LowFundsDialog : public ProductDialog {
 public:
  static void Describe(ClassTable& table);

  Ref<ScalingButton> visitStoreButton, buyButton;
  Ref<RichText> BaseBundleAmount, BonusPercentage, TotalBundleAmount, TotalBundleCost;
  /// All that shows the pack.
  Ref<SceneObject> BundleSceneObject;

  void Start() override;

 protected:
  FrameTask coShowPackages() override;
  std::string ErrorSource() const override { return "insufficient_funds_dialog"; }
  bool IsTheStore() const override { return false; }

 private:
  void ShowBundleAndButton(bool show);
  void BuyBundle();
  void OnVisitStore();

  std::optional<IapProduct> offer;
};

}  // namespace Velmora
