/*
 * Writes a day's prize into the summary page and supplies the short number texts that the other
 * pages use too. Show draws on two prizes: the selected one for the base amount, the pile and the
 * total, and the potential one for what the quest adds. It sets all its fields anew, so it can run
 * again when the confirmed prize is there.
 */
#include "game/player/bonuses/daily/DailyBonusSummary.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"

namespace Velmora {

std::string ShortAmount(Decimal amount) {
  const std::string text = ExtensionUltilities::LetterShortened(amount);
  // A lone space stands for zero. Otherwise the spaces at the end are cut off: "950 " becomes
  // "950".
  return text == " " ? "0" : text.substr(0, text.find_last_not_of(' ') + 1);
}

std::string ShortChips(Decimal chips) { return Format(CommonConfig::CHIP_FORMAT, ShortAmount(chips)); }

void DailyBonusSummary::Describe(ClassTable& table) {
  using Self = DailyBonusSummary;
  Component::Describe(table);
  table.Fields<&Self::baseRewardText, &Self::multipliedBaseRewardText, &Self::multipliedLevelRewardText,
               &Self::loyaltyBonusRewardText, &Self::expBoostBonusRewardText, &Self::totalBonusRewardText,
               &Self::xpBlock, &Self::lpBlock, &Self::multiplierTexts, &Self::lockedRewards,
               &Self::baseChipStackLevels>();
}

void DailyBonusSummary::Show(const DailyBonusState& day) {
  const DailyBonusPrize& selected = day.GetSelectedDailyBonusPrize();
  baseRewardText->text = ShortChips(selected.GetBasePrize());
  totalBonusRewardText->text = ExtensionUltilities::FormatNumberWithSeperators(
      selected.grandTotalChipReward.Truncate(), CommonConfig::CHIP_FORMAT);
  // An upgraded prize shows the next higher pile: level 1 looks for the stack named "2".
  const std::string level = std::to_string(selected.prizeLevel + (selected.prizeWasUpgraded ? 1 : 0));
  for (const Ref<SceneObject>& levels : baseChipStackLevels) {
    for (const Ref<SceneObject>& stack : levels->Children()) stack->SetActive(stack->name == level);
  }

  const DailyBonusPrize& potential = day.potentialNextDailyBonusReward;
  // The quest's rewards are filled in either way; with the quest unfinished they lie under locks.
  for (const Ref<SceneObject>& lock : lockedRewards) lock->SetActive(!day.progressComplete);
  for (const Ref<RichText>& text : multiplierTexts)
    text->text = Format(CommonConfig::MULTI_FORMAT, Decimal(double(potential.chipMultiplier)));
  // The multiplier works on both parts: at 2, a base of 500 shows 1000 here and a rank reward of
  // 100 shows 200 below.
  multipliedBaseRewardText->text = ShortChips(potential.chipMultiplier * selected.GetBasePrize());
  multipliedLevelRewardText->text = ShortChips(potential.chipMultiplier * potential.baseRankChipReward);
  // The same threshold as for the loyalty claim in the controller's Finish, so points too few to
  // be claimed aren't shown.
  lpBlock->SetActive(potential.loyaltyReward >= 1);
  loyaltyBonusRewardText->text = ShortAmount(potential.loyaltyReward);
  xpBlock->SetActive(potential.minutesOfDoubleXP >= 1);
  expBoostBonusRewardText->text = Localized("DAILY_BONUS_MINUTES", potential.minutesOfDoubleXP);
}

}  // namespace Velmora
