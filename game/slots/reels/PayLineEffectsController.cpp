/*
 * Brings winning symbols to the front and keeps account of what it changed, so that it can be
 * undone. HighLightSymbol moves a symbol forward, lights its face, puts a frame on it and stores
 * both as a pair. DisableAllHighlights takes those pairs back, while ClearEffects also removes the
 * shroud and notes the time. For a tenth of a second after that, new highlights and particles are
 * refused.
 */
#include "game/slots/reels/PayLineEffectsController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/framework/config/GameDataManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/slots/SlotsSubView.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr float COOL_DOWN_SECONDS = 0.1f;
constexpr float PARTICLES_DEPTH = 330;
constexpr Vector3 BEFORE_THE_FACE{0, 0, -20};

Ref<SceneObject> Template(std::string_view name) {
  return The<TemplateLibrary>().Template("Prefabs/Effects/Slots/" + std::string(name));
}

// Switching on touches only the face that shows, but switching off goes through all of them, as
// the symbol may have changed its face since. The empty default suit matches no named sign, so the
// signs go off as well.
void SetHighlit(Ref<SceneObject> symbol, bool on, std::string_view suit = {}) {
  symbol->SetLocalZ(on ? PayLineEffectsController::HIGHLIGHT_DEPTH : 0);
  for (const Ref<SceneObject>& face : symbol->Children()) {
    if (on && !face->IsActive()) continue;
    if (const Ref<SceneObject> light = face->Find("ActiveWhenHighlit")) light->SetActive(on);
    const Ref<SceneObject> suits = face->Find("Suit");
    if (!suits) continue;
    suits->SetActive(on);
    for (const Ref<SceneObject>& sign : suits->Children()) sign->SetActive(sign->name == suit);
  }
}

Ref<SceneObject> NewBox(Ref<SlotsSubView> page, Ref<SceneObject> symbol) {
  const bool isGeneric = GameDataManager::Of(page->GameID).genericPayline;
  // The frame is chosen by the machine's ID, or is a common one tinted in the page's payline
  // colour. If there is no such template, another machine's frame stands in.
  Ref<SceneObject> source = Template("PaylineBox" + (isGeneric ? "Generic" : page->GameID));
  if (!source) source = Template("PaylineBoxTarnhold");
  const Ref<SceneObject> box = CopyOnto(source, symbol, BEFORE_THE_FACE);
  if (!box) return {};
  if (isGeneric) ScreenUtils::SetColorRecursively(box, page->paylineColor);
  return box;
}

}  // namespace

bool PayLineEffectsController::IsCoolingDown() const {
  const double now = GameTime() + Clock::SLACK_SECONDS;
  // Before the first clearing there is no time to compare with, so nothing is held back.
  return lastTimeToClearHighlights && now - *lastTimeToClearHighlights < COOL_DOWN_SECONDS;
}

void PayLineEffectsController::HighLightSymbol(Ref<SlotsSubView> page, Ref<SceneObject> symbol,
                                               std::string_view suit, bool isExpandedWild) {
  if (!symbol || IsCoolingDown()) return;
  const Ref<EffectsManager> effects = EffectsManager::GetInstance();
  // One shroud serves all highlights and is made with the first. At -20 it covers the symbols at
  // 0, while a lit one at -80 lies before both the shroud and the line at -40.
  if (!blockingPanel && effects->shouldShowShroud) {
    blockingPanel = effects->CreateAndAttachEffects("Prefabs/Effects/BlockingPanel", page->reelWindow,
                                                    {0, 0, SHROUD_DEPTH});
  }
  SetHighlit(symbol, true, suit);
  const Ref<SceneObject> box = NewBox(page, symbol);
  // Stored even without a frame, since the symbol itself must still be put back.
  highlights.push_back({symbol, box});
  if (!box || !isExpandedWild) return;
  // The frame of an expanded wild grows from one row to a little more than three, because the one
  // symbol stands for the whole reel.
  box->SetLocalScale({0.5f, 1, 1});
  ScaleTo(box, {1.1f, 3.1f, 1}, 0.4f, Ease::BounceOut);
}

void PayLineEffectsController::DisableAllHighlights() {
  // The list is emptied before the work starts. A symbol can be gone by now, though it was there
  // when it was stored. No time is noted here, so TracePayline can light new symbols right after
  // this.
  for (const auto& [symbol, box] : std::exchange(highlights, {})) {
    Destroy(box);
    if (symbol) SetHighlit(symbol, false);
  }
}

Ref<SceneObject> PayLineEffectsController::NewParticles(std::string_view name, Vector3 position) {
  if (IsCoolingDown() || !EffectsManager::GetInstance()->shouldShowPaylineParticles) return {};
  // Only x and y come from the caller; the depth is the same for all particles. The copy is put on
  // the clear list, so it needs no owner here.
  return AddObjToClearList(Copy(Template(name), {.position = Vector3(position.XY(), PARTICLES_DEPTH)}));
}

Ref<SceneObject> PayLineEffectsController::CreateWildParticleEffect(Vector3 position) {
  return NewParticles("Box_Wild_Bonus_Stars", position);
}

Ref<BoxParticles> PayLineEffectsController::CreateBoxParticleEffect(Vector3 position, Vector2 size) {
  const Ref<SceneObject> sparks = NewParticles("Box_Sparkle_Normal", position);
  const Ref<BoxParticles> box = sparks ? sparks->Get<BoxParticles>() : nullptr;
  if (!box) return {};
  box->Position = sparks->WorldPosition();
  box->boxWidth = size.x;
  box->boxHeight = size.y;
  return box;
}

void PayLineEffectsController::ClearEffects() {
  Destroy(blockingPanel);
  DisableAllHighlights();
  lastTimeToClearHighlights = GameTime();
  EffectsControllerBase::ClearEffects();
}

}  // namespace Velmora
