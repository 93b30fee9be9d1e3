#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/value/DateTime.h"
#include "game/framework/Manager.h"
#include "game/net/operations/BlackjackController.h"
#include "game/net/operations/VideoPokerController.h"

namespace Velmora {

struct AvailableReward;
struct AvailableRewardDetails;
struct Balances;
struct BonusGamePlayResponse;
struct Challenge;
struct Common;
struct CouponRedemption;
struct CredentialsPreview;
struct CredentialsResponse;
struct DailyBonus;
struct DailyBonusPrize;
struct FreeChipsResult;
struct HiLoAdvanceResponse;
struct HourlyBonusWheel;
struct Index;
struct JackpotInfo;
struct LoyaltyTimerModel;
struct PickGameAResponse;
struct PickGameBResponse;
struct PlayerCollectiblesResponse;
struct PurchaseBundle;
struct PurchaseResponse;
struct PurchasedReward;
struct RecurringBonusResult;
struct RewardPropertyData;
struct RewardPurchaseRequest;
struct RewardPurchaseWithAddressRequest;
struct RewardRestriction;
struct StripFriend;
enum class Association;
enum class MigrationStrategy : int;
enum class StoreType : int;
namespace Challenges {
struct State;
}
namespace GameModels {
struct MetaData;
}
namespace SlotsModels {
struct SpinRequest;
struct SpinResult;
}  // namespace SlotsModels

/// The server's areas for the machines and the tables.
struct GamesControllers {
  ApiController rizazed, rurezozu;
  BlackjackController<FreeBetGameState> freeBet;
  BlackjackController<ProgressiveGameState> progressive;
  BlackjackController<DrelmJackGameState> drelmJack;
  BlackjackController<SingleDeckGameState> singleDeck;

  /// In any letter case; none for what is no game's name.
  const ApiController* ByGameName(std::string_view gameName) const;
  /// The same, but throws `std::invalid_argument`.
  const ApiController& Find(std::string_view gameName) const;
};

/// The game's one door to its server: one operation each for whatever the server can do. ServerCall.h tells
/// how they are called.
///
/// A new operation is a declaration here, in the section of its area, and a row in the source that the
/// section names:
///
///     ServerCall<Balances> GameServer::GetBalances() const { return balances.Get(); }
///
/// The answers' models are only declared here. ServerRow.h tells what can be said about a request besides its
/// path. A new area is one more ApiController below, with its line in the table in the source.
class GameServer : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<GameServer> GetInstance() { return Manager::GetInstance<GameServer>(); }

  /// Takes the areas' paths, at every connection. An index without any leaves them as they were.
  void InitializeDynamicEndpointControllers(const Index& index);

  /// Puts the session in order after a move at a table, or at a machine, has failed. Answers whether it is.
  Task<bool> RecoverForBlackjack();
  Task<bool> RecoverForSlotGameAction();

  // Account: AccountOperations.cpp
  ServerCall<Balances> GetBalances() const;
  ServerCall<> AcceptTermsOfService() const;
  /// The server explains a failure as a CouponRedemptionErrorResponse.
  ServerCall<CouponRedemption> Coupon_Redeem(std::string_view couponCode) const;

  // The player's social identities: AccountOperations.cpp
  /// Gives the device's account to the identity, unless that has one already: then `credentialsPreview` tells
  /// between what the player must choose. None when the server can't say. `beforeLinking` runs before the
  /// request that gives it away.
  Task<std::optional<Association>> AssociateFacebookAccount(std::string accessToken,
                                                            MigrationStrategy strategy,
                                                            Callback<> beforeLinking = {});
  Task<std::optional<Association>> AssociateAppleAccount(std::string jwtAccessToken, std::string firstName,
                                                         std::string lastName, Callback<> beforeLinking = {});
  /// Whether the identity has an account already, and how far that and the device's have come.
  ServerCall<CredentialsPreview> LinkAccount_GetAssociationPreviewData(std::string_view accessToken) const;
  ServerCall<CredentialsPreview> LinkAccount_GetAppleAssociationPreviewData(
      std::string_view jwtAccessToken) const;
  /// The choice: what becomes of the progress on this device.
  ServerCall<CredentialsResponse> LinkAccount_AssociateFacebook(std::string_view accessToken,
                                                                MigrationStrategy strategy) const;
  ServerCall<CredentialsResponse> LinkAccount_AssociateApple(std::string_view previewAppleToken,
                                                             std::string_view firstName,
                                                             std::string_view lastName,
                                                             MigrationStrategy strategy) const;
  static Association OutcomeOf(const ServerAnswer<CredentialsResponse>& link);
  /// The last answers to these.
  std::shared_ptr<CredentialsPreview> credentialsPreview;
  ServerAnswer<CredentialsResponse> credentialsResponse;

  // Blackjack: BlackjackController.h tells what they take and answer. The progressive table's are called
  // at its controller: `server->GetProgressiveController().Hit(roomId)`.

