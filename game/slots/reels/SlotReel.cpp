/*
 * Moves a column of symbols and gives them new faces as they come round. PrimeReel, Spin and
 * StopSpin each put their own task into the one motion, so that two of them don't move the symbols
 * at once. Scroll takes all symbols down by the same way and lifts the one that has left below to
 * the top, where the running task gives it a face. To stop, the server's faces are dealt from the
 * bottom row up, and a short bounce brings the column to its exact place.
 */
#include "game/slots/reels/SlotReel.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/reels/SlotSymbolController.h"

namespace Velmora {
namespace {

/// Units a second. With the longest step that is less than a symbol's height, so that none is skipped.
constexpr float REEL_SPEED = 7000, LONGEST_STEP_SECONDS = 1.f / 30;
constexpr float INTRO_SECONDS = 0.65f;
constexpr float WIND_UP = 85, WIND_UP_SECONDS = 0.25f;
constexpr float BLUR = 0.8f, BLUR_SECONDS = 0.5f;
constexpr float OVERSHOOT = 1.2f, BOUNCE_OUT_SECONDS = 0.15f, BOUNCE_BACK_SECONDS = 0.13f;

float HeightOf(Ref<SlotSymbolController> symbol) { return symbol->Object()->LocalPosition().y; }

// At a scale of 2, 0.15 seconds become 0.075. A clock that stands still leaves the duration as it
// is, which avoids a division by zero.
float AtTimeScale(float seconds) {
  const float scale = World::Get().clock.scale;
  return scale > 0 ? seconds / scale : seconds;
}

}  // namespace

void SlotReel::CreateReel(Plan newPlan, const std::vector<int>& visibleSymbolIndices) {
  plan = std::move(newPlan);
  // With 3 rows of 330 it waits at 330 * 5 - 300 = 1350 and later rests at -660. There places 1 to
  // 3 lie at -330, 0 and 330.
  Object()->SetLocalY(plan.symbolHeight * float(plan.rows + 2) - 300);
  if (!plan.symbolTemplate) {
    return KQLog::LogError("Symbol Prefab is null and won't be able to instantiate.  [ParentSubView: " +
                           plan.parentSubView->Object()->name +
                           " ParentSubviewName: " + plan.parentSubView->GameID);
  }
  for (int place = 0; place < plan.rows + 2; ++place) {
    const Ref<SceneObject> object = Copy(
        plan.symbolTemplate, {.parent = Object(), .position = Vector3(0, plan.symbolHeight * float(place))});
    const Ref<SlotSymbolController> symbol = symbols.emplace_back(object->GetOrAdd<SlotSymbolController>());
    symbol->Initialize(plan.indexedSymbols);
    // Places count from below and rows from the top. With 3 rows, place 0 is row 3 under the
    // window, place 1 is row 2, and place 4 is row -1 above it.
    const int row = plan.rows - place;
    if (row >= 0 && row < std::ssize(visibleSymbolIndices)) {
      symbol->SetSymbol(visibleSymbolIndices[row], row, std::nullopt);
    } else {
      symbol->SetFakeSymbol(plan.spinningSymbols, true);
    }
  }
}

void SlotReel::IntroAnimation() {
  MoveTo(Object(), {Object()->LocalPosition().x, RestingY()}, INTRO_SECONDS);
}

Ref<SlotSymbolController> SlotReel::At(int row) const {
  // Symbols with a random face have no row, so they don't match. That is why a lookup comes back
  // empty while the reel runs.
  for (const Ref<SlotSymbolController>& symbol : symbols) {
    if (symbol->Row() == row) return symbol;
  }
  return {};
}

Ref<SceneObject> SlotReel::getSymbolByLocation(int row) const {
  return At(row) ? At(row)->Object() : nullptr;
}

std::string_view SlotReel::NameAt(int row) const { return At(row) ? At(row)->Name() : ""; }

Ref<SceneObject> SlotReel::getSymbolByIndex(int index) const {
  if (index < 0 || index >= std::ssize(plan.indexedSymbols)) return {};
  for (int row = plan.rows - 1; row >= 0; --row) {
    if (NameAt(row) == plan.indexedSymbols[index]) return getSymbolByLocation(row);
  }
  return {};
}

void SlotReel::randomizeSymbols() {
  for (const Ref<SlotSymbolController>& symbol : symbols) symbol->SetFakeSymbol(plan.spinningSymbols, true);
}

void SlotReel::PrimeReel() { ReplaceTask(motion, animateToDelta(WIND_UP, WIND_UP_SECONDS)); }

void SlotReel::Spin() {
  isSpinning = true;
  ReplaceTask(motion, SpinReel());
}

TaskHandle SlotReel::StopSpin(std::vector<int> visibleSymbolIndices) {
  isSpinning = true;
  ReplaceTask(motion, FinishSpinToVisibleIndices(std::move(visibleSymbolIndices)));
  return motion;
}

Ref<SlotSymbolController> SlotReel::Scroll() {
  const float way = REEL_SPEED * std::min(World::Get().clock.gameStep, LONGEST_STEP_SECONDS);
  Ref<SlotSymbolController> wrapped;
  for (const Ref<SlotSymbolController>& symbol : symbols) {
    // The longest step is 7000 / 30, about 233. From -200 that leads to -433, which is below -330,
    // so five symbols of 330 are added and it goes on at 1217. Adding the length of the whole loop
    // keeps the distances equal, and with steps shorter than a symbol no more than one comes round
    // in a frame.
    float height = HeightOf(symbol) - way;
    if (height < -plan.symbolHeight) {
      height += plan.symbolHeight * float(symbols.size());
      wrapped = symbol;
    }
    symbol->Object()->SetLocalY(height);
  }
  return wrapped;
}

void SlotReel::SetBlur(float value) {
  for (const Ref<SlotSymbolController>& symbol : symbols) symbol->SetBlur(value);
}

FrameTask SlotReel::SpinReel() {
  // This has no end of its own and runs until another task takes its place. The blur reaches 0.4
  // after a quarter of a second and stays at 0.8 from half a second on.
  for (float seconds = 0;; seconds += World::Get().clock.gameStep) {
    SetBlur(BLUR * std::min(seconds / BLUR_SECONDS, 1.f));
    if (const auto wrapped = Scroll()) wrapped->SetFakeSymbol(plan.spinningSymbols, false);
    co_await NextFrame();
  }
}

// Needs a face for each of the rows. With 3 rows the symbols that come round get a random face,
// then rows 2, 1 and 0, then random faces again.
FrameTask SlotReel::FinishSpinToVisibleIndices(std::vector<int> visibleSymbolIndices) {
  // The first to come back will rest below the rows; then they follow from the bottom up.
  int row = plan.rows;
  Ref<SlotSymbolController> bottom;
  // Ends when the symbol of the bottom row has come down to its place, one symbol height up. A
  // reel without symbols skips this and has no gap to close.
  while (!symbols.empty() && !(bottom && HeightOf(bottom) <= plan.symbolHeight)) {
    co_await NextFrame();
    const Ref<SlotSymbolController> wrapped = Scroll();
    if (!wrapped) continue;
    if (row >= 0 && row < plan.rows) {
      wrapped->SetSymbol(visibleSymbolIndices[row], row, plan.reelIndex);
      if (!bottom) bottom = wrapped;
    } else {
      wrapped->SetFakeSymbol(plan.spinningSymbols, true);
    }
    --row;
  }
  SetBlur(0);
  // If the bottom symbol stopped at 200, the gap is 130. The first move lifts everything by 156 to
  // 356, and the second lowers it by 26 to 330.
  const float gap = bottom ? plan.symbolHeight - HeightOf(bottom) : 0;
  co_await animateToDelta(gap * OVERSHOOT, AtTimeScale(BOUNCE_OUT_SECONDS));
  co_await animateToDelta(gap * (1 - OVERSHOOT), AtTimeScale(BOUNCE_BACK_SECONDS));
  // Cleared after the bounce, so IsSpinning stays true until the symbols are at rest.
  isSpinning = false;
  anticipationState = AnticipationState::NONE;
}

FrameTask SlotReel::animateToDelta(float targetDelta, float duration) {
  float moved = 0;
  for (float elapsed = 0; elapsed < duration;) {
    co_await NextFrame();
    elapsed += World::Get().clock.gameStep;
    // Only the difference to what was already moved is added, so all symbols keep their distances.
    // Halfway through the time a delta of 85 has moved 42.5.
    const float way = targetDelta * SmoothStep(elapsed / duration) - moved;
    for (const Ref<SlotSymbolController>& symbol : symbols)
      symbol->Object()->SetLocalY(HeightOf(symbol) + way);
    moved += way;
  }
}

}  // namespace Velmora
