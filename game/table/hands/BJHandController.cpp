// The seats together, and their bets.
#include "game/table/hands/BJHandController.h"

#include <algorithm>

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {
namespace {

// The order gives the seats their indices, in `players` and in InitializeBetArea alike.
constexpr const char* SEAT_NAMES[SEAT_COUNT] = {"HandRight", "HandMiddle", "HandLeft"};
constexpr std::int64_t TUTORIAL_FIRST_GAME_BET_AMOUNT = 100;
/// Beside the seat's circle, where no card comes.
constexpr Vector3 FIRST_HAND_TIP_PLACE{-372, 60, 0};
constexpr float FIRST_HAND_TIP_SECONDS = 5;

/// No bet stays none.
std::int64_t WithinLimits(std::int64_t bet, std::int64_t least, std::int64_t most) {
  // With limits of 50 and 500, a bet of 30 becomes 50 and one of 800 becomes 500.
  return bet > 0 ? std::min(std::max(bet, least), most) : bet;
}

}  // namespace

// Gives each seat the same share, rounded down, so that all together never exceed the balance.
// With limits of 100 to 500 and 25 to 100 for the side bet, 1000 over three seats is a share of
// 333: 308 for the main bet and 25 for the side. A balance of 360 leaves 120 each, less than 125,
// so it all goes on the main bet. Below 300 there is no result. Side limits of 0 give a side bet
// of 0.
std::optional<SharedBet> ShareBalance(std::int64_t balance, int seats, const BetLimits& limits) {
  if (seats <= 0 || balance < seats * limits.minBet) return {};
  const std::int64_t share = balance / seats;
  if (share < limits.minBet + limits.minSideBet) return SharedBet{std::min(share, limits.maxBet), 0};
  const std::int64_t main = std::min(share - limits.minSideBet, limits.maxBet);
  return SharedBet{main, std::min(share - main, limits.maxSideBet)};
}

void BJHandController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&BJHandController::BetMax>();
}

void BJHandController::Init(Ref<BlackjackSubView> page) {
  // Must be set first, as CollectHands searches below it.
  table = page;
  CollectHands();
}

// Finds the seats and the dealer by name. The results aren't tested, so the table must have all
// these objects, each with its component.
void BJHandController::CollectHands() {
  for (int i = 0; i < SEAT_COUNT; ++i)
    players[i] = table->mpf->FindBelow(SEAT_NAMES[i])->Get<BlackjackPlayer>();
  dealer = table->mpf->FindBelow("Dealer")->Get<BlackjackDealer>();
}

void BJHandController::ProcessPlayers() {
  // Looked up again, so that the setup below works on the objects the table has now.
  CollectHands();
  dealer->InitializeCardLists(table);
  const Ref<CollectibleManager> rooms = CollectibleManager::GetInstance();
  const Ref<BlackjackGameManager> game = BlackjackGameManager::GetInstance();
  const PlayPhase matchPoint =
      rooms->GetLatestMatchPoint(game->gameID, game->roomName).value_or(PlayPhase::None);
  for (int i = 0; i < SEAT_COUNT; ++i) {
    players[i]->InitializeBetArea(table, i);
    players[i]->InitializeSideBets(GetSideBetsActive(), matchPoint,
                                   rooms->GetShowSideBetHelp(game->gameID, game->roomName));
  }
}

// The middle seat is open whatever the count. With 2 allowed seats the right one joins it, with 3
// the left one too.
void BJHandController::UpdateSeatAvailability() {
  const int open = GameState::AllowedActiveSeatCount();
  players[MIDDLE_SEAT]->Enable(true);
  // A new seat keeps its lock until that has been broken before the player's eyes.
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  players[RIGHT_SEAT]->Enable(open > 1 && !tutorials->IsTutorialInProgress(TutorialStep::SeatRight));
  players[LEFT_SEAT]->Enable(open > 2 && !tutorials->IsTutorialInProgress(TutorialStep::SeatLeft));
}

Ref<BlackjackPlayer> BJHandController::GetActivePlayer() const {
  // An index outside the seats means that nobody is playing. Callers must expect none, as
  // GetActionHandMarker does.
  return table->activeIndex >= 0 && table->activeIndex < SEAT_COUNT ? players[table->activeIndex] : nullptr;
}

