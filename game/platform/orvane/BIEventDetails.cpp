/*
 * Keeps the details of an analysts' event to the names and kinds of value that the table below
 * lists. Set looks a name up with KindOf and stores the value only when its kind fits, so a wrong
 * name or value fails at the place that sets it. Merge and AddBoosterPair write to the same fields
 * without that check, as their content has a known form already. The Describe methods list the
 * fields of the small records that go into the lists and objects among the details.
 */
#include "game/platform/orvane/BIEventDetails.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

/// By their kinds, each name between two blanks.
constexpr struct {
  // The kind that a value must have for the names beside it. Go by the row and not by the name:
  // IsNewInstall and IsPickerGame stand under Number, so they take 1 and not true, while
  // IsFreeSpin is a Flag.
  Json::Kind kind;
  // One long text, joined from the pieces. Each piece starts with a blank and the last one of a
  // row ends with one; without them two names would run together, or the last would not be found.
  std::string_view names;
} DETAILS[] = {
    {Json::Kind::Number,
     " LobbyName LobbyCardPageNumber PeriodicBonusName ChipsDown ChipsUp LoyaltyDown LoyaltyUp"
     " PremiumDown PremiumUp VipDown VipUp IsPickerGame MultiplierUsed DailyStreakNumber BaseLpAmount"
     " StreakLpAmount LevelLpAmount StreakChipUp ChipsPurchased VipChipUp PayTier PunchNumber"
     " FreeSpinsEarned RespinsEarned GameSpinMode NumSpinsThisSession BetAmount BetChangeType"
     " BetTierAchieved BetTier ButtonPressTime LoadTime SettingsAudioState SettingsBatteryState"
     " SocialNetworkState DeviceSystemMemorySize DeviceMonoHeapSize DeviceLocalDateTimeInEpoch"
     " DeviceBundleCacheMaxAvailableSize DeviceBundleCacheFreeSize DeviceBundleCacheOccupiedSize"
     " GraphicsShaderLevel SocialNetworkName AccountConflictFlag PrecedingFacebookConnectionState"
     " PrecedingAppleConnectionState IsNewInstall LoyaltyCost RewardOfferId RewardID AddressRequiredFlag"
     " RemoteChipWinAmount QuestMilestoneIndex QuestMilestoneTotal QuestPointsBalanceAfterIncrement"
     " QuestPointsIncrementalAmount QuestCampaignItemRoundCount MilestonePercent TotalQuestPoint Delta"
     " TotalCount ShareCompleted DeeplinkTriggerType FacebookAppRequestType FacebookRequestSentCount"
     " FromFacebookId BoosterMode SoldOutFlag RemainingConsumables SagaPercentageProgression Stars"
     " AveregeBet DifficultyBonus TotalSpinUsed TotalCoinsIn CancellationFlag PackagesShown"
     " SpinsRemaining AutoSpinsRemaining TumbleSpin BoostDelta ImagePosition ConnectionState IsReceiveAll"
     " ExperienceUp RemotePush CurrentStampCount TargetStampCount AverageIapChipsAmount"
     " TotalIapChipsAmount AwardCollected LocalNotification Deeplink BaseChipAward ChipLevelBonus"
     " BaseVipAward VipLevelBonus ProgressiveWon StreakVipUp FinalPosition costAmount PreloadType"
     " PreloadDelay AdRemaining MissionNumber UserInputLong CounterDelta CounterNewValue"
     " ClubInvitationSender ClubJoinChannel NumberOfClubMembers ClubVaultId ClubPointsUp"
     " ClubPointsBalance VaultProgressPercentage ClubRanking TeamClubPointBalance ClubKeyId"
     " KeyProgressPercentage VipTier Level LevelIncrement InventoryItemAmount InventoryItemDelta"
     " TurboSpinsOn BonusNowPurchaseAmount AlbumPackRarity AlbumPackIsMagic AlbumStickerTotalIncreament"
     " AlbumTotalStardustIncreament AlbumSeasonRun "},
    {Json::Kind::Text,
     " SublobbyName Origin LobbyCardPosition LobbyCardId RewardsSortGroup SubLobbyPath"
     " RewardsSortGroupChild TimedBonusId ConfigInAppId ConfigCacheKey CollectibleId CollectibleStatus"
     " Rarity ChipBalanceChangeEvent CouponCode CouponName CouponId CouponErrorCode ErrorString ErrorCode"
     " GameName BonusGameName BonusGameType SpinID DialogName WidgetName ButtonName QuestionValue"
     " QuestionAnswer EventTriggeringAgent EventTriggeringOrigin SettingsLanguageCode DeviceModel"
     " DeviceUniqueAttributionDeviceId DeviceUniqueAdvertisingId DeviceUniqueAuthId DeviceOS"
     " GraphicsDeviceName GraphicsDeviceVersion ContentKey DeviceLocale StoreName StoreLocale"
     " SmartPackageId PurchasePackageId PricingPackageId TransactionId LevelDefintion"
     " InAppPurchaseFunnelKey SocialNetworkId SocialConnectedSupportCode ConnectedSupportCode"
     " AnonSupportCode SocialConnectedPlayerId ConnectedPlayerId AnonymousPlayerId SocialConnectedKqaId"
     " AnonymousKqaId SocialConnectedSessionId ConnectedSessionId AnonymousSessionId"
     " GenericInformationField RedemptionCode DeviceLocationCountryFromIPMatch"
     " DeviceLocationCityFromIPMatch DeviceLocationRegionFromIPMatch AccountLookupType"
     " DeviceLocationContinentFromIPMatch ProgressiveGameId WinningProgressivePoolId QuestInstanceId"
     " QuestType QuestDefinitionId QuestActionsName QuestAwardBundleId QuestCampaignId"
     " QuestCampaignItemId GoalType NextGoalType DesignatedGameName CollectionId ShareChannel"
     " DeeplinkType ActionId SystemType DeeplinkSource ConsumableId Type Date IpAddress GachaId Url"
     " RemainingTime Image System TermsVersion BIPosition BIPurpose BIDetails CampaignId AwardProfileId"
     " trackerToken trackerName network campaign adgroup creative clickLabel costType costCurrency"
     " AdUnitName AdType AdNextAt CasinoId PedestrianId MissionId EventId UserInputString CounterId"
     " CounterManipulateResponseCode ClubId ClubName ClubInvitationUrl ClubSearchInput GameSpinEndpoint"
     " RemovedPlayerKqaId EmojiId CallingPoint FreeSpinTokenHashId InventoryItemGUID InventoryItemSubType"
     " InventoryItemExpireDate AwardPackageGuid BonusNowBonusType AlbumSeasonId "},
    {Json::Kind::List,
     " ProgressionFeature ProgressivePoolsIds BundleList SmartPackages Boosters CollectibleAwards"
     " PurchasesForPurchaseBonus BoosterAwarded CountersAwarded ClubKqaIds AlbumPackOpenedInfo"
     " AlbumStickerOpenedInfo AlbumPackCollectInfo "},
    {Json::Kind::Flag,
     " IsFreeSpin IsBetMaxAchieved IsBetMaxPossible isRetry LoyaltyLocked FavoritedGameFlag"
     " TournamentFlag StartFromDeeplink IsLocalAction Result RetryFlag IsRecovery IsAvailable IsSendAll"
     " InAppUpdateResult BonusNowPurchase "},
    {Json::Kind::Object,
     " InAppPurchaseServiceProvidedData InAppPurchaseConfigProvidedData PurchaseData"
     " TasksProgressionInformation CompletedPrize SpeedBonus BetupBonus PushRewardInfo ImpressionData"
     " ViewVariables "},
};

