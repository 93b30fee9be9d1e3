#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class ProgressBarController;
class RollUpRichTextField;

/// How far loading has come: a percentage that counts up, and a bar that grows with it.
class LoadingBar : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RollUpRichTextField> progressRollUp;
  Ref<ProgressBarController> progressFill;
  /// Rides on the end of the fill, from where the template puts it. None where there is none.
  Ref<SceneObject> progressThumb;

  /// Rolls on to this percentage. It never goes back; 100 is there at once.
  void RollUpProgress(Decimal percentage);
  /// Empty, for the next loading.
  void Reset();

  void Awake() override;
  void LateUpdate() override;

 private:
  float thumbStart = 0;
  /// How much of the bar is filled.
  float shown = 0;
};

}  // namespace Velmora
