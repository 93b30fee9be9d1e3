#include "game/platform/orvane/BIEvent.h"

#include <fmt/format.h>

#include "engine/value/ModelTable.h"

namespace Velmora {
namespace {

/// Each between two blanks.
constexpr std::string_view DETAILS =
    " LobbyName SublobbyName Origin LobbyCardPageNumber LobbyCardPosition LobbyCardId RewardsSortGroup"
    " SubLobbyPath RewardsSortGroupChild PeriodicBonusName TimedBonusId ConfigInAppId ConfigCacheKey"
    " ProgressionFeature ChipsDown ChipsUp LoyaltyDown LoyaltyUp PremiumDown PremiumUp VipDown VipUp"
    " IsPickerGame MultiplierUsed DailyStreakNumber BaseLpAmount StreakLpAmount LevelLpAmount"
    " StreakChipUp ChipsPurchased VipChipUp CollectibleId CollectibleStatus Rarity PayTier PunchNumber"
    " ChipBalanceChangeEvent CouponCode CouponName CouponId CouponErrorCode ErrorString ErrorCode"
    " GameName BonusGameName BonusGameType FreeSpinsEarned RespinsEarned GameSpinMode IsFreeSpin"
    " NumSpinsThisSession SpinID BetAmount BetChangeType IsBetMaxAchieved IsBetMaxPossible"
    " BetTierAchieved BetTier DialogName WidgetName ButtonName QuestionValue QuestionAnswer"
    " ButtonPressTime EventTriggeringAgent EventTriggeringOrigin LoadTime SettingsAudioState"
    " SettingsBatteryState SettingsLanguageCode SocialNetworkState DeviceModel"
    " DeviceUniqueAttributionDeviceId DeviceUniqueAdvertisingId DeviceUniqueAuthId DeviceOS"
    " DeviceSystemMemorySize DeviceMonoHeapSize DeviceLocalDateTimeInEpoch"
    " DeviceBundleCacheMaxAvailableSize DeviceBundleCacheFreeSize DeviceBundleCacheOccupiedSize"
    " GraphicsDeviceName GraphicsDeviceVersion GraphicsShaderLevel ContentKey DeviceLocale StoreName"
    " StoreLocale SmartPackageId PurchasePackageId PricingPackageId TransactionId LevelDefintion isRetry"
    " InAppPurchaseFunnelKey InAppPurchaseServiceProvidedData InAppPurchaseConfigProvidedData"
    " SocialNetworkName SocialNetworkId AccountConflictFlag SocialConnectedSupportCode"
    " ConnectedSupportCode AnonSupportCode SocialConnectedPlayerId ConnectedPlayerId AnonymousPlayerId"
    " SocialConnectedKqaId AnonymousKqaId SocialConnectedSessionId ConnectedSessionId AnonymousSessionId"
    " PrecedingFacebookConnectionState PrecedingAppleConnectionState GenericInformationField"
    " IsNewInstall LoyaltyCost RewardOfferId RewardID AddressRequiredFlag RedemptionCode"
    " DeviceLocationCountryFromIPMatch DeviceLocationCityFromIPMatch DeviceLocationRegionFromIPMatch"
    " AccountLookupType DeviceLocationContinentFromIPMatch LoyaltyLocked ProgressiveGameId"
    " ProgressivePoolsIds WinningProgressivePoolId RemoteChipWinAmount FavoritedGameFlag TournamentFlag"
    " QuestInstanceId QuestType QuestDefinitionId QuestMilestoneIndex QuestMilestoneTotal"
    " QuestPointsBalanceAfterIncrement QuestPointsIncrementalAmount QuestActionsName QuestAwardBundleId"
    " QuestCampaignId QuestCampaignItemId QuestCampaignItemRoundCount GoalType NextGoalType"
    " DesignatedGameName MilestonePercent TotalQuestPoint CollectionId Delta TotalCount BundleList"
    " ShareChannel ShareCompleted DeeplinkType DeeplinkTriggerType StartFromDeeplink ActionId SystemType"
    " IsLocalAction DeeplinkSource FacebookAppRequestType FacebookRequestSentCount FromFacebookId"
    " ConsumableId BoosterMode SoldOutFlag RemainingConsumables SmartPackages PurchaseData Boosters"
    " CollectibleAwards TasksProgressionInformation SagaPercentageProgression Result Stars AveregeBet"
    " DifficultyBonus TotalSpinUsed TotalCoinsIn CancellationFlag PackagesShown Type SpinsRemaining Date"
    " RetryFlag IsRecovery IsAvailable AutoSpinsRemaining IpAddress GachaId TumbleSpin Url RemainingTime"
    " BoostDelta Image ImagePosition ConnectionState System IsSendAll IsReceiveAll ExperienceUp"
    " CompletedPrize SpeedBonus BetupBonus TermsVersion PushRewardInfo BIPosition BIPurpose BIDetails"
    " RemotePush CampaignId CurrentStampCount TargetStampCount PurchasesForPurchaseBonus"
    " AverageIapChipsAmount TotalIapChipsAmount AwardCollected LocalNotification Deeplink BoosterAwarded"
    " AwardProfileId BaseChipAward ChipLevelBonus BaseVipAward VipLevelBonus ProgressiveWon StreakVipUp"
    " FinalPosition trackerToken trackerName network campaign adgroup creative clickLabel costType"
    " costCurrency costAmount AdUnitName AdType PreloadType PreloadDelay ImpressionData AdRemaining"
    " AdNextAt CasinoId PedestrianId MissionId MissionNumber EventId UserInputLong UserInputString"
    " CounterId CounterDelta CountersAwarded CounterNewValue CounterManipulateResponseCode ClubId"
    " ClubName ClubInvitationUrl ClubInvitationSender ClubJoinChannel NumberOfClubMembers ClubKqaIds"
    " ClubSearchInput ClubVaultId ClubPointsUp ClubPointsBalance VaultProgressPercentage ClubRanking"
    " TeamClubPointBalance ClubKeyId GameSpinEndpoint KeyProgressPercentage RemovedPlayerKqaId"
    " ViewVariables VipTier Level LevelIncrement InAppUpdateResult EmojiId CallingPoint"
    " FreeSpinTokenHashId InventoryItemGUID InventoryItemSubType InventoryItemAmount"
    " InventoryItemExpireDate InventoryItemDelta AwardPackageGuid TurboSpinsOn BonusNowPurchase"
    " BonusNowPurchaseAmount BonusNowBonusType AlbumSeasonId AlbumPackRarity AlbumPackIsMagic"
    " AlbumStickerTotalIncreament AlbumTotalStardustIncreament AlbumPackOpenedInfo"
    " AlbumStickerOpenedInfo AlbumPackCollectInfo AlbumSeasonRun"
    " ";

}  // namespace

BIEventDetails& BIEventDetails::Set(std::string_view name, Json value) {
  if (DETAILS.find(fmt::format(" {} ", name)) == DETAILS.npos) {
    throw std::invalid_argument(fmt::format("An event has no detail {}", name));
  }
  fields.Set(name, std::move(value));
  return *this;
}

BIEventDetails& BIEventDetails::Merge(const BIEventDetails& other) {
  for (const auto [name, value] : other.fields.Members()) {
    if (value.HasValue()) fields.Set(name, value);
  }
  return *this;
}

void BIEventDetails::AddBoosterPair(const std::string& boosterId, const std::string& amount) {
  fields.Slot("BoosterAwarded").Add(Json::Object({{"BoosterId", boosterId}, {"Amount", amount}}));
}

void BIEventBaseData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, IncompleteData, ServerTimeMS, PlayerID, KQAID, SupportCode, SessionID, Environment,
               RealTime, AppBuild, AppVersion, GamePlatform, BalanceChips, BalanceLoyalty, BalancePremium,
               ProgressionLevel, ProgressionPoints, ExperiencePoints, VIPTier, VIPValue, ABTestGroups,
               LoyaltyLocked, Monetizer, ConnectedServices, ConnectedServiceIds, EventGroup, EventName,
               EventDetails, DeviceLocationCountryFromIPMatch, SocialNetwork, Tiers, ClubId);
}

std::string BIEventBaseData::ToJson() const {
  const Json all = Velmora::ToJson(*this);
  Json present = Json::Object();
  for (const auto [name, value] : all.Members()) {
    if (value.HasValue()) present.Set(name, value);
  }
  return present.Write();
}

}  // namespace Velmora