// Finds the row that has the name as a whole word and answers its kind. The rows are tried from
// the top, so a name belongs in one row only.
Json::Kind KindOf(std::string_view name) {
  for (const auto& [kind, names] : DETAILS) {
    // The blanks around the name keep a part of a longer name from matching. "Level" is found as "
    // Level " and not inside LevelIncrement or VipLevelBonus, while "Vip" is found nowhere, though
    // VipUp and VipTier contain it. Upper and lower case count, and the spelling must be that of
    // the table, as in AveregeBet.
    if (names.find(fmt::format(" {} ", name)) != names.npos) return kind;
  }
  // Reached when no row has the name; a new detail must be entered in the table before it can be
  // set.
  throw std::invalid_argument(fmt::format("An event has no detail {}", name));
}

}  // namespace

BIEventDetails& BIEventDetails::Set(std::string_view name, Json value) {
  // Looked up before the value is examined, so an unknown name throws even when the value is null.
  const Json::Kind kind = KindOf(name);
  if (!value.HasValue()) {
    // Null takes back what an earlier Set or Merge stored under the name.
    fields.Remove(name);
  } else if (value.Is(kind)) {
    fields.Set(name, std::move(value));
  } else {
    // Thrown before anything is stored, so the detail keeps its former value. Setting GameName to
    // 5 ends here, because its row is Text.
    throw std::invalid_argument(fmt::format("The detail {} can't be {}", name, value.Write()));
  }
  return *this;
}

