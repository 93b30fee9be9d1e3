// A gift for who loses one swing after the other, and has few chips left.
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int LOSSES = 3, FEW_CHIPS = 1000, GIFT = 300;

struct BadRun {
  static constexpr const char* NAME = "BadRun";
  int losses = 0;
  bool isIgnored = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, losses, isIgnored); }
};

void Console(Call& call, const Round& round) {
  if (round.kind != Round::Swing || call.player.State<BadRun>().isIgnored) return;
  int& losses = call.player.State<BadRun>().losses;
  // A swing that ends even breaks the run as a win does. At three the count holds, so a gift put
  // off by a bonus game comes with a later swing, even a won one.
  if (losses < LOSSES) losses = round.won < 0 ? losses + 1 : 0;
  if (losses < LOSSES || call.OffersBonusGame()) return;
  // The run is used up even if he has too many chips for the gift.
  losses = 0;
  if (call.player.credits < FEW_CHIPS) call.Pay(Currency::Credits, GIFT, "LadyLuckBonus");
}

}  // namespace

void AddLadyLuck(Casino& casino) {
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<BadRun>().isIgnored = !newcomer.meetsLadyLuck;
  });
  casino.roundEnded.Add(Console);
}

}  // namespace Velmora::ServerSide
