/*
 * Runs two reward displays and sees that their amounts reach the meters. In both, a launch turns
 * amounts into meter claims, shows them as text and lets an animation play; later the claims leave
 * with a flight from the text's icon, or are settled by an operation that the animation calls.
 * Claims that wait for the animation are kept as members, and `OnDestroy` settles them if it never
 * gets that far. The dialog times its chips and points itself and leaves only the experience to
 * its animation.
 */
#include "game/fx/celebrations/RewardCelebrationController.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float SHOWN_SECONDS = 3;
/// From one amount to the next.
constexpr float ROW_HEIGHT = 170;

/// Hides the text of what was not won.
MeterClaim CountUp(Ref<RichText> text, DooberHitTarget meter, std::int64_t amount, std::string_view format) {
  // The text may be missing; the claim further down is added all the same, so a template without
  // this row still pays out.
  if (text) text->Object()->SetActive(amount > 0);
  if (amount < 1) return {};
  if (text) {
    const auto rollUp = text->Object()->GetOrAdd<RollUpRichTextField>();
    // The zero is written before the count starts, so the template's own text is not seen. For
    // 5000 the row shows a formatted 0 and then rolls up to 5000.
    RichTextHelper::SetTextWithUnderlay(text, ExtensionUltilities::FormatNumberWithSeperators(0, format));
    rollUp->currentValue = 0;
    rollUp->SetRollUpTarget(amount, false, format);
  }
  return MeterClaim::Add(meter, amount);
}

/// Those that show close up around the middle.
void Arrange(std::vector<Ref<RichText>> rows) {
  // Missing rows go first, since only then can the others be asked whether they are active. `rows`
  // is the function's own copy, so the caller's list stays whole.
  std::erase_if(rows, [](Ref<RichText> row) { return !row || !row->Object()->IsActive(); });
  // Three rows stand at 170, 0 and -170, two at 85 and -85, and a single one at 0. With none left
  // the loop does not run, so `size() - 1` is not worked out for an empty list.
  for (std::size_t i = 0; i < rows.size(); ++i)
    rows[i]->Object()->SetLocalY((float(rows.size() - 1) / 2 - float(i)) * ROW_HEIGHT);
}

}  // namespace

void RewardCelebrationController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&RewardCelebrationController::chipText, &RewardCelebrationController::lpText,
               &RewardCelebrationController::xpText>();
  table.Operations<&RewardCelebrationController::ExpHitHud, &RewardCelebrationController::AnimationDone>();
}

Ref<RewardCelebrationController> RewardCelebrationController::Open() {
  const Ref<SceneObject> anchor = ViewManager::GetInstance()->dialogAnchor;
  const Ref<SceneObject> dialog = NewEffect("UIRefresh/System/Dialog/SYS_RewardDialog",
                                            anchor ? anchor->WorldPosition() : Vector3(), anchor);
  // Null also when the dialog was made but does not carry this component.
  return dialog ? dialog->Get<RewardCelebrationController>() : nullptr;
}

void RewardCelebrationController::Awake() {
  Component::Awake();
  if (!chipText) chipText = Object()->Find<RichText>("Chip");
  if (!lpText) lpText = Object()->Find<RichText>("Loyalty");
  if (!xpText) xpText = Object()->Find<RichText>("Exp");
}

FrameTask RewardCelebrationController::LaunchCelebration(std::int64_t numChips, std::int64_t numLp,
                                                         std::int64_t numExp, Callback<> callback) {
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->Restart();
  PlayMainSound(SoundList::SFX_hourly_bonus_chip_win, 0.5f);
  MeterClaim chips = CountUp(chipText, DooberHitTarget::Chip, numChips, CommonConfig::CHIP_FORMAT);
  MeterClaim points = CountUp(lpText, DooberHitTarget::Loyalty, numLp, CommonConfig::LOYALTY_FORMAT);
  // Kept as a member, unlike the other two, because the animation settles it through `ExpHitHud`
  // and not this task.
  expClaim = CountUp(xpText, DooberHitTarget::Exp, numExp, CommonConfig::XP_FORMAT);
  // Has to follow the three counts, which decide by the amounts which rows are active.
  Arrange({chipText, lpText, xpText});
  co_await GameSeconds(SHOWN_SECONDS);
  // An amount below 1 has left an empty claim here, and its text is hidden.
  FlyFromIcon(chipText, "chip", DooberHitTarget::Chip, std::move(chips));
  FlyFromIcon(lpText, "lp", DooberHitTarget::Loyalty, std::move(points));
  callback();
}

// Covers a dialog that is closed before its animation reaches `ExpHitHud`. It also runs after that
// call, so it relies on a claim that can be settled twice.
void RewardCelebrationController::OnDestroy() {
  expClaim.Settle();
  Component::OnDestroy();
}

void ChipRewardCelebrationController::Describe(ClassTable& table) {
  AnimationTriggerController::Describe(table);
  table.Fields<&ChipRewardCelebrationController::chipAmountText,
               &ChipRewardCelebrationController::loyaltyAmountText,
               &ChipRewardCelebrationController::particleFlowScripts>();
  table.Operations<&ChipRewardCelebrationController::SendLoyalty,
                   &ChipRewardCelebrationController::ChipsHitHud,
                   &ChipRewardCelebrationController::AnimationDone>();
}

void ChipRewardCelebrationController::LaunchCelebration(std::int64_t numChips, std::int64_t loyalty,
                                                        Callback<> done) {
  // Claims, aims and callback are all in place before `Play`, because the animation it starts
  // calls back into `ChipsHitHud`, `SendLoyalty` and `AnimationDone`.
  chipClaim = MeterClaim::Add(DooberHitTarget::Chip, numChips);
  RichTextHelper::SetTextWithUnderlay(
      chipAmountText, ExtensionUltilities::FormatNumberWithSeperators(numChips, CommonConfig::CHIP_FORMAT));
  RichTextHelper::SetTextWithUnderlay(loyaltyAmountText, ExtensionUltilities::FormatNumberWithSeperators(
                                                             loyalty, CommonConfig::LOYALTY_FORMAT));
  if (loyaltyAmountText) loyaltyAmountText->Object()->SetActive(loyalty > 0);
  // Without points no claim is added, and the text is hidden as well.
  if (loyalty > 0) loyaltyClaim = MeterClaim::Add(DooberHitTarget::Loyalty, loyalty);
  for (const Ref<ParticleFlowManual>& flow : particleFlowScripts) {
    if (flow) flow->targetTransform = MeterIcon(DooberHitTarget::Chip);
  }
  onCompleteCallback = std::move(done);
  Play(numChips);
}

// This version does not use the amount; it is passed so that a derived class can choose its sound
// or trigger by it.
void ChipRewardCelebrationController::Play(std::int64_t) {
  PlayMainSound(SoundList::SFX_challenge_window_close_chipsrise);
  RunTrigger(0);
}

void ChipRewardCelebrationController::SendLoyalty() {
  // The claim goes along with the flight. If the animation never comes to this point, `OnDestroy`
  // settles it instead.
  FlyFromIcon(loyaltyAmountText, "lp", DooberHitTarget::Loyalty, std::move(loyaltyClaim));
}

void ChipRewardCelebrationController::OnDestroy() {
  chipClaim.Settle();
  loyaltyClaim.Settle();
  AnimationTriggerController::OnDestroy();
}

}  // namespace Velmora
