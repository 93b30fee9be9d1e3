// The bonus games of Rurezozu: hi-lo, and match-two.
#include "testserver/areas/slots/SlotBonuses.h"

#include <algorithm>

#include "testserver/areas/slots/Slots.h"

namespace Velmora::ServerSide {
namespace {

/// In stakes: for each right guess, for all five, and for a first one that is wrong.
constexpr int GUESS_PAYS[] = {1, 1, 2, 2, 3}, GRAND_PRIZE = 5, CONSOLATION = 1;
/// For a match at the first try, the second ... and any later one.
constexpr int MATCH_PAYS[] = {10, 7, 5, 4, 3};
// DOORS has to equal the length of the list that Begin lays out, as PickedDoor checks an index
// against DOORS alone: seven pairs and the wild one make 15.
constexpr int CARDS = 13, DOORS = 15, WILD = 0;
constexpr const char *MACHINE = "Rurezozu", *REASON = "BonusGame";

struct HiLo {
  static constexpr const char* NAME = "HiLoGame";
  int stake = 0;
  /// 0 when no game runs.
  int shown = 0;
  /// The card shown, the one that came, 1 for "higher", and the chips.
  std::vector<std::vector<int>> guesses;
  /// Until the player has seen that.
  bool isOver = false;
  // Stays 0 until the game ends, and comes on top of the pay for the last guess.
  int prize = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, stake, shown, guesses, isOver, prize); }
};

struct MatchTwo {
  static constexpr const char* NAME = "MatchTwoGame";
  // The attempt counts from 1 and grows with every second pick, so it finds the place in
  // MATCH_PAYS.
  int stake = 0, attempt = 1;
  /// The bottles' numbers; empty when no game runs.
  std::vector<int> doors;
  /// One door or none.
  std::vector<int> open;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, stake, attempt, doors, open); }
};

// Optional values are told as a list of one or none. The value is computed even when it is
// dropped, so callers must be able to build it in either case.
Json ListIf(bool isThere, Json value) { return isThere ? Json::List({std::move(value)}) : Json::List(); }

/// Any but `shown`, which may be 0.
int DrawCard(Call& call, int shown) {
  // Rigged cards equal to the shown one are used up and skipped: with a 7 shown and 7, 7, 9
  // waiting, all three go and the 9 comes. Chance steps in only when the queue has yielded no
  // other card.
  std::deque<int>& rigged = call.casino.The<RiggedSlotBonuses>().cards;
  int card = shown;
  for (; card == shown && !rigged.empty(); rigged.pop_front()) card = rigged.front();
  while (card == shown) card = call.casino.random.Whole(1, CARDS + 1);
  return card;
}

Json InProgress(const HiLo& game) {
  return ListIf(game.shown, Json::Object({{"CurrentShown", game.shown},
                                          {"PastShownActualHighPaid", ToJson(game.guesses)}}));
}

// Reads the last guess, so the test of isOver has to come first: a game that is over has at least
// one. "Won" follows that guess's pay, so a wrong first guess counts as lost although it brings a
// consolation.
Json GameOver(const HiLo& game) {
  if (!game.isOver) return Json::List();
  return Json::List({Json::Object({{"Won", game.guesses.back()[3] > 0},
                                   {"PossibleGameOverPrize", ListIf(game.prize, game.prize)},
                                   {"PastShownActualHighPaid", ToJson(game.guesses)}})});
}

Json Guess(Call& call) {
  HiLo& game = call.player.State<HiLo>();
  if (!game.shown) throw Refusal(CONFLICT, "No hi-lo game is being played");
  const bool saysHigher = As<bool>(call.body["high"]);
  const int card = DrawCard(call, game.shown);
  // DrawCard never repeats the shown card, so not higher surely means lower.
  const bool isRight = (card > game.shown) == saysHigher;
  // Read before the guess is stored, so the size is this guess's place from 0. At a stake of 600
  // the third right guess reads GUESS_PAYS[2] and pays 1200. The fifth ends the game, which keeps
  // the place within the table.
  const int pay = isRight ? GUESS_PAYS[game.guesses.size()] * game.stake : 0;
  game.guesses.push_back({game.shown, card, saysHigher, pay});
  game.isOver = !isRight || game.guesses.size() == std::size(GUESS_PAYS);
  // A 0 stops further guesses, while guesses and prize stay for GameOver to tell.
  game.shown = game.isOver ? 0 : card;
  if (game.isOver)
    game.prize = game.stake * (isRight ? GRAND_PRIZE : game.guesses.size() == 1 ? CONSOLATION : 0);
  // One payment covers both: a fifth right guess brings 3 + 5 = 8 stakes, a wrong first one just
  // 1.
  if (pay + game.prize) call.Pay(Currency::Credits, pay + game.prize, REASON);
  return Json::Object({{"ActualValueFlipped", card},
                       {"AwardedForSuccessfulFlip", ListIf(isRight, pay)},
                       {"GameOver", GameOver(game)},
                       {"Common", call.Common()}});
}

// Only hides the finished game; its guesses and prize remain until the next spin at the machine
// replaces them.
Json Acknowledge(Call& call) {
  call.player.State<HiLo>().isOver = false;
  return Json::Object();
}

