// The slot machines with their free spins.
#include "testserver/areas/slots/Slots.h"

#include <algorithm>
#include <sstream>

#include "engine/value/Text.h"
#include "testserver/areas/Jackpots.h"

namespace Velmora::ServerSide {
namespace {

// Serves the state and the spins of two slot machines. A spin takes the stake or uses up a free
// spin, then draws windows until one brings the wanted outcome, and Judged works out what each
// window is worth before anything is paid. The player's Stool keeps the window, the free spins and
// the meter between calls. Other areas join in through SlotHooks: before the stake is taken, after
// the free spins are given, and when the state is told. The news of the last move is stored, so
// that the state can repeat it.
SlotWindow AllReels(const std::string& ring) { return {ring, ring, ring, ring, ring}; }

// Bonus symbols stand on the second and third ring only, and H, P and F on the fourth only; Judged
// and DrawWindow count on that. Three bonus symbols in a window need the pair on the second ring
// and one on the third.
const SlotWindow FRONTIER_RINGS = {"W12A34B21C43D", "W12A3XX4B21C43D1X2A34B21C43D",
                                   "W12A3X4B21CX43D12A3X4B21C43D", "W12H3A4F21BP43DW1F2A34B21C43D",
                                   "W12A34B21C43D"};

// clang-format off
const SlotMachine RUREZOZU{
    .name = "Rurezozu", .symbols = "WABCD1234XHPF", .rows = 3,
    .paylines = "11111 00000 22222 01210 21012 00122 22100 10121 12101 01112 21110 10012 12210 11012 11210 "
                "00121 22101 01012 21210 00200 22022 02020 20202 02220 20002 10201 12021 02120 20102 10001",
    .rings = FRONTIER_RINGS, .freeRings = FRONTIER_RINGS,
    .pays = {{'W', {1000, 150, 40, 2}}, {'A', {500, 100, 30, 2}}, {'B', {400, 75, 25, 2}}, {'C', {300, 60, 20}},
             {'D', {200, 50, 10}}, {'1', {50, 20, 2}}, {'2', {50, 20, 2}}, {'3', {50, 20, 2}}, {'4', {50, 20, 2}}},
    .freeSpinFactor = 2,
    .tour = {{3, "HiLo"}, {6, "MatchTwo"}, {9, "FreeSpins"}, {12, "EPIC"}}};

// Four wilds in a row stand only on the free rings, so "StackedWilds" can be reached in free spins
// alone.
const SlotMachine RIZAZED{
    .name = "Rizazed", .symbols = "WABCD123456X", .rows = 4,
    .paylines = "11111 00000 22222 33333 00123 33210 21012 12321 01232 32101 10101 32323 01010 23232 12121 "
                "21212 03030 30303 13131 20202 02020 31313 01210 32123 02120 31213 03230 30103 13231 20102 "
                "10001 23332 12021 21312 20002 13331 02320 31013 10301 23032",
    .rings = AllReels("WW12A34B56X1C23D45A61B23C456D1"),
    .freeRings = AllReels("WWWW12A34B56X1C23D45A61B23C456D123456"),
    .pays = {{'W', {500, 150, 40}}, {'A', {400, 100, 25}}, {'B', {400, 100, 25}}, {'C', {250, 75, 20}},
             {'D', {250, 75, 20}}, {'1', {100, 25, 5}}, {'2', {80, 20, 5}}, {'3', {80, 20, 5}}, {'4', {80, 20, 5}},
             {'5', {80, 20, 5}}, {'6', {80, 20, 5}}},
    .freeSpinFactor = 3,
    .tour = {{3, "FreeSpins"}, {6, "HUGE"}}, .freeTour = {{2, "StackedWilds"}, {4, "FreeSpins"}}};
// clang-format on

constexpr int LINE_BETS[] = {5, 10, 20, 50, 100, 200, 500, 1000, 2000, 4000};
// One name more than a machine has bounds: the number of bounds a win reaches is its place here.
constexpr const char* SIZES[] = {"SMALL", "MEDIUM", "HUGE", "EPIC"};
// Told as the upper limit of EPIC, which has no bound of its own.
constexpr int UNBOUNDED = 2'000'000'000;
constexpr int PACKAGE = 5, METER_SYMBOLS = 5, EXPERIENCE = 50;
// Ends the search for an outcome that a machine can't bring.
constexpr int MOST_DRAWS = 1'000'000;
constexpr const char* REASON = "SlotsGamePlay";

struct Batch {
  // The required wager is a line bet, taken from the spin that won the package; the free spins
  // play at it.
  int numRemainingFreeSpins = 0, requiredWager = 0;
  std::int64_t amountWonInBatchSoFar = 0;
  /// The newest first.
  std::vector<int> originalTotalFreeSpins;
  void Describe(ModelTable& table) {
    MODEL_FIELDS(table, numRemainingFreeSpins, requiredWager, amountWonInBatchSoFar, originalTotalFreeSpins);
  }
};

/// A player's place at one machine.
struct Stool {
  // Holds symbol numbers, not letters, and is empty until the player first asks for the state or
  // spins.
  std::vector<std::vector<int>> window;
  Batch batch;
  // The two counts run on over all batches and find the newcomer's place in the tours.
  int meter = 0, paidSpins = 0, freeSpins = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, window, batch, meter, paidSpins, freeSpins); }
};

