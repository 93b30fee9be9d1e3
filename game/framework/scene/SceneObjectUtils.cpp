/*
 * Helps other code find objects by path, switch and reparent them, measure what they cover and put
 * their pictures in order of depth. The measuring methods gather renderers into a `Frame`, a
 * rectangle in the world's x and y, and then convert it to the object's own coordinates or to the
 * screen. Searches report a missing object to the log and return an empty reference. The cameras
 * come from `CameraManager`, which must exist before a method that needs one is called.
 */
#include "game/framework/scene/SceneObjectUtils.h"

#include <fmt/format.h>
#include <limits>

#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/CameraManager.h"

namespace Velmora {
namespace {

// Put before a name when the plain one is not found.
constexpr std::string_view PLACEHOLDER_PREFIX = "NP-";
/// How far from the main camera the interface's things over the table stand.
constexpr float OVER_TABLE_DISTANCE = 200;

std::string PathOf(Ref<SceneObject> object) { return object ? object->Path() : ""; }

/// Grows from nothing until it holds all that was added.
struct Frame {
  // The limits start the wrong way round, at infinity, so the first point added sets all four.
  float left = std::numeric_limits<float>::infinity(), bottom = left, right = -left, top = -left;

  // The depth of the point is ignored.
  void Add(Vector3 point) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    bottom = std::min(bottom, point.y), top = std::max(top, point.y);
  }
  // A single point makes `left` equal `right`, which is not empty but has the size zero.
  bool IsEmpty() const { return left > right; }
  Vector2 Size() const { return IsEmpty() ? Vector2() : Vector2(right - left, top - bottom); }
};

/// The part of the world's picture plane that they cover.
Frame FrameOf(const std::vector<Ref<Renderer>>& renderers) {
  Frame frame;
  for (const Ref<Renderer>& renderer : renderers) {
    const Bounds box = renderer->WorldBounds();
    // A box without size would otherwise stretch the frame to wherever it happens to lie.
    if (box.size == Vector3::Zero()) continue;
    frame.Add(box.Min());
    frame.Add(box.Max());
  }
  return frame;
}

}  // namespace

Ref<Camera> SceneObjectUtils::FindViewCamera(CameraChoiceEnum choice) {
  const Ref<CameraManager> cameras = CameraManager::GetInstance();
  switch (choice) {
    // `DontAutoSet` gives the main camera, too. Any of these can be empty if the scene lacks that
    // camera.
    case CameraChoiceEnum::DontAutoSet:
    case CameraChoiceEnum::Main:
      return cameras->mainCamera;
    case CameraChoiceEnum::SubView:
      return cameras->subViewCamera;
    case CameraChoiceEnum::Strip:
      return cameras->stripCamera;
  }
  return {};
}

Ref<SceneObject> SceneObjectUtils::GetChildSceneObjectByName(Ref<SceneObject> parent, std::string_view path) {
  if (!parent) {
    KQLog::LogError("Can't get child gameobject, parent object is NULL!");
    return {};
  }
  const Ref<SceneObject> found = parent->Find(path);
  // The prefix goes before the whole path, not its last part: "Panel/Title" is tried again as
  // "NP-Panel/Title".
  return found ? found : parent->Find(std::string(PLACEHOLDER_PREFIX) + std::string(path));
}

Ref<SceneObject> SceneObjectUtils::GetObjectInHierarchy(Ref<SceneObject> parent, std::string_view path) {
  const Ref<SceneObject> found = GetChildSceneObjectByName(parent, path);
  // A missing parent ends here as well, so it is logged twice: by the search itself and then with
  // an empty path.
  if (!found) {
    KQLog::LogError(
        fmt::format("GameObject {} couldn't find component at name: {}, please check that it's correct!",
                    PathOf(parent), path));
  }
  return found;
}

