/*
 * Places the cabinet's background under the table container, colours it, and shows its title only
 * while no grid is in play. The title follows the page's hand count event, so this has to
 * subscribe before the count that it should show is raised.
 */
#include "game/videopoker/VPThemeController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/videopoker/VideoPokerSubView.h"

namespace Velmora {

FrameTask VPThemeController::coInit(Ref<VideoPokerSubView> subView) {
  const Ref<SceneObject> background =
      co_await subView->coPlace("Widgets/PokerBackground", subView->Object()->FindBelow("TableContainer"));
  background->Find<Sprite>("pokerbg")->color = BlackJackConfig::POKER_CABINET_COLOR;
  // It stands where the grids do.
  subView->MultiHandCountChanged.Subscribe(
      *this, [title = background->Find("Title")](int handCount) { title->SetActive(handCount == 0); });
}

}  // namespace Velmora
