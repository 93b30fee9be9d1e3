#pragma once
// The areas that this game's library is built without. Their stubs can't be activated, never call a listener,
// and only say in the log what was asked of them.
#include "engine/tasks/Callback.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"

namespace Velmora::Orvane {

/// Hears how a conversation with support goes.
struct ICustomerSupportDelegate {
  Callback<bool> OnConversationStateChange;
  Callback<> ConversationEnded;
};

/// Hears how a purchase goes.
struct IPaymentsListener {
  Callback<bool /*status*/> OnPurchaseStarted, OnPurchaseClosed;
  Callback<std::string /*error*/> OnPurchaseFailed;
  Callback<std::string /*status*/, std::string /*receipt*/> OnPurchaseCompleted;
};

/// Hears what has come of an ad for another game.
struct ICrossPromoDelegate {
  Callback<bool /*shown*/, std::string /*status*/> OnCrossPromoShown;
  Callback<bool /*status*/, std::string /*error*/> OnCrossPromoRewardReceived;
};

/// Hears what has come of a rewarded video.
struct IMaxMediationListener {
  Callback<bool> ActivationStatus;
  Callback<bool /*shown*/, std::string /*message*/> IsRewardedAdShown;
  Callback<KQMaxMediationReward, std::string /*placement*/> DidReceiveReward;
};

/// The base of the domains that this build lacks: each operation is logged and refused.
class OrvaneDomainStub {
 protected:
  explicit OrvaneDomainStub(const char* className) : className(className) {}
  using Text = const std::string&;
  /// Logs the operation, and answers false.
  bool Refuse(const char* operation) const;

 private:
  const char* className;
};

/// In place of the support desk.
struct OrvaneDomainStubCustomerSupport : OrvaneDomainStub {
  OrvaneDomainStubCustomerSupport() : OrvaneDomainStub("OrvaneDomainStubCustomerSupport") {}
  bool Activate(const KQCustomerSupportConfiguration&) const { return Refuse("Activate"); }
  void ShowConversation() const { Refuse("ShowConversation"); }
  void ShowFaq() const { Refuse("ShowFaq"); }
  void SetDelegate(const ICustomerSupportDelegate&) const { Refuse("SetDelegate"); }
};

/// In place of the payments.
struct OrvaneDomainStubPayments : OrvaneDomainStub {
  OrvaneDomainStubPayments() : OrvaneDomainStub("OrvaneDomainStubPayments") {}
  bool Activate(Text projectId, int clientId, KQEnvironment, const IPaymentsListener&) const {
    return Refuse("Activate");
  }
  void Purchase(const KQPaymentsConfiguration&) const { Refuse("Purchase"); }
  void RestorePurchases() const { Refuse("RestorePurchases"); }
  void CompletePurchase(Text receipt) const { Refuse("CompletePurchase"); }
};

/// In place of the ads for other games.
struct OrvaneDomainStubCrossPromo : OrvaneDomainStub {
  OrvaneDomainStubCrossPromo() : OrvaneDomainStub("OrvaneDomainStubCrossPromo") {}
  bool Activate() const { return Refuse("Activate"); }
  void SetDelegate(const ICrossPromoDelegate&) const { Refuse("SetDelegate"); }
  void ShowCrossPromo() const { Refuse("ShowCrossPromo"); }
  void GetCrossPromoRewards() const { Refuse("GetCrossPromoRewards"); }
};

/// In place of the rewarded videos.
struct OrvaneDomainStubMaxMediation : OrvaneDomainStub {
  OrvaneDomainStubMaxMediation() : OrvaneDomainStub("OrvaneDomainStubMaxMediation") {}
  void Activate(const KQMaxMediationConfiguration&) const { Refuse("Activate"); }
  void SetListener(const IMaxMediationListener&) const { Refuse("SetListener"); }
  void ShowRewardedVideo(Text placement) const { Refuse("ShowRewardedVideo"); }
};

// Which class serves each area is settled here, when the game is compiled; nothing is loaded by name.
using ICustomerSupport = OrvaneDomainStubCustomerSupport;
using IPayments = OrvaneDomainStubPayments;
using ICrossPromo = OrvaneDomainStubCrossPromo;
using IMaxMediation = OrvaneDomainStubMaxMediation;

}  // namespace Velmora::Orvane