// Stricter than `GetChildSceneObjectByName`: it does not try the placeholder's name. A child that
// is not found is not logged, only a missing parent is.
Ref<SceneObject> SceneObjectUtils::GetChild(Ref<SceneObject> parent, std::string_view path) {
  if (parent) return parent->Find(path);
  KQLog::LogError(
      fmt::format("[GameObjectUtils] GetChildGameObjectByName: Can't get child GameObject at path[{}] "
                  "because provided parent GameObject is NULL!",
                  path));
  return {};
}

void SceneObjectUtils::LogMissingObject(std::string_view type, Ref<SceneObject> parent) {
  KQLog::LogError(
      fmt::format("Failed to retrieve component of type: {} from object: {}", type, PathOf(parent)));
}

void SceneObjectUtils::LogMissingComponent(std::string_view type, Ref<SceneObject> parent,
                                           std::string_view path) {
  KQLog::LogError(
      fmt::format("[GameObjectUtils] GetComponentInHierarchy: Failed to retrieve component of type[{}] from "
                  "child at path[{}] under parent gameObject[{}]",
                  type, path, PathOf(parent)));
}

// All three values are relative to the parent, so the object then lies exactly on its parent's
// origin. The object must exist.
void SceneObjectUtils::ResetSceneObject(Ref<SceneObject> object) {
  object->SetLocalPosition({});
  object->SetLocalScale({1, 1, 1});
  object->SetLocalRotation({});
}

void SceneObjectUtils::SetActiveRecursively(Ref<SceneObject> object, bool active) {
  object->SetActive(active);
  // Every object below gets its own switch set, so what was switched individually before is lost.
  for (const Ref<SceneObject>& child : object->Children()) SetActiveRecursively(child, active);
}

void SceneObjectUtils::setShader(Ref<SceneObject> object, const std::string& shaderName) {
  // An object without a renderer is left alone, which lets `setShaderRecursivly` go through trees
  // that also hold plain groups.
  if (const Ref<Renderer> renderer = object->Get<Renderer>()) renderer->OwnMaterial()->shader = shaderName;
}

void SceneObjectUtils::setShaderRecursivly(Ref<SceneObject> object, const std::string& shaderName) {
  setShader(object, shaderName);
  for (const Ref<SceneObject>& child : object->Children()) setShaderRecursivly(child, shaderName);
}

// Measures what the object and those below it draw, in the object's own coordinates and without
// depth.
Bounds SceneObjectUtils::GetSceneObjectBounds(Ref<SceneObject> object,
                                              const std::vector<std::string>& ignored) {
  std::vector<Ref<Renderer>> renderers = object->AllBelow<Renderer>();
  for (const std::string& name : ignored) {
    const Ref<SceneObject> child = GetChildSceneObjectByName(object, name);
    if (!child) continue;
    // Leaving out a child leaves out everything below it. A name that is not found is skipped.
    for (const Ref<Renderer>& renderer : child->AllBelow<Renderer>()) std::erase(renderers, renderer);
  }
  if (renderers.empty()) {
    KQLog::LogError(
        "GameObjectUtils::GetGameObjectBounds() - Trying to get the bounds of a game object with no Renderer "
        "components!");
  }
  const Frame world = FrameOf(renderers);
  // Reached without renderers, but also when none of them has a size yet.
  if (world.IsEmpty()) return {};
  Frame own;
  // All four corners are converted, because a turned or mirrored object can swap the sides;
  // `Frame` sorts them again. For an object at the origin with scale 2, a world span of -4 to 4
  // becomes -2 to 2.
  for (const float x : {world.left, world.right}) {
    for (const float y : {world.bottom, world.top})
      own.Add(object->ToLocal({x, y, object->WorldPosition().z}));
  }
  return Bounds::Between({own.left, own.bottom}, {own.right, own.top});
}

void SceneObjectUtils::AddBoxCollider(Ref<SceneObject> object) {
  // The bounds are already in the object's own coordinates, as the collider takes them. They are
  // measured once, so the collider does not follow a picture that changes later.
  const Bounds bounds = GetSceneObjectBounds(object);
  const Ref<BoxCollider> collider = object->Add<BoxCollider>();
  collider->center = bounds.center;
  collider->size = bounds.size;
}

