/*
 * Describes the collections and cards for JSON and merges newer figures into those already held. A
 * root's Update replaces its own figures, then passes each newer room on to the room here with the
 * same id. CollectionItem joins a card of the inventory with what the player has of it.
 */
#include "game/net/models/Collectibles.h"

#include <algorithm>

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void CollectionAwardState::Describe(ModelTable& table) { MODEL_FIELDS(table, awardType, awardValue); }

void NextCollectionAwardState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, awards, nextSetProgress, nextSetRequires);
}

void CollectibleStatNode::Describe(ModelTable& table) {
  MODEL_FIELDS(table, id, count, total, collectionsCount, isNextRoomUnlocked, nextAwards, lastAwards,
               latestMatchPoint, sideBetAmount, sideBetActive, showSideBetHelp);
}

void CollectibleStatNode::Update(const CollectibleStatNode& newer) {
  // The whole node is copied over, so a field added later is taken along without a change here;
  // the id is set aside and put back.
  const int kept = id;
  *this = newer;
  id = kept;
}

void CollectibleStatRoot::Describe(ModelTable& table) {
  MODEL_FIELDS(table, name, count, total, maxBet, minBet, chips, loyaltyForCompletion, xpForCompletion,
               chipsForCompletion, nodes);
}

void CollectibleStatRoot::Update(const CollectibleStatRoot& newer) {
  // The newer root must be another object, because this move empties the lists here before the
  // copy is made.
  CollectibleStatRoot kept = std::move(*this);
  *this = newer;
  name = std::move(kept.name);
  nodes = std::move(kept.nodes);
  // Rooms are matched by id, whatever their order. With rooms 1 and 2 here and 2 and 3 in the
  // newer root, 2 is updated, 1 stays as it was and 3 is passed over.
  for (const CollectibleStatNode& node : newer.nodes) {
    const auto found = std::ranges::find(nodes, node.id, &CollectibleStatNode::id);
    if (found != nodes.end()) found->Update(node);
  }
}

void PlayerCollectible::Describe(ModelTable& table) {
  MODEL_FIELDS(table, countPerSet, id, dateAcquired, quantity, isAcknowledgeRequired);
}

void PlayerItem::Describe(ModelTable& table) { MODEL_FIELDS(table, id, dateAcquired, quantity, isAwarded); }

void PlayerCollectiblesResponse::Describe(ModelTable& table) { MODEL_FIELDS(table, stats, items); }

void DisplayItem::Describe(ModelTable& table) {
  MODEL_FIELDS(table, bundleName, description, displayOrder, gameName, id, itemType, maxQuantity, rarity,
               roomName, title, weight);
}

CollectionItem::CollectionItem(DisplayItem display, PlayerCollectible playerInfo)
    : display(std::move(display)), playerInfo(std::move(playerInfo)) {}

// The quantity is set to 0 outright, since left out it would be an empty optional, which is not
// the same as having none.
CollectionItem::CollectionItem(DisplayItem display, std::string collectibleId)
    : CollectionItem(std::move(display), PlayerCollectible{.id = std::move(collectibleId), .quantity = 0}) {}

}  // namespace Velmora
