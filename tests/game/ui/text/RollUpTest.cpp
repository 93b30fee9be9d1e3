/*
 * Checks text fields that roll from one number to another, by letting time pass and comparing the
 * value and the text they show. A roll takes about 1.8 seconds at an even pace, so the tests look
 * after 0.9 seconds for the middle. Amounts arrive as a target or as claims, which are added first
 * and move the number when they are redeemed. The error log is part of what is checked.
 */
#include <gmock/gmock.h>

#include "engine/text/RichText.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class RollUpTest : public TestWorld {
 protected:
  // The RichText is added before the field, which writes its number into it.
  template <class Field>
  Ref<Field> NewField() {
    const Ref<SceneObject> object = NewObject("Chips");
    object->Add<RichText>();
    return object->Add<Field>();
  }
  static std::string Shown(const Ref<RollUpRichTextField>& field) {
    return field->Object()->Get<RichText>()->text;
  }
  Ref<RollUpRichTextField> chips = NewField<RollUpRichTextField>();
};

TEST_F(RollUpTest, TheFirstAmountIsThereAndLaterOnesCountUp) {
  // The format given here is kept: the later calls leave it out and still show "chips".
  chips->SetRollUpTarget(1000, true, "{0} chips");
  EXPECT_EQ(Shown(chips), "1,000 chips");
  chips->SetRollUpTarget(2000, true);
  Seconds(0.9);
  EXPECT_NEAR(double(chips->DisplayedValue()), 1500, 15);
  Seconds(1);
  EXPECT_EQ(Shown(chips), "2,000 chips");
  EXPECT_FALSE(chips->IsThereClaimsToBeHandled());

  chips->SetRollUpTarget(500, false);  // never down
  EXPECT_EQ(Shown(chips), "500 chips");
  EXPECT_EQ(chips->GetCompletionRatio(), 1);
}

TEST_F(RollUpTest, AClaimIsRedeemedOnceAndRollsOnFromTheNumberThatShows) {
  // More than 32 bits can hold, so a claim that is cut short on its way would show.
  constexpr std::int64_t LARGE = 5'000'000'000;
  chips->ForceJumpToValue(100);
  const int first = chips->AddClaim(50), second = chips->AddClaim(LARGE);
  EXPECT_THAT((std::vector{first, second}), ElementsAre(1, 2));
  EXPECT_EQ(Shown(chips), "100");

  // The target becomes 150, and half way from 100 the field shows 125. The second call with the
  // same id gives 0, logs an error and doesn't disturb the roll.
  EXPECT_EQ(chips->RedeemRollup(first), 50);
  Seconds(0.9);
  const Decimal shown = chips->DisplayedValue();
  EXPECT_NEAR(double(shown), 125, 2);
  EXPECT_EQ(chips->RedeemRollup(first), 0);
  EXPECT_THAT(log, ElementsAre(HasSubstr("Claimed a invalid id: 1")));

  EXPECT_EQ(chips->RedeemRollup(0), LARGE);  // all that is left
  // Redeeming in the middle of a roll starts the next one from the number on show, without a jump.
  // The end is 100 + 50 + LARGE.
  EXPECT_EQ(chips->DisplayedValue(), shown);
  Seconds(1.8);
  EXPECT_EQ(chips->DisplayedValue(), LARGE + 150);
  EXPECT_EQ(chips->AddClaim(1), 3);
  // A new target drops the claims that are still open. Id 3 then gives 0 without a log entry, as
  // it was once handed out; id 4 never was, and is logged.
  chips->SetRollUpTarget(LARGE + 150, false);
  EXPECT_FALSE(chips->IsThereClaimsToBeHandled());
  EXPECT_EQ(chips->RedeemRollup(3), 0);
  EXPECT_EQ(log.size(), 1u) << "one that was dropped on its way is no mistake";
  chips->RedeemRollup(4);
  EXPECT_THAT(log.back(), HasSubstr("Claimed a invalid id: 4"));
}

TEST_F(RollUpTest, ATargetWithAFractionIsReachedToo) {
  chips->isPercentage = true;
  chips->SetRollUpTarget(999.9_dec, false);
  Seconds(2);
  // The text cuts the fraction off, while the value itself must reach 999.9 exactly, or the roll
  // would never count as complete.
  EXPECT_EQ(Shown(chips), "999%");
  EXPECT_FALSE(chips->IsThereClaimsToBeHandled());
  EXPECT_EQ(chips->currentValue, chips->GetRollupTarget());
}

TEST_F(RollUpTest, AFieldThatMayCountDownDoesSoAndKeepsItsNumberWhenAClaimComes) {
  const Ref<RollUpDownRichTextField> field = NewField<RollUpDownRichTextField>();
  field->SetRollUpTarget(1000, true);
  field->SetRollUpTarget(0, false);
  Seconds(0.9);
  EXPECT_NEAR(double(field->DisplayedValue()), 500, 15);
  Seconds(1);
  EXPECT_EQ(Shown(field), "0");

  field->ForceJumpToValue(300);
  field->RedeemRollup(field->AddClaim(100));
  Frames();
  // The claim has to build on the 300 that was jumped to, not on the 0 of the roll before.
  EXPECT_GE(field->DisplayedValue(), 300);
}

TEST_F(RollUpTest, APausedFieldHoldsItsNumber) {
  chips->SetRollUpTarget(100, false);
  Seconds(0.9);
  chips->Paused = true;
  const Decimal held = chips->DisplayedValue();
  Seconds(2);
  EXPECT_EQ(chips->DisplayedValue(), held);
  // CutOff goes to the target at once, even while the field is paused.
  chips->CutOff();
  EXPECT_EQ(Shown(chips), "100");
}

TEST_F(RollUpTest, ACopyBelowTheNumberCountsAlong) {
  const auto shadow = NewObject("shadow", chips->Object())->Add<RichText>();
  chips->SetRollUpTarget(1200, false);
  Seconds(2);
  EXPECT_EQ(shadow->text, "1,200");
}

}  // namespace
}  // namespace Velmora
