/*
 * Rolls a shown number towards `rollUpTarget` over `lerpTargetTime`, and keeps claims, amounts
 * that join the target when they are redeemed. `currentValue` is where a roll began, not what is
 * shown; it equals the target when the field is at rest. Targets come through SetRollUpTarget or
 * RedeemRollup, Update moves the number, and CutOff ends the roll.
 */
#include "game/ui/text/RollUpRichTextField.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"

namespace Velmora {

void RollUpRichTextField::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&RollUpRichTextField::Paused, &RollUpRichTextField::isPercentage,
               &RollUpRichTextField::textFormat>();
}

void RollUpDownRichTextField::Describe(ClassTable& table) { RollUpRichTextField::Describe(table); }

void RollUpRichTextField::SetDisplayedValue(Decimal value) {
  displayedValue = value.Floor();
  const Ref<RichText> textmesh = Object()->Get<RichText>();
  if (!textmesh) return;
  const std::string number = Util::formatNumber(displayedValue) + (isPercentage ? "%" : "");
  RichTextHelper::SetTextWithUnderlay(textmesh, textFormat.empty() ? number : Format(textFormat, number));
}

void RollUpRichTextField::Update() {
  if (currentValue == rollUpTarget || (Paused && !countsDown)) return;
  lerpTime += Decimal(World::Get().clock.realStep);
  const Decimal from = countsDown ? startingValue : currentValue;
  if (lerpTime >= lerpTargetTime || (!countsDown && rollUpTarget < from)) {
    SetDisplayedValue(rollUpTarget);
  } else {
    // From 100 to 200 in 2 seconds, 125 shows after 0.5.
    SetDisplayedValue(from + (rollUpTarget - from) * lerpTime / lerpTargetTime);
  }
  // What is shown is rounded down, so the target is too, or a target of 200.7 would never be
  // matched.
  if (displayedValue == rollUpTarget.Floor()) CutOff();
}

void RollUpRichTextField::CutOff() {
  currentValue = rollUpTarget;
  SetDisplayedValue(rollUpTarget);
}

void RollUpRichTextField::BeginRoll(Decimal from, Decimal target) {
  currentValue = from;
  rollUpTarget = target;
  lerpTime = 0;
}

void RollUpRichTextField::SetRollUpTarget(Decimal target, bool jumpToValueIfZero, std::string_view format) {
  startingValue = currentValue;
  ClearAllClaims();
  if (!format.empty()) textFormat = format;
  if (jumpToValueIfZero && currentValue == 0) return ForceJumpToValue(target);
  if (target == rollUpTarget) return;
  if (target < rollUpTarget && !countsDown) return UpdateRollUpTarget(target);
  // Unless it counts down, a new roll starts at the old target, not at the number shown: halfway
  // from 100 to 200, a target of 300 goes on from 200. RollOnTo would go on from 150.
  BeginRoll(rollUpTarget, target);
}

void RollUpRichTextField::RollOnTo(Decimal target) {
  startingValue = displayedValue;
  BeginRoll(displayedValue, target);
}

void RollUpRichTextField::UpdateRollUpTarget(Decimal target) {
  if (target < rollUpTarget) {
    // Puts GetCompletionRatio at 1, since the jump leaves nothing to roll.
    lerpTime = lerpTargetTime;
    return ForceJumpToValue(target);
  }
  rollUpTarget = target;
}

void RollUpRichTextField::ForceJumpToValue(Decimal value) {
  currentValue = rollUpTarget = value;
  SetDisplayedValue(value);
}

int RollUpRichTextField::AddClaim(std::int64_t value) {
  potentials[++accumulatingClaimId] = value;
  return accumulatingClaimId;
}

// An id of 0 or less takes all claims together. Nothing comes back for an unknown id.
std::optional<std::int64_t> RollUpRichTextField::TakeClaim(int claimId) {
  std::int64_t amount = 0;
  if (claimId > 0) {
    const auto claim = potentials.extract(claimId);
    if (!claim) {
      // Ids only grow, so one up to lastDroppedId may have been cleared and passes without a
      // warning. After 1 to 3 are cleared, 2 is silent and 9 is logged.
      if (claimId > lastDroppedId)
        KQLog::LogWarning(fmt::format("RollupText: OnRedeemRollup: Claimed a invalid id: {}", claimId));
      return std::nullopt;
    }
    amount = claim.mapped();
  } else {
    for (const auto& [id, value] : potentials) amount += value;
    ClearAllClaims();
  }
  return amount;
}

void RollUpRichTextField::ClearAllClaims() {
  potentials.clear();
  lastDroppedId = accumulatingClaimId;
}

std::int64_t RollUpRichTextField::RedeemRollup(int claimId) {
  const std::optional<std::int64_t> amount = TakeClaim(claimId);
  // Added to the target rather than to the number shown, so what is still rolling in is not lost.
  if (amount) RollOnTo(rollUpTarget + *amount);
  return amount.value_or(0);
}

bool RollUpRichTextField::IsThereClaimsToBeHandled() const {
  // Also true while the number has yet to reach its target, with no claim left.
  return !potentials.empty() || rollUpTarget.Floor() != displayedValue;
}

Decimal RollUpRichTextField::GetCompletionRatio() const { return lerpTime / lerpTargetTime; }

}  // namespace Velmora
