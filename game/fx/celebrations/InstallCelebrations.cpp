/*
 * Enters the component classes behind the celebrations, the flights to the meters and the reward
 * dialogs in the class list that the caller hands over. The entries stand in alphabetical order,
 * one line for each class. `SmallEffectsController` and `WinCelebrationEffectsController` are not
 * among them. Nothing is kept here, so the list itself is the whole result.
 */
#include "engine/scene/ClassList.h"
#include "game/fx/celebrations/Celebration.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"
#include "game/fx/celebrations/RewardCelebrationController.h"
#include "game/fx/celebrations/WinCelebrationWindowController.h"
#include "game/fx/celebrations/flights/ChipFlyOff.h"
#include "game/fx/celebrations/flights/DooberScripts.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/fx/celebrations/flights/XpIconsFly.h"

namespace Velmora {

void InstallCelebrations(ClassList& classes) {
  classes.Add<Celebration>();
  classes.Add<CelebrationEffect>();
  classes.Add<ChipFlyOffController>();
  classes.Add<ChipPurchaseEffectControllerScript>();
  classes.Add<ChipPurchaseEffectScript>();
  classes.Add<ChipRewardCelebrationController>();
  classes.Add<DooberFlyAnimationScript>();
  classes.Add<GenericDooberContainer>();
  classes.Add<LargeCelebration>();
  classes.Add<LoyaltyChipsFly>();
  classes.Add<ParticleFlow>();
  classes.Add<ParticleFlowManual>();
  classes.Add<RewardCelebrationController>();
  classes.Add<WinCelebrationWindowController>();
  classes.Add<XpIconsFly>();
}

}  // namespace Velmora
