#pragma once
#include <string>

#include "engine/tasks/TaskHandle.h"
#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

/// The mood of free spins, and their titles.
class FreeSpinEffectsController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  /// A sound, the machine's effect over the reels and one around the button; what has the tag "SlotsBG" dims.
  void TriggerFreeSpinEffects(Ref<SceneObject> spinButton, const std::string& gameName, bool enabled);

  /// Two texts that pop up in the middle of the page. It ends shortly before they go.
  FrameTask coCreateFreeSpinText(std::string topText, std::string bottomText, float topScale,
                                 float bottomScale);

  void ClearEffects() override;

 private:
  FrameTask coAddScreenEffect(std::string gameName);
  Ref<SceneObject> NewTitle(const std::string& text);

  TaskHandle loading;
};

}  // namespace Velmora
