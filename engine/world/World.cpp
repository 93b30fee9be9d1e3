/*
 * Keeps one value per type and plays the phases of a frame. A type's index is the same in every
 * World and leads to its slot, while `order` remembers the order of making for the destructor to
 * walk backwards. A new World becomes the current one and hands back to the one before it when it
 * ends, so Worlds must be nested.
 */
#include "engine/world/World.h"

#include <utility>

#include "engine/value/DateTime.h"
#include "engine/world/Log.h"

namespace Velmora {

World* World::current = nullptr;

World::World()
    : deviceClock([] { return DateTime::MachineNow().Ticks(); }),
      outer(current),
      phases(static_cast<std::size_t>(Phase::Ending) + 1) {
  clock.deviceTicks = deviceClock();
  current = this;
}

void World::Close() {
  if (std::exchange(closed, true)) return;
  Run(Phase::Ending);
}

World::~World() {
  Close();
  ended = true;
  while (!order.empty()) {
    const std::size_t index = order.back();
    order.pop_back();
    const std::function<void()> end = std::move(slots[index].end);
    end();
    // Emptied only after `end`, so that a destructor can still find its own value and those made
    // before it.
    slots[index] = {};
  }
  current = outer;
}

World& World::Get() {
  if (!current) throw std::logic_error("No World is running");
  return *current;
}

std::size_t World::NextIndex() {
  static std::size_t next = 0;
  return next++;
}

void World::Put(std::size_t index, void* value, std::function<void()> end) {
  if (ended) throw std::logic_error("The World is ending; nothing new can come into it");
  if (index >= slots.size()) slots.resize(index + 1);
  if (slots[index].value) throw std::logic_error("The World has one already");
  slots[index] = {value, std::move(end)};
  order.push_back(index);
}

void World::At(Phase phase, std::function<void()> work) {
  // A deque that grows at its end leaves its elements in place, so a running function may add to
  // its own phase.
  phases[static_cast<std::size_t>(phase)].push_back(std::move(work));
}

void World::Run(Phase phase) {
  // By index: work may add more to its own phase.
  auto& works = phases[static_cast<std::size_t>(phase)];
  for (std::size_t i = 0; i < works.size(); ++i) {
    try {
      works[i]();
    } catch (...) {
      LogCaught("A part of the frame broke off");
    }
  }
}

void World::Frame(float seconds) {
  ++clock.frame;
  clock.deviceTicks = deviceClock();
  clock.realStep = seconds;
  clock.realTime += seconds;
  // At scale 0.5, a frame of 0.02 s moves realTime by 0.02 and gameTime by 0.01.
  clock.gameStep = seconds * clock.scale;
  clock.gameTime += clock.gameStep;
  for (int phase = 0; phase < static_cast<int>(Phase::Ending); ++phase) Run(static_cast<Phase>(phase));
}

DateTime UtcNow() { return DateTime(World::Get().clock.deviceTicks, DateTime::Zone::Utc); }

}  // namespace Velmora
