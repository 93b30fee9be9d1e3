/*
 * Runs the second jungle machine's page, where one backdrop serves day and night and only parts of
 * it are switched. Two symbols, eggs and dice, are counted separately over the reels, and these
 * counts drive both the waiting for a reel and the rising sounds as reels stop. The spin complete
 * handler added here ties the meta side bar to the spin state, and OnOpened sets the bar for a
 * page that opens in free spins.
 */
#include "game/slots/machines/rizazed/RizazedTwoSlotsSubView.h"

#include <algorithm>

#include "game/hud/Sidebars.h"
#include "game/slots/machines/rizazed/RizazedFreeSpinController.h"
#include "game/slots/machines/rizazed/RizazedSlotsSpinController.h"

namespace Velmora {
namespace {

using enum SoundList;

constexpr Vector3 BACKDROP_OFFSET{-7, 94, -50};
constexpr std::string_view EGG = "Bonus", DICE = "DiceBonus";

constexpr SoundList REEL_STOPS[] = {SFX_rizazed2_reelindex1, SFX_rizazed2_reelindex2, SFX_rizazed2_reelindex3,
                                    SFX_rizazed2_reelindex4, SFX_rizazed2_reelindex5, SFX_rizazed2_reelindex6,
                                    SFX_rizazed2_reelindex7, SFX_rizazed2_reelindex8};
constexpr SoundList EGG_SOUNDS[] = {SFX_rizazed2_freespinSymbol01, SFX_rizazed2_freespinSymbol02,
                                    SFX_rizazed2_freespinSymbol03, SFX_rizazed2_freespinSymbol04,
                                    SFX_rizazed2_freespinSymbol05};
constexpr SoundList DICE_SOUNDS[] = {SFX_rizazed2_bonusSymbol01, SFX_rizazed2_bonusSymbol02,
                                     SFX_rizazed2_bonusSymbol03};
constexpr SoundList SMALL_AWARDS[] = {SFX_rizazed2_awardSm01, SFX_rizazed2_awardSm02, SFX_rizazed2_awardSm03,
                                      SFX_rizazed2_awardSm04, SFX_rizazed2_awardSm05, SFX_rizazed2_awardSm06};
constexpr SoundList MEDIUM_AWARDS[] = {SFX_rizazed2_awardMed01, SFX_rizazed2_awardMed02};

}  // namespace

// The bar shows in the SPIN state and is hidden in every other one. A call with the state already
// held does nothing, and so leaves the bar as it is.
void RizazedTwoSpinCompleteHandler::TransitionToState(SpinState newState) {
  if (newState == CurrentSpinState()) return;
  SubView->metaSideBarController->ShowSideBar(newState == SpinState::SPIN);
  SpinCompleteHandler::TransitionToState(newState);
}

Ref<SpinCompleteHandler> RizazedTwoSlotsSubView::InitializeSpinControllers() {
  Object()->Add<RizazedTwoSlotsSpinController>();
  Object()->Add<RizazedTwoFreeSpinController>();
  return Object()->Add<RizazedTwoSpinCompleteHandler>();
}

FrameTask RizazedTwoSlotsSubView::BuildMPF() {
  co_await coPlaceBackdrop(DAY_BACKDROP, BACKDROP_OFFSET);
  // The daytime part remains on from here; TurnFreeSpinEffects later switches only the beetle
  // within it.
  ShowPartOfBackdrop("RizAzedTwoDaytimeAmbient", true);
}

void RizazedTwoSlotsSubView::TurnFreeSpinEffects(bool active) const {
  ShowPartOfBackdrop(NIGHT_SCENERY, active);
  ShowPartOfBackdrop("RizAzedTwoDaytimeAmbient/LavaBeetle", !active);
}

// TransitionToState moves the bar only when the state changes, so free spins that are already
// running at opening need this step.
void RizazedTwoSlotsSubView::OnOpened() {
  if (spinCompleteHandler->CurrentSpinState() == SpinCompleteHandler::SpinState::FREESPIN)
    metaSideBarController->ShowSideBar(false);
}

// No value means that neither symbol is near; otherwise the value tells whether this reel brings
// one that is. With eggs on reels 0 and 1, reel 2 gives true if it shows an egg, and false if it
// shows only a first die.
std::optional<bool> RizazedTwoSlotsSubView::Anticipation(int reel,
                                                         const SlotsModels::SpinResult& result) const {
  if (CurrentSpinController->IsFreeSpinMode()) return JungleSlotsSubView::Anticipation(reel, result);
  const auto isNear = [&](std::string_view name) { return CountReelsWith(name, result, 0, reel) >= 2; };
  const auto hits = [&](std::string_view name) {
    return isNear(name) && CountReelsWith(name, result, reel, reel + 1) > 0;
  };
  // Two dice count as near only at the last reel, while two eggs do so at any later reel. Once a
  // reel qualifies through eggs, dice that are near can make it a hit as well.
  if (isNear(EGG) || (isNear(DICE) && reel == NUMBER_OF_REELS - 1)) return hits(EGG) || hits(DICE);
  return std::nullopt;
}

void RizazedTwoSlotsSubView::HandleBonusHighlights(SpinOutcome result) {
  const auto dice = result->GetComponent<DiceBonusTriggeredComponent>();
  // A result may come without the dice component, so its presence is tested first; without it the
  // eggs are highlighted.
  const bool isDiceBonus = dice && dice->HasTriggered();
  for (const Ref<SceneObject>& symbol : SymbolsShowing(isDiceBonus ? DICE : EGG))
    HighlightBonusSymbol(symbol);
  if (!isDiceBonus) PlaySound(SFX_rizazed2_freespinTriggered);
}

void RizazedTwoSlotsSubView::preloadSoundFiles() { Preload(REEL_STOPS); }

void RizazedTwoSlotsSubView::PlayTheme(bool isFresh) {
  isFresh ? PlayTune(SFX_rizazed2_introTheme, 0.2f) : PlaySound(SFX_rizazed2_TranstionOut, {.volume = 0.2f});
}

void RizazedTwoSlotsSubView::PlayRisingSound(int reel, std::string_view name,
                                             std::span<const SoundList> sounds) const {
  const SlotsModels::SpinResult& result = *metaData->slotsState.lastSpinResult;
  if (CountReelsWith(name, result, reel, reel + 1) == 0) return;
  // The index is the number of earlier reels with this symbol. Eggs on reels 0, 2 and 3 play
  // sounds 0, 1 and 2; a fourth reel of dice would ask for index 3 and gets the last one, 2.
  PlaySound(sounds[std::min(CountReelsWith(name, result, 0, reel), int(sounds.size()) - 1)], {.volume = 1});
}

void RizazedTwoSlotsSubView::OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) {
  // The rising sounds belong to paid spins. Eggs and dice are tested in turn, so a reel that shows
  // both plays both.
  if (!CurrentSpinController->IsFreeSpinMode()) {
    PlayRisingSound(index, EGG, EGG_SOUNDS);
    PlayRisingSound(index, DICE, DICE_SOUNDS);
  }
  PlayOneOf(REEL_STOPS);
  CelebrateStackedWilds(index, symbols);
}

void RizazedTwoSlotsSubView::PlayWinSound(std::string_view level) {
  if (level == "SMALL") PlayOneOf(SMALL_AWARDS);
  if (level == "MEDIUM") PlayOneOf(MEDIUM_AWARDS);
  if (level == "HUGE" || level == "EPIC") PlaySound(SFX_rizazed2_awardLarge);
}

}  // namespace Velmora
