/*
 * Makes the blackjack card known to the given class list.
 */
#include "engine/scene/ClassList.h"
#include "game/table/cards/BlackjackPlayingCard.h"

namespace Velmora {

void InstallCards(ClassList& classes) { classes.Add<BlackjackPlayingCard>(); }

}  // namespace Velmora
