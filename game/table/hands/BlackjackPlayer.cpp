// The seat itself, and its bets.
#include "game/table/hands/BlackjackPlayer.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"

namespace Velmora {
namespace {

/// After the last chip, until the pile is put in order.
constexpr float SECONDS_BEFORE_SORTING = 1;

}  // namespace

void BlackjackPlayer::Describe(ClassTable& table) {
  BlackjackHand::Describe(table);
  table.Operations<&BlackjackPlayer::Insure>();
}

// InitializeCardLists goes first. The piles, effects and counters are looked up on the seat's own
// object, and each is handed this seat.
void BlackjackPlayer::InitializeBetArea(Ref<BlackjackSubView> page, int index) {
  InitializeCardLists(page);
  seatIndex = index;
  sideBetArea = Object()->Find("SideBet");
  chipStackMain = Object()->Find<BetChipStack>("ChipStackMain");
  chipStackSide = Object()->Find<BetChipStack>("ChipStackSide");
  for (const Ref<BetChipStack> stack : {chipStackMain, chipStackSide}) stack->Initialize(table, this);
  effects = Object()->Get<SeatEffects>();
  effects->Init(this);
  counters = Object()->Get<SeatCounters>();
  counters->Init(this);
}

// The match point kept here is what coResolveSideBet later tests. The side-bet area moves to the
// theme's circle before the pile reads its position, so the pile follows it. Without such a circle
// both stay where the area already stands.
void BlackjackPlayer::InitializeSideBets(bool active, PlayPhase matchPoint, bool showHelp) {
  sideBetsActive = active;
  latestSideBetMatchPoint = matchPoint;
  sideBetArea->SetActive(active);
  if (const Ref<SceneObject> circle = table->themeController->SideBetCircle(anchor)) {
    circle->SetActive(active);
    sideBetArea->SetWorldPosition(circle->WorldPosition());
  }
  chipStackSide->Object()->SetWorldPosition(sideBetArea->WorldPosition());
  if (active) effects->InitializeSideBets(WaitingForSideBetEffectName(), showHelp);
}

std::string BlackjackPlayer::WaitingForSideBetEffectName() const {
  return "Prefabs/Effects/SideBetCircleWaitingForBetBonusBet";
}

// Only new chips are refused: a bet that already lies here is left alone.
void BlackjackPlayer::Enable(bool enable) {
  isEnabled = enable;
  Object()->Find("Lock")->SetActive(!enable);
}

bool BlackjackPlayer::IsMouseOverMainBet() const { return IsPointerOver(table, Object()); }

bool BlackjackPlayer::IsMouseOverSideBet() const {
  return sideBetsActive && IsPointerOver(table, sideBetArea);
}

// The main bet is asked first. A side-bet chip gives false even when it was taken, because the
// result speaks of the main bet only. With `force` the pointer is not asked and the counters stay
// as they are.
bool BlackjackPlayer::TryPutDownChip(std::int64_t chipAmount, bool force) {
  if (!isEnabled) return false;
  if (force || IsMouseOverMainBet()) return PutDownMainBet(chipAmount, !force);
  if (IsMouseOverSideBet()) PutDownSideBet(chipAmount);
  return false;
}

// The new bet is pulled into the table's limits and only the difference is charged. With limits of
// 100 and 500, a first chip of 25 makes a bet of 100 and asks for 100; a chip of 100 on 450 makes
// 500 and asks for 50. The bet changes only after the credits have sufficed, so a refusal leaves
// it as it was.
bool BlackjackPlayer::PutDownMainBet(std::int64_t chipAmount, bool showCounters) {
  effects->DestroyPrompts();
  if (betAmount >= table->maxBetLimit) {
    effects->PlayChipMaxBetEffect();
    counters->ShowForBetting(true);
    return false;
  }
  const std::int64_t wanted = betAmount + chipAmount;
  const std::int64_t allowed = std::min(std::max(wanted, table->minBetLimit), table->maxBetLimit);
  if (!table->HasSufficientCredits(allowed - betAmount)) return false;
  betAmount = allowed;

  PlayTableSound("chip_released");
  // The pile is built anew when the limits changed the sum, or when the new sum needs no more
  // chips than already lie there. Otherwise the one chip is simply laid on top.
  if (allowed != wanted || ChipsFor(betAmount).size() <= chipStackMain->Chips().size()) {
    chipStackMain->RecreateChipStack(betAmount);
  } else {
    chipStackMain->PutDownChip(int(chipAmount));
  }
  // Each chip replaces the waiting task, so the sorting starts one second after the last one.
  ReplaceTask(sorting, After(GameSeconds(SECONDS_BEFORE_SORTING), [this] { chipStackMain->SortChipList(); }));
  effects->PlayChipBetEffect();
  if (showCounters) counters->ShowForBetting();
  table->uiController->UpdateBetButtons(true);
  return true;
}

// A side bet needs a main bet beside it. The amount grows only after the credits have sufficed.
void BlackjackPlayer::PutDownSideBet(std::int64_t chipAmount) {
  effects->DestroyPrompts();
  if (betAmount == 0 || sideBetAmount >= table->maxSideBetLimit) return;
  const std::int64_t amount =
      chipAmount > table->minSideBetLimit ? table->minSideBetLimit : table->maxSideBetLimit;
  if (!table->HasSufficientCredits(amount)) return;
  sideBetAmount += amount;
  PlayTableSound("chip_released");
  chipStackSide->RecreateChipStack(sideBetAmount);
  effects->PlayChipBetEffect();
}

// The side bet counts only with a main bet down, as PutDownSideBet would refuse it otherwise. The
// former state is swapped out so that the sound comes on snapping only; sliding straight from one
// pile to the other stays silent.
bool BlackjackPlayer::TryCreateDummyChip(Ref<SceneObject> chip) {
  const bool onMain = isEnabled && IsMouseOverMainBet();
  const bool onSide = isEnabled && !onMain && betAmount > 0 && IsMouseOverSideBet();
  const bool wasSnapped = std::exchange(dummyBetChipSnapped, onMain || onSide);
  if (!dummyBetChipSnapped) return false;
  if (!wasSnapped) PlayTableSound("chip_snap_position");
  if (onMain) {
    table->chipsController->CreateSnapEffect(Object());
  } else {
    table->chipsController->DisableSnapEffect();
  }
  chip->SetWorldPosition((onMain ? chipStackMain : chipStackSide)->TopOfBet());
  return true;
}

// The side bet is not multiplied. With a limit of 500, doubling 300 gives 500, or 600 with
// `canExceedMax`.
void BlackjackPlayer::MultiplyBet(int multiplier, bool canExceedMax) {
  betAmount *= multiplier;
  if (!canExceedMax) betAmount = std::min(betAmount, table->maxBetLimit);
}

// Both amounts stay as they are, so a second call in bet mode would give the same sum back again.
// ClearBet therefore sets them to zero right after.
void BlackjackPlayer::ClearChipsWithoutResettingBet() {
  chipStackMain->ClearChips(true);
  chipStackSide->ClearChips(true);
  if (table->isBetMode) table->stake.GiveBack(betAmount + sideBetAmount);
}

void BlackjackPlayer::ClearBet() {
  ClearChipsWithoutResettingBet();
  betAmount = sideBetAmount = 0;
  table->chipsController->UpdateBettingChipsAvailability();
  if (table->isBetMode) {
    counters->Hide();
    table->uiController->UpdateBetButtons(false);
  } else {
    counters->DestroyBetCounter();
  }
}

// The amount must be given back before it is set to zero. The main bet stays.
void BlackjackPlayer::ClearSideBet() {
  chipStackSide->ClearChips(false);
  if (table->isBetMode) table->stake.GiveBack(sideBetAmount);
  sideBetAmount = 0;
  table->chipsController->UpdateBettingChipsAvailability();
}

FrameTask BlackjackPlayer::coAutoRebet(bool showBetCounters) {
  if (showBetCounters) counters->ShowBriefly();
  // The side pile is built alongside and is not waited for; the task ends with the main pile.
  StartTask(chipStackSide->coAutoRebetChips(sideBetAmount));
  co_await chipStackMain->coAutoRebetChips(betAmount);
}

void BlackjackPlayer::SwitchToBetModeStart() {
  counters->DestroyBetCounter();
  effects->DestroyPrompts();
}

void BlackjackPlayer::SwitchToPlayModeStart() {
  counters->Hide();
  effects->DestroyPrompts();
}

// The side bet's state and count go back to the start, or coResolveSideBet would take the next
// swing's hands for shown. The bet amounts are not reset here.
FrameTask BlackjackPlayer::coClear(bool shouldClearChips) {
  ResolveInsurance();
  isDouble = isDoubleSplit = false;
  sideBetState = SidebetPhase::Waiting;
  sideBetHandsShown = 0;
  counters->Hide();
  effects->EnableSideBetWinnerEffect(false);
  if (shouldClearChips) {
    chipStackMain->ClearChips(false);
    chipStackSide->ClearChips(false);
  }
  co_await BlackjackHand::coClear(shouldClearChips);
}

}  // namespace Velmora
