/*
 * Turns the experience of rounds into levels, pays for each new level, and tells the game what
 * levels unlock. The end of a round adds its experience to an owed amount kept with the player.
 * `PayExperience` moves that to his balance, and `LevelUp` then compares the balance with the next
 * level's beginning. For a swing both wait, so its experience stays owed until a later call pays
 * it. Other areas hear of a new level through `LevelHooks`.
 */
#include "testserver/areas/account/Levels.h"

#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int FINAL_LEVEL = 30, LEVELS_IN_TIER = 5;
constexpr const char* TIERS[] = {"Novice", "Bronze", "Silver", "Gold", "Platinum", "Diamond", "Noire"};
/// A level pays so many chips and points for its number.
constexpr int CHIPS_FOR_LEVEL = 100, LOYALTY_FOR_LEVEL = 5;

/// The order matters to the game: a level-up dialog shows one unlock, and from the strip's level on only
/// games.
constexpr struct {
  int level;
  const char* name;
  bool isGame;
} UNLOCKS[] = {
    {1, "SingleDeck", true},   {3, "SeatRight", false}, {4, "Collectibles", false}, {5, "BoldPlay", false},
    {6, "AutoRebet", false},   {7, "FreeBet", true},    {8, "Strip", false},        {9, "Rizazed", true},
    {10, "Progressive", true}, {11, "Rurezozu", true},  {12, "DrelmJack", true},    {13, "VideoPoker", true},
};

/// What he was given before its level.
struct EarlyUnlocks {
  // Names that `IsUnlocked` accepts at any level.
  static constexpr const char* NAME = "EarlyUnlocks";
  std::vector<std::string> names;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, names); }
};

// While held, the player still gets experience, but his level stays.
struct LevelHold {
  static constexpr const char* NAME = "LevelHold";
  bool isHeld = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, isHeld); }
};

/// Earned, and not told yet.
struct OwedExperience {
  static constexpr const char* NAME = "OwedExperience";
  Decimal amount;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, amount); }
};

Json LevelInfo(const Player& player) {
  // At the final level the teaser turns to level 0 and 0 chips, while the other values still
  // reckon with level 31.
  const int level = player.level, next = level + 1, teased = level == FINAL_LEVEL ? 0 : next;
  return Json::Object({
      {"Level", level},
      {"ExperienceBegin", ExperienceAt(level)},
      {"ExperienceEnd", ExperienceAt(next)},
      {"CreditsAwardedForCompletion", CHIPS_FOR_LEVEL * next},
      {"LoyaltyAwardedForCompletion", LOYALTY_FOR_LEVEL * next},
      {"CreditsAwardedForVideoBonus", VideoChipsOf(player)},
      {"LoyaltyAwardedForVideoBonus", VIDEO_LOYALTY},
      {"VipTier", VipTierOf(player)},
      {"VipColor", TIERS[VipTierOf(player)]},
      {"LevelUpTeaser", Json::Object({{"Level", teased}, {"AdvertisedChipAward", CHIPS_FOR_LEVEL * teased}})},
  });
}

// A level outside 1 to 30 is moved to the nearer end. The experience is set to where that level
// begins, so that the two agree from the start.
void Welcome(Call& call, const Newcomer& newcomer) {
  call.player.level = std::clamp(newcomer.level, 1, FINAL_LEVEL);
  call.player.experience = ExperienceAt(call.player.level);
  call.player.State<EarlyUnlocks>().names = newcomer.unlocks;
  call.player.State<LevelHold>().isHeld = !newcomer.levelsUp;
}

void TellLevels(Call& call, Json& startUp) {
  startUp.Set("FinalLevel", FINAL_LEVEL);
  startUp.Set("LevelInfo", LevelInfo(call.player));
  Json& levels = startUp.Slot("Unlockables");
  for (const auto& [level, name, isGame] : UNLOCKS) {
    if (isGame) {
      // Games go into two lists side by side, where a level and its name share a position. Both
      // must grow together.
      levels.Slot("Games").Slot("LevelsUnlocked").Add(level);
      levels.Slot("Games").Slot("Values").Add(name);
    } else {
      levels.Set(name, level);
    }
  }
}

void TellUnlocks(Call& call, Json& common) {
  Json& unlocks = common.Slot("Unlocks");
  for (const auto& [level, name, isGame] : UNLOCKS) {
    // Other unlocks are always told, as true or false, but a game is listed only once it is open.
    if (!isGame) unlocks.Set(name, IsUnlocked(call.player, name));
    if (isGame && IsUnlocked(call.player, name)) unlocks.Slot("Games").Add(name);
  }
}

void Earn(Call& call, const Round& round) {
  call.player.State<OwedExperience>().amount += round.experience;
  // The last move's answer would tell the level before the dealer has drawn.
  if (round.kind == Round::Swing) return;
  // The payment comes first, since `LevelUp` looks only at experience that has been paid.
  PayExperience(call, round.reason);
  LevelUp(call);
}

}  // namespace

// Grows with the square: level 1 begins at 0, level 2 at 250, level 3 at 1000.
int ExperienceAt(int level) { return 250 * (level - 1) * (level - 1); }

Decimal EarnedExperience(Player& player) { return player.experience + player.State<OwedExperience>().amount; }

void PayExperience(Call& call, const char* reason) {
  // Empties the debt as it reads it, so a second call finds nothing to pay.
  const Decimal owed = std::exchange(call.player.State<OwedExperience>().amount, 0);
  if (owed > 0) call.Pay(Currency::Experience, owed, reason);
}

void LevelUp(Call& call) {
  Player& player = call.player;
  // Experience beyond the next level isn't lost. With 1200 at level 1, this call gives level 2 and
  // the next one level 3.
  if (player.level == FINAL_LEVEL || player.experience < ExperienceAt(player.level + 1)) return;
  if (player.State<LevelHold>().isHeld) return;
  // Raised before the payments, which go by the new level: reaching 5 brings 500 chips and 25
  // points.
  ++player.level;
  call.Pay(Currency::Credits, CHIPS_FOR_LEVEL * player.level, "LevelUp");
  call.Pay(Currency::Loyalty, LOYALTY_FOR_LEVEL * player.level, "LevelUp");
  call.news.events.Set("LevelUpEvent", LevelInfo(player));
  call.casino.The<LevelHooks>().reached.Tell(call);
}

// Early unlocks count whatever the level. A name in neither list is locked.
bool IsUnlocked(Player& player, std::string_view what) {
  if (std::ranges::count(player.State<EarlyUnlocks>().names, what)) return true;
  return std::ranges::any_of(
      UNLOCKS, [&](auto& unlock) { return unlock.name == what && unlock.level <= player.level; });
}

// Levels 1 to 4 are tier 0, 5 to 9 tier 1, and 30 is tier 6, the last entry of `TIERS`. The
// minimum keeps a higher level from reaching past it.
int VipTierOf(const Player& player) { return std::min(player.level, FINAL_LEVEL) / LEVELS_IN_TIER; }

int VideoChipsOf(const Player& player) { return 500 + 50 * player.level; }

void AddLevels(Casino& casino) {
  casino.welcome.Add(Welcome);
  casino.startUp.Add(TellLevels);
  casino.common.Add(TellUnlocks);
  casino.roundEnded.Add(Earn);
}

}  // namespace Velmora::ServerSide
