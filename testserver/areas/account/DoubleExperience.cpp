/*
 * Doubles the experience of rounds until a stored time, which the answers tell while it lies
 * ahead. When a player reaches a level that divides by ten, the time left is paid out as chips and
 * the doubling ends.
 */
#include "testserver/areas/account/DoubleExperience.h"

#include <cmath>

#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora::ServerSide {
namespace {

/// Every so many levels, what is left of it is turned into chips.
constexpr int CONVERTING_LEVELS = 10, CHIPS_FOR_MINUTE = 100;

DateTime& End(Call& call) { return call.player.State<DoubleExperience>().until; }
bool IsDoubled(Call& call) { return call.now < End(call); }

void Convert(Call& call) {
  if (!IsDoubled(call) || call.player.level % CONVERTING_LEVELS != 0) return;
  // A minute begun counts in full: 90 seconds left make 2 minutes, so 200 chips.
  const int minutesBegun = int(std::ceil((End(call) - call.now).TotalSeconds() / 60));
  call.Pay(Currency::Credits, CHIPS_FOR_MINUTE * minutesBegun, "DoubleXpConversionBonus");
  // `IsDoubled` needs a later end, so this stops it at once.
  End(call) = call.now;
}

}  // namespace

void AddDoubleExperience(Casino& casino) {
  casino.roundEnds.Add([](Call& call, Round& round) {
    if (IsDoubled(call)) round.experience *= 2;
  });
  casino.common.Add([](Call& call, Json& common) {
    if (IsDoubled(call)) common.Set("XPBonusUntil", End(call).Iso());
  });
  casino.The<LevelHooks>().reached.Add(Convert);
}

}  // namespace Velmora::ServerSide
