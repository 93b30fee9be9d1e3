// The jackpots of the slot machines.
#include "testserver/areas/Jackpots.h"

namespace Velmora::ServerSide {
namespace {

constexpr struct {
  const char* machine;
  int start, minLineBet;
} MACHINES[] = {{"Rurezozu", 15'000, 20}, {"Rizazed", 500'000, 500}};

struct SlotPots {
  static constexpr const char* NAME = "SlotPots";
  std::map<std::string, Pot> byMachine;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byMachine); }
};

void ListPots(Call& call, Json& list) {
  auto& pots = call.player.State<SlotPots>().byMachine;
  for (const auto& [machine, start, minLineBet] : MACHINES) {
    // The first listing makes the player's pot, with winners in its past. Later ones find it in
    // the map and leave it alone, so a changed `start` in MACHINES doesn't reach a pot that
    // exists.
    const Pot& pot = pots.try_emplace(machine, Pot::StartingAt(start)).first->second;
    // The bet is set on the entry just added, beside what the pot tells of itself.
    list.Add(pot.Entry(machine)).Set("MinLineBet", minLineBet);
  }
}

}  // namespace

void AddSlotPots(Casino& casino) { casino.The<JackpotGames>().Add(ListPots); }

}  // namespace Velmora::ServerSide
