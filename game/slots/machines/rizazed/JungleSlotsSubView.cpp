/*
 * Supplies what the two jungle pages share: the reel frame, the symbols, the opening and closing,
 * and the effects for wilds. The base page is built first, because the frame is placed by its reel
 * window. The opening runs from PlayTheme through the base's animation to OnOpened, two hooks that
 * the pages fill in. Spin results hold symbol indices, which are turned into face names before
 * they are compared.
 */
#include "game/slots/machines/rizazed/JungleSlotsSubView.h"

#include <algorithm>

#include "engine/draw/Material.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/slots/reels/PayLineEffectsController.h"
#include "game/slots/reels/SlotReel.h"

namespace Velmora {
namespace {

constexpr float OPENING_ANIMATION_DELAY = 0.25f;
constexpr Vector2 SPARKLING_BOX{350, 250};

}  // namespace

std::string JungleSlotsSubView::GameName() const { return std::string(CommonConfig::GAME_RIZAZED); }

FrameTask JungleSlotsSubView::BuildGameView() {
  co_await SlotsSubView::BuildGameView();
  paylineMaterial = The<TemplateLibrary>().Asset<Material>("Materials/RizazedPayLineMaterial");
  // Not in the backdrops, which come and go and stand at different heights.
  co_await coAttach("prefabs/Slots/Reels/ReelFrame", reelWindow->Parent(), reelWindow->LocalPosition());
}

// The path is taken by value because the task can outlive the caller's string, as when
// CelebrateStackedWilds starts it without waiting.
FrameTask JungleSlotsSubView::coAttach(std::string path, Ref<SceneObject> parent, Vector3 position) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(Bundle(), path);
  // Tested after the load, during which the parent may have gone.
  if (parent) Copy(source, {.parent = parent, .position = position});
}

Ref<SceneObject> JungleSlotsSubView::PartOfBackdrop(std::string_view path) const {
  return mpf ? mpf->Find(path) : nullptr;
}

void JungleSlotsSubView::ShowPartOfBackdrop(std::string_view path, bool show) const {
  if (const Ref<SceneObject> part = PartOfBackdrop(path)) part->SetActive(show);
}

std::vector<std::string> JungleSlotsSubView::AvailableSymbols(int reel) const {
  return {"Minor1", "Minor2", "Minor3", "Minor4", "Minor5", "Minor6",
          "Major1", "Major2", "Major3", "Major4", "Wild",   "Bonus"};
}

std::vector<std::string> JungleSlotsSubView::GetAdditionalGenericMessages() const {
  return {Localized("JUNGLE_PAYLINES", NumberOfPaylines()), Localized("JUNGLE_STACKED_WILDS"),
          Localized("JUNGLE_BONUS_HINT")};
}

FrameTask JungleSlotsSubView::PlayOpeningAnimation() {
  PlayTheme(!metaData->slotsState.lastSpinResult);
  co_await NextFrame();
  AnimateMPFToProperScale();
  co_await GameSeconds(OPENING_ANIMATION_DELAY);
  co_await SlotsSubView::PlayOpeningAnimation();
  // Comes before the visit, so the page is fully open while coVisit is awaited.
  OnOpened();
  co_await coVisit(EventTriggerLocation::rizazedLoad);
}

FrameTask JungleSlotsSubView::PlayClosingAnimation() {
  // The visit is finished before the base begins to close the page.
  co_await coVisit(EventTriggerLocation::Leaving_rizazed);
  co_await SlotsSubView::PlayClosingAnimation();
}

// Counts reels, not symbols: a reel that shows the face three times adds one. An empty range gives
// 0.
int JungleSlotsSubView::CountReelsWith(std::string_view name, const SlotsModels::SpinResult& result,
                                       int first, int end) const {
  const auto isIt = [&](int symbol) { return symbolsAtIndexPosition[symbol] == name; };
  int count = 0;
  for (int reel = first; reel < end; ++reel)
    count += std::ranges::any_of(result.reelsBySymbolIndex[reel], isIt);
  return count;
}

// With bonus symbols on reels 0 and 2, reels 0 to 2 have fewer than two before them and give no
// value. Reels 3 and 4 do give one: true if that reel brings a bonus itself, false if the wait is
// in vain.
std::optional<bool> JungleSlotsSubView::Anticipation(int reel, const SlotsModels::SpinResult& result) const {
  const auto hasBonus = [&](int index) { return CountBonusSymbols(result, index, index + 1) > 0; };
  int before = 0;
  for (int index = 0; index < reel; ++index) before += hasBonus(index);
  return before >= 2 ? std::optional(hasBonus(reel)) : std::nullopt;
}

void JungleSlotsSubView::CelebrateStackedWilds(int reel, const std::vector<std::string>& symbols) {
  // The reel qualifies when the number of wilds equals the number of symbols, so the list must
  // hold the reel's faces; an empty one would match too. With a symbol height of 250, the flames
  // stand 625 above the reel's origin.
  if (CurrentSpinController->IsFreeSpinMode() && std::ranges::count(symbols, "Wild") == std::ssize(symbols))
    StartTask(coAttach("FX/StackedWilds", slotReels[reel]->Object(), {0, 2.5f * SymbolHeight(), 0}));
}

void JungleSlotsSubView::createHighlightEffectForPayline(Ref<SceneObject> symbol, bool isWildCard, Vector2) {
  // Ordinary symbols get the fixed box of 350 by 250, whatever size the caller passes.
  if (!isWildCard) return SlotsSubView::createHighlightEffectForPayline(symbol, false, SPARKLING_BOX);
  const auto highlights = EffectsManager::GetInstance()->Controller<PayLineEffectsController>();
  const Ref<SceneObject> stars = highlights->CreateWildParticleEffect(symbol->WorldPosition());
  // Either the stars or their "Boxes" child can be missing; the effect then keeps the material it
  // has.
  const Ref<SceneObject> boxes = stars ? stars->Find("Boxes") : nullptr;
  if (boxes)
    boxes->Get<ParticleSystem>()->material =
        The<TemplateLibrary>().Asset<Material>("Materials/Rectangle_Gradient");
}

}  // namespace Velmora
