/*
 * Declares effects that spread over many frames as tasks. Their parameters are passed by value, so
 * they still exist when a task resumes, and the class adds no fields through which running effects
 * could disturb each other.
 */
#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

/// The short effects of the meters and the reels; `EffectsManager` tells what each is.
class SmallEffectsController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  FrameTask coCreateLoyaltyChips(Vector3 position, int claimId, Callback<> complete);
  FrameTask coCreateXpIcons(Vector3 position, int claimId, Callback<> complete);
  FrameTask coCreateXPMeterLevelUpEffect(Ref<SceneObject> icon);
  FrameTask coCreateAnticipation(bool isWin, std::string gameName, Vector3 position, float scale);
  // `attached` is not called when the button or the template is gone.
  FrameTask coAddGlowEffect(Ref<SceneObject> button, std::string bundle, std::string path,
                            Callback<Ref<SceneObject>> attached);
};

}  // namespace Velmora
