#include "testserver/Player.h"

#include "engine/value/ModelTable.h"

namespace Velmora::ServerSide {
namespace {

constexpr int FINAL_LEVEL = 60;
constexpr int LEVELS_IN_TIER = 10;
constexpr const char* TIERS[] = {"Novice", "Bronze", "Silver", "Gold", "Platinum", "Diamond", "Noire"};
/// A level pays so many chips and points for its number.
constexpr int CHIPS_FOR_LEVEL = 100, LOYALTY_FOR_LEVEL = 5;

constexpr int NOT_YET = 1000;  // no server operations for it
constexpr int SIDE_SEATS = 3;
constexpr struct {
  const char* name;
  int level;
} UNLOCKS[] = {
    {"SeatRight", SIDE_SEATS}, {"AutoRebet", 4},      {"Strip", NOT_YET},
    {"Collectibles", NOT_YET}, {"BoldPlay", NOT_YET},
};
constexpr const char* GAMES[] = {"SingleDeck"};  // open from the start

/// So much play fills the coin; each coin fills a part of the bar, and the full bar pays.
constexpr Decimal COIN_FULL = 500, BAR_PART = 0.1_dec;
constexpr int BAR_PAYS = 25;

constexpr int GAME_PLAY = Payment::GamePlay, LEVEL_UP = 12;  // why a balance has changed

Decimal BeginOf(int level) { return 250 * level * (level - 1); }

}  // namespace

void Player::News::Describe(ModelTable& table) {
  MODEL_FIELDS(table, deltas, coinWasFull, levelIsNew, barPaid);
}
void Player::Table::Describe(ModelTable& table) { MODEL_FIELDS(table, swing, news); }

void Player::Describe(ModelTable& table) {
  MODEL_FIELDS(table, credits, experience, loyalty, coin, bar, termsAccepted, tables);
  MODEL_LOCAL(table, news);
}

int Player::FinalLevel() { return FINAL_LEVEL; }

int Player::Level() const {
  int level = 1;
  while (level < FINAL_LEVEL && experience >= BeginOf(level + 1)) ++level;
  return level;
}

bool Player::SideSeatsAreOpen() const { return Level() >= SIDE_SEATS; }

Json Player::LevelInfo() const {
  const int level = Level(), tier = level / LEVELS_IN_TIER;
  const bool isLast = level == FINAL_LEVEL;
  return Json::Object({
      {"Level", level},
      {"ExperienceBegin", ToJson(BeginOf(level))},
      {"ExperienceEnd", ToJson(BeginOf(level + 1))},
      {"CreditsAwardedForCompletion", CHIPS_FOR_LEVEL * (level + 1)},
      {"LoyaltyAwardedForCompletion", LOYALTY_FOR_LEVEL * (level + 1)},
      {"CreditsAwardedForVideoBonus", 0},
      {"LoyaltyAwardedForVideoBonus", 0},
      {"VipTier", tier},
      {"VipColor", TIERS[tier]},
      {"LevelUpTeaser", Json::Object({{"Level", isLast ? 0 : level + 1},
                                      {"AdvertisedChipAward", isLast ? 0 : CHIPS_FOR_LEVEL * (level + 1)}})},
  });
}

void Player::Change(Currency currency, Decimal amount, int reason, Json hand) {
  Decimal* const balances[] = {nullptr, &credits, &experience, &loyalty};
  *balances[int(currency)] += amount;
  Json& delta = news.deltas.Add(
      Json::Object({{"Amount", ToJson(amount)}, {"CurrencyType", int(currency)}, {"Reason", reason}}));
  if (hand.HasValue()) delta.Set("AssociatedHand", std::move(hand));
}

void Player::Add(const Payment& payment) {
  Change(Currency::Credits, payment.amount, payment.reason,
         Json::Object({{"HandId", payment.hand}, {"SeatId", payment.seat}}));
}

void Player::Reward(Decimal wagered) {
  const int before = Level();
  Change(Currency::Experience, wagered, GAME_PLAY);
  for (int level = before + 1; level <= Level(); ++level) {
    news.levelIsNew = true;
    Change(Currency::Credits, CHIPS_FOR_LEVEL * level, LEVEL_UP);
    Change(Currency::Loyalty, LOYALTY_FOR_LEVEL * level, LEVEL_UP);
  }

  coin += wagered / COIN_FULL;
  const Decimal coins = coin.Floor();
  coin -= coins;
  news.coinWasFull = coins > 0;
  bar += coins * BAR_PART;
  news.barPaid = bar.Floor() * BAR_PAYS;
  bar -= bar.Floor();
  if (news.barPaid > 0) Change(Currency::Loyalty, news.barPaid, GAME_PLAY);
}

Json Player::Balances() const {
  return Json::Object({{"Credits", ToJson(credits)},
                       {"Experience", ToJson(experience)},
                       {"Loyalty", ToJson(loyalty)},
                       {"Deltas", news.deltas}});
}

Json Player::Common() const {
  Json unlocks = Json::Object();
  for (const auto& [name, level] : UNLOCKS) unlocks.Set(name, Level() >= level);
  Json& games = unlocks.Slot("Games");
  for (const char* game : GAMES) games.Add(game);

  Json common =
      Json::Object({{"Balances", Balances()},
                    {"Unlocks", std::move(unlocks)},
                    {"IsLoyaltyAvailable", true},
                    {"LoyaltyAccumulator", Json::Object({{"BananaFillPercent", ToJson(bar)},
                                                         {"BananaLoyaltyFull", BAR_PAYS},
                                                         {"FishbowlFillPercent", ToJson(coin)},
                                                         {"FishbowlLoyaltyFull", ToJson(BAR_PAYS * BAR_PART)},
                                                         {"FishbowlRolledOver", news.coinWasFull},
                                                         {"LoyaltyAwarded", news.barPaid.ToInt()}})}});
  if (news.levelIsNew) common.Set("LevelUpEvent", LevelInfo());
  return common;
}

Json Player::Unlockables() {
  Json levels = Json::Object(), games = Json::List(), gameLevels = Json::List();
  for (const auto& [name, level] : UNLOCKS) levels.Set(name, level);
  for (const char* game : GAMES) {
    games.Add(game);
    gameLevels.Add(1);
  }
  levels.Set("Games", Json::Object({{"LevelsUnlocked", gameLevels}, {"Values", games}}));
  return levels;
}

}  // namespace Velmora::ServerSide