  using SingleDeck = BlackjackController<SingleDeckGameState>;
  TableMove<&SingleDeck::GetState> SingleDeckBlackjack_GetState{games.singleDeck};
  TableMove<&SingleDeck::GetRecoveryState> SingleDeckBlackjack_GetRecoveryState{games.singleDeck};
  TableMove<&SingleDeck::Deal> SingleDeckBlackjack_Deal{games.singleDeck};
  TableMove<&SingleDeck::Hit> SingleDeckBlackjack_Hit{games.singleDeck};
  TableMove<&SingleDeck::Stand> SingleDeckBlackjack_Stand{games.singleDeck};
  TableMove<&SingleDeck::DoubleDown> SingleDeckBlackjack_DoubleDown{games.singleDeck};
  TableMove<&SingleDeck::Split> SingleDeckBlackjack_Split{games.singleDeck};
  TableMove<&SingleDeck::Insurance> SingleDeckBlackjack_Insurance{games.singleDeck};
  TableMove<&SingleDeck::AcknowledgeSwingResolution> SingleDeckBlackjack_AcknowledgeSwingResolution{
      games.singleDeck};

  using FreeBet = BlackjackController<FreeBetGameState>;
  TableMove<&FreeBet::GetState> FreeBetBlackjack_GetState{games.freeBet};
  TableMove<&FreeBet::GetRecoveryState> FreeBetBlackjack_GetRecoveryState{games.freeBet};
  TableMove<&FreeBet::Deal> FreeBetBlackjack_Deal{games.freeBet};
  TableMove<&FreeBet::Hit> FreeBetBlackjack_Hit{games.freeBet};
  TableMove<&FreeBet::Stand> FreeBetBlackjack_Stand{games.freeBet};
  TableMove<&FreeBet::DoubleDown> FreeBetBlackjack_DoubleDown{games.freeBet};
  TableMove<&FreeBet::Split> FreeBetBlackjack_Split{games.freeBet};
  TableMove<&FreeBet::Insurance> FreeBetBlackjack_Insurance{games.freeBet};
  TableMove<&FreeBet::AcknowledgeSwingResolution> FreeBetBlackjack_AcknowledgeSwingResolution{games.freeBet};

  using DrelmJack = BlackjackController<DrelmJackGameState>;
  TableMove<&DrelmJack::GetState> DrelmJackBlackjack_GetState{games.drelmJack};
  TableMove<&DrelmJack::GetRecoveryState> DrelmJackBlackjack_GetRecoveryState{games.drelmJack};
  TableMove<&DrelmJack::Deal> DrelmJackBlackjack_Deal{games.drelmJack};
  TableMove<&DrelmJack::Hit> DrelmJackBlackjack_Hit{games.drelmJack};
  TableMove<&DrelmJack::Stand> DrelmJackBlackjack_Stand{games.drelmJack};
  TableMove<&DrelmJack::DoubleDown> DrelmJackBlackjack_DoubleDown{games.drelmJack};
  TableMove<&DrelmJack::Split> DrelmJackBlackjack_Split{games.drelmJack};
  TableMove<&DrelmJack::Insurance> DrelmJackBlackjack_Insurance{games.drelmJack};
  TableMove<&DrelmJack::AcknowledgeSwingResolution> DrelmJackBlackjack_AcknowledgeSwingResolution{
      games.drelmJack};

  const SingleDeck& GetSingleDeckController() const { return games.singleDeck; }
  const FreeBet& GetFreeBetController() const { return games.freeBet; }
  const DrelmJack& GetDrelmJackController() const { return games.drelmJack; }
  const auto& GetProgressiveController() const { return games.progressive; }
  const ApiController& GetRizazedController() const { return games.rizazed; }
  const GamesControllers& Games() const { return games; }

  // Video poker is called at its controller, too.
  const VideoPokerController& GetVideoPokerController() const { return videoPoker; }

  // Slot machines: SlotOperations.cpp. What is lost of a spin is found by comparing the machine with
  // `The<CurrentMachine>()`, so spins have to be applied to that. Bonus games apply themselves.

  /// The machine as the player left it, and the page to open.
  ServerCall<GameModels::MetaData> Game_GetMetaData(std::string_view gameName, bool allowRecovery) const;
  ServerCall<SlotsModels::SpinResult> Slots_Spin(std::string_view gameName, int wagerPerLine) const;
  ServerCall<SlotsModels::SpinResult> Slots_FreeSpin(std::string_view gameName, int wagerPerLine,
                                                     int freeSpinsRemaining,
                                                     const std::vector<int>& freeSpinTotals) const;
  ServerCall<HiLoAdvanceResponse> Rurezozu_Hilo_Advance(bool high) const;
  ServerCall<> Rurezozu_Hilo_Acknowledge_Gameover(int knownMoneyWon) const;
  ServerCall<PickGameAResponse> Rurezozu_MatchBonus_PickA(int index) const;
  ServerCall<PickGameBResponse> Rurezozu_MatchBonus_PickB(int index) const;

