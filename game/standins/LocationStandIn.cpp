/*
 * Asks for permission with a sheet and imitates the search for a position by comparing clock
 * times, without a task.
 */
#include "game/standins/LocationStandIn.h"

#include "engine/world/World.h"
#include "game/standins/StandInSheet.h"

namespace Velmora {

constexpr double SEARCH_SECONDS = 1;

void LocationStandIn::RequestPermission(std::function<void(Permission)> answer) {
  // Once decided, the answer is given at once and no sheet opens.
  if (decision) return answer(*decision);
  StandInSheet::Show("Location", "May the game know roughly where you are?",
                     {{"Allow", [=, this] { answer(decision.emplace(Permission::Granted)); }},
                      {"Deny", [=, this] { answer(decision.emplace(Permission::Denied)); }}});
}

void LocationStandIn::Start(float, float) { startTime = RealTime(); }

LocationService::Status LocationStandIn::GetStatus() const {
  if (!startTime) return Status::Stopped;
  // Started at 20.0 s, it is Initializing at 20.5 s and Running from 21.0 s.
  return RealTime() - *startTime < SEARCH_SECONDS ? Status::Initializing : Status::Running;
}

}  // namespace Velmora
