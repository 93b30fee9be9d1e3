/*
 * Takes requests for celebration effects and passes them to controllers, which are looked up on
 * one child object. Whose task it is decides how it ends: the payline wins run on the win
 * controller and stop when that is cleared, while the other tasks started here belong to the
 * manager and go on. Simple effects are copied from a template at once, with no controller. Huge
 * and epic wins go on to a promotion once they have run to their end.
 */
#include "game/fx/celebrations/EffectsManager.h"

#include "engine/scene/TemplateLibrary.h"
#include "game/choreography/PromoManager.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/SmallEffectsController.h"
#include "game/fx/celebrations/WinCelebrationEffectsController.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/fx/motion/BounceScript.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

using Wins = WinCelebrationEffectsController;
using Small = SmallEffectsController;

constexpr Vector3 BEFORE_THE_BUTTON{0, 0, -15};

}  // namespace

Ref<SceneObject> EffectsManager::Controllers() {
  // Made when it is first asked for, so nothing has to set it up beforehand.
  if (!controllers) controllers = NewObject("EffectsControllers", Object());
  return controllers;
}

// The tween is taken by value because a task keeps its parameters while it waits; a reference
// could outlive what the caller passed.
FrameTask EffectsManager::coForceTweenPlay(Tween tween) {
  ForceTweenPlay(tween);
  co_await tween;
}

void EffectsManager::ClearAllEffects() {
  for (const auto& controller : Controllers()->All<EffectsControllerBase>()) {
    // A controller has to opt in, as the base answers false; the effects of all others stay.
    if (controller->IsClearedWithAll()) controller->ClearEffects();
  }
}

void EffectsManager::SpawnChipDoobersWithClaim(Vector3 position, int claimId) {
  // Launched within this call and not by a task of the manager; the claim goes along with the
  // flight.
  FlyToMeter(position, DooberHitTarget::Chip, Wins::DooberClaim(claimId, true));
  Wins::TellOfDoober();
}

void EffectsManager::CreateLoyaltyChipsWithClaim(Vector3 position, int claimId, Callback<> complete) {
  // The controller has the code but the manager owns the task, so stopping the controller's tasks
  // doesn't stop this one or lose its callback.
  StartTask(Controller<Small>()->coCreateLoyaltyChips(position, claimId, std::move(complete)));
}

void EffectsManager::CreateXpIcons(Vector3 position, int claimId, Callback<> complete) {
  StartTask(Controller<Small>()->coCreateXpIcons(position, claimId, std::move(complete)));
}

void EffectsManager::CreateXPMeterLevelUpEffect(Ref<SceneObject> xpIcon) {
  StartTask(Controller<Small>()->coCreateXPMeterLevelUpEffect(xpIcon));
}

// Wins run on their controller, which stops them when it is cleared.
FrameTask EffectsManager::coAllPaylineWinSmall(std::int64_t totalWin, int claimId, bool playSound) {
  const Ref<Wins> wins = Controller<Wins>();
  // Whether the win ran to its end is not asked here, nor for the medium one, since nothing
  // follows it.
  co_await wins->StartTask(wins->coShowSmallWin(totalWin, claimId, playSound));
}

FrameTask EffectsManager::coAllPaylineWinMedium(std::int64_t totalWin, bool isFreeSpin, int claimId,
                                                bool playSound, float playLength) {
  const Ref<Wins> wins = Controller<Wins>();
  co_await wins->StartTask(wins->coShowMediumWin(totalWin, isFreeSpin, claimId, playSound, playLength));
}

FrameTask EffectsManager::coAllPaylineWinHuge(std::int64_t totalWin, bool isFreeSpin, int claimId) {
  const Ref<Wins> wins = Controller<Wins>();
  // Waits for the whole win, and learns whether it was cleared on the way.
  const bool ranToItsEnd = co_await wins->StartTask(wins->coShowHugeWin(totalWin, isFreeSpin, claimId));
  // A win that was cut short brings no promotion, which would otherwise open after the player has
  // moved on.
  if (ranToItsEnd)
    co_await PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::SlotsWinHuge);
}

