/*
 * Keeps callbacks in a map under rising numbers, so that the map's order is the order of
 * registration. A trigger first gathers the numbers that stand under its name, then looks each one
 * up again right before its call, so callbacks may remove events while it runs.
 */
#include "game/events/EventController.h"

#include <fmt/format.h>

#include "game/framework/KQLog.h"

namespace Velmora {

int EventController::RegisterEvent(std::string_view name, EventDelegate call) {
  // With none left, numbering starts over: after 1, 2 and 3 are removed, the next is 1 again.
  if (registrations.empty()) lastId = 0;
  registrations[++lastId] = {std::string(name), std::move(call)};
  return lastId;
}

std::vector<int> EventController::GetRegisteredIDs(std::string_view name) const {
  std::vector<int> ids;
  for (const auto& [id, registration] : registrations) {
    if (registration.name == name) ids.push_back(id);
  }
  return ids;
}

const EventController::EventObject* EventController::GetEventObject(int id) const {
  const auto found = registrations.find(id);
  return found == registrations.end() ? nullptr : &found->second;
}

void EventController::ExecuteEvent(std::string_view name, const Arguments& arguments) {
  const std::vector<int> called = GetRegisteredIDs(name);
  if (called.empty())
    KQLog::LogError(fmt::format("Can't execute event with name: {} as it's not currently registered.", name));

  // Backwards through rising numbers: of 1 and 4, 4 is called first.
  for (auto id = called.rbegin(); id != called.rend(); ++id) {
    const EventObject* found = GetEventObject(*id);
    if (!found) continue;  // removed by one before
    // A copy, because the callback may remove its own entry while it runs.
    const EventDelegate call = found->call;
    // By number, not by `found`, which may no longer be valid after the call.
    if (!call(arguments)) registrations.erase(*id);
  }
}

void EventController::RemoveEvent(std::string_view name) {
  std::erase_if(registrations, [name](const auto& entry) { return entry.second.name == name; });
}

}  // namespace Velmora
