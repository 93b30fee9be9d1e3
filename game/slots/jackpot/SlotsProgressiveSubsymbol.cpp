/*
 * Draws the jackpot's frame on a symbol and lights it for a reel or for a win. showEffect clears
 * the previous light through hideEffect, then puts a mirrored pair of copies on the edges, whose
 * distance comes from initilize, so that must run first. Update rewrites the number each time,
 * from the running jackpot or from the sum that showWin has stored.
 */
#include "game/slots/jackpot/SlotsProgressiveSubsymbol.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/fx/EffectsUtils.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"

namespace Velmora {
namespace {

using Self = SlotsProgressiveSubsymbol;

// Indexed by reel. Member pointers let one constant table serve all marks, though each mark has
// its own templates.
constexpr struct {
  Ref<SceneObject> Self::* effect;
  SoundList sound;
} REELS[] = {{&Self::smallEffect, SoundList::SFX_prog_index_01},
             {&Self::smallEffect, SoundList::SFX_prog_index_02},
             {&Self::mediumEffect, SoundList::SFX_prog_index_03},
             {&Self::mediumEffect, SoundList::SFX_prog_index_04},
             {&Self::largeEffect, SoundList::SFX_prog_index_05}};

constexpr int TEMPLATE_HEIGHT = 50;
constexpr float AFTERGLOW_SECONDS = 1;

}  // namespace

void SlotsProgressiveSubsymbol::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Self::currentAnimation, &Self::smallEffect, &Self::mediumEffect, &Self::largeEffect,
               &Self::winnerEffect, &Self::progressiveText, &Self::topSprite, &Self::innerSprite,
               &Self::TopEffect, &Self::BottomEffect>();
}

// A height of 300 is 250 more than the template's, so both sprites grow by 250 and the edge
// effects move 125 outwards. It adds to the present size, so it expects a mark that still has the
// template's height.
void SlotsProgressiveSubsymbol::initilize(int height) {
  spriteSize = height;
  const float growth = float(height - TEMPLATE_HEIGHT);
  topSprite->size.y += growth;
  innerSprite->size.y += growth;
  TopEffect->MoveOnOwnAxes({0, growth / 2, 0});
  BottomEffect->MoveOnOwnAxes({0, -growth / 2, 0});
}

void SlotsProgressiveSubsymbol::showEffect(int reel) {
  hideEffect();
  // An index outside 0 to 4, such as the -1 from showWin, selects winnerEffect and plays no reel
  // sound here.
  const bool isReel = reel >= 0 && reel < std::ssize(REELS);
  if (isReel) JackpotLook::Play(REELS[reel].sound);
  currentAnimation->Play("On");
  for (const float side : {1.f, -1.f}) {
    const Ref<SceneObject> effect = CopyOnto(isReel ? this->*REELS[reel].effect : winnerEffect, Object(),
                                             Vector3(0, side * float(spriteSize) / 2, -4));
    if (!effect) return;
    effect->SetLocalScale({1, side, 1});
    effect->SetActive(true);
    effects.push_back(effect);
  }
}

void SlotsProgressiveSubsymbol::showWin(std::int64_t sum) {
  showEffect(-1);
  wonSum = sum;
}

void SlotsProgressiveSubsymbol::hideEffect() {
  if (!effects.empty()) currentAnimation->Play("Off");
  // The list is emptied first, so a second call finds nothing and doesn't play "Off" again. The
  // copies stop emitting but live one more second, so that particles already in the air can fade.
  for (const Ref<SceneObject>& effect : std::exchange(effects, {})) {
    EffectsUtils::DisableEmissionOnAllChildEffects(effect);
    DestroyAfter(effect, AFTERGLOW_SECONDS);
  }
}

void SlotsProgressiveSubsymbol::OnDisable() {
  Component::OnDisable();
  // hideEffect keeps the won sum on show; it is dropped here, so that a mark used again starts
  // with the running value.
  wonSum.reset();
}

void SlotsProgressiveSubsymbol::Update() {
  progressiveText->text = Util::formatNumber(
      wonSum.value_or(BlackjackProgressiveController::GetInstance()->getCurrentProgressiveValue()));
}

}  // namespace Velmora
