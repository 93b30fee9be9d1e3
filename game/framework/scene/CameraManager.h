#pragma once
#include <string_view>

#include "engine/draw/Camera.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// The cameras of the first scene, which says there what each of them draws, and the colour that can cover
/// all they show.
class CameraManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<CameraManager> GetInstance() { return Manager::GetInstance<CameraManager>(); }

  /// Found when it wakes; none where the scene has none. The strip's and the upper dialog camera begin
  /// switched off.
  Ref<Camera> mainCamera, subViewCamera, dialogCamera, uiDialogCamera, backgroundCamera, stripCamera;

  void SwitchToMainCamera();
  /// The one whose page is shown: the main one, or else that of the pages with their own.
  Ref<Camera> ActiveCamera() const;
  bool IsMainCameraActive() const { return mainCamera && ActiveCamera() == mainCamera; }

  bool IsFading() const { return bool(fadeColor); }
  /// Covers the screen with a colour, a template in "Prefabs/System/". It stays until `FadeToClear`, unless
  /// it is destroyed on completion. The callback always comes, at once when there is nothing to wait for.
  void Fade(std::string_view colorTemplateName, float fadeTime, bool destroyOnCompletion,
            Callback<> callback = {});
  void FadeToClear(float fadeTime, bool destroyOnCompletion, Callback<> callback = {});

  void Awake() override;

 private:
  FrameTask coFade(float alpha, float fadeTime, bool destroyOnCompletion, Callback<> callback);

  Ref<SceneObject> fadeColor;
  TaskHandle stepping;
  int fades = 0;
};

}  // namespace Velmora
