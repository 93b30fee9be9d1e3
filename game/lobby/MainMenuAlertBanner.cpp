/*
 * Writes the count as decimal digits; 0 appears as "0" and hides nothing.
 */
#include "game/lobby/MainMenuAlertBanner.h"

#include "engine/text/RichText.h"

namespace Velmora {

void MainMenuAlertBanner::SetAlertCount(int alertCount) {
  Object()->Find<RichText>("AlertCountText")->text = std::to_string(alertCount);
}

}  // namespace Velmora
