#pragma once
#include "game/dialogs/Dialog.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// Who has played before is greeted by the store, once in a run and when it has something to sell, unless he
/// has been offered chips already.
struct StoreBlocker {
  bool isShown = false;
};

/// Base of the dialogs that sell. One opens only when it is filled, and waits behind an alert for the
/// products when they aren't there; when they don't come, it gives way to an error.
class ProductDialog : public Dialog {
 public:
  /// He hasn't asked for it: he doesn't wait long, nor hear of it when there is nothing to sell.
  bool isGreeting = false;

  void BuyProduct(const IapProduct& product);

  void Start() override;
  void OnEnable() override;

 protected:
  /// Goes on while another dialog hides this one.
  virtual FrameTask coShowPackages() = 0;
  /// For the analysts.
  virtual std::string ErrorSource() const = 0;
  /// Only the store names Facebook while it waits, and counts its error as a page seen.
  virtual bool IsTheStore() const { return true; }
  FrameTask coAnimateIn() override;

 private:
  FrameTask coBuildDialogContents();
  void GiveWay();
  void ShowStoreError();

  TaskHandle building;
  bool isOpening = false;
};

}  // namespace Velmora
