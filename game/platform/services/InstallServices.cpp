/*
 * Adds the managers of the crash reports, the notifications and the support desk, and the URL
 * button, to the given class list.
 */
#include "engine/scene/ClassList.h"
#include "game/platform/services/CrashReportManager.h"
#include "game/platform/services/NotificationManager.h"
#include "game/platform/services/SupportDeskManager.h"

namespace Velmora {

void InstallServices(ClassList& classes) {
  classes.Add<CrashReportManager>();
  classes.Add<NotificationManager>();
  classes.Add<SupportDeskManager>();
  classes.Add<URLButton>();
}

}  // namespace Velmora
