#pragma once
#include "engine/storage/KeyValueStore.h"
#include "game/strip/StripSubView.h"
#include "game/strip/map/StripMovementController.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// Plays on the strip's map.
class StripTest : public GameTest {
 public:
  /// From the lobby, until the map takes taps.
  void OpenStrip() {
    The<KeyValueStore>().SetInteger("seen", 1);  // or the page greets him
    Tap("StripQuest");
    page = Find<StripSubView>();
    Until([this] { return page->isViewActive; });
    Seconds(1.5);
    map = page->stripMovementController;
  }
  Ref<SceneObject> Dot(int challengeId) const {
    return page->GetChallengeDotWithId("c" + std::to_string(challengeId));
  }
  void LookAt(int challengeId) {
    map->SetUIPos(map->PositionThatCenters(Dot(challengeId)));
    Seconds(0.5);
  }
  bool StandsOn(Ref<SceneObject> pin, int challengeId) const {
    return (pin->WorldPosition().XY() - Dot(challengeId)->WorldPosition().XY()).Length() < 1;
  }

  Ref<StripSubView> page;
  Ref<StripMovementController> map;
};

}  // namespace Velmora
