/*
 * Holds the rewards, properties and restrictions of one fetch and answers the filters that the
 * pages use. The constructor drops properties without pictures and sorts the rewards once; the
 * filtering methods then pick from that sorted list with Those. The free functions map type
 * numbers to categories and costs to price brackets, and the filters rely on them.
 */
#include "game/rewards/RewardCatalogue.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "engine/value/Format.h"
#include "game/framework/KQLog.h"
#include "game/framework/Those.h"

namespace Velmora {
namespace {

using enum RewardCategory;
using enum RewardPriceBracketEnum;

// The order in which GetCategoryList returns categories. One that is absent here, as Nothing is,
// never appears in that list.
constexpr RewardCategory CATEGORY_ORDER[] = {Rooms,       Shows,         Restaurants, NightLife,
                                             Attractions, SpecialEvents, Travel,      Retail,
                                             Other,       Casino,        Experiences};

/// In the order of `RewardPriceBracketEnum`.
constexpr PriceBracket BRACKETS[] = {{0, 10'000, "0-10K", "0-10k"},
                                     {10'000, 20'000, "10K-20K", "10-20k"},
                                     {20'000, 50'000, "20K-50K", "20-50k"},
                                     {50'000, std::numeric_limits<int>::max(), "50K+", "50k"}};

bool ComesBefore(const RewardCatalogue::Reward& one, const RewardCatalogue::Reward& other) {
  // False sorts before true, hence the negations. A reward of the partners' programme at 9,000
  // precedes a featured one from outside it at 5,000, because price counts only when both flags
  // are equal. Names decide between equal ranks.
  const auto rank = [](const auto& reward) {
    return std::tuple(!reward->IsVaultaReward(), !reward->featured, reward->value);
  };
  return rank(one) != rank(other) ? rank(one) < rank(other) : CompareNames(one->name, other->name) < 0;
}

// Both pictures are required. Rewards of a property that is dropped stay in the catalogue, so
// GetProperty may find nothing for a reward's propertyId.
bool HasPictures(const RewardPropertyData& property) {
  if (!property.propertyImageUrl.empty() && !property.logoImageUrl.empty()) return true;
  KQLog::LogWarning(
      Format("RewardProperty Data received from the server has empty links for property:{0}", property.id));
  return false;
}

}  // namespace

RewardCategory CategoryIntToEnum(int typeId) {
  // Valid numbers run from 1 for Rooms to 11 for Casino. Both 0 and 12, the value of Nothing,
  // therefore become Other.
  return typeId >= int(Rooms) && typeId <= int(Casino) ? RewardCategory(typeId) : Other;
}

std::string CategoryName(RewardCategory category) {
  return category == SpecialEvents ? "Special Events" : NameOf(category);
}

bool SortRewardCategoryDataByName(RewardCategory one, RewardCategory other) {
  // Testing the first one for Other also makes Other against Other false, as a sort needs for
  // equal elements.
  return one != Other && (other == Other || CompareNames(CategoryName(one), CategoryName(other)) < 0);
}

const PriceBracket& GetPriceBracket(RewardPriceBracketEnum bracket) { return BRACKETS[int(bracket)]; }

RewardPriceBracketEnum GetPriceBracketForValue(Decimal cost) {
  // Goes from the highest bracket down, so comparing the lower bounds is enough: 20,000 gives
  // Range20kTo50k and 19,999 gives Range10kTo20k. Truncation moves -0.5 to 0 and so into the
  // lowest bracket; a cost of -1 or less matches none, is logged and ends up in Range50kPlus.
  for (const RewardPriceBracketEnum bracket : {Range50kPlus, Range20kTo50k, Range10kTo20k, Range0To10k}) {
    if (cost.Truncate() >= GetPriceBracket(bracket).lowPrice) return bracket;
  }
  KQLog::LogError(
      Format("RewardsManager::GetPriceBracketForValue() - cost {0} is in some invalid range!", cost));
  return Range50kPlus;
}

std::string GetDisplayLocation(const std::string& outletName, const std::string& propertyName,
                               const std::string& locationName, RewardCategory category) {
  // A room's outlet is blanked even when one is given. Empty names are then removed, so no stray
  // comma is left: a room at "The Quillmere" in "Port Avelune" reads "The Quillmere, Port
  // Avelune".
  std::vector<std::string> names{category == Rooms ? "" : outletName, propertyName, locationName};
  std::erase(names, "");
  return Join(names, ", ");
}

RewardCatalogue::RewardCatalogue(std::vector<RewardPropertyData> allProperties,
                                 const std::vector<AvailableReward>& available,
                                 std::vector<RewardRestriction> restrictions)
    : restrictions(std::move(restrictions)), properties(Those(std::move(allProperties), HasPictures)) {
  // Each reward is copied once into shared ownership. Filtered lists share these objects and keep
  // them alive even after the catalogue is gone.
  for (const AvailableReward& reward : available)
    rewards.push_back(std::make_shared<AvailableReward>(reward));
  std::ranges::sort(rewards, ComesBefore);
}

RewardCatalogue::Rewards RewardCatalogue::GetFeaturedRewardList() const {
  return Those(rewards, [](const Reward& reward) { return reward->featured; });
}

RewardCatalogue::Rewards RewardCatalogue::GetRewardsForProperty(int propertyId) const {
  return Those(rewards, [=](const Reward& reward) { return reward->propertyId == propertyId; });
}

RewardCatalogue::Rewards RewardCatalogue::GetRewardsForCategory(RewardCategory category) const {
  // Compares the mapped category and not the raw number, so rewards of unknown types are found
  // under Other.
  return Those(rewards, [=](const Reward& reward) { return CategoryIntToEnum(reward->typeId) == category; });
}

RewardCatalogue::Rewards RewardCatalogue::GetRewardsForPriceBracket(RewardPriceBracketEnum bracket) const {
  return Those(rewards,
               [=](const Reward& reward) { return GetPriceBracketForValue(reward->value) == bracket; });
}

std::vector<RewardCategory> RewardCatalogue::GetCategoryList() const {
  return Those(std::vector(std::begin(CATEGORY_ORDER), std::end(CATEGORY_ORDER)),
               [this](RewardCategory category) { return !GetRewardsForCategory(category).empty(); });
}

std::vector<RewardPropertyData> RewardCatalogue::GetPropertyList(
    bool partnersWithAvailableRewardsOnly) const {
  // The flag drops properties without any reward; otherwise every property that has its pictures
  // is returned.
  return Those(properties, [=, this](const RewardPropertyData& property) {
    return !partnersWithAvailableRewardsOnly || !GetRewardsForProperty(property.id).empty();
  });
}

// The pointer leads into this catalogue's own list, so it must not outlive the catalogue.
const RewardPropertyData* RewardCatalogue::GetProperty(int propertyId) const {
  const auto found = std::ranges::find(properties, propertyId, &RewardPropertyData::id);
  return found == properties.end() ? nullptr : &*found;
}

std::string RewardCatalogue::GetPropertyNameById(int propertyId) const {
  const Rewards offered = GetRewardsForProperty(propertyId);
  // Takes the name from the first reward, so it also works for a property that was dropped for
  // lack of pictures.
  return offered.empty() ? "<undefined>" : offered.front()->propertyName;
}

// The pointer leads into the public restrictions vector; replacing or resizing that vector
// invalidates it.
const RewardRestriction* RewardCatalogue::GetPurchaseRestrictionsForPartner(
    std::string_view partnerName) const {
  const auto found = std::ranges::find(restrictions, partnerName, &RewardRestriction::partnerName);
  return found == restrictions.end() ? nullptr : &*found;
}

}  // namespace Velmora