  // Bonuses: BonusOperations.cpp
  /// Also tells when the next video may be rewarded.
  ServerCall<RecurringBonusResult> VideoBonus_Collect() const;
  ServerCall<Balances> RatingBonus_Collect() const;
  /// The hub tells of the points. A claim that the server forbids is the caller's matter.
  ServerCall<LoyaltyTimerModel> LoyaltyTimer_Claim() const;
  ServerCall<HourlyBonusWheel> HourlyBonusWheel_Spin() const;
  ServerCall<Common> HourlyBonusWheel_Claim() const;
  ServerCall<DailyBonusPrize> DailyBonus_Collect() const;
  ServerCall<DailyBonus> DailyBonus_UpgradeLevelBonus() const;
  ServerCall<DailyBonus> DailyBonus_GetFinalResult() const;
  /// For who has run out of chips. The hub tells of them.
  ServerCall<FreeChipsResult> FreeChips() const;
  /// The bonus games of a blackjack table: begin one, go on with the unfinished one, take the payout.
  ServerCall<BonusGamePlayResponse> Game_PlayBonusGame(std::string_view gameId,
                                                       std::string_view roomId) const;
  ServerCall<BonusGamePlayResponse> Game_RecoverBonusGame(std::string_view gameId,
                                                          std::string_view roomId) const;
  ServerCall<BonusGamePlayResponse> Game_ClaimBonusGame(std::string_view gameId,
                                                        std::string_view roomId) const;

  // The strip, friends, collections and jackpots: StripOperations.cpp
  ServerCall<Challenges::State> Strip_GetState(bool allowRecovery) const;
  ServerCall<Challenge> Strip_ActivateChallenge(int newChallengeId) const;
  ServerCall<std::vector<StripFriend>> Strip_GetStripFriends() const;
  /// The same, asked at most once at a time. None for who isn't logged in to Facebook, and when it fails.
  Task<std::shared_ptr<const std::vector<StripFriend>>> GetStripFriends();
  ServerCall<PlayerCollectiblesResponse> CollectiblesByRoom(std::string_view gameName,
                                                            std::string_view roomId) const;
  ServerCall<PlayerCollectiblesResponse> AcknowledgeCollectibleAward(std::string_view collectibleId) const;
  /// All jackpots, or only the game's. The hub tells of them.
  ServerCall<JackpotInfo> ProgressiveGetState(std::string_view gameId) const;

  // Rewards and store: RewardOperations.cpp
  /// Near a place, its latitude first, or everywhere.
  ServerCall<std::vector<AvailableReward>> Rewards_GetAvailable(std::optional<Vector2> location) const;
  ServerCall<std::vector<RewardPropertyData>> Rewards_GetPropertyData(std::optional<Vector2> location) const;
  ServerCall<AvailableRewardDetails> Rewards_GetDetailsForReward(int rewardId) const;
  /// The server explains a refusal as a RewardPurchaseErrorResponse, if at all.
  ServerCall<PurchasedReward> Rewards_PurchaseReward(const RewardPurchaseRequest& request) const;
  ServerCall<PurchasedReward> Rewards_PurchaseRewardWithAddress(
      const RewardPurchaseWithAddressRequest& request) const;
  ServerCall<std::vector<PurchasedReward>> Rewards_GetPurchasedRewards() const;
  ServerCall<std::vector<RewardRestriction>> Rewards_GetRewardPartnerRestrictions() const;
  /// Answers what is refunded.
  ServerCall<Decimal> Rewards_CancelReward(int transactionId) const;
  ServerCall<std::vector<PurchaseBundle>> IAP_GetPurchasableProducts() const;
  /// What the server makes of a receipt, as the store has written it. Failures are the caller's matter: he
  /// keeps the receipt and shows it again.
  ServerCall<PurchaseResponse> IAP_ValidatePurchaseReceipt(StoreType store, const Json& receipt) const;

 private:
  using Link = std::function<ServerCall<CredentialsResponse>(const CredentialsPreview&)>;
  Task<bool> coRefreshStrip(bool allowRecovery);
  Task<std::optional<Association>> coAssociate(std::string service,
                                               ServerCall<CredentialsPreview> previewCall, Link link,
                                               Callback<> beforeLinking);

  struct Machine;
  std::optional<Machine> FindMachine(std::string_view gameName) const;
  ServerCall<SlotsModels::SpinResult> Spin(std::string_view gameName,
                                           const SlotsModels::SpinRequest& request) const;
  ServerCall<PurchasedReward> Purchase(Transaction request) const;

  ApiController balances, bonus, bonusGames, challenges, collectibles, coupon, credentials, dailyBonus,
      friends, hourlyWheelBonus, loyaltyTimer, progressives, purchase, rewards, termsOfService,
      washStateFreeChips;
  GamesControllers games;
  VideoPokerController videoPoker;

  std::shared_ptr<const std::vector<StripFriend>> stripFriendList;
  DateTime lastStripFriendServerCallTimestamp;
};

/// The same under its long name.
using RadezidarIdeDodAvazadIreror = GameServer;

}  // namespace Velmora
