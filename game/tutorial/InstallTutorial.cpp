/*
 * Enters the blackjack tutorial's manager in the given list of classes.
 */
#include "engine/scene/ClassList.h"
#include "game/tutorial/BlackjackTutorialManager.h"

namespace Velmora {

void InstallTutorial(ClassList& classes) { classes.Add<BlackjackTutorialManager>(); }

}  // namespace Velmora
