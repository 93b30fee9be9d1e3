// Now and then a hand holds a collectible card, and wins it when it wins.
#include "testserver/areas/tables/Collectibles.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/value/Text.h"
#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

/// Of every eight swings, the first and the fifth deal a card, and the third gives one with a hit.
constexpr int CYCLE = 8, WITH_DEAL[] = {1, 5}, WITH_HIT = 3;
/// A game's digit in a card's id counts from 1 in this order.
constexpr std::string_view GAME_ORDER[] = {"SingleDeck", "Progressive", "FreeBet", "DrelmJack"};

// Puts the game's digit, the table's position and the slot from 0 together: SingleDeck at position
// 2, slot 4, ends in "_124". A change in GAME_ORDER would change ids that players already hold.
std::string IdOf(const Table& table, int slot) {
  const auto game = std::ranges::find(GAME_ORDER, table.game.name) - GAME_ORDER + 1;
  return fmt::format("MobileBlackjackItem_{}{}{}", game, table.position, slot);
}

Json Unacknowledged(Player& player) {
  Json items = Json::List();
  for (const std::string& id : player.State<CollectedCards>().unacknowledged)
    items.Add(Json::Object({{"Id", id}, {"CountPerSet", 1}, {"IsAcknowledgeRequired", true}}));
  return items;
}

/// The one whose first hand holds the card.
std::optional<int> SeatWithCard(Player& player, const Table& table, const Swing& swing) {
  if (CardOf(player, table).empty()) return std::nullopt;
  // A card that comes with the deal shows on a hand of two; one that comes with a hit needs a
  // third card. The seat isn't stored but found anew each time, and the lowest one that fits holds
  // it.
  const std::size_t cardsNeeded = player.State<CollectedCards>().byTable[table.Key()].comesWithHit ? 3 : 2;
  for (int seat = 0; seat < SEATS; ++seat) {
    if (!swing.HandsAt(seat).empty() && swing.HandsAt(seat)[0].cards.size() >= cardsNeeded) return seat;
  }
  return std::nullopt;
}

// Waiting also stands for no card or no seat yet, so callers see neither a win nor a loss.
HandResult ResultWithCard(Player& player, const Table& table, const Swing& swing) {
  const std::optional<int> seat = SeatWithCard(player, table, swing);
  return seat ? swing.HandsAt(*seat)[0].result : HandResult::Waiting;
}

void PickCard(Call& call, const Table& table, Swing::Record&) {
  CollectedCards& cards = call.player.State<CollectedCards>();
  // Cleared before anything else, so a card from the last swing can't linger when this one brings
  // none.
  cards.byTable.erase(table.Key());
  if (cards.isIgnored || !IsUnlocked(call.player, "Collectibles")) return;
  // Swings count only for players who take part. The ninth leaves 1 and begins the cycle again.
  const int turn = ++cards.swings % CYCLE;
  if (turn != WITH_HIT && !std::ranges::count(WITH_DEAL, turn)) return;
  // The next slot of the set that the player is filling; a full set begins again at 0.
  const int slot = call.player.State<Collection>().CountAt(table) % Collection::SET;
  cards.byTable[table.Key()] = {IdOf(table, slot), turn == WITH_HIT};
}

// Runs after each move and may see the same win twice; WinCard counts it once.
void JudgeCard(Call& call, const TableStep& step) {
  const HandResult result = ResultWithCard(call.player, step.table, step.swing);
  if (result == HandResult::Win || result == HandResult::Blackjack) WinCard(call, step.table);
}

// Rebuilds the list with one element changed. An index past the end changes nothing.
void ChangeAt(Json& list, std::size_t index, const std::function<void(Json&)>& change) {
  Json changed = Json::List();
  for (std::size_t i = 0; i < list.Size(); ++i) {
    Json element = list[i];
    if (i == index) change(element);
    changed.Add(std::move(element));
  }
  list = std::move(changed);
}

