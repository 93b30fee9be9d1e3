// The coupon LAVA switches between the two pages of Rizazed.
#include "testserver/areas/bonuses/Coupons.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora::ServerSide {
namespace {

// Flips a stored flag of the player each time the coupon is redeemed. While it is set, the state
// answer of Rizazed also names Rizazed_TwoBonus as the game to launch; with the flag off that key
// is left out.
struct Lava {
  static constexpr const char* NAME = "Lava";
  bool isOn = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, isOn); }
};

void Switch(Call& call) {
  bool& isOn = call.player.State<Lava>().isOn;
  isOn = !isOn;
}

}  // namespace

void AddLava(Casino& casino) {
  casino.The<Coupons>().byCode["LAVA"] = {.amount = 100, .isRepeatable = true, .redeemed = Switch};
  casino.The<SlotHooks>().telling.Add([](Call& call, const SlotMachine& machine, Json& answer) {
    if (machine.name == "Rizazed" && call.player.State<Lava>().isOn)
      answer.Set("GameToLaunch", "Rizazed_TwoBonus");
  });
}

}  // namespace Velmora::ServerSide
