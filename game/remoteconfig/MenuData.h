#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/remoteconfig/Decorator.h"
#include "game/remoteconfig/QualifyingRules.h"

namespace Velmora {

struct AvailableReward;
struct PurchasedReward;

/// One card of a menu as it is configured; MenuCardFactory builds it.
struct MenuCardData {
  std::string cardID;
  MenuCardTemplateType cardTemplateType = MenuCardTemplateType::Standard;
  /// For the card's builders: "GameId", "RoomId", "RoomPosition", "UnlockLevel" ...
  Json data;
  QualifyingRules rules;
  Decorators cardDecoratorsList;
  /// Of the cards that the catalogue and the wallet make themselves.
  std::shared_ptr<const AvailableReward> availableReward;
  std::shared_ptr<const PurchasedReward> purchasedReward;

  explicit MenuCardData(const Json& json);
  MenuCardData(std::string id, MenuCardTemplateType type, Json data, Decorators decorators);

  bool ShouldBuildCard() const { return rules.IsActive(); }
  /// While its rules hold, it stands in for an earlier card with its id.
  bool CardIsAnOverride() const { return !data["Override"].Is(Json::Kind::None); }
  bool ShouldConsiderCardThisSession() const { return rules.schedule.CouldEverBeActive(); }
  /// None unless the text under the key is a whole number.
  std::optional<int> WholeNumber(std::string_view key) const;
};

/// The cards of a page, in their order.
class MenuData {
 public:
  using Card = std::shared_ptr<const MenuCardData>;

  explicit MenuData(const Json& json = {});

  std::string menuID;
  std::vector<std::string> menuOrder;
  /// To which page of cards the player comes back.
  int lastSeenPageInThisMenu = 1;

  /// The last of the cards with this id whose rules hold now, or else the first. None for an unknown id.
  Card GetMenuCardDataForName(std::string_view id) const;
  /// That of each id in the menu's order.
  std::vector<Card> Cards() const;
  Card GetMenuCardWithRoomData(std::string_view dataKey, std::string_view data) const;
  /// The room one position on.
  Card GetNextRoom(std::string_view roomName) const;

 private:
  void Add(Card card);

  std::map<std::string, std::vector<Card>, std::less<>> cardDefinitionLookUp;
};

}  // namespace Velmora
