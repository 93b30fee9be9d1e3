#pragma once
#include "game/fx/celebrations/RewardCelebrationController.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// Celebrates bought chips, by its trigger for a small, a large or a huge amount. Its template removes it.
class SuccessfulChipPurchaseController : public ChipRewardCelebrationController {
 public:
  static void Describe(ClassTable& table) { ChipRewardCelebrationController::Describe(table); }
  /// A new one in the middle of the screen, which takes what was bought to the meters.
  static Ref<SuccessfulChipPurchaseController> Celebrate(const std::string& productId,
                                                         const IAPValidationResult& bought);

 protected:
  void Play(std::int64_t numChips) override;
};

}  // namespace Velmora
