#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;

NAMED_ENUM(MetaCurrencyTypes, Unknown, Loyalty, Chips, Experience);

/// Something awarded. A gift box has items of its own, and so on.
struct AwardItemInfo {
  std::string id;
  /// "Currency", "Giftbox", "Consumable" or "None".
  std::string type;
  /// Of a currency the name of its `MetaCurrencyTypes`.
  std::string subtype;
  Decimal amount;
  std::string rarity, status;
  std::vector<AwardItemInfo> items, nextItems;
  std::string currencyId, currencyType;
  void Describe(ModelTable& table);
};

/// The things that the player has been given for one reason.
struct AwardInfo {
  std::string sourceType;
  std::vector<AwardItemInfo> items;
  void Describe(ModelTable& table);
};

AwardItemInfo CreateAwardItemInfoCurrency(MetaCurrencyTypes subtype, Decimal amount);
/// Puts the items into one box.
AwardInfo CreateAwardInfo(std::vector<AwardItemInfo> items);
/// One more into the box.
void AddedAwardToAwardInfo(AwardInfo& award, AwardItemInfo item);
/// Changes the box's first item of this currency, if there is one.
void UpdateAwardItemValue(AwardInfo& award, MetaCurrencyTypes subtype, Decimal amount);

/// The item and all that is below it, depth first, and of several the last one first.
std::vector<const AwardItemInfo*> ToEnumerable(const AwardItemInfo& parent);

// What lies in the items and in everything below them.

/// Of a currency, "Chips".
Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view subtype);
Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view currencyType,
                    std::string_view currencyIdPart);
/// The consumables by their ids.
std::map<std::string, Decimal> AllBoosterDict(const std::vector<AwardItemInfo>& items);

struct CollectibleState {
  std::string collectibleId;
  void Describe(ModelTable& table);
};

/// How far the player is with a collection. The game doesn't use it yet.
struct CollectionState {
  std::string collectionId;
  int numCompletions = 0;
  std::vector<CollectibleState> collectibles;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
