/*
 * Adds the view of the single deck table to the given list.
 */
#include "engine/scene/ClassList.h"
#include "game/table/variants/singledeck/SingleDeckSubView.h"

namespace Velmora {

void InstallSingleDeck(ClassList& classes) { classes.Add<SingleDeckSubView>(); }

}  // namespace Velmora
