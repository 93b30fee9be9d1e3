/*
 * Stages the entry, start and end of free spins for the two jungle pages. One controller swaps the
 * backdrop behind a transition that covers the machine; the other fades flames in and out on the
 * backdrop in place. Both slide a message in at the start and out at the end, and show the total
 * before the scenery goes back. Each finds its page on its own object, so controller and page must
 * sit together.
 */
#include "game/slots/machines/rizazed/RizazedFreeSpinController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ScopedObject.h"
#include "game/assets/AssetBundleManager.h"
#include "game/fx/EffectsUtils.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/slots/BonusGameTransition.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/machines/rizazed/RizazedSlotsSubView.h"
#include "game/slots/machines/rizazed/RizazedTwoSlotsSubView.h"
#include "game/views/HUDItem.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using enum SoundList;

/// In the backdrop; it takes the place of the bet panel.
constexpr const char* MESSAGE = "FreeSpinMsg";
constexpr float MESSAGE_AT_NIGHT_Y = 90, MESSAGE_GONE_Y = -985;
constexpr Vector2 MESSAGE_IN_FLAMES{-270, -820};
constexpr float SLIDE_IN_SECONDS = 0.3f, SLIDE_OUT_SECONDS = 0.2f;
constexpr float SECONDS_AT_NIGHT = 1.1f, ENTRY_SECONDS = 2, DYING_DOWN_SECONDS = 3;

// Moves in x and y alone; the message keeps its depth among the other sprites.
Tween Slide(Ref<SceneObject> message, Vector2 place, float seconds) {
  return MoveTo(message, Vector3(place, message->LocalPosition().z), seconds);
}

// Starts the fades and returns at once, so a caller that needs them finished waits for the same
// number of seconds itself.
void FadeScenery(Ref<SceneObject> scenery, float alpha, float seconds) {
  for (const Ref<Sprite>& sprite : scenery->AllBelow<Sprite>()) FadeTo(sprite, alpha, seconds);
}

}  // namespace

std::string JungleFreeSpinController::GetFreeSpinPayoutValue() const {
  return Localized("JUNGLE_EXTRA_WILDS");
}

Ref<RizazedSlotsSubView> RizazedFreeSpinController::Page() const {
  return Object()->Get<RizazedSlotsSubView>();
}

FrameTask RizazedFreeSpinController::coEnterFreeSpins() {
  // The night is already up, so there is no second transition, and hiding the popsicle is all that
  // is left to do.
  if (Page()->freeSpinBGCreated) co_return popsicle->Object()->SetActive(false);  // a batch is resumed
  co_await coChangeBackdrop(ViewTransitionType::BONUSGAME_IN);
  co_await GameSeconds(SECONDS_AT_NIGHT);
  // coCover has hidden the button. It returns here after the night has been seen for 1.1 seconds;
  // on the way back it stays hidden, and JungleSpinController::coEnter has the call that shows it.
  spinButton->Object()->Get<HUDItem>()->Show();
}

void RizazedFreeSpinController::OnFreeSpinStart() { SlideMessageTo(MESSAGE_AT_NIGHT_Y, SLIDE_IN_SECONDS); }

FrameTask RizazedFreeSpinController::coLeaveFreeSpins() {
  // Not awaited, so the message slides away while the award sound starts and the total comes up.
  SlideMessageTo(MESSAGE_GONE_Y, SLIDE_OUT_SECONDS);
  SubView->PlaySound(rizazed_freespin_award, {.volume = 1});
  co_await coShowTotal();
  EffectsManager::GetInstance()->ClearAllEffects();
  BlackjackGameManager::GetInstance()->lastBonusGameWinnings = freeSpinWinTotal;
  co_await coChangeBackdrop(ViewTransitionType::BONUSGAME_OUT);
}

void RizazedFreeSpinController::SlideMessageTo(float y, float seconds) const {
  if (const Ref<SceneObject> message = Page()->PartOfBackdrop(MESSAGE))
    Slide(message, {message->LocalPosition().x, y}, seconds);
}

// The order matters: cover the machine, change the backdrop, uncover. Without a transition the
// same change happens in plain view, and the last wait ends at once.
FrameTask RizazedFreeSpinController::coChangeBackdrop(ViewTransitionType way) {
  const ScopedObject holder(NewObject("FreeSpinTransition", ViewManager::GetInstance()->transitionAnchor));
  const Ref<RizazedBonusGameTransition> transition = co_await coCover(way, holder.Get());
  if (way == ViewTransitionType::BONUSGAME_IN) {
    // Hidden after the cover is up, so it doesn't vanish before the player's eyes.
    popsicle->Object()->SetActive(false);
    co_await Page()->coShowNight();
  } else {
    co_await Page()->coShowDayAgain();
  }
  if (transition) transition->EndTransition();
  // The holder is destroyed when this task ends, and the transition with it, so the task stays
  // until the transition has gone by itself.
  co_await Until([transition] { return !transition; });
}