Ref<HandMarker> BJHandController::GetActionHandMarker() const {
  const Ref<BlackjackPlayer> seat = GetActivePlayer();
  return seat ? seat->GetActionHandMarker() : nullptr;
}

// Keeps the order of the seats. Only the main bet counts; a seat with nothing but a side bet is
// left out.
std::vector<Ref<BlackjackPlayer>> BJHandController::SeatsWithBets() const {
  std::vector<Ref<BlackjackPlayer>> seats;
  std::ranges::copy_if(players, std::back_inserter(seats), [](auto seat) { return seat->betAmount > 0; });
  return seats;
}

bool BJHandController::GetSideBetsActive() const {
  const Ref<BlackjackGameManager> game = BlackjackGameManager::GetInstance();
  return CollectibleManager::GetInstance()->GetSideBetActive(game->gameID, game->roomName);
}

bool BJHandController::IsBlackjack() const {
  return std::ranges::any_of(players, [](auto seat) { return seat->isBlackjack; });
}

bool BJHandController::IsInsure() const {
  return std::ranges::any_of(players, [](auto seat) { return seat->isInsure; });
}

std::int64_t BJHandController::GetTotalMainBet() const {
  std::int64_t total = 0;
  for (const Ref<BlackjackPlayer> seat : players) total += seat->betAmount;
  return total;
}

std::int64_t BJHandController::GetTotalSideBet() const {
  std::int64_t total = 0;
  for (const Ref<BlackjackPlayer> seat : players) total += seat->sideBetAmount;
  return total;
}

// One seat below the limit is enough, and seats without a bet don't count.
bool BJHandController::IsElibleForBet2X() const {
  return std::ranges::any_of(SeatsWithBets(),
                             [&](auto seat) { return seat->betAmount < table->maxBetLimit; });
}

// What the wager would be after doubling: main bets are capped at the limit and side bets stay as
// they are. Main bets of 300 and 50 with a side bet of 20 and a limit of 500 give 500 + 100 + 20 =
// 620.
std::int64_t BJHandController::GetPotentialBet2XAmount() const {
  std::int64_t total = GetTotalSideBet();
  for (const Ref<BlackjackPlayer> seat : players) total += std::min(2 * seat->betAmount, table->maxBetLimit);
  return total;
}

void BJHandController::Update() {
  Component::Update();
  // Acts only in the frame in which the touch ends, and not while input is disabled.
  if (!table || !table->inputEnabled || !The<Touches>().Primary().wentUp) return;
  if (table->bonusController->IsBonusGameInProgress()) return;
  for (const Ref<BlackjackPlayer> seat : players) {
    // Returning ends the search, so one tap reaches one seat at most, and the main circle is asked
    // before the side one.
    if (seat->IsMouseOverMainBet()) return HandleTap(seat, false);
    if (seat->IsMouseOverSideBet()) return HandleTap(seat, true);
  }
}

// The order of the cases matters. A locked seat is dealt with first, whatever the table is doing;
// then come the cases of the bet mode, then an empty circle after a game, which clears the bets
// for a new round. Anything else briefly shows the counters.
void BJHandController::HandleTap(Ref<BlackjackPlayer> tapped, bool onSideBet) {
  const bool isEmpty = (onSideBet ? tapped->sideBetAmount : tapped->betAmount) == 0;
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  if (!tapped->isEnabled) {
    // The middle seat is never disabled by UpdateSeatAvailability, so a locked seat is either the
    // right or the left one.
    const TutorialStep own =
        tapped->seatIndex == RIGHT_SEAT ? TutorialStep::SeatRight : TutorialStep::SeatLeft;
    if (!tutorials->IsTutorialInProgress(own)) tapped->effects->ShowBetCircleLockedEffect();
  } else if (table->isBetMode && onSideBet && isEmpty) {
    // The tapped seat isn't passed on: TryPutDownChip offers the amount to the seats in turn.
    TryPutDownChip(table->maxSideBetLimit);
  } else if (table->isBetMode) {
    for (const Ref<BlackjackPlayer> seat : players) {
      // Counters that are already there are left alone.
      if (!seat->counters->betCounter) seat->counters->ShowForBetting();
    }
  } else if (table->isGameEnded && isEmpty) {
    if (!tutorials->IsFirstGamePending() && !tutorials->IsSeatTutorialInProgress()) table->ClearBets();
  } else {
    for (const Ref<BlackjackPlayer> seat : players) seat->counters->ShowBriefly();
  }
}

