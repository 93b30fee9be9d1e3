#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/value/NamedEnum.h"
#include "game/net/models/Rewards.h"

namespace Velmora {

/// The server's types of reward.
NAMED_ENUM(RewardCategory, Rooms = 1, Restaurants, NightLife, Shows, Attractions, Other, Experiences,
           SpecialEvents, Travel, Retail, Casino, Nothing);
NAMED_ENUM(RewardPriceBracketEnum, Range0To10k, Range10kTo20k, Range20kTo50k, Range50kPlus);

/// An unknown type is `Other`.
RewardCategory CategoryIntToEnum(int typeId);
std::string CategoryName(RewardCategory category);
/// An order for sorting, with `Other` last.
bool SortRewardCategoryDataByName(RewardCategory one, RewardCategory other);

/// A range of prices by which rewards are filtered.
struct PriceBracket {
  /// The upper one belongs to the next bracket; the last is open all the same.
  int lowPrice, upperPrice;
  std::string_view label, spriteName;
};
const PriceBracket& GetPriceBracket(RewardPriceBracketEnum bracket);
RewardPriceBracketEnum GetPriceBracketForValue(Decimal cost);

/// "The Copper Pot, The Quillmere, Port Avelune". A room needs no outlet.
std::string GetDisplayLocation(const std::string& outletName, const std::string& propertyName,
                               const std::string& locationName, RewardCategory category);

/// What loyalty points buy, as one fetch has found it. All lists of rewards have the same order: the
/// partners' programme, the featured ones, then by price and name.
class RewardCatalogue {
 public:
  using Reward = std::shared_ptr<const AvailableReward>;
  using Rewards = std::vector<Reward>;

  RewardCatalogue() = default;
  /// Properties that lack a picture are left out.
  RewardCatalogue(std::vector<RewardPropertyData> properties, const std::vector<AvailableReward>& rewards,
                  std::vector<RewardRestriction> restrictions);

  bool IsEmpty() const { return rewards.empty() || properties.empty(); }

  const Rewards& GetRewardsListSortedByPrice() const { return rewards; }
  Rewards GetFeaturedRewardList() const;
  Rewards GetRewardsForProperty(int propertyId) const;
  Rewards GetRewardsForCategory(RewardCategory category) const;
  Rewards GetRewardsForPriceBracket(RewardPriceBracketEnum bracket) const;

  /// Those that have rewards, in the order in which they are shown.
  std::vector<RewardCategory> GetCategoryList() const;
  std::vector<RewardPropertyData> GetPropertyList(bool partnersWithAvailableRewardsOnly) const;
  /// None for an unknown one.
  const RewardPropertyData* GetProperty(int propertyId) const;
  /// Only its rewards tell it: "<undefined>" when it has none.
  std::string GetPropertyNameById(int propertyId) const;
  /// None when the partner has none, and for a guest.
  const RewardRestriction* GetPurchaseRestrictionsForPartner(std::string_view partnerName) const;

  /// The partners' limits, which a purchase changes. None for a guest.
  std::vector<RewardRestriction> restrictions;

 private:
  std::vector<RewardPropertyData> properties;
  Rewards rewards;
};

}  // namespace Velmora
