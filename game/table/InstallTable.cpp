/*
 * Registers the scene classes of the blackjack table with the class list it is given, by one
 * templated call per class and nothing else. Controllers, hands, dialogs, effects and props go in
 * alike, by their type. The type has to be known at the call, hence the long row of headers; some
 * classes, such as ExampleCards and ScalingArrow, come with a header of another name.
 */
#include "engine/scene/ClassList.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJDialogController.h"
#include "game/table/controllers/BJEventController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/BoldPlayMeter.h"
#include "game/table/controllers/StretchArrow.h"
#include "game/table/controllers/TableProp.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/dialogs/RulesDialogs.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/BlackjackHand.h"
#include "game/table/hands/BlackjackPlayer.h"
#include "game/table/hands/CardList.h"
#include "game/table/hands/HandMarker.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"

namespace Velmora {

// The calls stand in alphabetical order of the class names, and none uses the result of another. A
// new one needs the header of its class included above.
void InstallTable(ClassList& classes) {
  classes.Add<ArrowTipToBody>();
  classes.Add<BJCameraController>();
  classes.Add<BJCardAnimationController>();
  classes.Add<BJCollectibleController>();
  classes.Add<BJDialogController>();
  classes.Add<BJEventController>();
  classes.Add<BJHandController>();
  classes.Add<BJThemeController>();
  classes.Add<BJUIController>();
  classes.Add<BlackjackDealer>();
  classes.Add<BlackjackHand>();
  classes.Add<BlackjackHelpDialog>();
  classes.Add<BlackjackPlayer>();
  classes.Add<BlackjackRulesDialog>();
  classes.Add<BoldIdleEffect>();
  classes.Add<BoldPlayMeter>();
  classes.Add<CardList>();
  classes.Add<ExampleCards>();
  classes.Add<HandMarker>();
  classes.Add<ScalingArrow>();
  classes.Add<SeatCounters>();
  classes.Add<SeatEffects>();
  classes.Add<SidebetRulesDialog>();
  classes.Add<TableProp>();
  classes.Add<VoiceManager>();
}

}  // namespace Velmora