Task<Ref<RizazedBonusGameTransition>> RizazedFreeSpinController::coCover(ViewTransitionType way,
                                                                         Ref<SceneObject> holder) {
  spinButton->Object()->Get<HUDItem>()->Hide();
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      SubView->Bundle(), "prefabs/Transitions/BonusTransition");
  if (!source || !source->Get<RizazedBonusGameTransition>()) co_return nullptr;
  const auto transition =
      Copy(source, {.parent = holder, .position = Vector3()})->Get<RizazedBonusGameTransition>();
  // The transition gets its direction and its numbers before it starts, so they are there from its
  // first step.
  transition->type = way;
  transition->gameName = SubView->GameID;
  transition->numberOfFreeSpins = remainingFreeSpinCount;
  transition->freeSpinWinTotal = freeSpinWinTotal;
  transition->StartTransition({});
  // Also ends when the transition is destroyed early. The null test must come first, as GetState
  // needs a living object.
  co_await Until([transition] {
    return !transition || transition->GetState() != ViewTransition::State::PREPARINGTOLOAD;
  });
  co_return transition;
}

Ref<RizazedTwoSlotsSubView> RizazedTwoFreeSpinController::Page() const {
  return Object()->Get<RizazedTwoSlotsSubView>();
}

FrameTask RizazedTwoFreeSpinController::coEnterFreeSpins() {
  popsicle->Object()->SetActive(false);
  Page()->ShowPartOfBackdrop(MESSAGE, true);
  SubView->PlaySound(SFX_rizazed2_FreespinFlameUp);
  // Loops through all the free spins, until coLeaveFreeSpins stops it.
  SubView->PlaySound(SFX_rizazed2_FreespinFireLoop, {.volume = 0.5f, .loop = true});
  Page()->TurnFreeSpinEffects(true);
  if (const Ref<SceneObject> night = Page()->PartOfBackdrop(RizazedTwoSlotsSubView::NIGHT_SCENERY))
    FadeScenery(night, 1, ENTRY_SECONDS);
  // As long as the fade, so play starts in full flames; without the night scenery the pause stays
  // the same.
  co_await GameSeconds(ENTRY_SECONDS);
}

void RizazedTwoFreeSpinController::OnFreeSpinStart() {
  const Ref<SceneObject> message = Page()->PartOfBackdrop(MESSAGE);
  if (!message) return;
  // Sets x as well as y, while the slide on leaving keeps x and just drops from -820 to -985.
  Slide(message, MESSAGE_IN_FLAMES, SLIDE_IN_SECONDS);
  if (const Ref<SceneObject> effect = message->Find("WildsImage/WildsAddedEffect")) {
    for (const Ref<ParticleSystem>& sparks : effect->AllBelow<ParticleSystem>()) sparks->Play();
  }
}

FrameTask RizazedTwoFreeSpinController::coLeaveFreeSpins() {
  if (const Ref<SceneObject> message = Page()->PartOfBackdrop(MESSAGE)) {
    // Awaited, unlike in the night version, because switching the message off right away would cut
    // its slide short.
    co_await Slide(message, {message->LocalPosition().x, MESSAGE_GONE_Y}, SLIDE_OUT_SECONDS);
    message->SetActive(false);
  }
  co_await coShowTotal();
  EffectsManager::GetInstance()->ClearAllEffects();
  // Started without waiting, so the three seconds of dying down don't hold up the next spin.
  StartTask(TurnFXOff());
  SoundManager::GetInstance()->stopLoopingSoundEffect(SFX_rizazed2_FreespinFireLoop);
}

FrameTask RizazedTwoFreeSpinController::TurnFXOff() {
  const Ref<SceneObject> night = Page()->PartOfBackdrop(RizazedTwoSlotsSubView::NIGHT_SCENERY);
  if (night) {
    EffectsUtils::DisableEmissionOnAllChildEffects(night);
    FadeScenery(night, 0, DYING_DOWN_SECONDS);
    co_await GameSeconds(DYING_DOWN_SECONDS);
    // Emission is switched on again once the scenery has faded to nothing, ready for the next free
    // spins. TurnFreeSpinEffects(false) follows directly; if there is no night scenery, it runs
    // without delay.
    EffectsUtils::EnableEmissionOnAllChildEffects(night);
  }
  Page()->TurnFreeSpinEffects(false);
}

}  // namespace Velmora
