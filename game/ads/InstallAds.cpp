/*
 * Adds the ad manager, its mediation interface and the video bonus dialog to the class list.
 */
#include "engine/scene/ClassList.h"
#include "game/ads/BlackjackAdManager.h"
#include "game/ads/VideoBonusDialog.h"

namespace Velmora {

void InstallAds(ClassList& classes) {
  classes.Add<BlackjackAdManager>();
  classes.Add<MediationAdInterface>();
  classes.Add<VideoBonusDialog>();
}

}  // namespace Velmora