struct Stools {
  static constexpr const char* NAME = "SlotMachines";
  std::map<std::string, Stool> byMachine;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byMachine); }
};

// One for the player, not one for each machine: a move anywhere replaces it.
struct LastMove {
  static constexpr const char* NAME = "LastSlotMove";
  News news;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, news); }
};

// A new symbol needs an entry here, as the lookup gives a null name for an unknown one.
std::string NameOfSymbol(char symbol) {
  if (symbol >= 'A' && symbol <= 'D') return "Major" + std::to_string(symbol - 'A' + 1);
  if (symbol >= '1' && symbol <= '6') return std::string("Minor") + symbol;
  return std::map<char, const char*>{
      {'W', "Wild"}, {'X', "Bonus"}, {'H', "HiLoBonus"}, {'P', "PickBonus"}, {'F', "FreeSpinBonus"}}[symbol];
}

bool Has(const std::string& reel, char symbol) { return reel.find(symbol) != std::string::npos; }

int CountOf(const SlotWindow& window, char symbol) {
  int count = 0;
  for (const std::string& reel : window) count += int(std::ranges::count(reel, symbol));
  return count;
}

/// A line pays from the left: the better of its wilds and of its symbol.
void PayLines(SlotSpin& spin) {
  const SlotMachine& machine = *spin.machine;
  for (int line = 0; line < machine.Lines(); ++line) {
    // Each line takes six characters, five rows and a blank, so the fourth line starts at place
    // 18.
    const auto at = [&](int reel) { return spin.window[reel][machine.paylines[6 * line + reel] - '0']; };
    // Stops at 4 so that the lookup below stays on the last reel even when all five are wild.
    int wilds = 0;
    while (wilds < 4 && at(wilds) == 'W') ++wilds;
    int best = 0, bestLength = 0;
    // Tries the first symbol that isn't wild, then the wilds alone. At Rurezozu W W W W 1 is five
    // of the 1 for 50 but four wilds for 150, so the wilds win.
    for (const char symbol : {at(wilds), 'W'}) {
      int length = 0;
      while (length < 5 && (at(length) == symbol || at(length) == 'W')) ++length;
      const auto pays = machine.pays.find(symbol);
      // Five in a row read place 0, two read place 3. Symbols without prizes fall out here, and so
      // do pairs that pay 0.
      if (length < 2 || pays == machine.pays.end() || pays->second[5 - length] <= best) continue;
      best = pays->second[5 - length];
      bestLength = length;
    }
    if (!best) continue;
    const std::int64_t chips = std::int64_t(best) * spin.lineBet * (spin.isFree ? machine.freeSpinFactor : 1);
    // The mask has one bit for each reel from the left: three in a row give 7.
    spin.lineWins.insert(spin.lineWins.end(), {line, chips, (1 << bestLength) - 1});
    spin.won += chips;
  }
}

