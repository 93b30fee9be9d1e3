#pragma once
#include <map>
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/value/Decimal.h"

namespace Velmora {

/// A number that counts up to its target instead of jumping there; a lower target is shown at once. Whoever
/// grants something adds a claim, and redeems it when the chips that fly to the counter have arrived.
class RollUpRichTextField : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Where the roll under way began; equal to the target when there is none.
  Decimal currentValue;
  bool Paused = false;
  /// Puts "%" behind the number.
  bool isPercentage = false;
  /// "{0}" in it is the number; empty: the number alone.
  std::string textFormat;

  /// The claim's id; the first is 1, and none comes again.
  int AddClaim(std::int64_t value);
  /// Rolls on by that amount, from the number that shows. 0 redeems all claims. Answers the amount.
  std::int64_t RedeemRollup(int claimId);
  /// The same without rolling. None, and logged, for an id that isn't pending.
  std::optional<std::int64_t> TakeClaim(int claimId);
  /// Those that are still in the air then arrive for nothing, which is no mistake of theirs.
  void ClearAllClaims();
  /// Something is still to be added, or being added.
  bool IsThereClaimsToBeHandled() const;

  /// Drops all claims. `jumpToValueIfZero`: the first amount ever shown is simply there. An empty format
  /// leaves the one before.
  void SetRollUpTarget(Decimal target, bool jumpToValueIfZero, std::string_view format = {});
  /// Keeps the claims, and rolls anew from the number that shows.
  void RollOnTo(Decimal target);
  /// Keeps the claims, and the time that the roll has left.
  void UpdateRollUpTarget(Decimal target);
  void ForceJumpToValue(Decimal value);
  /// Ends the roll at its target.
  void CutOff();

  /// Whole units.
  Decimal DisplayedValue() const { return displayedValue; }
  void SetDisplayedValue(Decimal value);
  Decimal GetRollupTarget() const { return rollUpTarget; }
  Decimal GetLerpTargetTime() const { return lerpTargetTime; }
  void SetLerpTargetTime(Decimal seconds) { lerpTargetTime = seconds; }
  /// Of the roll under way, in parts of its time; above 1 when it is over.
  Decimal GetCompletionRatio() const;

  void Update() override;

 protected:
  bool countsDown = false;

 private:
  void BeginRoll(Decimal from, Decimal target);

  Decimal displayedValue, rollUpTarget;
  /// What a roll that may go down counts from.
  Decimal startingValue;
  Decimal lerpTime, lerpTargetTime = 1.8_dec;
  int accumulatingClaimId = 0, lastDroppedId = 0;
  std::map<int, std::int64_t> potentials;
};

/// Counts down to a lower target, too, and can't be paused.
class RollUpDownRichTextField : public RollUpRichTextField {
 public:
  RollUpDownRichTextField() { countsDown = true; }
  static void Describe(ClassTable& table);
};

// There is one kind of text.
using RollUpTextField = RollUpRichTextField;

}  // namespace Velmora
