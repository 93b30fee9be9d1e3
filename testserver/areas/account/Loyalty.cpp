/*
 * Gives loyalty points for time and for wagers. A timer can be claimed when it is due, and wagers
 * fill coins, which fill a bar that pays when full. Both sources add to the same `earned` count,
 * so together they stop at the cap.
 */
#include "testserver/areas/account/Loyalty.h"

#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int TIMER_SECONDS = 60, TIMER_PAYS = 25;
constexpr int COIN_WAGERS = 500, BAR_COINS = 4, BAR_PAYS = 25;
constexpr int CAP = 300;
/// A balance that the game leaves as it has it.
constexpr int UNTOLD = -1;

// The fill values are fractions of one: 2 of 4 coins give 0.5, and so do 250 of 500 chips.
Json Accumulator(const Loyalty& state, bool coinWasFull = false, int barPaid = 0) {
  return Json::Object({{"BananaFillPercent", ToJson(Decimal(state.coins) / BAR_COINS)},
                       {"BananaLoyaltyFull", BAR_PAYS},
                       {"FishbowlFillPercent", ToJson(state.wagered / COIN_WAGERS)},
                       {"FishbowlLoyaltyFull", ToJson(Decimal(BAR_PAYS) / BAR_COINS)},
                       {"FishbowlRolledOver", coinWasFull},
                       {"LoyaltyAwarded", barPaid}});
}

void WindTimer(Call& call) {
  call.player.State<Loyalty>().timerDueAt = call.now + TimeSpan::FromSeconds(TIMER_SECONDS);
}

void TellMeters(Call& call, Json& common) {
  const Loyalty& state = call.player.State<Loyalty>();
  common.Set("LoyaltyAccumulator", Accumulator(state));
  common.Set("IsLoyaltyAvailable", state.earned < CAP);
  common.Set("IsLoyaltyCapBalanceAvailable", state.earned < CAP);
  common.Set("NextLoyaltyTimerCollect", state.timerDueAt.Iso());
}

void FillCoin(Call& call, const Round& round) {
  Loyalty& state = call.player.State<Loyalty>();
  // At the cap the meters stand still, and the round brings no event.
  if (state.earned >= CAP) return;
  state.wagered += round.wagered;
  // Whole coins are taken out and the rest stays: 450 and a wager of 700 make 1150, so 2 coins and
  // 150 left.
  const int newCoins = (state.wagered / COIN_WAGERS).Floor().ToInt();
  state.wagered -= Decimal(newCoins) * COIN_WAGERS;
  state.coins += newCoins;
  // Only full bars pay: 5 coins are one bar, 25 points, with one coin kept. With 290 earned, the
  // cap cuts that to 10, and the bar is used up all the same.
  const int paid = std::min(state.coins / BAR_COINS * BAR_PAYS, CAP - state.earned);
  state.coins %= BAR_COINS;
  state.earned += paid;
  if (paid) call.Pay(Currency::Loyalty, paid, round.reason);
  call.news.events.Set("LoyaltyAccumulator", Accumulator(state, newCoins > 0, paid));
}

/// The game claims at any moment, also while chips lie on the felt that only it has debited.
Json Claim(Call& call) {
  Loyalty& state = call.player.State<Loyalty>();
  // Too early is an ordinary answer with the time left, not a refusal.
  if (call.now < state.timerDueAt) {
    return Json::Object(
        {{"ClaimSuccess", false}, {"SecondsRemaining", (state.timerDueAt - call.now).TotalSeconds()}});
  }
  // At the cap the claim still succeeds, but with 0 points, and the timer is wound again.
  const int paid = std::clamp(CAP - state.earned, 0, TIMER_PAYS);
  state.earned += paid;
  call.player.loyalty += paid;
  // Wound before the common part is built, so that it tells the new due time.
  WindTimer(call);
  Json common = call.Common();
  common.Slot("Balances").Set("Credits", UNTOLD);
  common.Slot("Balances").Set("Experience", UNTOLD);
  return Json::Object({{"ClaimSuccess", true}, {"Amount", paid}, {"Common", std::move(common)}});
}

}  // namespace

void AddLoyalty(Casino& casino) {
  casino.Route("POST", "loyaltytimer/claimloyaltyversion2", Claim);
  casino.welcome.Add([](Call& call, const Newcomer&) { WindTimer(call); });
  casino.common.Add(TellMeters);
  casino.roundEnds.Add(FillCoin);
}

}  // namespace Velmora::ServerSide
