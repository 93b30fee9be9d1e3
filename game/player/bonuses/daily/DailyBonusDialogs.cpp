/*
 * Fills the daily bonus's smaller views: an amount with its pile, the offer of a video for a
 * better box, and the help on a prize's extras. The offer uses the pile view twice, for the prize
 * as it is and for the upgraded one. SetupDialog must run before its buttons are used, as they
 * rely on the callbacks and the amount that it stores. The answer goes out through the dialog's
 * dismissedCallback, which the watch button exchanges before closing.
 */
#include "game/player/bonuses/daily/DailyBonusDialogs.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/text/Util.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora {
namespace {

bool IsQuestDone() { return TimedBonusManager::GetInstance()->IsDailyBonusChallengeComplete(); }

void Record(TrackingCommon event, bool hasBonus, std::int64_t amount) {
  UniversalAnalyticsManager::LogEvent(
      event, {{"st3", hasBonus ? "bonus" : "no_bonus"}, {"v", std::to_string(amount)}});
}

/// The tiles that show close ranks in the middle.
void Centre(Ref<SceneObject> row) {
  // The distance between the middles of two neighbours. Three tiles lie at -294, 0 and 294, two at
  // -147 and 147.
  constexpr float STEP = 294;
  std::vector<Ref<SceneObject>> tiles = row->Children();
  std::erase_if(tiles, [](const auto& tile) { return !tile->IsActive(); });
  // The float divisor makes the whole subtraction a float one, so tiles left of the middle get
  // negative places instead of wrapping around as unsigned numbers would.
  for (std::size_t i = 0; i < tiles.size(); ++i) tiles[i]->SetLocalX(STEP * (i - (tiles.size() - 1) / 2.f));
}

}  // namespace

void DailyBonusPrizeLevelDecorator::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DailyBonusPrizeLevelDecorator::ChipQuantityText,
               &DailyBonusPrizeLevelDecorator::PrizeLevelObjects>();
}

void DailyBonusPrizeLevelDecorator::SetupDecorator(Decimal chipQuantity, int prizeLevel) {
  ChipQuantityText->text = Util::formatNumber(chipQuantity);
  // Piles are matched by their position in the list: level 2 shows the third. A level outside the
  // list hides them all.
  for (int level = 0; const Ref<SceneObject>& pile : PrizeLevelObjects)
    pile->SetActive(level++ == prizeLevel);
}

void DailyBonusUpgradeOffer::Describe(ClassTable& table) {
  using Self = DailyBonusUpgradeOffer;
  Dialog::Describe(table);
  table.Fields<&Self::UpgradePrize, &Self::BasePrizeLevel, &Self::MultiplierLine, &Self::Multiplier,
               &Self::TotalUpgradeAmount>();
  table.Operations<&Self::OnWatchAdPressed, &Self::OnDeclineOfferPressed>();
}

void DailyBonusUpgradeOffer::SetupDialog(Callback<> okCallback, Callback<> noCallback) {
  const DailyBonusPrize prize = TimedBonusManager::GetInstance()->DailyBonusController().SelectedPrize();
  BasePrizeLevel->SetupDecorator(prize.baseChipReward, prize.prizeLevel);
  // An upgrade lifts the prize by one level, so its pile is the next one.
  UpgradePrize->SetupDecorator(prize.upgradeBaseChipAmount, prize.prizeLevel + 1);
  MultiplierLine->SetActive(IsQuestDone());
  Multiplier->text = Format(CommonConfig::MULTI_FORMAT, Decimal(double(prize.chipMultiplier)));
  // Just the gain, with the multiplier applied: from 200 to 500 chips at a multiplier of 2 it is 2
  // * (500 - 200) = 600, shown as "+600".
  totalAmount = (prize.chipMultiplier * (prize.upgradeBaseChipAmount - prize.baseChipReward)).ToInt64();
  TotalUpgradeAmount->text = "+" + Util::formatNumber(totalAmount);
  watch = std::move(okCallback);
  // Refusal is the preset answer; it holds unless OnWatchAdPressed replaces it.
  dismissedCallback = std::move(noCallback);
  Record(TrackingCommon::DailyBonusVideoOfferViewed, prize.chipMultiplier > 1, totalAmount);
}

void DailyBonusUpgradeOffer::OnWatchAdPressed() {
  PlayMainSound(SoundList::SFX_ui_clickthru_generic2);
  Record(TrackingCommon::DailyBonusVideoOfferAccepted, IsQuestDone(), totalAmount);
  // Must come before OnBack, since closing reports through dismissedCallback.
  dismissedCallback = watch;
  OnBack();
}

void DailyBonusUpgradeOffer::OnDeclineOfferPressed() {
  Record(TrackingCommon::DailyBonusVideoOfferDeclined, IsQuestDone(), totalAmount);
  OnBack();
}

void DailyBonusPrizeHelp::Describe(ClassTable& table) {
  using Self = DailyBonusPrizeHelp;
  Dialog::Describe(table);
  table
      .Fields<&Self::chipMultiplierReward, &Self::lpReward, &Self::rankedChipReward, &Self::doubleXPReward>();
}

// Switches each group of objects by its own reward. A multiplier of 1 changes nothing and counts
// as no reward, so it has to be above 1, the others above 0.
void DailyBonusPrizeHelp::InitializePrizes(const DailyBonusPrize& prize) {
  const auto show = [](const std::vector<Ref<SceneObject>>& objects, bool shown) {
    for (const Ref<SceneObject>& object : objects) object->SetActive(shown);
  };
  show(chipMultiplierReward, prize.chipMultiplier > 1);
  show(lpReward, prize.loyaltyReward > 0);
  show(rankedChipReward, prize.baseRankChipReward > 0);
  show(doubleXPReward, prize.minutesOfDoubleXP > 0);
  // Comes last, because Centre leaves out the tiles that have just been switched off.
  Centre(Object()->FindBelow("Tiles"));
}

}  // namespace Velmora
