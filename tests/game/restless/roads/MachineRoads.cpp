/*
 * Lists the roads that lead to slot machines and video poker. Where spins, deals or the rigging in
 * prepare fix what comes up, the balance at the end can be given to the chip. Changing one of
 * these therefore means working out the chips of that road again.
 */
#include "engine/storage/KeyValueStore.h"
#include "game/slots/betting/Popsicle.h"
#include "tests/game/restless/Walker.h"
#include "testserver/areas/VideoPoker.h"
#include "testserver/areas/slots/SlotPots.h"

namespace Velmora {
namespace {

/// Pays nothing; the others bring free spins or a bonus game.
constexpr const char* DUD = "D12 D34 DAB 4B1 23C";

}  // namespace

// The bar in spins parts one spin from the next: FreeSpins and JungleNight list six each. Poker
// fixes both halves of its hand, the five cards of the deal in deals, without a pair, and the hand
// after the draw in prepare, with three kings.
std::vector<Road> MachineRoads() {
  return {
      {.name = "Spin", .place = "Rurezozu", .buttons = "SpinButton", .chips = 4900, .spins = DUD},
      {.name = "SlotsByTheirCards", .buttons = "SpinButton|Rurezozu|NavSlots", .chips = 4900, .spins = DUD},
      {.name = "FreeSpins",
       .place = "Rurezozu",
       .buttons = "SpinButton",
       .chips = 4950,
       .spins = "1A2 3X4 C1X 2F3 4B1|Nothing|Nothing|Nothing|Nothing|D12 D34 DAB 4B1 23C"},
      {.name = "HiLo",
       .place = "Rurezozu",
       .buttons = "Higher/Button|SpinButton",
       .chips = 6950,
       .spins = "123 AXB CXD 1H2 341"},
      {.name = "MatchTwo",
       .place = "Rurezozu",
       .buttons = "Card0|Card1|SpinButton",
       .chips = 6350,
       .spins = "123 AXB CXD 1P2 341"},
      {.name = "SlotJackpot",
       .place = "Rurezozu",
       .buttons = "COLLECT|Later|SpinButton",
       .chips = 19406,
       .prepare =
           [](Walker& walker) {
             // The bet comes from the store, as no button of this road chooses one.
             The<KeyValueStore>().SetInteger(Popsicle::LASTBETKEY, 2);
             // One set of marks is given, for one spin. SpinButton stands last among the buttons,
             // so whatever the win brings up is answered first.
             walker.OnServer<ServerSide::RiggedMarks>().next = {"11111"};
           }},
      {.name = "AutoSpin",
       .place = "Rurezozu",
       .buttons = "LowFundsDialogV2/CloseButton|FreeChipDialog/CloseButton|NP-autoSpinButton|Popsicle/Grip",
       .chips = 149,
       .player = {.level = 30, .chips = 449}},
      {.name = "SpinToALevel",
       .place = "Rurezozu",
       .buttons = "COLLECT|SpinButton",
       .chips = 6250,
       .points = 70,
       .player = {.level = 13, .levelsUp = true},
       .prepare = [](Walker& walker) { walker.ComeNearLevel(14); }},
      {.name = "JungleNight",
       .place = "Rizazed",
       .buttons = "SpinButton",
       .chips = 5175,
       .spins = "1X2A 3B4C 5X6D 1A2B 3CX4|Nothing|Nothing|Nothing|Nothing|A123 A456 ABCD 1234 5656"},
      {.name = "Poker",
       .place = "VideoPoker",
       .buttons = "Deal",
       .chips = 5020,
       .deals = "AS 4D 7H 8C 9D",
       .prepare =
           [](Walker& walker) { walker.OnServer<ServerSide::RiggedDraws>().hands = {"KS KD KH 2C 3D"}; }},
  };
}

}  // namespace Velmora