bool BJHandController::TryPutDownChip(std::int64_t amount) {
  if (!table->isBetMode) return false;
  // Stops at the first seat that takes the amount, so a chip never lands on two. The chips'
  // availability is refreshed even when no seat wanted it.
  const bool isTaken = std::ranges::any_of(players, [&](auto seat) { return seat->TryPutDownChip(amount); });
  table->chipsController->UpdateBettingChipsAvailability();
  return isTaken;
}

bool BJHandController::TryCreateDummyChip(Ref<SceneObject> chip) {
  // The snap effect is switched off only when no seat accepts the chip.
  if (std::ranges::any_of(players, [&](auto seat) { return seat->TryCreateDummyChip(chip); })) return true;
  table->chipsController->DisableSnapEffect();
  return false;
}

// Corrects the seats' own amounts, not copies, and returns the total after the correction.
std::int64_t BJHandController::ValidateBet() {
  for (const Ref<BlackjackPlayer> seat : players) {
    seat->betAmount = WithinLimits(seat->betAmount, table->minBetLimit, table->maxBetLimit);
    seat->sideBetAmount = WithinLimits(seat->sideBetAmount, table->minSideBetLimit, table->maxSideBetLimit);
  }
  return GetTotalWager();
}

// Bets as much as the balance allows, shared evenly. In a rebet the old amounts only decide which
// circles are filled; the new ones come from the balance and the limits. Seats that aren't chosen
// keep their amounts.
void BJHandController::FillBetCircles(bool isRebet) {
  std::vector<Ref<BlackjackPlayer>> seats;
  for (const Ref<BlackjackPlayer> seat : players) {
    // The amounts must survive this, because the next line and the side bet's condition below
    // still read them.
    seat->ClearChipsWithoutResettingBet();
    if (seat->isEnabled && (!isRebet || seat->betAmount > 0)) seats.push_back(seat);
  }
  const std::int64_t balance = PlayerProgressManager::CreditsBalance().ToInt64();
  for (const Ref<BlackjackPlayer> seat : seats) {
    BetLimits limits{table->minBetLimit, table->maxBetLimit};
    // A rebet fills only circles that had a bet.
    if (GetSideBetsActive() && (!isRebet || seat->sideBetAmount > 0)) {
      limits.minSideBet = table->minSideBetLimit;
      limits.maxSideBet = table->maxSideBetLimit;
    }
    // Each seat passes the full balance and the same number of seats, so the shares are equal: 900
    // for three seats is 300 each. Nothing is subtracted between the rounds of the loop.
    const std::optional<SharedBet> shared = ShareBalance(balance, int(seats.size()), limits);
    seat->counters->DestroyBetCounter();
    // A rebet that can't be paid stays as it is, for when the player has got more chips.
    if (!shared && isRebet) continue;
    // Only a fresh fill gets here without a share, and then its bets become 0.
    seat->betAmount = shared ? shared->main : 0;
    seat->sideBetAmount = shared ? shared->side : 0;
  }
}

void BJHandController::BetMax() {
  if (table->isBetMode) StartTask(coBetMax());
}

FrameTask BJHandController::coBetMax() {
  PlayTableSound("button_press");
  // Chips and buttons stay off while the piles are being laid, so that no other bet comes in
  // between. They are restored below whether or not the bet was possible.
  table->chipsController->EnableChipsUI(false);
  table->uiController->DisableAllButtons();
  FillBetCircles(false);

  const std::int64_t openSeats = std::ranges::count_if(players, [](auto seat) { return seat->isEnabled; });
  // When the balance is too small, FillBetCircles has left bets of 0, and a wager of 0 alone would
  // pass as affordable. Comparing with the least bet for all open seats, 3 * 100 = 300 for
  // instance, prevents that.
  if (table->HasSufficientCredits(std::max(GetTotalWager(), openSeats * table->minBetLimit))) {
    SetLastBetType(BlackjackPlayer::BetType::BetMax);
    std::vector<TaskHandle> piles;
    for (const Ref<BlackjackPlayer> seat : SeatsWithBets()) {
      seat->effects->DestroyPrompts();
      // All seats are started first and awaited together, so the piles grow side by side and not
      // one after the other.
      piles.push_back(StartTask(seat->coAutoRebet(false)));
    }
    co_await WhenAll(piles);
    // Waits for the piles, so that the counters appear beside finished ones.
    for (const Ref<BlackjackPlayer> seat : players) seat->counters->ShowForBetting();
  }
  table->chipsController->UpdateBettingChipsAvailability();
  table->chipsController->EnableChipsUI(true);
  table->uiController->UpdateBetButtons(false);
  table->uiController->UpdateBetMaxButton();
}

