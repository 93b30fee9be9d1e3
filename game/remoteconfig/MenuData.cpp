/*
 * Turns a menu's JSON into cards that can be looked up by id, by a value in their data or by room
 * position. The constructor passes the definitions to `Add`, which keeps a list of cards for an id
 * in the order of the configuration. A look-up picks from that list by the rules that hold at that
 * moment, so the same question can have another answer later. Searches by data or by room go
 * through `Cards()`, and so see just the ids that the menu's order names.
 */
#include "game/remoteconfig/MenuData.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

template <class Test>
MenuData::Card FirstOf(const std::vector<MenuData::Card>& cards, Test test) {
  const auto found = std::ranges::find_if(cards, test);
  return found == cards.end() ? nullptr : *found;
}

}  // namespace

MenuCardData::MenuCardData(const Json& json)
    : cardID(json["CardID"].Text()),
      cardTemplateType(As(json["CardPrefabType"], MenuCardTemplateType::Standard)),
      data(json["Data"]),
      rules(json["Requirements"]),
      cardDecoratorsList(ReadDecorators(json["Decorators"])) {}

// Takes no rules, so the card has those of an empty object: levels 1 to 5000, balances from 0, no
// dates.
MenuCardData::MenuCardData(std::string id, MenuCardTemplateType type, Json data, Decorators decorators)
    : cardID(std::move(id)),
      cardTemplateType(type),
      data(std::move(data)),
      cardDecoratorsList(std::move(decorators)) {}

std::optional<int> MenuCardData::WholeNumber(std::string_view key) const {
  return ParseWhole(data[key].Text());
}

MenuData::MenuData(const Json& json)
    : menuID(json["MenuID"].Text()), menuOrder(As<std::vector<std::string>>(json["MenuOrder"])) {
  // Order matters: of two overrides whose rules hold, the later one is found.
  for (const Json& card : json["CardDefinitions"].Items()) Add(std::make_shared<MenuCardData>(card));
}

void MenuData::Add(Card card) {
  // Asked before the card goes in, since the `[]` below creates the entry.
  const bool isDuplicate = cardDefinitionLookUp.contains(card->cardID);
  // Of three cards with one id, plain, override, plain, the first two are kept and the third is
  // logged. A first card whose schedule can't hold this session leaves no entry, so the next with
  // its id needs no override mark.
  if (card->ShouldConsiderCardThisSession() && (!isDuplicate || card->CardIsAnOverride())) {
    cardDefinitionLookUp[card->cardID].push_back(card);
  } else if (isDuplicate) {
    KQLog::LogWithFilter(
        KQLog::LogFilter::CONFIGURATION,
        fmt::format("MenuData: Duplicate CardID: {} seen on menu: {}, but {}, ignoring!", card->cardID,
                    menuID,
                    card->CardIsAnOverride() ? "is not valid this session" : "not marked an override"));
  }
}

MenuData::Card MenuData::GetMenuCardDataForName(std::string_view id) const {
  const auto found = cardDefinitionLookUp.find(id);
  if (found == cardDefinitionLookUp.end()) return nullptr;
  const std::vector<Card>& cards = found->second;
  // Searches from the back and stops before the first card, which is the answer when no other
  // holds; its own rules aren't asked, so callers may get a card that shouldn't be built. The list
  // must not be empty; `Add` sees to that by making an entry only together with a card.
  return *std::find_if(cards.rbegin(), cards.rend() - 1,
                       [](const Card& card) { return card->ShouldBuildCard(); });
}

std::vector<MenuData::Card> MenuData::Cards() const {
  std::vector<Card> cards;
  for (const std::string& id : menuOrder) {
    if (const Card card = GetMenuCardDataForName(id)) cards.push_back(card);
  }
  return cards;
}

MenuData::Card MenuData::GetMenuCardWithRoomData(std::string_view dataKey, std::string_view data) const {
  // The check of the kind keeps a missing key from matching an empty `data`.
  return FirstOf(Cards(), [&](const Card& card) {
    return card->data[dataKey].Is(Json::Kind::Text) && card->data[dataKey].Text() == data;
  });
}

MenuData::Card MenuData::GetNextRoom(std::string_view roomName) const {
  const std::vector<Card> cards = Cards();
  const Card room = FirstOf(
      cards, [&](const Card& card) { return EqualIgnoringCase(card->data["RoomId"].Text(), roomName); });
  const std::optional<int> position = room ? room->WholeNumber("RoomPosition") : std::nullopt;
  if (!position) return nullptr;
  // Position 3 finds 4, and none if 4 is missing, even when there is a 5. The sum is a `long
  // long`, so the highest `int` doesn't overflow.
  return FirstOf(cards,
                 [&](const Card& card) { return card->WholeNumber("RoomPosition") == *position + 1LL; });
}

}  // namespace Velmora
