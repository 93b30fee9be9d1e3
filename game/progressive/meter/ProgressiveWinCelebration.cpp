/*
 * Shows a jackpot the player has won, from the darkening of the screen to the banner's leaving.
 * initilize must come first, as it notes the banner's place and the mask's strength, to which each
 * showing returns. Collecting counts the amount down to zero and then hides the banner, while
 * hiding from outside starts the same count as the banner leaves. Showing and hiding share one
 * task handle, so the later one cuts off the earlier.
 */
#include "game/progressive/meter/ProgressiveWinCelebration.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/events/EventManager.h"
#include "game/framework/text/Util.h"
#include "game/fx/EffectsUtils.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr Vector3 OUT_OF_SIGHT{0, 2000, 0};
constexpr float DROP_SECONDS = 0.6f, DIM_SECONDS = 0.5f, COUNT_SECONDS = 1.5f, CLOSED_SECONDS = 1.7f;
constexpr float LEVEL_ART_PATIENCE_SECONDS = 10;

}  // namespace

void ProgressiveWinCelebration::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = ProgressiveWinCelebration;
  table.Fields<&Self::effect, &Self::BaseObject, &Self::BaseSprite, &Self::alphaMask, &Self::numberText,
               &Self::JackpotLetters, &Self::CollectButton>();
}

void ProgressiveWinCelebration::initilize() {
  shownPosition = BaseObject->LocalPosition();
  BaseObject->SetLocalPosition(shownPosition + OUT_OF_SIGHT);
  // Keeps the mask's own alpha as the goal of later fades and starts it from 0.
  startingAlpha = std::exchange(alphaMask->color.a, 0);
  for (const Ref<SceneObject>& part : {effect, BaseObject, alphaMask->Object()}) part->SetActive(false);
  CollectButton->ButtonPressedEvent.Subscribe(*this, [this] { processWin(); });
  StartTask(coTakeLevelArt());
}

FrameTask ProgressiveWinCelebration::coTakeLevelArt() {
  const Ref<BlackjackProgressiveController> jackpots = BlackjackProgressiveController::GetInstance();
  // Gives up after ten seconds of real time, and the banner then keeps the look it came with.
  for (float waited = 0; !jackpots->progressiveGameData; waited += World::Get().clock.realStep) {
    if (waited > LEVEL_ART_PATIENCE_SECONDS) co_return;
    co_await NextFrame();
  }
  JackpotLook::DressBanner(BaseSprite, JackpotLetters->Object(), *jackpots->progressiveGameData->jackpotLevel,
                           JackpotLook::Letters::Plain);
}

void ProgressiveWinCelebration::showWinCelebration(std::int64_t amount, bool rollUpWin) {
  // A count left from an earlier win would overwrite the new amount and, at its end, hide the new
  // banner, since the stage is Showing again.
  countDown.Stop();
  stage = Stage::Showing;
  Amount = amount;
  rollupValueOnWin = rollUpWin;
  collectPressed = false;
  numberText->text = Util::formatNumber(amount);
  ReplaceTask(showingOrHiding, coShowWinCelebration());
}

FrameTask ProgressiveWinCelebration::coShowWinCelebration() {
  co_await GameSeconds(1.35f);
  // Held until coHideWinCelebration has faded the mask out.
  cover = PageCover();
  alphaMask->Object()->SetActive(true);
  co_await FadeTo(alphaMask, startingAlpha, DIM_SECONDS, Ease::Linear);

  EffectsUtils::EnableEmissionOnAllChildEffects(effect);
  effect->SetActive(true);
  JackpotLook::Play(SoundList::SFX_prog_jackpot_celebration);
  BaseObject->SetActive(true);
  CollectButton->SetButtonEnabled(true);
  JackpotLetters->Play("Winner");
  MoveTo(BaseObject, shownPosition, DROP_SECONDS, Ease::BackInOut);
}

void ProgressiveWinCelebration::processWin() {
  // Both the button and hideWinCelebration lead here; only the first call of a showing counts.
  if (std::exchange(collectPressed, true)) return;
  if (rollupValueOnWin) EventManager::OnUpdateChipDisplay(true, true);
  CollectButton->SetButtonEnabled(false);
  ReplaceTask(countDown, coCountDown());
}

FrameTask ProgressiveWinCelebration::coCountDown() {
  for (float time = 0; time < COUNT_SECONDS; time += Object()->StepSeconds()) {
    // With 1000 won, 0.75 of the 1.5 seconds gives 1000 * (1 - 0.5) = 500. The loop ends without
    // reaching zero, hence the "0" set after it.
    numberText->text = Util::formatNumber((Amount * Decimal(1 - time / COUNT_SECONDS)).Truncate());
    co_await NextFrame();
  }
  numberText->text = "0";
  co_await GameSeconds(0.5f);
  hideWinCelebration();
}

void ProgressiveWinCelebration::hideWinCelebration() {
  if (stage != Stage::Showing) return;
  stage = Stage::Hiding;
  // Does nothing if the player has collected. Otherwise its count runs on while the banner leaves,
  // and the call it makes here at its end is turned away by the stage.
  processWin();
  ReplaceTask(showingOrHiding, coHideWinCelebration());
}

FrameTask ProgressiveWinCelebration::coHideWinCelebration() {
  MoveTo(BaseObject, shownPosition + OUT_OF_SIGHT, DROP_SECONDS, Ease::BackInOut);
  EffectsUtils::DisableEmissionOnAllChildEffects(effect);
  co_await FadeTo(alphaMask, 0, DIM_SECONDS, Ease::Linear);
  alphaMask->Object()->SetActive(false);
  cover.Release();
  // The fade took 0.5 seconds, so 1.2 more make Closed come 1.7 after the start. Another 2.4 then
  // complete the 4.1 of LEAVING_SECONDS, unless a new showing replaces this task first.
  co_await GameSeconds(CLOSED_SECONDS - DIM_SECONDS);
  BaseObject->SetActive(false);
  Closed.Raise();

  // The last coins are still falling.
  co_await GameSeconds(LEAVING_SECONDS - CLOSED_SECONDS);
  effect->SetActive(false);
  stage = Stage::Hidden;
}

}  // namespace Velmora
