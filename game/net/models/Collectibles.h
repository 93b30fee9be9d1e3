#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;

NAMED_ENUM(CollectionAwardTypes, None, RoomUnlock, RoomLoyaltyAward, RoomXPAward, RoomChipAward);
NAMED_FLAGS(PlayPhase, None = 1, PostDeal = 2, PostHand = 4, PostSeat = 8, PostSwing = 16);

/// One thing that a complete collection pays.
struct CollectionAwardState {
  CollectionAwardTypes awardType = CollectionAwardTypes::None;
  Decimal awardValue;
  void Describe(ModelTable& table);
};

/// What the next completed set earns, and how many cards of it are there.
struct NextCollectionAwardState {
  std::vector<CollectionAwardState> awards;
  int nextSetProgress = 0, nextSetRequires = 0;
  void Describe(ModelTable& table);
};

/// The collection of one room.
struct CollectibleStatNode {
  int id = 0;
  int count = 0, total = 0;
  /// Completed sets.
  std::optional<int> collectionsCount;
  bool isNextRoomUnlocked = false;
  std::optional<NextCollectionAwardState> nextAwards;
  std::vector<CollectionAwardState> lastAwards;
  std::optional<PlayPhase> latestMatchPoint;
  std::optional<int> sideBetAmount;
  bool sideBetActive = false, showSideBetHelp = false;

  /// Takes over everything but the id.
  void Update(const CollectibleStatNode& newer);
  void Describe(ModelTable& table);
};

/// The collection of one game.
struct CollectibleStatRoot {
  std::string name;
  int count = 0, total = 0;
  int maxBet = 0, minBet = 0;
  std::vector<int> chips;
  std::int64_t loyaltyForCompletion = 0, xpForCompletion = 0, chipsForCompletion = 0;
  std::vector<CollectibleStatNode> nodes;

  /// Takes over everything but the name. Rooms stay those that are here.
  void Update(const CollectibleStatRoot& newer);
  void Describe(ModelTable& table);
};

/// What the player has of one card.
struct PlayerCollectible {
  int countPerSet = 0;
  std::string id;
  std::optional<DateTime> dateAcquired;
  std::optional<int> quantity;
  /// Won, and the player has not said that he has seen it.
  bool isAcknowledgeRequired = false;
  void Describe(ModelTable& table);
};

/// What the player has of an item of a collection. The game doesn't use it yet.
struct PlayerItem {
  std::string id;
  std::optional<DateTime> dateAcquired;
  std::optional<int> quantity;
  /// Its award has been paid.
  bool isAwarded = false;
  void Describe(ModelTable& table);
};

/// The cards that the player has, and how far they take him in each room.
struct PlayerCollectiblesResponse {
  std::vector<CollectibleStatRoot> stats;
  std::vector<PlayerCollectible> items;
  void Describe(ModelTable& table);
};

/// A card in the inventory of all there are.
struct DisplayItem {
  std::string bundleName, description;
  int displayOrder = 0;
  std::string gameName, id, itemType;
  int maxQuantity = 0;
  std::string rarity, roomName, title;
  Decimal weight;
  void Describe(ModelTable& table);
};

/// A card as the collection shows it.
struct CollectionItem {
  DisplayItem display;
  PlayerCollectible playerInfo;

  CollectionItem(DisplayItem display, PlayerCollectible playerInfo);
  /// One that the player doesn't have.
  CollectionItem(DisplayItem display, std::string collectibleId);
};

}  // namespace Velmora
