/*
 * Counts a percentage up in the text and lets the fill and its thumb follow that count in each
 * late update, where the fill only moves forward until it is reset.
 */
#include "game/views/loading/LoadingBar.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/text/RollUpRichTextField.h"

namespace Velmora {

void LoadingBar::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LoadingBar::progressRollUp, &LoadingBar::progressFill, &LoadingBar::progressThumb>();
}

void LoadingBar::Awake() {
  Component::Awake();
  if (progressThumb) thumbStart = progressThumb->LocalPosition().x;
}

void LoadingBar::RollUpProgress(Decimal percentage) {
  if (percentage >= 100) {
    progressRollUp->ForceJumpToValue(100);
  } else if (percentage > progressRollUp->GetRollupTarget()) {
    // A percentage at or below the present target is dropped, so late or repeated reports change
    // nothing.
    progressRollUp->RollOnTo(percentage);
  }
}

void LoadingBar::Reset() {
  progressRollUp->ForceJumpToValue(0);
  // Must be cleared with the text, for LateUpdate keeps the larger value.
  shown = 0;
}

void LoadingBar::LateUpdate() {
  // The text shows whole percents; the bar moves smoothly between them.
  const float from(progressRollUp->currentValue), to(progressRollUp->GetRollupTarget());
  const float rolled = std::min(float(progressRollUp->GetCompletionRatio()), 1.0f);
  // Halfway from 20 to 60 this gives 0.4, a share and not a percentage.
  shown = std::max(shown, Lerp(from, to, rolled) / 100);
  progressFill->SetProgressMeter(shown);
  if (progressThumb) progressThumb->SetLocalX(thumbStart + shown * progressFill->MeterPixelWidth);
}

}  // namespace Velmora
