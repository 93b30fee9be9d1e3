/*
 * Takes pictures of the strip map and holds no expectation of its own, so its yield is what the
 * pictures show. The dots are centred one after another, then the map is put at four fixed
 * positions.
 */
#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/CameraManager.h"
#include "game/strip/StripSubView.h"
#include "game/strip/map/StripMovementController.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {
using StripLook = GameTest;
TEST_F(StripLook, Tour) {
  Start({.level = 30, .stars = {3, 3, 2, 2, 2, 1, 1, 1, 1, 1, 0}});
  Tap("StripQuest");
  Find("mePin");
  Seconds(4);
  Picture("open");
  const auto page = Find<StripSubView>();
  const auto map = page->stripMovementController;
  // Zoomed out to 1000, where a pinch stops as well.
  CameraManager::GetInstance()->stripCamera->size = 1000;
  for (const char* key : {"c1", "c4", "c8", "c9", "c10", "c12"}) {
    map->SetUIPos(map->PositionThatCenters(page->GetChallengeDotWithId(key)));
    Seconds(1);
    Picture(key);
  }
  int i=0;
  for (Vector2 p : {Vector2(2500,300),Vector2(-11100,-5450),Vector2(-11100,-7100),Vector2(400,300)}) {
    map->SetUIPos(p); Seconds(1); Picture("corner"+std::to_string(i++));
  }
}
}
}