void BJHandController::Bet2X() {
  for (const Ref<BlackjackPlayer> seat : players) seat->MultiplyBet(2, false);
  SetLastBetType(BlackjackPlayer::BetType::Bet2X);
}

void BJHandController::ClearBets() {
  for (const Ref<BlackjackPlayer> seat : players) seat->ClearBet();
  SetLastBetType(BlackjackPlayer::BetType::NewBet);
}

void BJHandController::SetLastBetType(BlackjackPlayer::BetType type) {
  for (const Ref<BlackjackPlayer> seat : players) seat->lastBetType = type;
}

// Only starts the seats' tasks; it returns before the chips are down.
void BJHandController::AutoRebet(bool showBetCounters) {
  for (const Ref<BlackjackPlayer> seat : players) StartTask(seat->coAutoRebet(showBetCounters));
}

void BJHandController::PlaceTutorialBet() {
  const Ref<BlackjackPlayer> seat = players[MIDDLE_SEAT];
  // Written straight into the seat, so none of the checks of TryPutDownChip apply and no chip is
  // shown by this method.
  seat->betAmount = TUTORIAL_FIRST_GAME_BET_AMOUNT;
  const Ref<Tooltip> tip = TutorialManager::GetTutorialHelpTextWindow();
  tip->Object()->SetParent(table->Object());
  OverTable::Pin(tip->Object(), table, seat->Object(), FIRST_HAND_TIP_PLACE);
  tip->downPointer->SetActive(false);
  // Both settings are made before Show, which starts the tip's limited time on the screen.
  tip->DestroyOnHide = true;
  tip->Show(Localized("TABLE_FIRST_HAND", TUTORIAL_FIRST_GAME_BET_AMOUNT), 0, FIRST_HAND_TIP_SECONDS, {},
            true);
}

// Adds an entry for each seat, even for a bet of 0, so that the same index means the same seat in
// both lists.
void BJHandController::FormatBettingIntoLists(std::vector<Decimal>& wagers,
                                              std::vector<Decimal>& sideBets) const {
  wagers.clear();
  sideBets.clear();
  for (const Ref<BlackjackPlayer> seat : players) {
    wagers.push_back(seat->betAmount);
    sideBets.push_back(seat->sideBetAmount);
  }
}

void BJHandController::SwitchToBetModeStart() {
  for (const Ref<BlackjackPlayer> seat : players) seat->SwitchToBetModeStart();
  // Not awaited: the switch goes on while the cards are still being cleared.
  StartTask(ClearPlayersAndDealer());
}

void BJHandController::SwitchToPlayModeStart() {
  for (const Ref<BlackjackPlayer> seat : players) seat->SwitchToPlayModeStart();
}

// Waits for the dealer only. The seats clear in tasks of their own and may still be busy when this
// ends.
FrameTask BJHandController::ClearPlayersAndDealer() {
  for (const Ref<BlackjackPlayer> seat : players) StartTask(seat->coClear(true));
  co_await dealer->coClear(true);
}

void BJHandController::ShowBetCircleDragToBetEffect() {
  for (const Ref<BlackjackPlayer> seat : players) seat->effects->ShowBetCircleDragToBetEffect();
}

void BJHandController::ShowBetCircleUnlockEffect() {
  // The middle seat is left out, since it is never locked.
  for (const int side : {RIGHT_SEAT, LEFT_SEAT}) players[side]->effects->ShowBetCircleUnlockEffect();
}

}  // namespace Velmora
