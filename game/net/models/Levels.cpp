/*
 * Answers which level unlocks what, and binds the level models to their tables. The unlock lists
 * are parallel: a position found in one is used to read the other, in either direction, through
 * one shared helper. Features other than games have a single level each and are compared directly.
 */
#include "game/net/models/Levels.h"

#include <algorithm>

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

/// What stands in the other list beside the first such item.
template <class Item, class Other>
std::optional<Other> Beside(const std::vector<Item>& items, const Item& item,
                            const std::vector<Other>& others) {
  // When nothing matches, find gives the end, so the index equals the size and fails the test
  // below.
  const auto index = std::size_t(std::ranges::find(items, item) - items.begin());
  // The shorter list sets the bound, as the two may differ in length. With levels {5, 10} and one
  // value, level 10 has index 1, which isn't below 1, so nothing is returned.
  return index < std::min(items.size(), others.size()) ? std::optional(others[index]) : std::nullopt;
}

}  // namespace

void LevelUpTeaser::Describe(ModelTable& table) { MODEL_FIELDS(table, level, advertisedChipAward); }

void LevelInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, creditsAwardedForCompletion, creditsAwardedForVideoBonus, loyaltyAwardedForVideoBonus,
               loyaltyAwardedForCompletion, experienceBegin, experienceEnd, level, vipTier, vipColor,
               levelUpTeaser);
}

template <class TValue>
bool Unlockables::Unlockable<TValue>::IsUnlockAtLevel(int level) const {
  return std::ranges::find(levelsUnlocked, level) != levelsUnlocked.end();
}
template <class TValue>
bool Unlockables::Unlockable<TValue>::IsUnlockBelowOrAtLevel(int level) const {
  // Compares with the first entry alone, so it relies on the levels being in ascending order. With
  // {5, 10}, level 7 passes and level 4 doesn't; an empty list never passes.
  return !levelsUnlocked.empty() && level >= levelsUnlocked.front();
}
template <class TValue>
TValue Unlockables::Unlockable<TValue>::GetUnlockValueAtLevel(int level) const {
  return Beside(levelsUnlocked, level, values).value_or(TValue());
}
template <class TValue>
std::optional<int> Unlockables::Unlockable<TValue>::GetUnlockLevelAtValue(const TValue& value) const {
  return Beside(values, value, levelsUnlocked);
}
template <class TValue>
void Unlockables::Unlockable<TValue>::Describe(ModelTable& table) {
  MODEL_FIELDS(table, levelsUnlocked, values);
}
// The template's bodies are in this source, so other sources can link only the instantiations
// named here. A new value type needs its own line.
template struct Unlockables::Unlockable<std::string>;
template struct Unlockables::Unlockable<int>;

void Unlockables::Describe(ModelTable& table) {
  MODEL_FIELDS(table, games, strip, seatRight, collectibles, boldPlay, autoRebet);
}

bool Unlockables::IsAnyUnlockAtLevel(int level) const {
  const int others[] = {strip, seatRight, collectibles, boldPlay, autoRebet};
  return games.IsUnlockAtLevel(level) || std::ranges::find(others, level) != std::end(others);
}

void Unlocks::Describe(ModelTable& table) {
  MODEL_FIELDS(table, games, collectibles, boldPlay, autoRebet, seatRight, strip);
}

bool Unlocks::IsUnlocked(std::string_view gameName) const {
  // Compares without regard to case; an empty list unlocks nothing.
  return std::ranges::any_of(games, [&](const auto& game) { return EqualIgnoringCase(game, gameName); });
}

void UserMeta::Describe(ModelTable& table) { MODEL_FIELDS(table, currentLevel); }

}  // namespace Velmora
