// The hourly bonus, which here comes every few minutes: the spin decides, the claim pays.
#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora::ServerSide {
namespace {

constexpr int PAUSE_MINUTES = 5;
constexpr int WEDGES[] = {250, 500, 1000}, CHIPS_FOR_TIER = 100;

struct HourlyBonus {
  static constexpr const char* NAME = "HourlyBonus";
  /// It stays due until the spin is claimed; then the time that the spin has told holds.
  DateTime dueAt, toldAt;
  // Zero means that there is no spin to claim. It can serve as the sign for that because even the
  // smallest wedge is above zero.
  int unclaimed = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, dueAt, toldAt, unclaimed); }
};

Json Spin(Call& call) {
  HourlyBonus& bonus = call.player.State<HourlyBonus>();
  if (call.now + CLOCK_GRACE < bonus.dueAt) throw Refusal(BAD_REQUEST, "The hourly bonus isn't due");
  const bool isRepeated = bonus.unclaimed > 0;
  // Until it is claimed, a spin asked for again brings the same amount, so spinning on for a
  // better wedge is no use. For tier 2, the middle wedge makes 500 + 200 = 700.
  if (!isRepeated) {
    bonus.unclaimed =
        WEDGES[call.casino.random.Whole(std::size(WEDGES))] + CHIPS_FOR_TIER * VipTierOf(call.player);
  }
  // Told anew with each spin, a repeated one too, while dueAt stays as it was.
  bonus.toldAt = call.now + TimeSpan::FromMinutes(PAUSE_MINUTES);
  const Json result = Json::Object({{"SpinResultType", "Credits"},
                                    {"SpinResultsValue", bonus.unclaimed},
                                    {"TotalBonus", bonus.unclaimed}});
  return Json::Object({{"BonusWheelResult", result},
                       {"IsPreviousResult", isRepeated},
                       {"NextBonusWheelAt", bonus.toldAt.Iso()}});
}

Json Claim(Call& call) {
  HourlyBonus& bonus = call.player.State<HourlyBonus>();
  // A second claim pays nothing, but still gets the usual answer.
  if (bonus.unclaimed > 0) {
    call.Pay(Currency::Credits, std::exchange(bonus.unclaimed, 0), "HourlyBonus");
    // The pause runs from the last spin and not from the claim: spun at 12:00 and claimed at
    // 12:04, it is due at 12:05.
    bonus.dueAt = bonus.toldAt;
  }
  return call.Common();
}

}  // namespace

void AddHourlyBonus(Casino& casino) {
  casino.Route("POST", "hourlybonuswheel/spin", Spin);
  casino.Route("POST", "hourlybonuswheel/claim", Claim);
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<HourlyBonus>().dueAt =
        call.now + TimeSpan::FromMinutes(newcomer.hasBonusesDue ? 0 : PAUSE_MINUTES);
  });
  casino.startUp.Add([](Call& call, Json& startUp) {
    startUp.Set("NextHourlyBonusWheelCollectAt", call.player.State<HourlyBonus>().dueAt.Iso());
  });
}

}  // namespace Velmora::ServerSide
