/*
 * Registers the strip's page, its map pieces and its dialogs with the class list.
 */
#include "engine/scene/ClassList.h"
#include "game/strip/BlackjackStripSubView.h"
#include "game/strip/FriendEntry.h"
#include "game/strip/FriendPinController.h"
#include "game/strip/StandingDialogs.h"
#include "game/strip/map/MapPieces.h"
#include "game/strip/map/StripMovementController.h"

namespace Velmora {

// The classes stand in alphabetical order, so a new one has an obvious place and a double entry is
// easily seen.
void InstallStrip(ClassList& classes) {
  classes.Add<BlackjackStripSubView>();
  classes.Add<ChallengeConnector>();
  classes.Add<ChallengeDotController>();
  classes.Add<FriendEntry>();
  classes.Add<FriendPinController>();
  classes.Add<MePinController>();
  classes.Add<SolvantaProgress>();
  classes.Add<StripFriendDialog>();
  classes.Add<StripMovementController>();
  classes.Add<StripSubView>();
}

}  // namespace Velmora
