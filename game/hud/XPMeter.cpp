/*
 * Turns experience into a whole percentage of the player's level, which a text rolls to and a bar
 * copies. SetLevel fetches the level's bounds, and percentages are taken against them, so it comes
 * before the experience of a new level. LateUpdate reads the rolling value, so the bar needs no
 * orders of its own.
 */
#include "game/hud/XPMeter.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/net/models/Levels.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/text/RollUpRichTextField.h"

namespace Velmora {

void XPMeter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&XPMeter::xpIcon, &XPMeter::levelMesh, &XPMeter::experienceRollUp, &XPMeter::progressBar>();
}

void XPMeter::SetLevel(int level) {
  levelMesh->text = std::to_string(level);
  // The bounds come from the player, not from `level`, so he must be on that level already.
  const LevelInfo& info = *PlayerProgressManager::GetInstance()->levelInfo;
  currentLevelExp = info.experienceBegin;
  nextLevelExp = info.experienceEnd;
}

Decimal XPMeter::PercentOf(Decimal experience) const {
  if (nextLevelExp <= currentLevelExp) return 100;
  const Decimal percent = (experience - currentLevelExp) * 100 / (nextLevelExp - currentLevelExp);
  // Rounded down, so that 100 isn't shown too early: in a level from 1000 to 3000, 1500 gives 25,
  // and 2999 gives 99.
  return std::clamp<Decimal>(percent.Floor(), 0, 100);
}

void XPMeter::RollUpExperience(Decimal experience) {
  experienceRollUp->SetRollUpTarget(PercentOf(experience), true);
}

void XPMeter::JumpToValues(int level, Decimal experience) {
  SetLevel(level);
  RollUpExperience(experience);
}

std::int64_t XPMeter::RedeemClaim(int claimId, Decimal experience) {
  const std::int64_t points = experienceRollUp->TakeClaim(claimId).value_or(0);
  experienceRollUp->RollOnTo(PercentOf(experience));
  return points;
}

void XPMeter::CutOff() { experienceRollUp->CutOff(); }

void XPMeter::LevelUpEventTriggered() { EffectsManager::GetInstance()->CreateXPMeterLevelUpEffect(xpIcon); }

void XPMeter::LateUpdate() {
  // It starts at -1, which no percentage is, so the first call sets the bar even at 0.
  if (shownByBar == experienceRollUp->DisplayedValue()) return;
  shownByBar = experienceRollUp->DisplayedValue();
  progressBar->SetProgressMeter(float(shownByBar) / 100);
}

}  // namespace Velmora
