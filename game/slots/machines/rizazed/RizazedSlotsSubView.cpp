/*
 * Runs the first jungle machine's page, swapping its scenery between day and night and choosing
 * the sounds of each spin. BuildMPF picks the first backdrop, and coShowNight and coShowDayAgain
 * later replace it, with freeSpinBGCreated telling which of the two is meant to stand. During a
 * spin OnSpinStart clears the egg count and starts the loop, each stopping reel adds its own
 * sound, and OnSpinComplete ends the loop. The current spin controller's mode decides between paid
 * and free sounds, and whether reflections are shown.
 */
#include "game/slots/machines/rizazed/RizazedSlotsSubView.h"

#include <algorithm>

#include "game/slots/machines/rizazed/RizazedFreeSpinController.h"
#include "game/slots/machines/rizazed/RizazedSlotsSpinController.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {
namespace {

using enum SoundList;

constexpr Vector3 OPENING_OFFSET{-7, 90, -50}, FREE_SPINS_OFFSET{-5, 5, -50};
constexpr float SECONDS_BEFORE_REFLECTIONS = 0.4f;

constexpr SoundList REEL_STOPS[] = {rizazed_audio_index_1, rizazed_audio_index_2, rizazed_audio_index_3,
                                    rizazed_audio_index_4};
constexpr SoundList FREE_REEL_STOPS[] = {rizazed_audio_reelindex_alt_1, rizazed_audio_reelindex_alt_2,
                                         rizazed_audio_reelindex_alt_3, rizazed_audio_reelindex_alt_4};
constexpr SoundList FIRST_EGGS[] = {rizazed_audio_freespin_symbol_01, rizazed_audio_freespin_symbol_02,
                                    rizazed_audio_freespin_symbol_03};
/// The second, and all after it.
constexpr SoundList LATER_EGGS[] = {rizazed_audio_freespin_symbol_04, rizazed_audio_freespin_symbol_05};
constexpr SoundList SMALL_AWARDS[] = {rizazed_audio_mpf_award_sm_01, rizazed_audio_mpf_award_sm_02};
constexpr SoundList MEDIUM_AWARDS[] = {rizazed_audio_mpf_award_med_01, rizazed_audio_mpf_award_med_02,
                                       rizazed_audio_mpf_award_med_03};

}  // namespace

RizazedSlotsSubView::RizazedSlotsSubView() {
  spinButtonBundle = "main";
  spinButtonPath = "Prefabs/Widgets/Slots/SpinButton";
  waitsForReelsToRest = false;
}

Ref<SpinCompleteHandler> RizazedSlotsSubView::InitializeSpinControllers() {
  Object()->Add<RizazedSlotsSpinController>();
  Object()->Add<RizazedFreeSpinController>();
  const Ref<SpinCompleteHandler> handler = Object()->Add<SpinCompleteHandler>();
  handler->launchesBonusGames = false;
  return handler;
}

// A page that comes back in the middle of free spins opens at night at once, without building the
// day first.
FrameTask RizazedSlotsSubView::BuildMPF() {
  return recoveringFreeSpinMode ? coShowNight() : coShowDay(OPENING_OFFSET);
}

FrameTask RizazedSlotsSubView::coShowDayAgain() { return coShowDay(FREE_SPINS_OFFSET); }

FrameTask RizazedSlotsSubView::coShowDay(Vector3 offset) {
  // Set before the wait, so that whoever reads the flag while the backdrop loads already gets the
  // new scene.
  freeSpinBGCreated = false;
  const bool isPlaced = co_await coPlaceBackdrop(DAY_BACKDROP, offset);
  if (isPlaced) co_await coAttach("FX/RizAzedDaytimeAmbient", mpf);
}

FrameTask RizazedSlotsSubView::coShowNight() {
  freeSpinBGCreated = true;
  const bool isPlaced = co_await coPlaceBackdrop("prefabs/Slots/FreeSpinMPF/RizazedFSBG", FREE_SPINS_OFFSET);
  if (!isPlaced) co_return;
  // The night begins with resting reels, so their reflections stay hidden until a free spin has
  // started.
  for (int reel = 0; reel < NUMBER_OF_REELS; ++reel) ShowReflection(reel, false);
  co_await coAttach("FX/RizAzedNighttimeAmbient", mpf, {0, 0, -1});
}

void RizazedSlotsSubView::ShowReflection(int reel, bool show) const {
  // Reels count from 0 but the parts of the backdrop from 1: reel 0 has
  // "BlurredSymbols/BlurredSymbols1".
  ShowPartOfBackdrop("BlurredSymbols/BlurredSymbols" + std::to_string(reel + 1), show);
}

FrameTask RizazedSlotsSubView::delayReflectionSymbolStart() {
  co_await GameSeconds(SECONDS_BEFORE_REFLECTIONS);
  for (int reel = 0; reel < NUMBER_OF_REELS; ++reel) ShowReflection(reel, true);
}

void RizazedSlotsSubView::preloadSoundFiles() {
  Preload(REEL_STOPS);
  Preload(FREE_REEL_STOPS);
  Preload(FIRST_EGGS);
  Preload(LATER_EGGS);
}

void RizazedSlotsSubView::PlayTheme(bool isFresh) {
  if (isFresh) PlayTune(rizazed_audio_theme, 0.5f);
}

// OnSpinStart plays this loop and OnSpinComplete asks again which one to stop, so the mode must be
// the same at both moments.
SoundList RizazedSlotsSubView::SpinLoop() const {
  return CurrentSpinController->IsFreeSpinMode() ? rizazed_audio_reelspin_1b_spin_loop_freespins
                                                 : rizazed_audio_reelspin_1b_spin_loop;
}

void RizazedSlotsSubView::OnSpinStart() {
  freeSpinSymbolsDisplayed = 0;
  PlaySound(SpinLoop(), {.volume = 0.5f, .loop = true});
  // A paid spin ends here: the day backdrop gets no reflections.
  if (!CurrentSpinController->IsFreeSpinMode()) return PlaySound(rizazed_audio_reelspin_1a_ratchet_release);
  PlaySound(rizazed_audio_reelspin_1a_ratchet_release_freespins);
  StartTask(delayReflectionSymbolStart());
}

void RizazedSlotsSubView::OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) {
  if (std::ranges::count(symbols, "Bonus") > 0) {
    // A reel counts once, however many eggs it shows. The first takes one of FIRST_EGGS, the
    // second LATER_EGGS[0], and the third and any after it LATER_EGGS[1], since the comparison
    // gives only 0 or 1.
    const int before = freeSpinSymbolsDisplayed++;
    before == 0 ? PlayOneOf(FIRST_EGGS) : PlaySound(LATER_EGGS[before > 1]);
  }
  if (!CurrentSpinController->IsFreeSpinMode()) return PlayOneOf(REEL_STOPS);
  PlayOneOf(FREE_REEL_STOPS, 1);
  // Only this reel has come to rest; the reflections of the others stay until their own stop.
  ShowReflection(index, false);
  CelebrateStackedWilds(index, symbols);
}

void RizazedSlotsSubView::OnSpinComplete() {
  SoundManager::GetInstance()->stopLoopingSoundEffect(SpinLoop());
}

void RizazedSlotsSubView::PlayWinSound(std::string_view level) {
  if (level == "SMALL") PlayOneOf(SMALL_AWARDS);
  if (level == "MEDIUM") PlayOneOf(MEDIUM_AWARDS);
  if (level == "HUGE" || level == "EPIC") PlaySound(rizazed_audio_mpf_award_large);
}

}  // namespace Velmora
