/*
 * Pops a hand's badge and its banners in and out by scale, and colours the badge by the result.
 * coShowResult runs in order: pop, colour, take down a banner that is still up, show the new one.
 * ShowBlackjack starts its steps side by side and leaves its banner up. Banners and signs are
 * children found by name and brought in by PopChild. The last ones are remembered so that a later
 * result or Clear can shrink them.
 */
#include "game/table/hands/HandMarker.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"

namespace Velmora {
namespace {

// Banners grow past their natural size; the sign of a bonus game stops at 1.
constexpr float HAND_MARKER_POP_SCALE = 1.1f, BANNER_ACTIVE_SCALE = 1.2f;
/// The badge is round for one number, and grows with more.
constexpr float BADGE_SIZE = 100, BADGE_PADDING = 46;
constexpr float BLACKJACK_EFFECT_DELAY_SECONDS = 0.55f, BONUS_BURST_SECONDS = 1;
// Added to a banner's local y when raised and taken off again when lowered.
constexpr float BANNER_RISE = 246;
constexpr std::string_view BANNER_TAG = "Banner", BLACKJACK_BANNER = "Blackjack",
                           BLACKJACK_EFFECT = "BlackJackWinEffect";

}  // namespace

void HandMarker::Describe(ClassTable& table) { Component::Describe(table); }

Ref<HandMarker> HandMarker::Create(Ref<BlackjackSubView> table, Ref<SceneObject> parent) {
  // Scale 0 goes with isShown being false at the start: the object is active but can't be seen
  // until something scales it up.
  const Ref<HandMarker> marker = Copy(table->handMarker, {.parent = parent})->GetOrAdd<HandMarker>();
  marker->table = table;
  marker->Object()->SetWorldRotation({});
  marker->Object()->SetLocalScale(0);
  marker->Object()->SetActive(true);
  marker->SetColor(COLOR_CARD_COUNT_DEFAULT);
  return marker;
}

// With low 8 and high 18 the badge reads "8/18", or just "18" for a single number; a hard hand
// shows only its high value.
void HandMarker::SetValue(HandValue value, bool singleNumber) {
  const Ref<RichText> count = Object()->Find<RichText>("CardCount/Text");
  count->text =
      (value.IsSoft() && !singleNumber ? std::to_string(value.low) + "/" : "") + std::to_string(value.high);
  // Measured after the text is set, so that the badge fits the new numbers. The sprites below the
  // badge share one width and stay aligned.
  const float width = value.IsSoft() && !singleNumber ? count->Size().x + BADGE_PADDING : BADGE_SIZE;
  for (const auto& part : Object()->Find("CardCount")->AllBelow<Sprite>()) part->size.x = width;
}

void HandMarker::SetColor(Color color) { Object()->Find<Sprite>("CardCount/Fill")->color = color; }

void HandMarker::MoveOver(Vector3 interfacePosition, float seconds) {
  const Tween way = MoveWorldTo(Object(), interfacePosition, seconds);
  // A hidden badge jumps to its place, so that it later pops up there and doesn't slide in from
  // the last one.
  if (!isShown) way.Complete();
}

void HandMarker::SetShown(bool shown, float seconds, Ease ease) {
  // Only a change starts a tween; asking again for the present state leaves a running one alone.
  if (std::exchange(isShown, shown) != shown) ScaleTo(Object(), shown ? 1 : 0, seconds, ease);
}
void HandMarker::ShowHandMarker() {
  SetShown(true, table->HAND_MARKER_POP_ANIMATE_INTERVAL(), Ease::BackOut);
}
void HandMarker::HideHandMarker() {
  SetShown(false, table->HAND_MARKER_POP_ANIMATE_INTERVAL(), Ease::BackIn);
}

void HandMarker::RaiseBanners(bool raised) {
  // The shift is relative, so the same call twice would move the banners twice: from y 0 to 246,
  // then to 492.
  if (std::exchange(areBannersRaised, raised) == raised) return;
  for (const auto& child : Object()->Children()) {
    if (child->tag == BANNER_TAG)
      child->SetLocalY(child->LocalPosition().y + (raised ? BANNER_RISE : -BANNER_RISE));
  }
}

FrameTask HandMarker::coShowResult(Color color, std::string bannerName) {
  co_await coAnimateCardCountResult(color);
  // A banner that has been taken down keeps its reference but has scale 0, so the scale tells
  // whether it is still up.
  if (lastShownBanner && lastShownBanner->LocalScale().x != 0) {
    ScaleTo(lastShownBanner, 0, table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL(), Ease::BackIn);
    // The glitter may still be waiting for its delay; without the stop it would come on after its
    // banner had gone.
    blackjackEffect.Stop();
    Object()->Find(BLACKJACK_EFFECT)->SetActive(false);
    co_await GameSeconds(2 * table->HAND_MARKER_BANNER_ANIMATE_INTERVAL());
  }
  co_await coShowBanner(bannerName);
}

void HandMarker::ShowBlackjack() {
  StartTask(coAnimateCardCountResult(COLOR_CARD_COUNT_BLACKJACK));
  // Popped directly and not through coShowBanner, which would shrink it again after a pause.
  lastShownBanner = PopChild(BLACKJACK_BANNER, BANNER_ACTIVE_SCALE);
  ReplaceTask(blackjackEffect, After(GameSeconds(BLACKJACK_EFFECT_DELAY_SECONDS),
                                     [this] { Object()->Find(BLACKJACK_EFFECT)->SetActive(true); }));
}

FrameTask HandMarker::coAnimateCardCountResult(Color resultColor) {
  const float popSeconds = table->HAND_MARKER_POP_ANIMATE_INTERVAL();
  // Set by hand because the scaling here bypasses SetShown; otherwise a later SetShown(false)
  // would see no change and leave the badge up.
  isShown = true;
  InSequence({ScaleTo(Object(), HAND_MARKER_POP_SCALE, popSeconds),
              ScaleTo(Object(), 1, table->HAND_MARKER_UNPOP_ANIMATE_INTERVAL())});
  // The colour changes after twice the pop time, counted on its own and not from the end of the
  // sequence.
  co_await GameSeconds(2 * popSeconds);
  SetColor(resultColor);
}

// While the table recovers, or when no child has that name, it ends at once and lastShownBanner
// stays as it was. Otherwise the caller goes on as the banner begins to shrink, not when it is
// gone.
FrameTask HandMarker::coShowBanner(std::string name) {
  if (table->isRecovering) co_return;
  const Ref<SceneObject> banner = PopChild(name, BANNER_ACTIVE_SCALE);
  if (!banner) co_return;
  lastShownBanner = banner;
  co_await GameSeconds(table->HAND_MARKER_BANNER_PAUSE_INTERVAL());
  ScaleTo(banner, 0, table->HAND_MARKER_BANNER_ANIMATE_INTERVAL(), Ease::CubicOut);
}

FrameTask HandMarker::ShowBonusIcon(std::string name) {
  lastShownIcon = PopChild(name, 1);
  // The sign is already popping while the burst loads, so the burst may come a little later.
  const Ref<SceneObject> burst =
      co_await coLoadTableTemplate("Prefabs/Effects/BonusGames/BonusGameIconStart");
  DestroyAfter(Copy(burst, {.parent = Object(), .position = Vector3::Back() * 6}), BONUS_BURST_SECONDS);
}

Ref<SceneObject> HandMarker::PopChild(std::string_view name, float scale) {
  const Ref<SceneObject> child = name.empty() ? nullptr : Object()->Find(name);
  if (!child) return {};
  // Back to 0 first, so that a child used before pops again from nothing. Children are hidden by
  // scale and stay active afterwards.
  child->SetLocalScale(0);
  child->SetActive(true);
  ScaleTo(child, scale, table->HAND_MARKER_BANNER_ANIMATE_INTERVAL(), Ease::BackOut);
  return child;
}

void HandMarker::Clear() {
  StopAllTasks();  // a result that is still on its way must not show on the next hand
  const float seconds = table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL();
  SetShown(false, seconds, Ease::BackIn);
  for (const Ref<SceneObject> sign : {lastShownBanner, lastShownIcon})
    ScaleTo(sign, 0, seconds, Ease::BackIn);
  // The reset waits until the badge has shrunk, so that the change of colour and the drop of the
  // banners aren't seen. It must start after StopAllTasks, which would otherwise end it too.
  StartTask(After(GameSeconds(seconds), [this] {
    SetColor(COLOR_CARD_COUNT_DEFAULT);
    RaiseBanners(false);
    Object()->Find(BLACKJACK_EFFECT)->SetActive(false);
  }));
}

}  // namespace Velmora
