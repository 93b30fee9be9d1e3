#include "engine/scene/ClassList.h"
#include "game/tutorial/TutorialShroud.h"

namespace Velmora {

void InstallTutorial(ClassList& classes) { classes.Add<TutorialShroud>(); }

}  // namespace Velmora
