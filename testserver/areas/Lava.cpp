/*
 * Hooks into what the slot machines tell and, while the player's switch is on, names another game
 * to launch.
 */
#include "testserver/areas/Lava.h"

#include "testserver/areas/Slots.h"

namespace Velmora::ServerSide {

void AddLava(Casino& casino) {
  casino.The<SlotHooks>().telling.Add([](Call& call, const SlotMachine& machine, Json& answer) {
    if (machine.name == "Rizazed" && call.player.State<Lava>().isOn)
      answer.Set("GameToLaunch", "Rizazed_TwoBonus");
  });
}

}  // namespace Velmora::ServerSide
