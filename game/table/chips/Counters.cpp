/*
 * Shows a seat's bet on a plaque that fits its text, and slides the auto bet panel in and out.
 * Show has to come before ShrinkTo and Hide, which take their times from the table it stores. An
 * alert is an update that schedules a second one with the plain amount. AutoBetCounter compares
 * its state with the table's count each frame, so Cancel only sets the count to 0 and the panel
 * follows.
 */
#include "game/table/chips/Counters.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/table/BlackjackSubView.h"

namespace Velmora {
namespace {

/// What the plaque is wider than its text, and how icon and button stand to its edges.
constexpr float PLAQUE_MIN_WIDTH = 130, CHIPS_ICON_OFFSET_X = 50, CLEAR_BUTTON_OFFSET_X = 6;
constexpr float MAX_SHOW_TIME = 1;
constexpr Color ALERT_COLOR = Color::Hex(0xc80000);

}  // namespace

void BetAmountCounter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&BetAmountCounter::ClearBetButtonPressed>();
}

void BetAmountCounter::Show(Ref<BlackjackSubView> page, std::function<void()> clearBetCallback) {
  table = page;
  clearBet = std::move(clearBetCallback);
  Object()->Find("ClearBetButton")->SetActive(bool(clearBet));
  Object()->SetLocalScale(0);
  ScaleTo(Object(), 1, table->UI_ANIMATE_INTERVAL(), Ease::BackOut);
}

void BetAmountCounter::UpdateCounter(std::int64_t amount, bool showMaxBetAlert) {
  if (amount == 0) return;
  // An older alert still waiting would write its outdated amount over this one.
  alert.Stop();
  if (showMaxBetAlert) {
    alert = StartTask(After(GameSeconds(MAX_SHOW_TIME), [this, amount] { UpdateCounter(amount, false); }));
  }
  const Ref<RichText> text = Object()->Find<RichText>("Text");
  text->text = showMaxBetAlert ? Localized("BET_MAX_REACHED") : Util::formatNumber(amount);
  text->look = showMaxBetAlert ? Look::Label : Look::OnGold;

  // Measured after text and look are set, as both can change the size. A text of 100 gives a width
  // of 230, with the icon at -65 and the button at 121.
  const float width = text->Size().x + PLAQUE_MIN_WIDTH;
  const Ref<Sprite> background = Object()->Find<Sprite>("Base/Background");
  background->color = showMaxBetAlert ? ALERT_COLOR : Color();
  background->size.x = width;
  Object()->Find("Base/ChipsIcon")->SetLocalX(-width / 2 + CHIPS_ICON_OFFSET_X);
  Object()->Find("ClearBetButton")->SetLocalX(width / 2 + CLEAR_BUTTON_OFFSET_X);
}

void BetAmountCounter::ShrinkTo(float width) {
  // A plaque of 250 for a width of 200 goes to 0.8; a narrower one stays at 1 and is never
  // enlarged.
  const float scale = std::min(1.f, width / Object()->Find<Sprite>("Base/Background")->size.x);
  ScaleTo(Object(), scale, table->UI_ANIMATE_INTERVAL(), Ease::BackOut);
}

void BetAmountCounter::Hide() {
  // A press while the plaque shrinks then finds no callback and does nothing.
  clearBet = nullptr;
  ScaleTo(Object(), 0, table->UI_ANIMATE_INTERVAL(), Ease::BackIn);
  DestroyAfter(Object(), table->UI_ANIMATE_INTERVAL());
}

void BetAmountCounter::ClearBetButtonPressed() {
  // A copy, for clearing hides this counter.
  if (const std::function<void()> clear = clearBet) clear();
}

void AutoBetCounter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoBetCounter::closingPos, &AutoBetCounter::openPos, &AutoBetCounter::animateSpeed>();
  table.Operations<&AutoBetCounter::Cancel>();
}

void AutoBetCounter::Start() {
  Component::Start();
  table = Object()->Above<BlackjackSubView>();
}

void AutoBetCounter::Cancel() {
  if (table) table->AutoBetCount = 0;
}

void AutoBetCounter::Update() {
  Component::Update();
  if (table && isOpen != (table->AutoBetCount > 0)) Switch();
}

void AutoBetCounter::Switch() {
  // Flipped before the move, so the next Update finds it matching and doesn't switch again.
  isOpen = !isOpen;
  const Vector3 now = Object()->LocalPosition();
  const float y = isOpen ? openPos : closingPos;
  // The time follows from the way left: the full 390 units at 3000 a second take 0.13 seconds.
  MoveTo(Object(), {now.x, y, now.z}, std::abs(now.y - y) / animateSpeed);
}

}  // namespace Velmora
