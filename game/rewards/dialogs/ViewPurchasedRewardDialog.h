#pragma once
#include "game/rewards/Wallet.h"
#include "game/rewards/dialogs/RewardDialog.h"

namespace Velmora {

/// A reward of the wallet: its code, and what there is to know of it in its state.
class ViewPurchasedRewardDialog : public RewardDialog {
 public:
  static void Describe(ClassTable& table);

  Ref<ScrollableTextfield> textField;

  void Populate(Wallet::Reward reward);

 private:
  std::string_view Subject() const override { return "purchased reward"; }
  void OfferToCancel(Wallet::Reward reward);
};

}  // namespace Velmora
