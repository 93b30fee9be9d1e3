/*
 * Gives this lobby page its menu and trigger locations, and visits the entry locations once the
 * opening animation of the base class is over.
 */
#include "game/lobby/CrossPromoView.h"

namespace Velmora {

LobbyView::Setup CrossPromoView::GetSetup() const {
  using enum EventTriggerLocation;
  return {"CrossPromoMenu",
          HUDElementType::SettingsPanel,
          {CrossPromoLoad},
          {CrossPromoMenuNewPageSlideIn},
          {LeavingCrossPromo}};
}

FrameTask CrossPromoView::PlayOpeningAnimation() {
  co_await LobbyView::PlayOpeningAnimation();
  co_await coVisitAll(GetSetup().entry);
}

}  // namespace Velmora