FrameTask EffectsManager::coAllPaylineWinEpic(std::int64_t totalWin, bool isFreeSpin, int claimId) {
  const Ref<Wins> wins = Controller<Wins>();
  const bool ranToItsEnd = co_await wins->StartTask(wins->coShowEpicWin(totalWin, isFreeSpin, claimId));
  // As with the huge win, the caller's wait includes the promotion.
  if (ranToItsEnd)
    co_await PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::SlotsWinEpic);
}

void EffectsManager::ShowHourlyBonusText(std::int64_t totalWin, bool playSound, float playLength) {
  // Owned by the manager, unlike the payline wins, so clearing the win controller doesn't stop
  // this task.
  StartTask(Controller<Wins>()->coShowHourlyBonusText(totalWin, playSound, playLength));
}

void EffectsManager::CreateHourlyDoobers(int claimId) {
  StartTask(Controller<Wins>()->coCreateHourlyDoobers(claimId));
}

void EffectsManager::CreateBonusCelebration(std::int64_t chipWin, std::int64_t loyaltyWin,
                                            Callback<> finished) {
  // Not on the controller: whoever waits for it would never hear of one that was cleared.
  StartTask(Controller<Wins>()->coSpawnBonusCelebrationCoins(chipWin, loyaltyWin, std::move(finished)));
}

void EffectsManager::CreateRurezozuSlotsWinCelebrationTransition(std::int64_t winnings, float yOffset,
                                                                 const std::string& title,
                                                                 bool shouldShowShroud, int claimId) {
  // A plain call and no task: nothing here can wait for the transition or stop it.
  Controller<Wins>()->CreateSlotsWinCelebrationTransitionForRurezozu(winnings, yOffset, title,
                                                                     shouldShowShroud, claimId);
}

Ref<SceneObject> EffectsManager::CreateAndAttachEffects(std::string_view path, Ref<SceneObject> parent,
                                                        Vector3 offset) {
  // Goes to the template library, where `NewEffect` goes to the bundle "main". The parent is given
  // with the copy, and may be none, as for the mouse effect.
  return Copy(The<TemplateLibrary>().Template(path), {.parent = parent, .position = offset});
}

void EffectsManager::BounceTargetObject(Ref<SceneObject> object, Vector3 offset, float scale, int layer,
                                        float shownTime) {
  // An object that isn't showing is left alone and gets no script. One that bounces again uses the
  // script it has, so repeated calls don't pile them up.
  if (object && object->IsActiveInScene())
    object->GetOrAdd<BounceScript>()->Bounce(layer, scale, offset, shownTime);
}

void EffectsManager::CreateAnticipationEffect(bool isWin, std::string_view gameName, Vector3 position,
                                              float scale) {
  // The name is copied into a string, since the text behind a view may be gone while the task
  // still runs.
  StartTask(Controller<Small>()->coCreateAnticipation(isWin, std::string(gameName), position, scale));
}

void EffectsManager::PlayEffectWhenSpin(Ref<SceneObject> button) {
  // Lies on the page and not on the button, so it neither follows the button nor ends with it. A
  // button at depth 0 gets its burst at -15, before it.
  if (button)
    NewEffect("prefabs/widgets/SpinButtonBurstEffect", button->WorldPosition() + BEFORE_THE_BUTTON,
              ScreenUtils::GetSubview());
}

void EffectsManager::AddGlowEffectToButton(Ref<SceneObject> button, std::string bundle, std::string path,
                                           Callback<Ref<SceneObject>> attached) {
  // Nothing is returned, so `attached` is how the caller gets the glow's object. Both strings are
  // moved into the task, which may need them after this call.
  StartTask(
      Controller<Small>()->coAddGlowEffect(button, std::move(bundle), std::move(path), std::move(attached)));
}

// Has no parent and keeps no reference, so each call makes one more copy that this manager can't
// remove.
void EffectsManager::AddParticleEffectToMouse() { CreateAndAttachEffects("Prefabs/Effects/MouseEffect", {}); }

}  // namespace Velmora
