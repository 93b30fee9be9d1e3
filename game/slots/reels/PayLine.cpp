/*
 * Draws a payline as a ribbon across the reel window and plays the win along it. BuildPayLine
 * turns the machine's row for each reel into points once, and both the ribbon and the sparks
 * follow those points later. TracePayline clears the highlights of the line before, starts the
 * sweep, then goes through the reels from left to right and lights the symbols in the win's mask.
 * The amount appears at the last of them, and the task goes on only when that text is gone.
 */
#include "game/slots/reels/PayLine.h"

#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/reels/PayLineEffectsController.h"
#include "game/slots/reels/SlotReel.h"

namespace Velmora {
namespace {

constexpr int REELS = SlotsSubView::NUMBER_OF_REELS;
constexpr float SPACING = SlotsSubView::REEL_SPACING, WIDTH = SPACING * REELS;
constexpr float LINE_WIDTH = 15;
/// Lines that share a row lie beside each other.
constexpr float LOWEST_STAGGER = -70, STAGGER = 10;
constexpr float SWEEP_SECONDS = 1, SECONDS_FOR_A_SYMBOL = 0.13f;
constexpr Vector2 SUIT_SIZE{125, 125};
constexpr Vector3 BEFORE_THE_REELS{0, 0, -150};

}  // namespace

void SlotsMeshLineRenderer::DrawLine(std::vector<Vector3> points, bool shouldTrace) {
  MeshLineRenderer::DrawLine(std::move(points));
  // The whole ribbon is drawn at once, and the clip uncovers it: it starts at the left edge with
  // no width and grows to the full one. Without a trace clipping is off, so the empty clip hides
  // nothing.
  const Ref<SortingGroup> curtain = Object()->GetOrAdd<SortingGroup>();
  curtain->clips = shouldTrace;
  curtain->clip = {-WIDTH / 2, -WIDTH / 2, 0, WIDTH};
  if (shouldTrace)
    TweenTo(curtain, [](SortingGroup& group) -> float& { return group.clip.width; }, WIDTH, SWEEP_SECONDS);
}

Ref<PayLine> PayLine::BuildPayLine(Ref<SlotsSubView> page, int lineId) {
  const Ref<SceneObject> object =
      NewObject("PayLineRenderer+Line-" + std::to_string(lineId), page->reelWindow);
  object->layer = page->reelWindow->layer;
  object->SetLocalZ(PayLineEffectsController::LINE_DEPTH);
  const Ref<PayLine> line = object->Add<PayLine>();
  line->page = page;
  line->payLineId = lineId;
  line->renderedLine = object->Add<SlotsMeshLineRenderer>();
  line->renderedLine->lineWidth = LINE_WIDTH;
  line->renderedLine->material = page->paylineMaterial;
  line->renderedLine->color = page->paylineColor;

  const float stagger = LOWEST_STAGGER + STAGGER * float(lineId % std::max(page->NumberOfPaylines() / 3, 1));
  const auto height = [&](int reel) {
    const int row = page->metaData->machine->paylines[lineId][reel];
    // Row 0 is the top one. With 3 visible symbols it lies one symbol height above the middle, row
    // 1 on it and row 2 one below, each moved by the stagger.
    return stagger + page->SymbolHeight() * (float(page->getVisibleSymbolsPerReel() - 1) / 2 - float(row));
  };
  // The two end points take the height of the outer reels, so the ribbon runs level from the edge
  // to the middle of the first reel, and likewise at the last.
  line->points.emplace_back(-WIDTH / 2, height(0));
  for (int reel = 0; reel < REELS; ++reel)
    line->points.emplace_back(SPACING * float(reel - REELS / 2), height(reel));
  line->points.emplace_back(WIDTH / 2, height(REELS - 1));
  return line;
}

void PayLine::ShowPayLine(bool shouldTrace) {
  Object()->SetActive(true);
  // The object is switched on even when no ribbon is drawn, because the sparks and the text of the
  // win are attached to it.
  if (EffectsManager::GetInstance()->shouldShowPaylineMesh) renderedLine->DrawLine(points, shouldTrace);
}

FrameTask PayLine::TracePayline(SlotsModels::PaylineWin win, SpinOutcome result) {
  const Ref<EffectsManager> effects = EffectsManager::GetInstance();
  const Ref<PayLineEffectsController> highlights = effects->Controller<PayLineEffectsController>();
  highlights->DisableAllHighlights();
  ShowPayLine(true);
  Destroy(particles);
  particles =
      effects->CreateAndAttachEffects("Prefabs/Effects/Slots/Payline_Sparkle_Normal", Object(), points[0]);
  if (particles) MoveAlong(particles, points, SWEEP_SECONDS);
  co_await GameSeconds(0.1f);

  for (int index = 0; index < REELS; ++index) {
    // Each bit stands for a reel, the lowest for the leftmost. A mask of 7 lights reels 0, 1 and 2
    // and passes over the rest without a pause.
    if (!(win.mask >> index & 1)) continue;
    const Ref<SlotReel> reel = page->slotReels[index];
    const int row = reel->isExpandedWild ? 1 : page->metaData->machine->paylines[payLineId][index];
    // A reel that has no face of the server's in this row gives none. Nothing is lit then, but the
    // timing of the trace stays the same.
    if (const Ref<SceneObject> symbol = reel->getSymbolByLocation(row)) {
      Light(symbol, page->IsCardWild(result->reelsBySymbolIndex[index][row]), win.suit);
      highlights->HighLightSymbol(page, symbol, win.suit, reel->isExpandedWild);
    }
    // True only at the highest bit that is set: a mask of 7 gives 7, 3 and then 1, so the amount
    // comes with reel 2.
    if (win.mask >> index == 1 && win.amount != 0) co_await ShowPaylineWin(win.amount);
    co_await GameSeconds(SECONDS_FOR_A_SYMBOL);
  }
}

void PayLine::Light(Ref<SceneObject> symbol, bool isWild, const std::string& suit) {
  page->createHighlightEffectForPayline(symbol, isWild, {SPACING, page->SymbolHeight()});
  if (suit.empty()) return;
  // The symbol has a child for each face, so the sign is looked for only in the one that shows. It
  // gets a second, smaller effect.
  for (const Ref<SceneObject>& face : symbol->Children()) {
    if (const Ref<SceneObject> sign = face->IsActive() ? face->FindBelow(suit) : nullptr)
      page->createHighlightEffectForPayline(sign, false, SUIT_SIZE);
  }
}

FrameTask PayLine::ShowPaylineWin(std::int64_t winnings) {
  const Ref<SceneObject> text =
      NewEffect("prefabs/widgets/ChipWinSmall", Object()->ToWorld(BEFORE_THE_REELS), Object());
  if (!text) co_return;
  text->FirstBelow<RichText>()->text = Util::formatNumber(winnings);
  text->SetLocalScale(0);
  co_await ScaleTo(text, 1, 0.1f);
  co_await GameSeconds(1);
  Destroy(text);
}

}  // namespace Velmora
