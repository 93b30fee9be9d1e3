// Splits and good doubles fill a meter, and the full meter pays.
#include "testserver/areas/account/Levels.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

// Raises a meter by 25 for each split or good double of a player who has unlocked the feature; the
// fourth pays 500 chips and starts it again from 0. Answers also mark which allowed moves would
// count now, by the same test, IsBold.
constexpr int STEP = 25, FULL = 100, FULL_PAYS = 500;

struct BoldMeter {
  static constexpr const char* NAME = "BoldMeter";
  int level = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, level); }
};

bool IsBold(Move move, const Hand& hand) {
  return move == Split || (move == DoubleDown && hand.HighValue() >= 9 && hand.HighValue() <= 11);
}

Json Event(Call& call, const char* result) {
  return Json::Object({{"BoldMeterLevel", call.player.State<BoldMeter>().level}, {"Result", result}});
}

/// The game is never told of the full meter: the fall to 0 is its signal.
void FillMeter(Call& call, const TableStep& step) {
  if (!IsUnlocked(call.player, "BoldPlay") || !step.hand || !IsBold(step.move, *step.hand)) return;
  int& level = call.player.State<BoldMeter>().level;
  // Wraps to exactly 0 only because STEP divides FULL: 75 + 25 leaves 0, which means payment.
  level = (level + STEP) % FULL;
  if (level == 0) call.Pay(Currency::Credits, FULL_PAYS, "BoldPlayBonus");
  call.news.events.Set("BoldPlayEvent", Event(call, level == 0 ? "Payout" : "BoldPlay"));
}

void TellBoldMoves(Call& call, const Table&, const Swing& swing, Json& answer) {
  if (!IsUnlocked(call.player, "BoldPlay")) return;
  for (const auto& [move, name] : {std::pair(Split, "Split"), std::pair(DoubleDown, "DoubleDown")}) {
    // The mask is tested first, for the active hand is read through a pointer that needs a hand in
    // play.
    if (swing.AllowedMoves() & move && IsBold(move, *swing.ActiveHand()))
      answer.Slot("Common").Slot("BoldMoves").Set(name, name);
  }
}

void TellMeter(Call& call, const Table&, Json& answer) {
  // An event already in the answer stays, so the plain level never hides a payout.
  if (IsUnlocked(call.player, "BoldPlay") && !answer["Common"]["BoldPlayEvent"].HasValue())
    answer.Slot("Common").Set("BoldPlayEvent", Event(call, "BalanceInquiry"));
}

}  // namespace

void AddBoldPlay(Casino& casino) {
  TableHooks& tables = casino.The<TableHooks>();
  tables.played.Add(FillMeter);
  tables.answering.Add(TellBoldMoves);
  tables.recovering.Add(TellMeter);
}

}  // namespace Velmora::ServerSide
