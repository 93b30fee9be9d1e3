#pragma once
#include "engine/value/Decimal.h"
#include "game/dialogs/Dialog.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

/// Shows what a coupon has brought. Before it closes, the amount flies to its meter.
class CouponRedeemedSuccessfullyDialog : public Dialog {
 public:
  /// In the bundle "main".
  static constexpr const char* PATH = "prefabs/Dialogs/CouponRedeemedSuccessfullyDialog";
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  // One of the two; it adds the meter's claim.
  void SetNumberChips(Decimal amount);
  void SetNumberLoyalty(Decimal amount);

  /// Closes it whatever its tag.
  void OnOk() override;
  bool OnAndroidBackButtonPressed() override { return true; }
  void Start() override;
  void OnDestroy() override;

 protected:
  FrameTask coAnimateOut() override;

 private:
  struct Gift;
  void Show(const Gift& shown, Decimal shownAmount);
  void FlyOff();

  const Gift* gift = nullptr;
  std::int64_t amount = 0;
  MeterClaim claim;
};

}  // namespace Velmora
