#pragma once
#include "engine/value/Decimal.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// What follows a new level: its dialog, or only a spin of the meter's star; then what it has unlocked.
class LevelUpFlow : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;

  /// Tells the table and the lobby what the level has opened.
  static void AnnounceUnlocks(int level, bool afterDialog);

 private:
  void ShowLevelUpDialog(int newLevel, Decimal chipAmount, Decimal loyaltyAmount, bool causedByCollectibles);
  void LevelUpQuietly(int newLevel, std::int64_t chips);
};

}  // namespace Velmora
