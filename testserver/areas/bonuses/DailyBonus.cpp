/*
 * Runs the daily boxes in a cycle: swings with a large enough bet fill a quest, a pick chooses a
 * box, and the final result or the upgrade pays it and starts the next day. The player's
 * DailyBoxes hold the whole state, and Prize works out from them both what is shown and what is
 * paid. A pick has to come before either ending. An ending that is repeated finds no pick any more
 * and is answered with the prize paid last.
 */
#include "testserver/areas/bonuses/DailyBonus.h"

#include "testserver/Casino.h"
#include "testserver/areas/account/DoubleExperience.h"
#include "testserver/areas/account/Levels.h"
#include "testserver/areas/account/Loyalty.h"

namespace Velmora::ServerSide {
namespace {

constexpr int PAUSE_MINUTES = 15, QUEST_LEAST_BET = 50;
/// Times the day, up to the richest.
constexpr int BOXES[] = {500, 1000, 1500}, BOX_COUNT = std::size(BOXES), RICHEST_DAY = 5;

struct Extras {
  int multiplier, chipsForTier, loyalty, doubleMinutes;
};
constexpr Extras WITHOUT_QUEST{1, 0, 0, 0}, WITH_QUEST{2, 100, 100, 10};

bool IsQuestDone(const DailyBoxes& boxes) { return boxes.swings >= DailyBoxes::QUEST_SWINGS; }

/// The pick shows only in the prize that is in play.
Json Prize(Player& player, bool withQuest, bool isUpgraded = false) {
  const DailyBoxes& boxes = player.State<DailyBoxes>();
  const Extras& extras = withQuest ? WITH_QUEST : WITHOUT_QUEST;
  // Both factors are capped: day 7 counts as day 5, and one level above the richest box is still
  // the richest. On day 3 the boxes hold 1500, 3000 and 4500.
  const auto chipsIn = [&](int level) {
    return BOXES[std::min(level, BOX_COUNT - 1)] * std::min(boxes.day, RICHEST_DAY);
  };
  // The lowest tier, 0, gets 100 with the quest and tier 2 gets 300; without the quest it is 0 for
  // everybody.
  const int rank = extras.chipsForTier * (VipTierOf(player) + 1);
  Json prize = Json::Object({{"BaseChipReward", 0},
                             {"ChipMultiplier", extras.multiplier},
                             {"BaseRankChipReward", rank},
                             {"LoyaltyReward", extras.loyalty},
                             {"MinutesOfDoubleXP", extras.doubleMinutes}});
  for (int level = 0; level < BOX_COUNT; ++level) prize.Slot("PotentialPrizeValues").Add(chipsIn(level));
  if (!boxes.picked || withQuest != IsQuestDone(boxes)) return prize;

  const int level = *boxes.picked;
  prize.Set("PrizeLevel", level);
  prize.Set("BaseChipReward", chipsIn(level));
  prize.Set("UpgradeBaseChipAmount", chipsIn(level + 1));
  prize.Set("PrizeWasUpgraded", isUpgraded);
  // An upgrade moves up one box before multiplying. On day 3 with the quest done, tier 0 and the
  // middle box, that is 2 * (3000 + 100) = 6200, or upgraded 2 * (4500 + 100) = 9200.
  prize.Set("GrandTotalChipReward", extras.multiplier * (chipsIn(level + isUpgraded) + rank));
  return prize;
}

Json Today(Player& player) {
  const DailyBoxes& boxes = player.State<DailyBoxes>();
  const Json quest = Json::Object({{"Swings", DailyBoxes::QUEST_SWINGS},
                                   {"MinimumBet", QUEST_LEAST_BET},
                                   {"GoalProgress", boxes.swings}});
  return Json::Object({{"Day", boxes.day},
                       {"CurrentDailyBonusGoal", quest},
                       {"NextDailyBonusAvailable", boxes.dueAt.Iso()},
                       {"NextDailyBonusReward", Prize(player, false)},
                       {"PotentialNextDailyBonusReward", Prize(player, true)}});
}

void CountSwing(Call& call, const Round& round) {
  DailyBoxes& boxes = call.player.State<DailyBoxes>();
  if (round.kind != Round::Swing || round.wagered < QUEST_LEAST_BET) return;
  // A swing after the pick could otherwise finish the quest and change the prize between the pick
  // and its payment.
  if (boxes.picked || IsQuestDone(boxes)) return;
  ++boxes.swings;
  call.news.events.Set(
      "DBProgress", Json::Object({{"GoalProgress", boxes.swings}, {"ProgressComplete", IsQuestDone(boxes)}}));
}

Json Pick(Call& call) {
  DailyBoxes& boxes = call.player.State<DailyBoxes>();
  if (call.now + CLOCK_GRACE < boxes.dueAt) throw Refusal(BAD_REQUEST, "The daily bonus isn't due");
  // A repeated pick keeps the first box; dueAt only moves on with the payment, so it isn't refused
  // either.
  if (!boxes.picked) {
    // The rigged level is taken out, so it holds for one pick. The random number is drawn even
    // then, as value_or evaluates its argument in any case.
    boxes.picked =
        std::exchange(call.casino.The<RiggedBox>().level, {}).value_or(call.casino.random.Whole(BOX_COUNT));
  }
  return Prize(call.player, IsQuestDone(boxes));
}

void Pay(Call& call, bool isUpgraded) {
  DailyBoxes& boxes = call.player.State<DailyBoxes>();
  // Worked out before the boxes are reset below, since it depends on the day, the swings and the
  // pick.
  const Json prize = Prize(call.player, IsQuestDone(boxes), isUpgraded);
  call.Pay(Currency::Credits, As<Decimal>(prize["GrandTotalChipReward"]), "DailyBonus");
  if (IsQuestDone(boxes)) {
    call.Pay(Currency::Loyalty, WITH_QUEST.loyalty, "DailyBonus");
    call.player.State<DoubleExperience>().until = call.now + TimeSpan::FromMinutes(WITH_QUEST.doubleMinutes);
  }
  call.player.State<Loyalty>().earned = 0;
  // The members not named fall back to their defaults: no swings and no pick.
  boxes = {.dueAt = call.now + TimeSpan::FromMinutes(PAUSE_MINUTES), .day = boxes.day + 1, .lastPaid = prize};
}

Json Finish(Call& call, bool isUpgraded) {
  const DailyBoxes& boxes = call.player.State<DailyBoxes>();
  if (boxes.picked) Pay(call, isUpgraded);
  if (!boxes.lastPaid.HasValue()) throw Refusal(BAD_REQUEST, "No box has been picked");
  // After Pay, so it describes the next day, with its new due time.
  Json tomorrow = Today(call.player);
  tomorrow.Set("LastDailyBonusReward", boxes.lastPaid);
  tomorrow.Set("Common", call.Common());
  return tomorrow;
}

}  // namespace

void AddDailyBonus(Casino& casino) {
  casino.Route("POST", "dailybonus/collect", Pick);
  casino.Route("POST", "dailybonus/finalresult", [](Call& call) { return Finish(call, false); });
  casino.Route("POST", "dailybonus/upgrade", [](Call& call) { return Finish(call, true); });
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<DailyBoxes>().dueAt =
        call.now + TimeSpan::FromMinutes(newcomer.hasBonusesDue ? 0 : PAUSE_MINUTES);
  });
  casino.startUp.Add([](Call& call, Json& startUp) { startUp.Set("DailyBonus", Today(call.player)); });
  casino.roundEnded.Add(CountSwing);
}

}  // namespace Velmora::ServerSide
