/*
 * Adds the components of the slot bonus games to the list of scene classes, by type alone, and
 * does nothing else. CardController and RurezozuHiLoTargetController are not among them; the hi-lo
 * view adds those to its copied objects in code.
 */
#include "engine/scene/ClassList.h"
#include "game/slots/bonus/RurezozuHiLoTargetController.h"
#include "game/slots/bonus/RurezozuHiloBonusSubView.h"
#include "game/slots/bonus/RurezozuMatchBonusCard.h"
#include "game/slots/bonus/RurezozuMatchTwoBonusSubView.h"
#include "game/slots/bonus/wheel/WheelBonusCore.h"
#include "game/slots/bonus/wheel/WheelEffectScripts.h"

namespace Velmora {

void InstallSlotBonus(ClassList& classes) {
  classes.Add<HintTextScript>();
  classes.Add<PaylineSparcleControllerScript>();
  classes.Add<PickBonusCard>();
  classes.Add<PortennaPickerHighLightScript>();
  classes.Add<RurezozuHiloBonusSubView>();
  classes.Add<RurezozuMatchBonusCard>();
  classes.Add<RurezozuMatchTwoBonusSubView>();
  classes.Add<RurezozuTarget>();
  classes.Add<WedgeShiningEffectScript>();
  classes.Add<WheelBonusFlipper>();
  classes.Add<WheelCalculationWindowScript>();
}

}  // namespace Velmora
