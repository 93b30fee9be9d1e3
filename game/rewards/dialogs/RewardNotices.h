#pragma once
#include "game/dialogs/Dialog.h"
#include "game/net/requests/ServerCall.h"
#include "game/rewards/Wallet.h"

namespace Velmora {

/// Tells in the server's own words why it neither sells nor takes back a reward. Of all other failures the
/// network tells.
FrameTask coExplainRefusal(ServerFailure failure);

/// Asks whether a reward is really to be given back. If so, its points fly home and the wallet is left.
class CancelRewardDialog : public Dialog {
 public:
  static void Open(Wallet::Reward reward);
  void OnOk() override;
  void OnCancel() override;

 private:
  Wallet::Reward reward;
};

/// A reward costs more than the player has. OK also closes the dialog of that reward.
class InsufficientLoyaltyDialog : public Dialog {
 public:
  static void Open();
  void OnOk() override;
};

/// Tells what loyalty points are for, and leads to the catalogue.
class RewardEducationDialog : public Dialog {
 public:
  static constexpr std::string_view SEEN_KEY = "KnowsLoyaltyPoints";
  static void Describe(ClassTable& table);
  /// Until a player who has never seen it on this device has closed it.
  static FrameTask coIntroduce();

  Ref<ScalingButton> rewardsButton;
  /// What the loyalty timer gives; may be none.
  Ref<RichText> loyaltyText;

  void Start() override;

 private:
  FrameTask coAnimateOut() override;
};

}  // namespace Velmora
