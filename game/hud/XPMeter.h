#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class ProgressBarController;
class RichText;
class RollUpRichTextField;

/// The player's level, and how far he has come in it: a percentage that rolls, and a bar that follows it.
class XPMeter : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> xpIcon;
  Ref<RichText> levelMesh;
  Ref<RollUpRichTextField> experienceRollUp;
  Ref<ProgressBarController> progressBar;

  /// Also takes from the player where his level begins and ends.
  void SetLevel(int level);
  /// Rolls up to it, or drops there at once. Pending claims are forgotten.
  void RollUpExperience(Decimal experience);
  void JumpToValues(int level, Decimal experience);
  /// The claim's points have arrived, and the player has so many in all now. Answers the claim's.
  std::int64_t RedeemClaim(int claimId, Decimal experience);
  /// Ends the roll at its target.
  void CutOff();
  /// For a level that has no dialog.
  void LevelUpEventTriggered();

  void LateUpdate() override;

 private:
  /// Whole, from 0 to 100.
  Decimal PercentOf(Decimal experience) const;

  Decimal currentLevelExp, nextLevelExp;
  Decimal shownByBar = -1;
};

}  // namespace Velmora