Rect SceneObjectUtils::GetScreenRenderRect(Ref<SceneObject> object) {
  const std::vector<Ref<Renderer>> renderers = object->AllBelow<Renderer>();
  if (renderers.empty()) {
    KQLog::LogWarning(fmt::format(
        "GameObjectUtils::GetScreenRenderRect() - Trying to get the render rect of a game object with "
        "no Renderer components! Object name is \"{}\".",
        object->name));
  }
  const Frame frame = FrameOf(renderers);
  const Ref<Camera> camera = FindViewCamera(CameraChoiceEnum::Main);
  if (frame.IsEmpty() || !camera) return {};
  const Vector3 low = camera->WorldToScreen({frame.left, frame.bottom});
  const Vector3 high = camera->WorldToScreen({frame.right, frame.top});
  // Here y counts from the top, while the camera's counts from the bottom. On a screen 1080 high,
  // a picture between 200 and 300 gets y = 1080 - 300 = 780 and the height 100.
  return {low.x, The<Gpu>().Size().y - high.y, high.x - low.x, high.y - low.y};
}

// Judges by the main camera. Touching the edge is enough: a rectangle at x = -50 that is 50 wide
// ends at 0 and still counts.
bool SceneObjectUtils::IsVisible(Ref<SceneObject> object) {
  const Rect rect = GetScreenRenderRect(object);
  const Vector2 screen = The<Gpu>().Size();
  // What has no picture yet counts as visible.
  return rect.x <= screen.x && rect.Right() >= 0 && rect.y <= screen.y && rect.Top() >= 0;
}

Vector2 SceneObjectUtils::GetBoundSize(Ref<SceneObject> object) {
  Frame frame = FrameOf(object->AllBelow<Renderer>());
  // An object that draws nothing itself adds its position, so the size reaches from there to its
  // children's pictures. With the object at x = 0 and a child covering 3 to 5, the width is 5, not
  // 2. With no renderers at all, the size is zero.
  if (!object->Get<Renderer>()) frame.Add(object->WorldPosition());
  return frame.Size();
}

Vector2 SceneObjectUtils::GetTextBoundsSize(Ref<SceneObject> object) {
  Frame frame;
  // The origin always belongs to the frame. Each text adds its box in its own coordinates, so
  // where the children stand has no influence: boxes from -1 to 1 and from 0 to 4 give the width
  // 5. Only direct children are asked.
  frame.Add({});
  for (const Ref<SceneObject>& child : object->Children()) {
    const Ref<RichText> text = child->Get<RichText>();
    if (!text) continue;
    frame.Add(text->LocalBounds().Min());
    frame.Add(text->LocalBounds().Max());
  }
  return frame.Size();
}

Ref<SceneObject> SceneObjectUtils::AddAndPosition(Ref<SceneObject> source, Ref<SceneObject> target,
                                                  Vector3 offset) {
  const Ref<SceneObject> copy = Copy(source);
  if (!copy) return {};
  // Cleared before the copy gets its parent. As `AddExistingObjectAndPosition` keeps the world's
  // values when parenting, the copy does not take on the target's rotation.
  copy->SetLocalRotation({});
  AddExistingObjectAndPosition(copy, target, offset);
  return copy;
}

void SceneObjectUtils::AddExistingObjectAndPosition(Ref<SceneObject> object, Ref<SceneObject> target,
                                                    Vector3 offset) {
  const std::string attempt = "[GameObjectUtils] AddExistingObjectAndPosition: Attempt to add ";
  if (!object) return KQLog::LogError(attempt + "null GameObject!");
  if (!target) return KQLog::LogError(attempt + "gameObject[" + object->name + "] to null parent!");
  // Size and rotation in the world survive the change of parent. The position is set afterwards,
  // since parenting would otherwise recompute it; `offset` is thus relative to the target.
  object->SetParent(target, Keep::World);
  object->SetLocalPosition(offset);
}

