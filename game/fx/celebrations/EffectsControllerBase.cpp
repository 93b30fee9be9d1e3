/*
 * Makes effects from bundle templates and keeps a list of those that a controller has to clear.
 */
#include "game/fx/celebrations/EffectsControllerBase.h"

#include "game/assets/AssetBundleManager.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {

Ref<SceneObject> NewEffect(std::string_view path, Vector3 position, Ref<SceneObject> parent) {
  const Ref<SceneObject> effect = Copy(
      AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", path), {.position = position});
  // Attached only after the copy was placed, since the position is one of the world and not
  // relative to the parent.
  if (effect && parent) effect->SetParent(parent);
  return effect;
}

Ref<SceneObject> EffectsControllerBase::AddObjToClearList(Ref<SceneObject> object) {
  if (!object) return {};
  // Drops objects that have ended by themselves, or the list would grow with each effect.
  std::erase_if(objectClearList, [](Ref<SceneObject> known) { return !known; });
  objectClearList.push_back(object);
  object->SetParent(ScreenUtils::GetSubview());
  return object;
}

void EffectsControllerBase::ClearEffects() {
  // The list is emptied before the first object is destroyed, so one added meanwhile starts a new
  // list.
  for (const Ref<SceneObject>& object : std::exchange(objectClearList, {})) Destroy(object);
}

}  // namespace Velmora
