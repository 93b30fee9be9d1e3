// Chips for a rating, once. That there was one, the server takes on trust.
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int RATING_CHIPS = 500;

struct RatingBonus {  // kept with the player
  static constexpr const char* NAME = "RatingBonus";
  bool isPaid = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, isPaid); }
};

Json Collect(Call& call) {
  bool& isPaid = call.player.State<RatingBonus>().isPaid;
  // Whoever asks again has not heard the answer.
  if (!std::exchange(isPaid, true)) call.Pay(Currency::Credits, RATING_CHIPS, "RatingBonus");
  return call.Balances();
}

}  // namespace

void AddRatingBonus(Casino& casino) { casino.Route("POST", "bonus/rating", Collect); }

}  // namespace Velmora::ServerSide
