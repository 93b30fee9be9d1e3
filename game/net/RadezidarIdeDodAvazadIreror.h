#pragma once
#include <string_view>

#include "game/framework/Manager.h"
#include "game/net/ApiController.h"
#include "game/net/ServerCall.h"

namespace Velmora {

struct Balances;
struct CouponRedemption;
struct CredentialsPreview;
struct CredentialsResponse;
struct Index;
enum class MigrationStrategy : int;
namespace Challenges {
struct State;
}
namespace GameModels {
struct MetaData;
}

/// The game's one door to its server: one operation each for whatever the server can do. ServerCall.h tells
/// how they are called.
///
/// A new operation is a declaration here, in the section of its area, and a row in the source that the
/// section names:
///
///     ServerCall<Balances> GameServer::GetBalances() const { return balances.Get(); }
///
/// The answers' models are only declared here. ServerRow.h tells what can be said about a request besides its
/// path. A new area is one more ApiController below, with its line in the table in the source. Games that
/// share their operations have a controller of their own, and the rows here lead to it.
class RadezidarIdeDodAvazadIreror : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<RadezidarIdeDodAvazadIreror> GetInstance() {
    return Manager::GetInstance<RadezidarIdeDodAvazadIreror>();
  }

  /// Takes the areas' paths, at every connection. An index without any leaves them as they were.
  void InitializeDynamicEndpointControllers(const Index& index);

  /// Puts the session in order after a move at a table, or at a machine, has failed. Answers whether it is.
  Task<bool> RecoverForBlackjack();
  Task<bool> RecoverForSlotGameAction();

  // ---- Account: AccountOperations.cpp

  ServerCall<Balances> GetBalances() const;
  ServerCall<> AcceptTermsOfService() const;
  /// The server explains a failure as a CouponRedemptionErrorResponse.
  ServerCall<CouponRedemption> Coupon_Redeem(std::string_view couponCode) const;

  // ---- The player's social identities: AccountOperations.cpp

  /// Gives the device's account to the identity, unless that has one already: then the player must choose,
  /// and `credentialsPreview` tells between what. False when the server can't be asked.
  Task<bool> AssociateFacebookAccount(std::string accessToken, MigrationStrategy strategy);
  Task<bool> AssociateAppleAccount(std::string jwtAccessToken, std::string firstName, std::string lastName);
  /// The choice: what becomes of the progress on this device.
  ServerCall<CredentialsResponse> LinkAccount_AssociateFacebook(std::string_view accessToken,
                                                                MigrationStrategy strategy) const;
  ServerCall<CredentialsResponse> LinkAccount_AssociateApple(std::string_view previewAppleToken,
                                                             std::string_view firstName,
                                                             std::string_view lastName,
                                                             MigrationStrategy strategy) const;
  /// The last answers to these.
  std::shared_ptr<CredentialsPreview> credentialsPreview;
  std::shared_ptr<CredentialsResponse> credentialsResponse;

  // ---- Slot machines: SlotOperations.cpp

  /// The machine as the player left it.
  ServerCall<GameModels::MetaData> Game_GetMetaData(std::string_view gameName, bool allowRecovery) const;

  // ---- The strip: StripOperations.cpp

  ServerCall<Challenges::State> Strip_GetState(bool allowRecovery) const;

 private:
  using Link = std::function<ServerCall<CredentialsResponse>(const CredentialsPreview&)>;
  Task<bool> coRefreshStrip(bool allowRecovery);
  Task<bool> coAssociate(ServerCall<CredentialsPreview> previewCall, Link link);

  ApiController balances, bonus, bonusGames, challenges, collectibles, coupon, credentials, dailyBonus,
      friends, hourlyWheelBonus, loyaltyTimer, progressives, purchase, rewards, termsOfService,
      washStateFreeChips;
  // The games.
  ApiController rizazed, rurezozu, freeBetBlackjack, progressiveBlackjack, drelmJackBlackjack,
      singleDeckBlackjack;
};

using GameServer = RadezidarIdeDodAvazadIreror;

}  // namespace Velmora
