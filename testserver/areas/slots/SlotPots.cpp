// The jackpots of the slot machines.
#include "testserver/areas/slots/SlotPots.h"

#include <algorithm>

#include "testserver/areas/Jackpots.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora::ServerSide {
namespace {

// Keeps one pot per player and machine and plays for it after each paid spin. The spin first feeds
// the pot with a share of its stake; if the line bet is high enough, a mark may fall on each reel,
// and five marks pay the pot. Every twentieth paid spin at a machine that doesn't win hands the
// pot to somebody else. The marks reach the player through the answer carried by the spin.
struct Terms {
  std::string_view machine;
  int start, minLineBet;
};
constexpr Terms MACHINES[] = {{"Rurezozu", 15'000, 20}, {"Rizazed", 500'000, 500}};

constexpr Decimal SHARE_OF_STAKE = 0.01_dec;
constexpr float MARK_CHANCE = 0.4f;
constexpr int NEWCOMERS_LUCKY_SPIN = 5, OTHERS_WIN_EVERY = 20;
constexpr char NO_MARK = '-';

struct SlotPots {
  static constexpr const char* NAME = "SlotPots";
  std::map<std::string, Pot> byMachine;
  std::map<std::string, int> paidSpins, qualifyingSpins;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byMachine, paidSpins, qualifyingSpins); }
};

// Makes the pot at its starting sum when it is first asked for, be it by a spin or by the list of
// jackpots.
Pot& PotOf(Call& call, const Terms& terms) {
  auto& pots = call.player.State<SlotPots>().byMachine;
  return pots.try_emplace(std::string(terms.machine), Pot::StartingAt(terms.start)).first->second;
}

void ListPots(Call& call, Json& list) {
  for (const Terms& terms : MACHINES)
    list.Add(PotOf(call, terms).Entry(terms.machine)).Set("MinLineBet", terms.minLineBet);
}

std::string DrawMarks(Call& call, const SlotMachine& machine) {
  // Counts the spin as it asks, so this may run just once per qualifying spin.
  const bool isLucky = ++call.player.State<SlotPots>().qualifyingSpins[machine.name] == NEWCOMERS_LUCKY_SPIN;
  RiggedMarks& rigged = call.casino.The<RiggedMarks>();
  std::string marks = TakeNext(rigged.next).value_or(rigged.otherwise);
  Random& random = call.casino.random;
  // Fills up what rigging left open: "01" still leaves three reels to chance, a full five leave
  // none. The newcomer's lucky spin marks every open reel.
  while (marks.size() < SlotWindow().size())
    marks += isLucky || random.Chance(MARK_CHANCE) ? char('0' + random.Whole(machine.rows)) : NO_MARK;
  return marks;
}

/// Answers whether he has won it.
bool PlayForPot(Call& call, SlotSpin& spin, Pot& pot) {
  std::string marks = DrawMarks(call, *spin.machine);
  // One great event at a time.
  if (spin.WinsFreeSpins() || spin.bonusGame) marks.back() = NO_MARK;
  Json rows = Json::List(), onWin = Json::List();
  for (const char mark : marks) rows.Add(mark == NO_MARK ? Json::List() : Json::List({mark - '0'}));

  const bool isWon = !std::ranges::count(marks, NO_MARK);
  if (isWon) {
    // The prize is read before the reset below changes the balance.
    const Decimal prize = pot.balance.Floor();
    call.Pay(Currency::Credits, prize, "ProgressiveJackpot");
    onWin.Add(Json::Object({{"JackpotWinAmount", ToJson(prize)}}));
    pot.Reset();
  }
  const Json active = Json::Object({{"PerReelRowNumbersContainingSymbols", rows}, {"OnWin", onWin}});
  spin.answer.Set("Progressive", Json::List({Json::Object({{"Active", Json::List({active})}})}));
  return isWon;
}

void Spun(Call& call, SlotSpin& spin) {
  if (spin.isFree) return;
  // The search result is used unchecked, so each machine that tells this hook needs a row in
  // MACHINES.
  const Terms& terms = *std::ranges::find(MACHINES, spin.machine->name, &Terms::machine);
  Pot& pot = PotOf(call, terms);
  // Grows before the pot is played for, so the spin can win its own share: 30 lines at 20 are a
  // stake of 600 and add 6.
  pot.balance += spin.Stake() * SHARE_OF_STAKE;
  const bool isWon = spin.lineBet >= terms.minLineBet && PlayForPot(call, spin, pot);
  // The count comes first in the condition, so winning spins and those below the least line bet
  // move it on too.
  if (++call.player.State<SlotPots>().paidSpins[spin.machine->name] % OTHERS_WIN_EVERY == 0 && !isWon)
    pot.GoesToSomebodyElse();
}

}  // namespace

void AddSlotPots(Casino& casino) {
  casino.The<JackpotGames>().Add(ListPots);
  casino.The<SlotHooks>().spun.Add(Spun);
}

}  // namespace Velmora::ServerSide
