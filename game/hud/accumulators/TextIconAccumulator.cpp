/*
 * Builds a row of count icons that slides and fades with the tray of its meter. SetCountIcon makes
 * the row and needs the bar, so Initialize comes before it; after that TrayMoves, ShowStep and
 * ShowReset fade, fill and empty the icons. An icon keeps apart whether it is filled and whether
 * it is visible, so one filled behind a closed tray shows up filled when that opens.
 */
#include "game/hud/accumulators/TextIconAccumulator.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

constexpr float ICON_SPACING = 90;

void FadeAll(Ref<SceneObject> picture, float alpha, float seconds = 0, float delay = 0) {
  const Tween fade = FadeAllTo(picture, alpha, seconds, Ease::QuadOut, Inactive::Include).After(delay);
  // Without a duration the tween is finished here, so the new alpha holds on return.
  if (seconds == 0) fade.Complete();
}

}  // namespace

void CountIcon::Initialize(Ref<SceneObject> filledTemplate, Ref<SceneObject> emptyTemplate,
                           Ref<SceneObject> sparkleBurst) {
  filledIcon = Copy(filledTemplate, {.parent = Object(), .position = Vector3(0, 0, -2)});
  emptyIcon = Copy(emptyTemplate, {.parent = Object(), .position = Vector3()});
  iconSparkleBurstTemplate = sparkleBurst;
  // Both pictures exist from the start; filling changes only the upper one's alpha.
  FadeAll(filledIcon, 0);
}

void CountIcon::SetIcon(bool fill) {
  isFilled = fill;
  FadeAll(filledIcon, visible && isFilled);
}

void CountIcon::FillIcon() {
  // Comes before the test, so a hidden icon still remembers that it is filled and only the pop and
  // the burst are left out.
  SetIcon(true);
  if (!visible || !filledIcon) return;
  filledIcon->SetLocalScale({0, 0, 1});
  ScaleTo(filledIcon, 1, 0.3f);
  Copy(iconSparkleBurstTemplate, {.parent = Object(), .position = Vector3(0, 0, -100)});
}

void CountIcon::SetVisible(bool isVisible) { Fade(isVisible, 0); }

void CountIcon::Fade(bool fadeIn, float fadeTime, float delay) {
  visible = fadeIn;
  FadeAll(emptyIcon, visible, fadeTime, delay);
  FadeAll(filledIcon, visible && isFilled, fadeTime, delay);
}

void TextIconAccumulator::Describe(ClassTable& table) {
  BaseAccumulator::Describe(table);
  table.Fields<&TextIconAccumulator::CountIconTemplate>();
}

void TextIconAccumulator::Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect) {
  BaseAccumulator::Initialize(accumIconTemplate, meterEffect);
  AccumulationTotal = ICON_COUNT;
}

void TextIconAccumulator::SetCountIcon(Ref<SceneObject> filledTemplate, Ref<SceneObject> emptyTemplate,
                                       Ref<SceneObject> sparkleBurst) {
  const Ref<SceneObject> row = NewObject("CountIcons", bar);
  row->SetLocalPosition(rowPlace);
  // Comes after the placing, because the present place is taken as the one on the open tray.
  SlideWithTray(row);
  for (int i = 0; i < ICON_COUNT; ++i) {
    const Ref<SceneObject> holder = Copy(CountIconTemplate, {.parent = row});
    holder->SetLocalX(ICON_SPACING * float(i));
    countIcons.push_back(holder->Get<CountIcon>());
    countIcons.back()->Initialize(filledTemplate, emptyTemplate, sparkleBurst);
    countIcons.back()->SetVisible(false);
  }
  row->SetLayerBelow(bar->layer);
}

void TextIconAccumulator::SetAccumulation(int count) {
  BaseAccumulator::SetAccumulation(count);
  // Before SetCountIcon there are no icons and nothing is filled; a count above five fills five.
  for (int i = 0; i < std::min(CurrentAccumulation, int(countIcons.size())); ++i)
    countIcons[i]->SetIcon(true);
}

void TextIconAccumulator::TrayMoves(bool opening) {
  for (const Ref<CountIcon>& icon : countIcons) icon->Fade(opening, FADE_SECONDS, opening ? 0.2f : 0);
}

void TextIconAccumulator::ShowStep(int count) {
  for (const Ref<CountIcon>& icon : countIcons) {
    // A filled icon doesn't use up the count, as the first test ends the condition. With two
    // filled and a count of 2, the third and fourth fill.
    if (!icon->IsFilled() && count-- > 0) icon->FillIcon();
  }
}

void TextIconAccumulator::ShowReset() {
  for (const Ref<CountIcon>& icon : countIcons) icon->SetIcon(false);
}

AccumulatorIcon::AccumulatorIcon() {
  // Replaces the whole style, including the meterTravel of 608 that the base constructor has just
  // set.
  style = {.meterTravel = 485, .iconDepth = -3, .leastFill = 0, .mostFill = 1, .isHeard = false};
  rowPlace = {115, -60, 0};
}

}  // namespace Velmora
