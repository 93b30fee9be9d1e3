// When the daily, the hourly and the video bonus are due, and what the daily one holds.
#include "testserver/Casino.h"
#include "testserver/areas/Levels.h"

namespace Velmora::ServerSide {
namespace {

// The waits before a new player's first bonuses. `Welcome` uses them unless the newcomer has his
// bonuses due at once.
constexpr int DAILY_MINUTES = 15, HOURLY_MINUTES = 5, VIDEO_MINUTES = 2;
constexpr int QUEST_SWINGS = 12, QUEST_LEAST_BET = 50;
// The chips in the three boxes on day one. From `RICHEST_DAY` on they grow no further.
constexpr int BOXES[] = {500, 1000, 1500}, RICHEST_DAY = 5;

struct BonusTimes {
  static constexpr const char* NAME = "BonusTimes";
  DateTime dailyDueAt, hourlyDueAt, videoDueAt;
  int day = 1;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, dailyDueAt, hourlyDueAt, videoDueAt, day); }
};

// With `hasBonusesDue` each wait shrinks to zero minutes, so all three bonuses are due at the
// moment of the call. The assignment replaces the whole state, and `day`, which isn't listed,
// starts again at 1.
void Welcome(Call& call, const Newcomer& newcomer) {
  const auto after = [&](int minutes) {
    return call.now + TimeSpan::FromMinutes(newcomer.hasBonusesDue ? 0 : minutes);
  };
  call.player.State<BonusTimes>() = {after(DAILY_MINUTES), after(HOURLY_MINUTES), after(VIDEO_MINUTES)};
}

// Builds the prize for either outcome of the quest, without paying anything. With the quest done,
// the rank chips grow by 100 a tier: tier 0 gets 100, tier 2 gets 300.
Json DailyPrize(Player& player, bool isQuestDone) {
  Json prize = Json::Object({{"BaseChipReward", 0},
                             {"ChipMultiplier", isQuestDone ? 2 : 1},
                             {"BaseRankChipReward", isQuestDone ? 100 * (VipTierOf(player) + 1) : 0},
                             {"LoyaltyReward", isQuestDone ? 100 : 0},
                             {"MinutesOfDoubleXP", isQuestDone ? 10 : 0}});
  // The day multiplies each box, up to five times: day 3 offers 1500, 3000 and 4500, day 5 and any
  // later one 2500, 5000 and 7500.
  for (const int chips : BOXES)
    prize.Slot("PotentialPrizeValues").Add(chips * std::min(player.State<BonusTimes>().day, RICHEST_DAY));
  return prize;
}

// Only reads the stored times. The daily prize goes out twice, as it is without the quest and as
// it would be with it.
void TellTimes(Call& call, Json& startUp) {
  const BonusTimes& times = call.player.State<BonusTimes>();
  const Json quest =
      Json::Object({{"Swings", QUEST_SWINGS}, {"MinimumBet", QUEST_LEAST_BET}, {"GoalProgress", 0}});
  startUp.Set("DailyBonus", Json::Object({{"Day", times.day},
                                          {"CurrentDailyBonusGoal", quest},
                                          {"NextDailyBonusAvailable", times.dailyDueAt.Iso()},
                                          {"NextDailyBonusReward", DailyPrize(call.player, false)},
                                          {"PotentialNextDailyBonusReward", DailyPrize(call.player, true)}}));
  startUp.Set("NextHourlyBonusWheelCollectAt", times.hourlyDueAt.Iso());
  startUp.Set("NextVideoBonusCollectAt", times.videoDueAt.Iso());
  startUp.Set("CanHaveVideoAd", true);
}

}  // namespace

void AddTimedBonuses(Casino& casino) {
  casino.welcome.Add(Welcome);
  casino.startUp.Add(TellTimes);
}

}  // namespace Velmora::ServerSide
