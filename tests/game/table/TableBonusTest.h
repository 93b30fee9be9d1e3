#pragma once
#include "tests/game/table/TableTest.h"
#include "testserver/Casino.h"
#include "testserver/Player.h"
#include "testserver/areas/tables/Collectibles.h"
#include "testserver/areas/tables/TableBonuses.h"

namespace Velmora {

/// For a player who `collects`.
class TableBonusTest : public TableTest {
 public:
  using enum ServerSide::RiggedTableBonuses::Outcome;
  /// Before a swing with a collectible, and before one that offers the table's own game.
  static constexpr int CARD_IS_NEXT = 0, OFFER_IS_NEXT = 7;

  void SetSwings(int count) {
    server.WithPlayer(
        [count](ServerSide::Player& player) { player.State<ServerSide::CollectedCards>().swings = count; });
  }
  void Rig(std::deque<int> outcomes) { OnServer<ServerSide::RiggedTableBonuses>().outcomes = outcomes; }
  /// Something that stands on the felt.
  void TapOnTable(Ref<SceneObject> object) { TapAt(PointOf(object)); }
};

}  // namespace Velmora
