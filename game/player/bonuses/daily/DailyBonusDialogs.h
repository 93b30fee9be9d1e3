#pragma once
#include "engine/value/Decimal.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

struct DailyBonusPrize;

/// An amount of chips with the pile of its prize level.
class DailyBonusPrizeLevelDecorator : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> ChipQuantityText;
  std::vector<Ref<SceneObject>> PrizeLevelObjects;

  void SetupDecorator(Decimal chipQuantity, int prizeLevel);
};

/// The offer of a video for a better box, as a dialog of its own.
class DailyBonusUpgradeOffer : public Dialog {
 public:
  static void Describe(ClassTable& table);
  Ref<DailyBonusPrizeLevelDecorator> UpgradePrize, BasePrizeLevel;
  Ref<SceneObject> MultiplierLine;
  Ref<RichText> Multiplier, TotalUpgradeAmount;

  /// One of the two is called when it has closed.
  void SetupDialog(Callback<> okCallback, Callback<> noCallback);
  void OnWatchAdPressed();
  void OnDeclineOfferPressed();

 private:
  Callback<> watch;
  /// What the upgrade adds.
  std::int64_t totalAmount = 0;
};

/// Explains those of the quest's rewards that a prize has.
class DailyBonusPrizeHelp : public Dialog {
 public:
  static void Describe(ClassTable& table);
  std::vector<Ref<SceneObject>> chipMultiplierReward, lpReward, rankedChipReward, doubleXPReward;

  void InitializePrizes(const DailyBonusPrize& prize);
};

}  // namespace Velmora
