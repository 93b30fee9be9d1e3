/*
 * Puts a seat's bet plaques and its insurance button over the table and takes them away again.
 * Both ways of showing plaques go through Show, which makes or updates one, or two for a split,
 * and pins them beside the bet circle. ShowBriefly then starts a timer that hides them, and
 * showing or hiding again stops it. Init must come first, since the seat supplies the bets, the
 * table and the timings.
 */
#include "game/table/hands/SeatCounters.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/localization/Language.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/chips/Counters.h"
#include "game/table/chips/OverTable.h"
#include "game/table/hands/BlackjackPlayer.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

/// From the middle of the bet circle.
constexpr Vector3 COUNTER_PLACE{0, -172}, SPLIT_COUNTER_WAY{92, 0}, INSURE_BUTTON_PLACE{0, 165};
/// The two plaques of a split keep clear of each other and of the jackpot's meter.
constexpr float SPLIT_COUNTER_WIDTH = 184;

}  // namespace

void SeatCounters::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SeatCounters::counterTemplate, &SeatCounters::insureButtonTemplate>();
}

void SeatCounters::ShowForBetting(bool showMaxBetAlert) {
  if (seat->table->isBetMode) Show(true, showMaxBetAlert);
}

void SeatCounters::ShowBriefly() {
  Show(false, false);
  // Show makes no plaque for a closed seat or one without a bet; if none is up there is nothing to
  // time.
  if (!betCounter) return;
  hideTimer = StartTask(After(GameSeconds(seat->table->BET_COUNTER_AUTO_HIDE_TIMEOUT()), [this] { Hide(); }));
}

void SeatCounters::Refresh() {
  // Never brings up a plaque by itself. One that was up to stay goes by the timer from here on.
  if (betCounter) ShowBriefly();
}

void SeatCounters::Show(bool showClearBetButton, bool showMaxBetAlert) {
  if (!seat->isEnabled || seat->betAmount <= 0) return;
  // The timer of an earlier ShowBriefly would otherwise take away what is shown now.
  hideTimer.Stop();
  // Over an empty circle it is what the next deal would bet, whatever the last one had grown to.
  const Ref<BetChipStack> chips = seat->chipStackMain;
  const bool isEmpty = chips->Chips().empty() && chips->Chips(true).empty();
  const bool isSplit = seat->isSplit && !isEmpty;
  // When the split is over both plaques go, since the first was shrunk to the split's width as
  // well.
  if (betCounterSplit && !isSplit) DestroyBetCounter();
  const auto show = [&](Ref<BetAmountCounter>& counter, bool split) {
    // The button for taking the bet back is decided when a plaque is made; one that is already up
    // keeps what it has.
    if (!counter) counter = NewCounter(showClearBetButton);
    if (!counter) return;
    counter->UpdateCounter(isEmpty ? seat->betAmount : seat->GetTotalBetAmount(split), showMaxBetAlert);
    Vector3 place = COUNTER_PLACE;
    // Before the swap the first plaque stands at x -92 and the split's at 92; after it they change
    // sides. The y stays -172.
    if (isSplit) {
      counter->ShrinkTo(SPLIT_COUNTER_WIDTH);
      // The chips of the hand in play lie on the left.
      place += split == seat->hasSwappedDuringSplit ? -SPLIT_COUNTER_WAY : SPLIT_COUNTER_WAY;
    }
    OverTable::Pin(counter->Object(), seat->table, Object(), place);
  };
  show(betCounter, false);
  if (isSplit) show(betCounterSplit, true);
}

Ref<BetAmountCounter> SeatCounters::NewCounter(bool showClearBetButton) {
  const Ref<BetAmountCounter> counter = Copy(counterTemplate, {.parent = seat->table->Object()});
  // Left empty when the plaque is to have no button.
  std::function<void()> clear;
  if (showClearBetButton) clear = [seat = seat] { seat->ClearBet(); };
  if (counter) counter->Show(seat->table, clear);
  return counter;
}

void SeatCounters::Hide() {
  hideTimer.Stop();
  // The fields are emptied before the plaques hide, so a new Show can make fresh ones while the
  // old are still leaving.
  for (const auto counter : {std::exchange(betCounter, {}), std::exchange(betCounterSplit, {})}) {
    if (counter) counter->Hide();
  }
}

// Removes the objects directly, where Hide leaves it to the plaques to go in their own way.
void SeatCounters::DestroyBetCounter() {
  hideTimer.Stop();
  for (const Ref<BetAmountCounter> counter : {betCounter, betCounterSplit}) {
    if (counter) Destroy(counter->Object());
  }
}

void SeatCounters::ShowInsureButton(bool evenMoney) {
  if (insureButton) return;
  insureButton = Copy(insureButtonTemplate, {.parent = seat->table->Object()});
  if (!insureButton) return;
  // Starts from nothing so that the last line can let it spring up to full size.
  insureButton->SetLocalScale(0);
  OverTable::Pin(insureButton, seat->table, Object(), INSURE_BUTTON_PLACE);
  const Ref<ScalingButton> button = insureButton->FirstBelow<ScalingButton>();
  button->targetObject = Object();
  button->SetButtonText(Localized(evenMoney ? "BET_EVEN_MONEY" : "BET_INSURE"));
  ScaleTo(insureButton, 1, seat->table->UI_ANIMATE_INTERVAL(), Ease::BackOut);
}

void SeatCounters::HideInsureButton() {
  if (!insureButton) return;
  const float seconds = seat->table->UI_ANIMATE_INTERVAL();
  // Cleared before the shrinking starts, so that a button on its way out no longer points at the
  // seat.
  insureButton->FirstBelow<ScalingButton>()->targetObject = nullptr;
  ScaleTo(insureButton, 0, seconds, Ease::BackIn);
  // Emptying the field at once lets ShowInsureButton make a new button while this one still
  // shrinks.
  DestroyAfter(std::exchange(insureButton, {}), seconds);
}

}  // namespace Velmora