// The wild door is told as an empty list, the others as "Bottle1" to "Bottle7".
Json Behind(const MatchTwo& game, int door) {
  return ListIf(game.doors[door] != WILD, "Bottle" + std::to_string(game.doors[door]));
}

Json InProgress(const MatchTwo& game) {
  return ListIf(!game.doors.empty(),
                Json::Object({{"ChipFactor", game.stake},
                              {"ProgressThroughChipPrizeSeries", game.attempt},
                              {"FirstPickIndex", ToJson(game.open)},
                              {"FirstPick", game.open.empty() ? Json::List()
                                                              : Json::List({Behind(game, game.open[0])})}}));
}

// Checks both picks: the first needs no door open, the second needs one, and neither may come
// without a game. The open door can't be picked again, or it would match itself.
int PickedDoor(Call& call, bool isSecond) {
  const MatchTwo& game = call.player.State<MatchTwo>();
  if (game.doors.empty() || game.open.empty() == isSecond)
    throw Refusal(CONFLICT, "It is no time for this pick");
  const int door = As<int>(call.body["Index"]);
  if (door < 0 || door >= DOORS || std::ranges::count(game.open, door))
    throw Refusal(BAD_REQUEST, "This door can't be opened");
  return door;
}

Json PickFirst(Call& call) {
  MatchTwo& game = call.player.State<MatchTwo>();
  game.open = {PickedDoor(call, false)};
  return Json::Object({{"Flipped", Behind(game, game.open[0])}, {"Common", call.Common()}});
}

Json PickSecond(Call& call) {
  MatchTwo& game = call.player.State<MatchTwo>();
  // PickedDoor has to run first, for it makes sure that there is an open door to read in the next
  // initializer.
  const int door = PickedDoor(call, true), first = game.doors[game.open[0]], second = game.doors[door];
  const bool isMatch = first == second || first == WILD || second == WILD;
  // Later attempts keep the last pay: the seventh is cut to 5, reads place 4 and pays 3 stakes.
  const int pay = MATCH_PAYS[std::min<int>(game.attempt, std::size(MATCH_PAYS)) - 1] * game.stake;
  // Built before the game is wiped below, because Behind still needs the doors.
  Json answer = Json::Object({{"Flipped", Behind(game, door)}, {"ChipsAwardedIfWin", ListIf(isMatch, pay)}});
  game.open.clear();
  ++game.attempt;
  if (isMatch) {
    // Empties the doors, which ends the game, and sets the attempt back to 1. After a miss the
    // same doors play on.
    game = {};
    call.Pay(Currency::Credits, pay, REASON);
  }
  answer.Set("Common", call.Common());
  return answer;
}

// Runs before the stake is taken, so a refused spin costs nothing. A hi-lo game that is over but
// not acknowledged doesn't block.
void RefuseDuringAGame(Call& call, const SlotMachine& machine) {
  if (machine.name == MACHINE &&
      (call.player.State<HiLo>().shown || !call.player.State<MatchTwo>().doors.empty()))
    throw Refusal(CONFLICT, "The bonus game comes first");
}

void Begin(Call& call, SlotSpin& spin) {
  if (spin.machine->name != MACHINE) return;
  HiLo& hiLo = call.player.State<HiLo>();
  // Every spin at this machine, free or paid, drops the last hi-lo game, even one whose end wasn't
  // acknowledged. MatchTwo needs no such reset: spins are refused while it has doors.
  hiLo = {};
  if (spin.bonusGame == 'H') hiLo = {.stake = spin.Stake(), .shown = DrawCard(call, 0)};
  MatchTwo& matchTwo = call.player.State<MatchTwo>();
  if (spin.bonusGame == 'P') {
    matchTwo = {.stake = spin.Stake(), .doors = {1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, WILD}};
    if (!call.casino.The<RiggedSlotBonuses>().doorsInOrder) call.casino.random.Shuffle(matchTwo.doors);
  }
  // Both keys are set at each spin; the lists are empty when no game has started.
  spin.events.Set("HiLoGameTriggered", InProgress(hiLo));
  spin.events.Set("PickGameTriggered", InProgress(matchTwo));
}

void Tell(Call& call, const SlotMachine& machine, Json& state) {
  if (machine.name != MACHINE) return;
  state.Set("HiLoGameInProgress", InProgress(call.player.State<HiLo>()));
  state.Set("HiLoGameOver", GameOver(call.player.State<HiLo>()));
  state.Set("PickGameInProgress", InProgress(call.player.State<MatchTwo>()));
  state.Set("NaturalChipWinProgressionSeries",
            Json::List({ToJson(std::vector(std::begin(MATCH_PAYS), std::end(MATCH_PAYS)))}));
}

}  // namespace

void AddSlotBonuses(Casino& casino) {
  SlotHooks& hooks = casino.The<SlotHooks>();
  hooks.spinning.Add(RefuseDuringAGame);
  hooks.spun.Add(Begin);
  hooks.telling.Add(Tell);
  // The moves go through AddSlotMove so that their news can be told again after a lost answer.
  AddSlotMove(casino, "rurezozuslots/hiloadvance", Guess);
  AddSlotMove(casino, "rurezozuslots/hiloackgameover", Acknowledge);
  AddSlotMove(casino, "rurezozuslots/pickgamepicka", PickFirst);
  AddSlotMove(casino, "rurezozuslots/pickgamepickb", PickSecond);
}

}  // namespace Velmora::ServerSide