void TellCard(Call& call, const Table& table, const Swing& swing, Json& answer) {
  // Told even when no hand holds a card.
  answer.Slot("Common").Set("CollectibleEvent", CollectibleEventOf(call.player, table.game));
  const std::optional<int> seat = SeatWithCard(call.player, table, swing);
  if (!seat) return;
  ChangeAt(answer.Slot("State").Slot("Seats"), *seat, [&](Json& place) {
    // Always the first hand, as SeatWithCard looks at no other.
    ChangeAt(place.Slot("Hands"), 0,
             [&](Json& hand) { hand.Set("CollectibleId", CardOf(call.player, table)); });
  });
}

Json Acknowledge(Call& call) {
  // The body itself is the id. All its entries go at once, and an unknown id removes nothing.
  std::erase(call.player.State<CollectedCards>().unacknowledged, call.body.Text());
  Json answer = Json::Object({{"Items", Unacknowledged(call.player)}});
  for (const TableGame& game : TableGames()) answer.Slot("Stats").Add(StatsOf(call.player, game));
  return answer;
}

Json ListRoom(Call& call, const Table& table) {
  const int count = call.player.State<Collection>().CountAt(table);
  const auto& dates = call.player.State<CollectedCards>().firstWon;
  Json items = Json::List();
  for (int slot = 0; slot < std::min(count, Collection::SET); ++slot) {
    const std::string id = IdOf(table, slot);
    // Slots fill in order, so the remainder goes to the first ones: with sets of 5, a count of 7
    // means two each of slots 0 and 1 and one each of the rest.
    const int quantity = count / Collection::SET + (slot < count % Collection::SET);
    Json item = Json::Object({{"Id", id}, {"CountPerSet", 1}, {"Quantity", quantity}});
    if (dates.contains(id)) item.Set("DateAcquired", ToJson(dates.at(id)));
    items.Add(std::move(item));
  }
  return Json::Object(
      {{"Stats", Json::List({StatsOf(call.player, table.game)})}, {"Items", std::move(items)}});
}

}  // namespace

int SwingNumber(Player& player) { return player.State<CollectedCards>().swings; }

// An empty text means no card. It searches without adding an entry to the map.
std::string CardOf(Player& player, const Table& table) {
  const auto& cards = player.State<CollectedCards>().byTable;
  const auto card = cards.find(table.Key());
  return card == cards.end() ? "" : card->second.id;
}

bool HasLostCard(Player& player, const Table& table, const Swing& swing) {
  const HandResult result = ResultWithCard(player, table, swing);
  return result == HandResult::Lose || result == HandResult::Busted;
}

void WinCard(Call& call, const Table& table) {
  const std::string id = CardOf(call.player, table);
  CollectedCards& cards = call.player.State<CollectedCards>();
  // The mark lets a card be won once per swing. The empty id is tested first, or the lookup would
  // leave an entry for a table without a card.
  if (id.empty() || std::exchange(cards.byTable[table.Key()].isWon, true)) return;
  cards.unacknowledged.push_back(id);
  // Keeps the first date when the same card is won again in a later set.
  cards.firstWon.try_emplace(id, call.now);
  AddToCollection(call, table);
}

Json CollectibleEventOf(Player& player, const TableGame& game) {
  return Json::Object({{"Stats", Json::List({StatsOf(player, game)})}, {"Items", Unacknowledged(player)}});
}

void AddCollectibles(Casino& casino) {
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<CollectedCards>().isIgnored = !newcomer.collects;
  });
  casino.startUp.Add([](Call& call, Json& startUp) {
    startUp.Slot("Common").Slot("CollectibleEvent").Set("Items", Unacknowledged(call.player));
  });
  TableHooks& tables = casino.The<TableHooks>();
  // PickCard runs at the deal, before the other two look for the card.
  tables.dealing.Add(PickCard);
  tables.played.Add(JudgeCard);
  tables.answering.Add(TellCard);

  casino.Route("POST", "collectibles/acknowledgeaward", Acknowledge);
  for (const TableGame& game : TableGames()) {
    // The route keeps a reference to the game, so the games that TableGames lists have to outlive
    // the casino's routes.
    casino.Route("GET", "collectibles/" + ToLower(game.name) + "/{room}",
                 [&game](Call& call) { return ListRoom(call, Table::At(game, call.parameters["room"])); });
  }
}

}  // namespace Velmora::ServerSide
