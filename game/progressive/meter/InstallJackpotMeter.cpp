/*
 * Adds the five component classes of the jackpot meter, the celebration, the winner and the theme
 * cards to the list it is handed.
 */
#include "engine/scene/ClassList.h"
#include "game/progressive/meter/CardThemes.h"
#include "game/progressive/meter/ProgressiveContainerController.h"
#include "game/progressive/meter/ProgressiveWinCelebration.h"
#include "game/progressive/meter/ProgressiveWinner.h"

namespace Velmora {

void InstallJackpotMeter(ClassList& classes) {
  classes.Add<ProgressiveContainerController>();
  classes.Add<ProgressiveWinCelebration>();
  classes.Add<ProgressiveWinner>();
  classes.Add<SetGameLogoDynamic>();
  classes.Add<ThemeAssetDynamic>();
}

}  // namespace Velmora
