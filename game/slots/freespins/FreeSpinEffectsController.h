#pragma once
#include <string>

#include "engine/tasks/TaskHandle.h"
#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

/// The mood of free spins, and their titles.
class FreeSpinEffectsController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  static constexpr const char* TITLE = "prefabs/widgets/ChipWinTitleText";

  /// A sound, the machine's effect over the reels and one around the button; what has the tag "SlotsBG" dims.
  void TriggerFreeSpinEffects(Ref<SceneObject> spinButton, const std::string& gameName, bool enabled);

  /// Two texts that pop up in the middle of the page. It ends shortly before they go. Their templates are in
  /// "main".
  FrameTask coCreateFreeSpinText(std::string topText, std::string bottomText, float topScale,
                                 float bottomScale, std::string topTemplate = TITLE,
                                 std::string bottomTemplate = TITLE);

  void ClearEffects() override;

 private:
  FrameTask coAddScreenEffect(std::string gameName);
  Ref<SceneObject> NewTitle(std::string_view path, const std::string& text);

  TaskHandle loading;
};

}  // namespace Velmora
