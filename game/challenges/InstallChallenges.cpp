/*
 * Registers the classes of the challenge feature with the engine's class list, one call for each:
 * managers, dialogs, and the sections and controllers within them.
 */
#include "engine/scene/ClassList.h"
#include "game/challenges/ChallengeAccumulator.h"
#include "game/challenges/ChallengeTutorial.h"
#include "game/challenges/MenuCardDialogs.h"
#include "game/challenges/StripDialogs.h"
#include "game/challenges/StripEventHandler.h"
#include "game/challenges/dialog/ChallengeSections.h"
#include "game/challenges/dialog/StripChallengeDialogController.h"
#include "game/challenges/dialog/StripChallengeDialogV2.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"

namespace Velmora {

// Add is a template on the class itself, so a new entry needs its header included above. The
// entries are in alphabetical order.
void InstallChallenges(ClassList& classes) {
  classes.Add<AwardsDialogSection>();
  classes.Add<ChallengeAccumulator>();
  classes.Add<ChallengeDialogV2Pane>();
  classes.Add<ChallengeOptionController>();
  classes.Add<ChallengeProgressController>();
  classes.Add<ChallengeStarController>();
  classes.Add<ChallengeTutorial>();
  classes.Add<CurrentChallengeDialogSection>();
  classes.Add<DisplayCurrentJourneyStarValues>();
  // MenuCardDialog, the base of this dialog and of two further ones, has no entry of its own;
  // their Describe functions call its Describe, which brings in its field.
  classes.Add<DownloadStripDialog>();
  classes.Add<LoadGameDialog>();
  classes.Add<NoMoreChallengesDialog>();
  classes.Add<PreStripTransitionDialog>();
  classes.Add<StripChallengeDialogController>();
  classes.Add<StripChallengeDialogV2>();
  classes.Add<StripChallengeDialogV2Container>();
  classes.Add<StripEventHandler>();
  classes.Add<StripWelcomeDialog>();
  classes.Add<WrongGameDialog>();
  classes.Add<ZoneUnlockedDialog>();
}

}  // namespace Velmora