BIEventDetails& BIEventDetails::Merge(const BIEventDetails& other) {
  // Needs no check of kinds, since the other's fields came in by its own Set, Merge or
  // AddBoosterPair. A list is replaced as a whole: the BoosterAwarded of the other takes the place
  // of this one's, and their pairs are not joined.
  for (const auto [name, value] : other.fields.Members()) fields.Set(name, value);
  return *this;
}

void BIEventDetails::AddBoosterPair(const std::string& boosterId, const std::string& amount) {
  // Appends to the list, so several calls gather several pairs, where Set would replace the list.
  // The name is written here without a lookup and must stay the one in the List row.
  fields.Slot("BoosterAwarded").Add(ToJson(BoosterPair{boosterId, amount}));
}

void BIEventDetails::BIPurchaseData::Describe(ModelTable& table) {
  // The two histories are maps from text to Decimal, so their keys come from whoever fills them
  // and are not checked against the table.
  MODEL_FIELDS(table, MonetizedAmount, InstalledHoursAgo, PurchaseHistoryAverageUsd,
               PurchaseHistoryMaxUsdMinutesFromNow);
}
void BIEventDetails::BISmartPackageInfo::Describe(ModelTable& table) {
  // The two ProvidedData fields are free JSON and are taken in whatever form the caller gives
  // them.
  MODEL_FIELDS(table, SmartPackageId, PurchasePackageId, PricingPackageId, InAppPurchaseServiceProvidedData,
               InAppPurchaseConfigProvidedData);
}
void BIEventDetails::CollectibleAwardInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, CollectibleAwardData);
}
void BIEventDetails::BoosterInfo::Describe(ModelTable& table) {
  // Delta and TotalCount are optional, so an unset one differs from a 0.
  MODEL_FIELDS(table, BoosterId, Delta, TotalCount);
}
void BIEventDetails::CurrencyAwardInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, ChipsUp, PremiumUp);
}
// Amount is text here, unlike the numbers of BoosterInfo; AddBoosterPair passes its argument on as
// it is.
void BIEventDetails::BoosterPair::Describe(ModelTable& table) { MODEL_FIELDS(table, BoosterId, Amount); }
void BIEventDetails::CounterPair::Describe(ModelTable& table) {
  MODEL_FIELDS(table, CounterId, CounterDelta);
}
void BIEventDetails::BIAlbumPackOpenedInfo::Describe(ModelTable& table) {
  // AlbumPackIsMagic is a whole number and not a bool, in line with the detail of the same name in
  // the Number row.
  MODEL_FIELDS(table, AlbumPackSource, AlbumPackRarity, AlbumPackIsMagic, AlbumPackTypeId,
               AlbumTotalPackOpened, AlbumStickerNumberFromPack);
}
void BIEventDetails::BIAlbumStickerOpenedInfo::Describe(ModelTable& table) {
  // AlbumStickerIsDuplicate is a whole number too, so a caller with a bool has to turn it into 0
  // or 1.
  MODEL_FIELDS(table, AlbumStickerSetId, AlbumStickerOrderId, AlbumStickerRarity, AlbumStickerAmount,
               AlbumStickerIsDuplicate);
}
void BIEventDetails::BIAlbumPackCollectInfo::Describe(ModelTable& table) {
  // The last two are optional: a pack can come with a required coin-in, a required number of
  // spins, both or neither.
  MODEL_FIELDS(table, AlbumPackSource, AlbumPackRarity, AlbumPackIsMagic, AlbumPackTypeId,
               AlbumPackIncreament, AlbumCoinInRequired, AlbumSpinsRequired);
}

}  // namespace Velmora
