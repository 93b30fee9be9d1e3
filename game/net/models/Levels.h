#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Decimal.h"

namespace Velmora {

class ModelTable;

/// The next level with an award worth advertising; 0 when there is none.
struct LevelUpTeaser {
  int level = 0, advertisedChipAward = 0;
  void Describe(ModelTable& table);
};

/// A level with what it gives.
struct LevelInfo {
  Decimal creditsAwardedForCompletion, loyaltyAwardedForCompletion;
  Decimal creditsAwardedForVideoBonus, loyaltyAwardedForVideoBonus;
  /// Where this level and the next one begin.
  Decimal experienceBegin, experienceEnd;
  int level = 0;
  int vipTier = 0;
  std::string vipColor;
  std::optional<LevelUpTeaser> levelUpTeaser;
  void Describe(ModelTable& table);
};

/// At which levels things unlock.
struct Unlockables {
  /// Two lists side by side. Of several values with one level the first one counts.
  template <class TValue>
  struct Unlockable {
    std::vector<int> levelsUnlocked;
    std::vector<TValue> values;

    bool IsUnlockAtLevel(int level) const;
    bool IsUnlockBelowOrAtLevel(int level) const;
    /// Nothing unlocks there: 0 or an empty text.
    TValue GetUnlockValueAtLevel(int level) const;
    std::optional<int> GetUnlockLevelAtValue(const TValue& value) const;
    void Describe(ModelTable& table);
  };

  Unlockable<std::string> games;
  int strip = 0, seatRight = 0, collectibles = 0, boldPlay = 0, autoRebet = 0;

  /// Both seats unlock together, whatever the server says of the left one.
  int SeatLeft() const { return seatRight; }
  bool IsAnyUnlockAtLevel(int level) const;
  void Describe(ModelTable& table);
};

/// What the player may use by now, and the games that have just become available.
struct Unlocks {
  std::vector<std::string> games;
  bool strip = false, seatRight = false, collectibles = false, boldPlay = false, autoRebet = false;

  bool SeatLeft() const { return seatRight; }
  bool IsUnlocked(std::string_view gameName) const;
  void Describe(ModelTable& table);
};

/// The player's level, as answers carry it along. The game doesn't use it yet.
struct UserMeta {
  int currentLevel = 0;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
