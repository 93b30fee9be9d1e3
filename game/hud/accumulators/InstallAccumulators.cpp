/*
 * Adds the component classes of the side bar's meters and of their helpers, such as coins, count
 * icons and the locked meter's tooltip, to the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/hud/accumulators/LoyaltyBarAccumulator.h"
#include "game/hud/accumulators/LoyaltyTimerHud.h"
#include "game/hud/accumulators/LoyaltyUnavailableTooltip.h"
#include "game/hud/accumulators/TextIconAccumulator.h"

namespace Velmora {

void InstallAccumulators(ClassList& classes) {
  classes.Add<AccumulatorCoin>();
  classes.Add<AccumulatorIcon>();
  classes.Add<CountIcon>();
  classes.Add<LoyaltyBarAccumulator>();
  classes.Add<LoyaltyTimerHud>();
  classes.Add<LoyaltyTooltipTimer>();
  classes.Add<LoyaltyUnavailableTooltip>();
  classes.Add<TextIconAccumulator>();
}

}  // namespace Velmora
