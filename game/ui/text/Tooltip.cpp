/*
 * Shows messages in a bubble, one at a time. Show leaves its message in `next`, wakes the object
 * and starts coShow unless that runs already; coShow takes the message, fits the bubble, scales it
 * up, waits and scales it down, and repeats while another message has come. Hide only sets a flag
 * that the wait looks at. OnDisable clears the shared state, so that a later Show starts afresh.
 */
#include "game/ui/text/Tooltip.h"

#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

constexpr float SCALE_TIME = 0.1f;

void FitAround(Ref<Sprite> bubble, Ref<RichText> text, Vector2 frame) {
  if (!bubble || !text) return;
  constexpr Vector2 ROOM(BlackJackConfig::TOOLTIP_WIDTH_ADJUSTMENT,
                         BlackJackConfig::TOOLTIP_HEIGHT_ADJUSTMENT);
  // The text's size is multiplied by its own scale: 200 wide at a scale of 0.5 counts as 100,
  // before the room and the frame are added.
  bubble->size = text->Size() * text->Object()->LocalScale().XY() + ROOM + frame;
}

}  // namespace

void Tooltip::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Tooltip::downPointer, &Tooltip::upPointer, &Tooltip::background, &Tooltip::text,
               &Tooltip::body, &Tooltip::resizeToText, &Tooltip::frame, &Tooltip::DestroyOnHide>();
  table.Operations<&Tooltip::Hide>();
}

void Tooltip::Awake() {
  Component::Awake();
  Object()->SetLayerBelow(BlackJackConfig::LAYER_INDEX_TOPUI);
  const std::pair<bool, const char*> references[] = {{bool(downPointer), "downPointer"},
                                                     {bool(background), "background"},
                                                     {bool(text), "text"},
                                                     {bool(body), "body"}};
  for (const auto& [isThere, name] : references) {
    if (!isThere) {
      KQLog::LogWarning(fmt::format("Tooltip is missing {} reference. Please check the prefab!", name));
    }
  }
  // Show sets `next` before it activates the object, so a bubble that wakes because of Show stays
  // on.
  if (!next) Object()->SetActive(false);
}

void Tooltip::OnDisable() {
  Component::OnDisable();
  // `hideCallback` is left alone here, because coShow still needs it after it has switched the
  // object off.
  showing = hiding = false;
  next.reset();
  Object()->SetLocalScale(1);
}

void Tooltip::SetText(const std::string& message) {
  if (text) text->text = message;
}

void Tooltip::SetPointerOffset(float x) {
  if (body) body->SetLocalX(-x);
  for (const Ref<SceneObject>& pointer : {downPointer, upPointer}) {
    if (pointer) pointer->SetLocalX(x);
  }
}

void Tooltip::SetUpArrow(bool useUp) {
  SetActive(upPointer, useUp);
  SetActive(downPointer, !useUp);
}

void Tooltip::Show(std::string message, float pointerOffset, float duration, std::function<void()> callback,
                   bool forceResize) {
  hideCallback = nullptr;  // the text that shows was replaced
  next =
      Message{std::move(message), pointerOffset, duration, std::move(callback), resizeToText || forceResize};
  Object()->SetActive(true);
  if (!showing) StartTask(coShow());
}

void Tooltip::Hide(bool useSetCallback) {
  hiding = true;
  if (!useSetCallback) hideCallback = nullptr;
}

FrameTask Tooltip::coShow() {
  showing = true;
  while (next) {
    Object()->SetLocalScale(0);
    // The message is read only after this frame, so of several Show calls within it the last one
    // wins.
    co_await NextFrame();
    const Message shown = std::move(*next);
    next.reset();
    hiding = false;
    hideCallback = shown.callback;
    SetText(shown.text);
    if (shown.resize) ResizeToText();
    SetPointerOffset(shown.pointerOffset);

    co_await ScaleTo(Object(), 1, SCALE_TIME, Ease::Linear).OnRealTime();
    // The time counts from the end of the growing. A new message or Hide cuts it short.
    const double end = RealTime() + shown.duration;
    while (RealTime() < end && !next && !hiding) co_await NextFrame();
    co_await ScaleTo(Object(), 0, SCALE_TIME, Ease::Linear).OnRealTime();
  }
  Object()->SetActive(false);
  if (DestroyOnHide) DestroyAfter(Object(), 1);
  // Moved into a local first: the callback may call Show, which clears `hideCallback` while this
  // one is still running.
  if (const auto callback = std::exchange(hideCallback, nullptr)) callback();
}

void Tooltip::ResizeToText() {
  if (!background) return;
  const float before = background->Size().y;
  FitAround(background, text, frame);
  // The bubble grows to both sides of its middle, so each pointer moves by half: from 100 to 160
  // high, both go 30 outwards. A smaller bubble draws them in.
  const float grown = (background->Size().y - before) / 2;
  if (upPointer) upPointer->SetLocalY(upPointer->LocalPosition().y + grown);
  if (downPointer) downPointer->SetLocalY(downPointer->LocalPosition().y - grown);
}

void TooltipBGAutoSize::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TooltipBGAutoSize::frame>();
  table.Operations<&TooltipBGAutoSize::Show>();
}

void TooltipBGAutoSize::Show(std::string message) {
  const Ref<RichText> text = Object()->Find<RichText>("Text");
  // The words must be in place before the bubble is measured around them.
  if (text) text->text = message;
  FitAround(Object()->Find<Sprite>("Background"), text, frame);
}

}  // namespace Velmora