Ref<SceneObject> SceneObjectUtils::AddNewObjectAndPosition(Ref<SceneObject> target) {
  const Ref<SceneObject> object = NewObject("New Object");
  AddExistingObjectAndPosition(object, target);
  return object;
}

// Numbers the whole tree from the greatest z to the smallest, overwriting earlier sorting orders.
// Objects at the same depth share a number: depths 5, 5 and 3 get 0, 0 and 1.
void SceneObjectUtils::TransformZLayerExpensive(Ref<SceneObject> object) {
  std::vector<Ref<SceneObject>> all = {object};
  // Goes by index because the list grows during the loop, which can invalidate iterators.
  for (std::size_t i = 0; i < all.size(); ++i) {
    for (const Ref<SceneObject>& child : all[i]->Children()) all.push_back(child);
  }
  const auto depthOf = [](const Ref<SceneObject>& each) { return each->WorldPosition().z; };
  std::ranges::sort(all, std::greater(), depthOf);
  int order = 0;
  for (std::size_t i = 0; i < all.size(); ++i) {
    // Objects without a renderer count here as well, so the numbers of the renderers may have
    // gaps.
    if (i > 0 && depthOf(all[i]) < depthOf(all[i - 1])) ++order;
    if (const Ref<Renderer> renderer = all[i]->Get<Renderer>()) renderer->sortingOrder = order;
  }
}

void SceneObjectUtils::TransformZLayerSort(Ref<SceneObject> object, int layer) {
  const float depth = object->WorldPosition().z;
  for (const Ref<SceneObject>& child : object->Children()) {
    const Ref<Sprite> sprite = child->Get<Sprite>();
    // A child without a sprite is passed over together with everything below it.
    if (!sprite) continue;
    sprite->sortingOrder = layer + 1;
    const float childDepth = child->WorldPosition().z;
    // The child itself gets `layer` + 1 whatever its depth; the comparison only changes what is
    // handed down. From layer 5, a child gets 6, and its own children get 7 if its z is greater
    // than its parent's, 6 if equal and 5 if smaller.
    TransformZLayerSort(child, layer + (childDepth > depth) - (childDepth < depth));
  }
}

void SceneObjectExtensions::SetMaterialTexture(Ref<SceneObject> object, std::shared_ptr<Texture> texture) {
  const Ref<Renderer> renderer = object ? object->Get<Renderer>() : Ref<Renderer>();
  if (renderer) renderer->OwnMaterial()->texture = std::move(texture);
}

std::shared_ptr<Texture> SceneObjectExtensions::GetMainTexture(Ref<SceneObject> object) {
  const Ref<Renderer> renderer = object ? object->Get<Renderer>() : Ref<Renderer>();
  // Gives null if the object, its renderer or the material is missing.
  return renderer && renderer->material ? renderer->material->texture : nullptr;
}

Vector2 CameraUtils::GetScaledResolution() {
  const Ref<Camera> camera = CameraManager::GetInstance()->ActiveCamera();
  // Without an active camera, the size of the screen stands in.
  return camera ? camera->Look().Extent() : The<Gpu>().Size();
}

void CameraPositionUtility::PositionUIAtPosition(Ref<Camera> perspectiveCamera, Ref<SceneObject> uiObject,
                                                 Vector3 position, Vector3 offset) {
  const Ref<Camera> main = SceneObjectUtils::FindViewCamera(SceneObjectUtils::CameraChoiceEnum::Main);
  if (!perspectiveCamera || !main || !uiObject) return;
  // The way leads over the screen: the point is projected with one camera and taken back into the
  // world with the main one. Its own depth is dropped, so the thing always stands at the same
  // distance, before the offset.
  const Vector2 seenAt = perspectiveCamera->WorldToScreen(position).XY();
  // The offset is added after the conversion and so counts in units of the world, not in pixels.
  uiObject->SetWorldPosition(main->ScreenToWorld({seenAt, OVER_TABLE_DISTANCE}) + offset);
}

}  // namespace Velmora
