/*
 * Averages a drag's speed over its latest frames.
 */
#include "game/ui/scrolling/FlingSpeed.h"

namespace Velmora {
namespace {

constexpr float MEASURED_SECONDS = 0.04f;

}  // namespace

void FlingSpeed::Add(Vector2 way, float seconds) {
  steps.push_back({way, seconds});
  float measured = 0;
  for (const Step& step : steps) measured += step.seconds;
  // Drops the oldest step while the rest still cover the measured time. At 60 frames a second
  // three steps stay, as two last just 0.033 seconds.
  while (measured - steps.front().seconds >= MEASURED_SECONDS) {
    measured -= steps.front().seconds;
    steps.pop_front();
  }
}

Vector2 FlingSpeed::Get() const {
  Vector2 way;
  float seconds = 0;
  for (const Step& step : steps) way = way + step.way, seconds += step.seconds;
  return seconds > 0 ? way / seconds : Vector2();
}

}  // namespace Velmora
