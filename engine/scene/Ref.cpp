/*
 * Hands out lives as places in a growing table, each with a turn that tells its successive tenants
 * apart. A freed place is used again with its turn two higher, so Refs to the earlier tenant no
 * longer match.
 */
#include "engine/scene/Ref.h"

#include <cstring>
#include <stdexcept>
#include <string>
#include <vector>

namespace Velmora {
namespace {

// Place 0 belongs to the Refs to nothing: its turn fits no life.
std::uint32_t firstTurns[] = {2};
std::uint32_t used = 1, room = 1;
std::vector<std::uint32_t> freeSlots;

}  // namespace

std::uint32_t* Lives::turns = firstTurns;

LifeId Lives::Begin() {
  if (!freeSlots.empty()) {
    const std::uint32_t slot = freeSlots.back();
    freeSlots.pop_back();
    return {slot, turns[slot]};
  }
  if (used == room) {
    const std::uint32_t wider = room < 1024 ? 1024 : room * 2;
    // The zeros matter: a place used for the first time starts at turn 0, the turn returned below.
    auto* moved = new std::uint32_t[wider]();
    std::memcpy(moved, turns, used * sizeof *turns);
    if (turns != firstTurns) delete[] turns;
    turns = moved;
    room = wider;
  }
  return {used++, 0};
}

void Lives::Die(LifeId life) {
  // A second Die must not count, or the turn would already read as gone.
  if (IsAlive(life)) ++turns[life.slot];
}

void Lives::End(LifeId life) {
  // Set from the life's own turn, not counted up, so it comes out right with or without a Die
  // before: 4 or 5 becomes 6.
  turns[life.slot] = life.turn + 2;
  freeSlots.push_back(life.slot);
}

void ThrowUsedAfterItsEnd(const char* what) {
  // The compiler's words for `operator->`: "T *Velmora::Ref<Velmora::Card>::operator->() const [T =
  // Velmora::Card]".
  std::string_view type(what);
  const std::size_t from = type.rfind("T = ");
  type = from == type.npos ? type : type.substr(from + 4, type.size() - from - 5);
  throw std::logic_error("A reference to " + std::string(type) +
                         " was used that is empty or whose target is gone");
}

}  // namespace Velmora
