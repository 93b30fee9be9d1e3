/*
 * Tints or fades sprites and texts with linear tweens. The colour control runs a task from being
 * enabled to being disabled and remembers the colour it found; the fade keeps a list of renderers
 * and drives them all from one alpha.
 */
#include "game/fx/colour/ColorControls.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/fx/Rhythms.h"

namespace Velmora {

void Sprite2DSpriteColorControl::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = Sprite2DSpriteColorControl;
  table.Fields<&This::imageToAnimate, &This::targetColor1, &This::targetColor2, &This::startDelay,
               &This::animDuration1, &This::timeBetweenAnims, &This::animDuration2,
               &This::resetImageColorAfterwards, &This::ignorePause>();
}

void Sprite2DSpriteColorControl::OnEnable() {
  Component::OnEnable();
  element = imageToAnimate ? imageToAnimate->Get<Renderer>() : nullptr;
  if (!element) return;
  // Taken anew each time, so without `resetImageColorAfterwards` the next run starts from the
  // colour that the last one left.
  startColor = element->color;
  StartTask(coTint());
}

void Sprite2DSpriteColorControl::OnDisable() {
  Component::OnDisable();
  // The task goes first, so that it can't begin another tint, then the running tween; one still
  // running would overwrite the colour restored below.
  StopAllTasks();
  tint.Stop();
  if (element && resetImageColorAfterwards) element->color = startColor;
}

FrameTask Sprite2DSpriteColorControl::coTint() {
  // This first wait is on real time whatever `ignorePause` says.
  co_await RealSeconds(startDelay);
  co_await TintTo(targetColor1, animDuration1);
  co_await SecondsOf(Object(), timeBetweenAnims);
  co_await TintTo(targetColor2, animDuration2);
}

Tween Sprite2DSpriteColorControl::TintTo(Color color, float seconds) {
  // Kept in a member so that `OnDisable` can stop it.
  tint = ColorTo(element, color, seconds, Ease::Linear);
  return ignorePause ? tint.OnRealTime() : tint;
}

void Sprite2DTextMeshColorControl::Describe(ClassTable& table) {
  Sprite2DSpriteColorControl::Describe(table);
  // Both names fill the same inherited field.
  table.Field<FieldOf<Sprite2DTextMeshColorControl>(&Sprite2DSpriteColorControl::imageToAnimate)>(
      "TextToAnimate");
}

void Sprite2DFade::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&Sprite2DFade::GetAlphableComponents, &Sprite2DFade::FadeInTo1,
                   &Sprite2DFade::FadeOutTo0>();
}

void Sprite2DFade::Start() {
  Component::Start();
  GetAlphableComponents();
}

void Sprite2DFade::GetAlphableComponents() {
  elements = Object()->AllBelow<Renderer>();
  std::erase_if(elements,
                [](Ref<Renderer> element) { return !element.As<Sprite>() && !element.As<RichText>(); });
}

void Sprite2DFade::Fade(float alpha, float seconds) {
  // Jumps to the opposite end first: a fade out that begins at alpha 0.3 shows 1 and then goes
  // down to 0.
  SetAlpha(1 - alpha);
  TweenTo(Ref<Sprite2DFade>(this), &Sprite2DFade::currentAlpha, &Sprite2DFade::SetAlpha, alpha, seconds,
          Ease::Linear);
}

void Sprite2DFade::SetAlpha(float alpha) {
  currentAlpha = alpha;
  for (const Ref<Renderer>& element : elements) {
    // A renderer may have gone since the list was made.
    if (element) element->color.a = alpha;
  }
}

}  // namespace Velmora
