#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/value/Decimal.h"
#include "engine/value/json/Json.h"

namespace Velmora {

class ModelTable;

/// Those of some three hundred details that concern one event: `details.Set("GameName", "SingleDeck")`.
class BIEventDetails {
 public:
  static constexpr int LOBBYNAME_GAMES = 0, LOBBYNAME_REWARDS = 1, LOBBYNAME_WALLET = 2, LOBBYNAME_SAGA = -1,
                       LOBBYNAME_GACHA = 2, LOBBYNAME_COLLECTION = 2;
  static constexpr const char* FREE_SPIN = "FreeSpin";
  enum class TriggerAgent { Dialog, card };

  /// Null makes it absent. Throws `std::invalid_argument` for a name that the analysts don't know, and for a
  /// value of another kind than they expect.
  BIEventDetails& Set(std::string_view name, Json value);
  BIEventDetails Clone() const { return *this; }
  /// What the other has replaces what this has.
  BIEventDetails& Merge(const BIEventDetails& other);
  void AddBoosterPair(const std::string& boosterId, const std::string& amount);
  /// An object of those that are present.
  const Json& Fields() const { return fields; }

  // What the lists and objects among them are made of: `details.Set("PurchaseData", ToJson(data))`.
  struct BIPurchaseData {
    Decimal MonetizedAmount, InstalledHoursAgo;
    std::map<std::string, Decimal> PurchaseHistoryAverageUsd, PurchaseHistoryMaxUsdMinutesFromNow;
    void Describe(ModelTable& table);
  };
  struct BISmartPackageInfo {
    std::string SmartPackageId, PurchasePackageId, PricingPackageId;
    Json InAppPurchaseServiceProvidedData, InAppPurchaseConfigProvidedData;
    void Describe(ModelTable& table);
  };
  struct CollectibleAwardInfo {
    Json CollectibleAwardData;
    void Describe(ModelTable& table);
  };
  struct BoosterInfo {
    std::string BoosterId;
    std::optional<int> Delta;
    std::optional<std::int64_t> TotalCount;
    void Describe(ModelTable& table);
  };
  struct CurrencyAwardInfo {
    Decimal ChipsUp, PremiumUp;
    void Describe(ModelTable& table);
  };
  struct BoosterPair {
    std::string BoosterId, Amount;
    void Describe(ModelTable& table);
  };
  struct CounterPair {
    std::string CounterId;
    std::optional<std::int64_t> CounterDelta;
    void Describe(ModelTable& table);
  };
  struct BIAlbumPackOpenedInfo {
    std::string AlbumPackSource;
    int AlbumPackRarity = 0, AlbumPackIsMagic = 0;
    std::string AlbumPackTypeId;
    int AlbumTotalPackOpened = 0, AlbumStickerNumberFromPack = 0;
    void Describe(ModelTable& table);
  };
  struct BIAlbumStickerOpenedInfo {
    int AlbumStickerSetId = 0, AlbumStickerOrderId = 0, AlbumStickerRarity = 0, AlbumStickerAmount = 0,
        AlbumStickerIsDuplicate = 0;
    void Describe(ModelTable& table);
  };
  struct BIAlbumPackCollectInfo {
    std::string AlbumPackSource;
    int AlbumPackRarity = 0, AlbumPackIsMagic = 0;
    std::string AlbumPackTypeId;
    int AlbumPackIncreament = 0;
    std::optional<Decimal> AlbumCoinInRequired;
    std::optional<int> AlbumSpinsRequired;
    void Describe(ModelTable& table);
  };

 private:
  Json fields = Json::Object();
};

}  // namespace Velmora
