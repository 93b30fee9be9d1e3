/*
 * Finds the cameras by name below the root object "Viewport" and lays a coloured object over the
 * active one. `Fade` replaces that object and raises its alpha to 1, `FadeToClear` takes the alpha
 * of the same object to 0, and both leave the work to `coFade`. `fadeColor`, `stepping` and
 * `fades` are shared between overlapping fades, so that a newer one can stop the older and keep
 * its object.
 */
#include "game/framework/scene/CameraManager.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/scene/Sprite2DUtils.h"

namespace Velmora {
namespace {

constexpr std::string_view FADE_COLORS = "Prefabs/System/";

struct CameraPlace {
  Ref<Camera> CameraManager::* camera;
  std::string_view name;
};
// Pairs each member with the name it is searched by, so `Awake` can fill them all in one loop. A
// new camera member stays empty until it has a line here.
constexpr CameraPlace CAMERAS[] = {
    {&CameraManager::mainCamera, "MainCamera"},
    {&CameraManager::subViewCamera, "SubViewCamera"},
    {&CameraManager::dialogCamera, "DialogCamera"},
    {&CameraManager::uiDialogCamera, "UI-DialogCamera"},
    {&CameraManager::backgroundCamera, "SlotsBackgroundCamera"},
    {&CameraManager::stripCamera, "StripCamera"},
};

void Switch(Ref<Camera> camera, bool on) {
  if (camera) camera->Object()->SetActive(on);
}

}  // namespace

void CameraManager::Describe(ClassTable& table) { Manager::Describe(table); }

void CameraManager::Awake() {
  Manager::Awake();
  if (const Ref<SceneObject> viewport = The<Scene>().Root("Viewport")) {
    for (const auto& [camera, name] : CAMERAS) this->*camera = viewport->Find<Camera>(name);
  }
  // These also run without a viewport, since `Switch` passes over an empty camera.
  Switch(stripCamera, false);
  Switch(uiDialogCamera, false);
  Switch(mainCamera, true);
}

void CameraManager::SwitchToMainCamera() { Switch(mainCamera, true); }

Ref<Camera> CameraManager::ActiveCamera() const {
  // The order decides: while both are active, the main camera wins. With neither active the result
  // is empty, and `Fade` then makes no cover.
  for (const Ref<Camera>& camera : {mainCamera, subViewCamera}) {
    if (camera && camera->Object()->IsActive()) return camera;
  }
  return {};
}

void CameraManager::Fade(std::string_view colorTemplateName, float fadeTime, bool destroyOnCompletion,
                         Callback<> callback) {
  // The old cover has to go before `fadeColor` is overwritten below, or nothing here would refer
  // to it any more.
  Destroy(fadeColor);
  const Ref<Camera> camera = ActiveCamera();
  const Ref<SceneObject> color =
      The<TemplateLibrary>().Template(std::string(FADE_COLORS) + std::string(colorTemplateName));
  if (camera && color) {
    fadeColor = Copy(color, {.parent = camera->Object()});
    if (IsMainCameraActive()) {
      // Stretches the cover to what the main camera sees. Below the other camera it keeps the
      // place and scale of its template.
      const Vector2 seen = camera->Look().Extent();
      fadeColor->SetLocalPosition({0, 0, CommonConfig::ZPOS_OFFSET_CAMERA_FADE});
      fadeColor->SetLocalScale({seen.x, seen.y, 1});
    }
  }
  StartTask(coFade(1, fadeTime, destroyOnCompletion, std::move(callback)));
}

void CameraManager::FadeToClear(float fadeTime, bool destroyOnCompletion, Callback<> callback) {
  StartTask(coFade(0, fadeTime, destroyOnCompletion, std::move(callback)));
}

FrameTask CameraManager::coFade(float alpha, float fadeTime, bool destroyOnCompletion, Callback<> callback) {
  // Kept locally, because `fadeColor` may point to a newer cover once the steps have ended.
  const Ref<SceneObject> fading = fadeColor;
  const Ref<Renderer> color = fading ? fading->Get<Renderer>() : Ref<Renderer>();
  // The first fade gets number 1. If a second begins before it is through, `fades` is 2, and the
  // first no longer destroys anything.
  const int number = ++fades;
  // Without this, a `FadeToClear` during a `Fade` would leave two tasks writing the alpha of one
  // object.
  stepping.Stop();
  if (color && fadeTime > 0) {
    const TaskHandle steps = stepping =
        StartTask(Sprite2DUtils::Fade(color, alpha, fadeTime, CommonConfig::CAMERA_FADE_INTERVAL));
    co_await steps;
  } else if (color) {
    // A time of zero or less sets the final alpha in one go, with nothing to wait for.
    color->color.a = alpha;
  }
  // Another fade may have taken over meanwhile.
  if (number == fades && destroyOnCompletion) Destroy(fading);
  callback();
}

}  // namespace Velmora
