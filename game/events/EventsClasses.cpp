/*
 * Adds the events' scene classes, the general and the blackjack hub among them, to the list that
 * the caller passes in, with a single call.
 */
#include "game/events/EventsClasses.h"

#include "engine/scene/ClassList.h"
#include "game/events/BlackjackEventManager.h"
#include "game/events/ChoreographyManager.h"
#include "game/events/EventComponents.h"
#include "game/events/LaunchDialog.h"

namespace Velmora {

void AddEventsClasses(ClassList& classes) {
  classes.Add<BlackjackEventManager, ChoreographyManager, CloseDialogUtility, EventManager, LaunchDialog,
              ViewEventListenerInvoker>();
}

}  // namespace Velmora