SlotSpin Judged(SlotSpin spin, const SlotWindow& window) {
  spin.window = window;
  PayLines(spin);
  // Compares addresses, so a copy of the machine would be judged by the rules of the other one.
  if (spin.machine == &RIZAZED) {
    // Three bonus symbols give 5 free spins, four give 10, five or more 15.
    spin.instantFreeSpins = PACKAGE * std::clamp(CountOf(window, 'X') - 2, 0, 3);
    return spin;
  }
  // With bonus symbols on both the second and third reel, the fourth decides what starts. An F
  // without them only goes to the meter, while an H or P without them does nothing.
  const bool isHeralded = Has(window[1], 'X') && Has(window[2], 'X');
  if (Has(window[3], 'F')) {
    spin.instantFreeSpins = isHeralded ? PACKAGE : 0;
    spin.collectsSymbol = !isHeralded;
  } else if (isHeralded && (Has(window[3], 'H') || Has(window[3], 'P'))) {
    spin.bonusGame = Has(window[3], 'H') ? 'H' : 'P';
  }
  return spin;
}

bool Brings(const SlotSpin& spin, std::string_view wanted) {
  if (wanted.empty()) return true;
  if (wanted == "FreeSpins") return spin.instantFreeSpins;
  if (wanted == "Symbol") return spin.collectsSymbol;
  if (wanted == "HiLo") return spin.bonusGame == 'H';
  if (wanted == "MatchTwo") return spin.bonusGame == 'P';
  // From here on only the size of the win is asked for, so a spin with any feature is turned down.
  if (spin.instantFreeSpins || spin.collectsSymbol || spin.bonusGame) return false;
  if (wanted == "StackedWilds") return std::ranges::count(spin.window, "WWWW");
  if (spin.won == 0) return wanted == "Nothing";
  const auto isPassed = [&](int stakes) { return spin.won >= std::int64_t(stakes) * spin.Stake(); };
  // A win that equals a bound belongs to the next size: with bounds 2, 5 and 12, a win of 5 stakes
  // passes two of them and is HUGE.
  return wanted == SIZES[std::ranges::count_if(spin.machine->sizes, isPassed)];
}

std::string DrawReel(const SlotSpin& spin, int reel, Random& random) {
  const std::string& ring = (spin.isFree ? spin.machine->freeRings : spin.machine->rings)[reel];
  // The ring is doubled so that a window can run over its end: on 13 symbols a start at 12 shows
  // places 12, 0 and 1.
  return (ring + ring).substr(random.Whole(int(ring.size())), spin.machine->rows);
}

SlotWindow DrawWindow(const SlotSpin& spin, Random& random) {
  SlotWindow window;
  for (int reel = 0; reel < 5; ++reel) window[reel] = DrawReel(spin, reel, random);
  // The game promises a hit then.
  while (spin.machine == &RUREZOZU && CountOf(window, 'X') >= 3 &&
         window[3].find_first_of("HPF") == std::string::npos)
    window[3] = DrawReel(spin, 3, random);
  return window;
}

// Missing words leave a reel empty, which fails the length check as well; words after the fifth
// are ignored.
SlotWindow ReadWindow(const SlotMachine& machine, const std::string& text) {
  SlotWindow window;
  std::istringstream words(text);
  for (std::string& reel : window) {
    words >> reel;
    if (std::ssize(reel) != machine.rows || reel.find_first_not_of(machine.symbols) != std::string::npos)
      throw std::invalid_argument(machine.name + " can't show " + text);
  }
  return window;
}

SlotSpin Draw(const SlotSpin& empty, const std::string& wanted, Random& random) {
  // A blank marks a written window. It is judged as it stands and skips the test below.
  if (Has(wanted, ' ')) return Judged(empty, ReadWindow(*empty.machine, wanted));
  for (int draw = 0; draw < MOST_DRAWS; ++draw) {
    SlotSpin spin = Judged(empty, DrawWindow(empty, random));
    // Free spins never draw a bonus game, not even when chance decides. An unknown word is never
    // brought and ends in the exception.
    if (!(spin.isFree && spin.bonusGame) && Brings(spin, wanted)) return spin;
  }
  throw std::invalid_argument("No spin brings " + wanted);
}

