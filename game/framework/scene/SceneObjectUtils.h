#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ClassInfo.h"
#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Camera;
class Texture;

/// What the game asks of scene objects beyond the engine's own functions.
struct SceneObjectUtils {
  /// What stands in templates to say with which camera a widget is seen.
  NAMED_MEMBER_ENUM(CameraChoiceEnum, DontAutoSet, Main, SubView, Strip);
  static Ref<Camera> FindViewCamera(CameraChoiceEnum choice);

  /// By path; also finds a placeholder that stands for it, "NP-Title" for "Title".
  static Ref<SceneObject> GetChildSceneObjectByName(Ref<SceneObject> parent, std::string_view path);
  // The same for what has to be there: logs what is missing.
  static Ref<SceneObject> GetObjectInHierarchy(Ref<SceneObject> parent, std::string_view path);
  template <class T>
  static Ref<T> GetComponentInHierarchy(Ref<SceneObject> parent, std::string_view path) {
    if (const Ref<SceneObject> object = GetObjectInHierarchy(parent, path)) return object->template Get<T>();
    LogMissingObject(FullNameOf<T>(), parent);
    return {};
  }
  /// By path alone.
  static Ref<SceneObject> GetChild(Ref<SceneObject> parent, std::string_view path);
  template <class T>
  static Ref<T> GetChildComponent(Ref<SceneObject> parent, std::string_view path) {
    const Ref<SceneObject> child = GetChild(parent, path);
    const Ref<T> found = child ? child->template Get<T>() : Ref<T>();
    if (!found) LogMissingComponent(FullNameOf<T>(), parent, path);
    return found;
  }

  // These keep the size and the turn that the new object has in the world, whatever the parent's are: on the
  // tilted table, too. `Copy(source, {.parent = ...})` takes on the parent's.
  /// A copy of the template, so far from the target on the target's axes; none of none.
  static Ref<SceneObject> AddAndPosition(Ref<SceneObject> source, Ref<SceneObject> target,
                                         Vector3 offset = {});
  static void AddExistingObjectAndPosition(Ref<SceneObject> object, Ref<SceneObject> target,
                                           Vector3 offset = {});
  /// An empty object at the target's place.
  static Ref<SceneObject> AddNewObjectAndPosition(Ref<SceneObject> target);
  /// At the world's origin.
  template <class T>
  static Ref<T> CreateChildObjectWithComponent(Ref<SceneObject> parent, std::string_view name) {
    const Ref<SceneObject> object = NewObject(name);
    if (parent) object->SetParent(parent, Keep::World);
    return object->template Add<T>();
  }

  /// At its parent, as large as that and not turned.
  static void ResetSceneObject(Ref<SceneObject> object);
  /// Itself and everything below it.
  static void SetActiveRecursively(Ref<SceneObject> object, bool active);
  /// For this object alone, whoever shares its material. `Material::shader` lists the names.
  static void setShader(Ref<SceneObject> object, const std::string& shaderName);
  static void setShaderRecursivly(Ref<SceneObject> object, const std::string& shaderName);

  /// Of all that shows on and below it, flat and in its own space; without what is below the ignored
  /// children.
  static Bounds GetSceneObjectBounds(Ref<SceneObject> object, const std::vector<std::string>& ignored = {});
  /// As large as the object's bounds: what a finger touches of it.
  static void AddBoxCollider(Ref<SceneObject> object);
  /// What the main camera sees of it, in pixels from the upper left corner of the screen.
  static Rect GetScreenRenderRect(Ref<SceneObject> object);
  static bool IsVisible(Ref<SceneObject> object);
  /// Of all that shows on and below it, in the world; with its own place, where it shows nothing itself.
  static Vector2 GetBoundSize(Ref<SceneObject> object);
  /// The room that holds each of the texts on its direct children, as if they all stood at one place.
  static Vector2 GetTextBoundsSize(Ref<SceneObject> object);

  /// Gives all that shows below it sorting orders by its depth: 0 for the farthest, one more for each that is
  /// nearer.
  static void TransformZLayerExpensive(Ref<SceneObject> object);
  /// Puts the sprites on its children one above `layer`, and theirs on a layer that is one higher where the
  /// child is farther away than the object, one lower where it is nearer.
  static void TransformZLayerSort(Ref<SceneObject> object, int layer);

 private:
  static void LogMissingObject(std::string_view type, Ref<SceneObject> parent);
  static void LogMissingComponent(std::string_view type, Ref<SceneObject> parent, std::string_view path);
};

/// The picture that a renderer's material shows. Nothing happens where there is none.
struct SceneObjectExtensions {
  static void SetMaterialTexture(Ref<SceneObject> object, std::shared_ptr<Texture> texture);
  static std::shared_ptr<Texture> GetMainTexture(Ref<SceneObject> object);
};

/// What pages need to know of their camera.
struct CameraUtils {
  /// Width and height of what the page's camera sees, in units.
  static Vector2 GetScaledResolution();
};

/// Brings the pictures of two cameras into line.
struct CameraPositionUtility {
  /// Puts an object of the interface over a place that another camera sees.
  static void PositionUIAtPosition(Ref<Camera> perspectiveCamera, Ref<SceneObject> uiObject, Vector3 position,
                                   Vector3 offset = {});
};

}  // namespace Velmora
