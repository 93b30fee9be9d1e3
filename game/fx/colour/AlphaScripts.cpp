/*
 * Changes the alpha of renderers over time, in three ways: tasks that fade once from `Start`,
 * updates that work out a new alpha each frame, and a switch that sets a whole subtree at once.
 * Some write the sprite's own colour, others a material colour through the renderer's overrides.
 * The updates look up the renderer anew each frame and do nothing while there is none.
 */
#include "game/fx/colour/AlphaScripts.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/fx/Rhythms.h"
#include "game/fx/colour/Tint.h"

namespace Velmora {

namespace {

constexpr float SPOTLIGHT_ALPHA = 0.65f;

/// Once it has begun, it goes on while the game is paused.
FrameTask coFade(Ref<Renderer> sprite, float delay, float alpha, float seconds) {
  // The delay runs on the object's clock, but the fade itself on real time.
  co_await SecondsOf(sprite->Object(), delay);
  co_await FadeTo(sprite, alpha, seconds, Ease::Linear).OnRealTime();
}

}  // namespace

void PingPongSpriteAlpha::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = PingPongSpriteAlpha;
  table.Fields<&This::loop, &This::playOnStart, &This::minAlpha, &This::maxAlpha, &This::frequency>();
  table.Operations<&This::Play>();
}

void PingPongSpriteAlpha::Start() {
  Component::Start();
  if (playOnStart) Play();
}

void PingPongSpriteAlpha::Play() {
  startTime = GameTime();
  playing = true;
}

void PingPongSpriteAlpha::Update() {
  const Ref<Renderer> sprite = Object()->Get<Renderer>();
  if (!sprite || !playing) return;
  // Steps are unscaled, while the time since `Play` is measured in game time.
  phase += UnscaledStep(Object()) * frequency;
  // Whether to stop is asked only at the end of a round, so a round is not cut short. With a
  // `frequency` of 1 a round takes 2 s, which is past the limit of 1 s, so it plays once. When it
  // goes on, the remainder is kept: 2.05 becomes 0.05, without a jump.
  if (phase > 2) {
    playing = loop || GameTime() - startTime <= frequency;
    phase = playing ? phase - 2 : 0;
  }
  // This also runs in the frame that stops it, where phase 0 leaves the sprite at `minAlpha`.
  sprite->color.a = Lerp(minAlpha, maxAlpha, PingPong(phase));
}

void PingPongMaterialAlpha::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = PingPongMaterialAlpha;
  table.Fields<&This::minAlpha, &This::maxAlpha, &This::frequency, &This::color>();
}

void PingPongMaterialAlpha::Update() {
  // Time adds up even while there is no renderer, so one that appears later joins in mid-rhythm.
  time += UnscaledStep(Object());
  if (const Ref<Renderer> renderer = Object()->Get<Renderer>()) {
    renderer->overrides.Set("_Color", color.WithAlpha(Lerp(minAlpha, maxAlpha, PingPong(time * frequency))));
  }
}

void AutoFadeIn::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoFadeIn::TimeToFade, &AutoFadeIn::Delay>();
}

void AutoFadeIn::Start() {
  Component::Start();
  if (const Ref<Renderer> sprite = Object()->Get<Renderer>()) StartTask(coFade(sprite, Delay, 1, TimeToFade));
}

void AutoFadeOut::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoFadeOut::TimeToFade, &AutoFadeOut::Delay, &AutoFadeOut::DestroyWhenFinished>();
}

void AutoFadeOut::Start() {
  Component::Start();
  // Without a renderer no task starts, and then `DestroyWhenFinished` has no effect.
  if (const Ref<Renderer> sprite = Object()->Get<Renderer>()) StartTask(coFadeOut(sprite));
}

FrameTask AutoFadeOut::coFadeOut(Ref<Renderer> sprite) {
  // Waits for both the delay and the fade, so the object is destroyed only after its sprite has
  // reached alpha 0.
  co_await coFade(sprite, Delay, 0, TimeToFade);
  if (!DestroyWhenFinished) co_return;
  co_await SecondsOf(Object(), 0.05f);
  Destroy(Object());
}

void SpriteCycleScript::Describe(ClassTable& table) {
  EffectsControllerScriptBase::Describe(table);
  using This = SpriteCycleScript;
  table.Fields<&This::FadeTime, &This::ShowingTime, &This::HidingTime, &This::DelayTime, &This::color>();
}

void SpriteCycleScript::controllerUpdate() {
  // Until the delay is over the base class isn't updated either.
  if (age <= DelayTime) return;
  const Ref<Renderer> sprite = Object()->Get<Renderer>();
  // All durations are 0 by default; a cycle without length is skipped and leaves the sprite's
  // colour alone. Otherwise the cycle counts from the end of the delay, and its value is
  // multiplied by the alpha of `color`.
  if (const ShineCycle cycle{FadeTime, ShowingTime, HidingTime}; sprite && cycle.Length() > 0) {
    sprite->color = color.WithAlpha(color.a * cycle.At(age - DelayTime));
  }
  EffectsControllerScriptBase::controllerUpdate();
}

void SpriteGlow::Update() {
  if (const Ref<Renderer> sprite = Object()->Get<Renderer>()) {
    // The wave runs from -0.15 to 1.15, so the clamp makes the glow rest a moment at both ends.
    // One swell takes 2π / 3, about 2.1 s.
    sprite->color =
        Color::White().WithAlpha(std::clamp(float(std::sin(TimeOf(Object()) * 3)) * 0.65f + 0.5f, 0.f, 1.f));
  }
}

void SpotlightFlicker::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SpotlightFlicker::leaveLightsOn>();
}

void SpotlightFlicker::Update() {
  // Half speed up to 0.65 takes 1.3 s, and the way back as long, so the beam returns to dark every
  // 2.6 s. `leaveLightsOn` holds it at that peak.
  const float alpha = leaveLightsOn ? SPOTLIGHT_ALPHA : PingPong(TimeOf(Object()) / 2, SPOTLIGHT_ALPHA);
  if (const Ref<Renderer> beam = Object()->Get<Renderer>())
    beam->overrides.Set("_Color", Color::White().WithAlpha(alpha));
}

void FadeOut::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&FadeOut::BringIn, &FadeOut::FadeOutForSeconds, &FadeOut::applyAlphaRecursively>();
}

void FadeOut::applyAlphaRecursively(float alpha) {
  // Inactive objects are included, so that they have the right alpha when they are switched on
  // later. The tint is replaced whole, which also turns an earlier tint white; the renderer's own
  // colour stays.
  for (const Ref<Renderer>& renderer : Object()->AllBelow<Renderer>(Inactive::Include)) {
    Tint::Set(renderer, Color::White().WithAlpha(alpha));
  }
}

}  // namespace Velmora
