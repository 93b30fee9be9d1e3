#pragma once
#include "engine/motion/Tween.h"
#include "game/net/requests/ServerCall.h"
#include "game/rewards/BuyerDetails.h"
#include "game/rewards/dialogs/RewardDialog.h"

namespace Velmora {

class CheckboxBase;
class RewardEntryContent;
class Slider;
class VIPIcon;

NAMED_ENUM(RewardPurchaseDialogStateEnum, Undefined, DescAndTermsOverview, FullDesc, RewardTerms,
           UserDataEntry, UserAddressDataEntry, PurchaseConfirmed);

/// Where the player reads about a reward and buys it. Each state has a panel of its name in the slider.
class RewardPurchaseDialogShell : public RewardDialog {
 public:
  using State = RewardPurchaseDialogStateEnum;
  static void Describe(ClassTable& table);

  Ref<Slider> slider;
  Ref<SceneObject> acceptTermsObj, levelLockInfoObj;
  Ref<CheckboxBase> acceptTermsCheckbox;
  Ref<VIPIcon> levelLockIcon;
  Ref<ScalingButton> nextButton, purchaseButton, soldOutButton, gotoWalletButton, backToPreviousButton;
  /// Of the game's own terms.
  std::string termsUrl;

  void SetSelectedRewardDetails(AvailableRewardDetails availableRewardDetails);
  void ChangeDialogState(State newState);
  /// He had accepted the terms and pressed Next when he was asked to log in.
  void ContinueAfterLogin();

  void Awake() override;

 private:
  template <class T = SceneObject>
  Ref<T> Panel(State which) const;
  void FillOverview();
  void FillFullDescription();
  void FillTerms();
  void UpdateButtons();

  void OnTermsAcceptCheckboxModified();
  void OnNextButtonPressed();
  void OnPurchasePressed();
  /// Of its partner; may be none.
  const RewardRestriction* Restriction() const;
  /// If not, the player is told.
  bool MayBuy() const;
  BuyerDetails Buyer() const;
  ServerCall<PurchasedReward> PurchaseRequest() const;
  static FrameTask coPurchase(Ref<RewardPurchaseDialogShell> dialog);

  AvailableRewardDetails details;
  State state = State::Undefined;
  Tween sliding;
  TaskHandle purchasing;
};

}  // namespace Velmora