// The queue comes first, then the outcome for all other spins, then the tour; an empty answer
// means chance. The number moves on in any case, so a queued outcome on the third paid spin uses
// up the tour's entry for it.
std::string Wanted(Call& call, const std::map<int, std::string>& tour, int number) {
  RiggedSpins& rigged = call.casino.The<RiggedSpins>();
  if (const std::optional<std::string> wanted = TakeNext(rigged.next)) return *wanted;
  return rigged.otherwise.empty() && tour.contains(number) ? tour.at(number) : rigged.otherwise;
}

std::vector<std::vector<int>> Numbers(const SlotMachine& machine, const SlotWindow& window) {
  std::vector<std::vector<int>> reels;
  for (const std::string& reel : window) {
    std::vector<int>& numbers = reels.emplace_back();
    for (const char symbol : reel) numbers.push_back(int(machine.symbols.find(symbol)));
  }
  return reels;
}

Json State(Call& call, const SlotMachine& machine) {
  Stool& stool = call.player.State<Stools>().byMachine[machine.name];
  // A new player sees a window that wins nothing. It is stored, so asking again shows the same
  // one.
  if (stool.window.empty())
    stool.window = Numbers(machine, Draw({&machine, 1, false}, "Nothing", call.casino.random).window);
  Json names = Json::List(), bets = Json::List(), sizes = Json::List();
  for (const char symbol : machine.symbols) names.Add(NameOfSymbol(symbol));
  for (const int bet : LINE_BETS) bets.Add(bet);
  for (std::size_t i = 0; i < std::size(SIZES); ++i) {
    const int bound =
        i < machine.sizes.size() ? machine.sizes[i] * machine.Lines() * machine.Lines() : UNBOUNDED;
    sizes.Add(Json::Object({{"Level", SIZES[i]}, {"Max", bound}}));
  }
  Json answer = Json::Object({
      {"SymbolsAtIndexPosition", names},
      {"ValidPaylineWagers", bets},
      {"ReelsBySymbolIndex", ToJson(stool.window)},
      {"WinCelebrationThresholds", Json::Object({{"Entries", sizes}})},
      {"FreeSpinState", stool.batch.numRemainingFreeSpins ? Json::List({ToJson(stool.batch)}) : Json::List()},
      {"FreeSpinAccumulatorSymbols", stool.meter},
  });
  // Told after the machine's own keys, so an area can add to them or replace them.
  call.casino.The<SlotHooks>().telling.Tell(call, machine, answer);
  // Has to happen before Common is built, which carries the news.
  if (call.AsksForLostAnswer()) call.news = call.player.State<LastMove>().news;
  answer.Set("Common", call.Common());
  return answer;
}

/// Answers the line bet.
int TakeStake(Call& call, const SlotMachine& machine) {
  // The three numbers are the whole stake, the lines and the line bet, and must agree: 600, 30, 20
  // at Rurezozu. All lines have to be played.
  const auto wagers = As<std::vector<std::int64_t>>(call.body["CLP"]);
  if (wagers.size() != 3 || !std::ranges::count(LINE_BETS, wagers[2]) || wagers[1] != machine.Lines() ||
      wagers[0] != wagers[1] * wagers[2])
    throw Refusal(BAD_REQUEST, "The machine takes no such bet");
  if (call.player.credits < wagers[0]) throw Refusal(BAD_REQUEST, "There are not enough chips");
  call.Pay(Currency::Credits, -wagers[0], REASON);
  return int(wagers[2]);
}

