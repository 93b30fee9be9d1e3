/*
 * Fills in the titles of a win window and lets its amount climb to the total while the text grows.
 * `Start` writes the titles once and begins a single task, so they have to be set before it runs.
 * The task works out its progress from the game clock, and each step is drawn from that progress
 * alone.
 */
#include "game/fx/celebrations/WinCelebrationWindowController.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/text/Util.h"

namespace Velmora {

void WinCelebrationWindowController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<
      &WinCelebrationWindowController::TitleText, &WinCelebrationWindowController::NumberText,
      &WinCelebrationWindowController::ShadowNumberText, &WinCelebrationWindowController::NumberTextObj,
      &WinCelebrationWindowController::Title, &WinCelebrationWindowController::NPTitle,
      &WinCelebrationWindowController::Unit, &WinCelebrationWindowController::totalAddingTime,
      &WinCelebrationWindowController::deltaTimeBetweenAdding, &WinCelebrationWindowController::scaleFactor,
      &WinCelebrationWindowController::startNumberPercentage>();
}

void WinCelebrationWindowController::Start() {
  Component::Start();
  if (NumberTextObj) NumberTextObj->overrides.Set("_Color", Color::Hex(0x00ffff));
  if (TitleText) TitleText->text = Title;
  if (const Ref<RichText> second = Object()->Find<RichText>("NP-titleText")) second->text = NPTitle;
  if (NumberText) StartTask(coCountUp());
}

FrameTask WinCelebrationWindowController::coCountUp() {
  const Clock& clock = World::Get().clock;
  const double start = clock.gameTime;
  // Kept from before the first step, because `ShowNumber` overwrites the scale and would otherwise
  // enlarge what is already enlarged.
  const Vector3 originalScale = NumberText->Object()->LocalScale();
  while (clock.gameTime - start < totalAddingTime) {
    ShowNumber((clock.gameTime - start) / totalAddingTime, originalScale);
    co_await GameSeconds(deltaTimeBetweenAdding);
  }
  // The loop ends without drawing progress 1, so the exact total and the full size are set here.
  ShowNumber(1, originalScale);
}

void WinCelebrationWindowController::ShowNumber(double progress, Vector3 originalScale) const {
  // With a total of 1000 and 20 percent to start from, progress 0 shows 200, 0.5 shows 600 and 1
  // shows 1000.
  const double missing = (1 - progress) * (100 - startNumberPercentage) / 100;
  const std::int64_t number = TotalWin - std::int64_t(double(TotalWin) * missing);
  for (const Ref<RichText>& text : {NumberText, ShadowNumberText}) {
    if (!text) continue;
    text->text = (TotalWin ? Util::formatNumber(number) : "") + " " + Unit;
    text->Object()->SetLocalScale(originalScale * Lerp(1, scaleFactor, float(progress)));
  }
}

}  // namespace Velmora
