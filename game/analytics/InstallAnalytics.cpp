/*
 * Adds UniversalAnalyticsManager to the class list that the caller passes in.
 */
#include "engine/scene/ClassList.h"
#include "game/analytics/UniversalAnalyticsManager.h"

namespace Velmora {

void InstallAnalytics(ClassList& classes) { classes.Add<UniversalAnalyticsManager>(); }

}  // namespace Velmora