void GiveFreeSpins(SlotSpin& spin, Stool& stool) {
  // The fifth symbol wins a package. A symbol goes to the meter only when the spin brings no
  // instant free spins, so a spin gives one package at most.
  if (spin.collectsSymbol && ++stool.meter == METER_SYMBOLS) spin.collectedFreeSpins = PACKAGE;
  spin.events.Set("AccumulatedSymbols", spin.collectsSymbol ? Json::List({1}) : Json::List());
  for (const auto& [key, count] : {std::pair{"FreeSpinsTriggeredInstant", spin.instantFreeSpins},
                                   {"FreeSpinsTriggeredFromAccumulated", spin.collectedFreeSpins}}) {
    const Json package = Json::Object({{"NumFreeSpins", count}, {"RequiredWager", spin.lineBet}});
    spin.events.Set(key, count ? Json::List({package}) : Json::List());
    if (!count) continue;
    // Any package empties the meter, an instant one too.
    stool.meter = 0;
    // Added to what is left, so a package won during free spins makes the batch longer.
    stool.batch.numRemainingFreeSpins += count;
    stool.batch.requiredWager = spin.lineBet;
    stool.batch.originalTotalFreeSpins.insert(stool.batch.originalTotalFreeSpins.begin(), count);
  }
}

Json Spin(Call& call, const SlotMachine& machine) {
  const SlotHooks& hooks = call.casino.The<SlotHooks>();
  Stool& stool = call.player.State<Stools>().byMachine[machine.name];
  Batch& batch = stool.batch;
  const bool isFree = call.body["SO"].Size() > 0;
  // Free spins have to be used up before a paid one, and a free one needs some left. The paid
  // branch below may thus clear the batch without losing spins.
  if (isFree != (batch.numRemainingFreeSpins > 0))
    throw Refusal(CONFLICT, isFree ? "There is no free spin left" : "The free spins come first");
  // Areas can refuse here, while neither chips nor counters have changed.
  hooks.spinning.Tell(call, machine);

  const int lineBet = isFree ? batch.requiredWager : TakeStake(call, machine);
  const std::string wanted = isFree ? Wanted(call, machine.freeTour, ++stool.freeSpins)
                                    : Wanted(call, machine.tour, ++stool.paidSpins);
  SlotSpin spin = Draw({&machine, lineBet, isFree}, wanted, call.casino.random);
  stool.window = Numbers(machine, spin.window);
  if (spin.won) call.Pay(Currency::Credits, spin.won, REASON);
  if (isFree) {
    --batch.numRemainingFreeSpins;
    batch.amountWonInBatchSoFar += spin.won;
  } else {
    // Clears the winnings and packages of the last batch. It has to come before GiveFreeSpins,
    // which would otherwise lose its new package.
    batch = {};
  }
  GiveFreeSpins(spin, stool);
  // Comes after GiveFreeSpins, because listeners ask WinsFreeSpins, which also counts those from
  // the meter.
  hooks.spun.Tell(call, spin);
  // Free spins end no round; a paid one reports its win less the stake.
  if (!isFree)
    call.EndRound({Round::Spin, machine.name, spin.Stake(), spin.won - spin.Stake(), EXPERIENCE, REASON});

  Json answer = std::move(spin.answer);
  answer.Set("ReelIndex", Json::List());
  answer.Set("ReelsBySymbolIndex", ToJson(stool.window));
  answer.Set("PLW", ToJson(spin.lineWins));
  answer.Set("ReelSpinEvents", Json::List({spin.events}));
  // Listed after the hooks, so that the pots include this spin, and before Common takes the news.
  call.news.events.Set("Jackpots", Jackpots(call));
  answer.Set("Common", call.Common());
  return answer;
}

}  // namespace

void AddSlotMove(Casino& casino, std::string path, std::function<Json(Call&)> play) {
  casino.Route("POST", std::move(path), [play](Call& call) {
    Json answer = play(call);
    // Reached only when the move succeeds: a refusal leaves the earlier news in place.
    call.player.State<LastMove>().news = call.news;
    return answer;
  });
}

void AddSlots(Casino& casino) {
  // The routes keep these pointers, so the machines have to outlive them, as constants at
  // namespace level do.
  for (const SlotMachine* machine : {&RUREZOZU, &RIZAZED}) {
    const std::string root = ToLower(machine->name) + "slots/";
    casino.Route("GET", root + "state", [machine](Call& call) { return State(call, *machine); });
    AddSlotMove(casino, root + "spin", [machine](Call& call) { return Spin(call, *machine); });
  }
}

}  // namespace Velmora::ServerSide
