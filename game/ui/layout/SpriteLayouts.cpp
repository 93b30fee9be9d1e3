/*
 * Puts sprites in drawing order, sizes them and adjusts their anchors, through small components
 * that work on their own object and don't call one another. The two sorters turn world depth into
 * `sortingOrder` by the shared `DepthOrder`, and do so again in each Update. Tiling, rescaling and
 * anchoring happen once, in Awake or Start, so the sprite or anchor they need must be there by
 * then; without it they change nothing.
 */
#include "game/ui/layout/SpriteLayouts.h"

#include "engine/device/DeviceFacts.h"
#include "engine/draw/Camera.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

namespace {

// Bounds the copies however small the sprite is: at most 64 rows of 65.
constexpr int MOST_REPEATS = 64;

// A greater z gives a lower order, in steps of a tenth: z 2.57 becomes 25, then -25. Depths within
// the same tenth tie.
int DepthOrder(Ref<SceneObject> object) { return -int(object->WorldPosition().z * 10); }

}  // namespace

void Sprite2DChildFirstSortOrder::Update() { SetTransformChildrenSort(DepthOrder(Object()), Object()); }

// `order` is passed by value, so what a subtree counts doesn't carry over to its siblings. From 5,
// the children get 6 and 7, and the first child's own children begin at 7 too.
void Sprite2DChildFirstSortOrder::SetTransformChildrenSort(int order, Ref<SceneObject> object) {
  if (const Ref<Renderer> renderer = object->Get<Renderer>()) renderer->sortingOrder = order;
  for (const Ref<SceneObject>& child : object->Children()) SetTransformChildrenSort(++order, child);
}

void Sprite2DPerspectiveSortOrderAlt::Start() {
  Component::Start();
  sorted = Object()->AllBelow<Renderer>(Inactive::Include);
  Sort();
}

void Sprite2DPerspectiveSortOrderAlt::Sort() {
  for (const Ref<Renderer>& renderer : sorted) {
    if (renderer) renderer->sortingOrder = DepthOrder(renderer->Object());
  }
}

Ref<Sprite2DPerspectiveSortManager> Sprite2DPerspectiveSortManager::GetInstance(Ref<SceneObject> parent) {
  auto& instance = The<Ref<Sprite2DPerspectiveSortManager>>();
  // Once there is one, `parent` no longer matters; with neither, the answer is null.
  if (!instance && parent)
    instance = NewObject("Sprite2DPerspectiveSortManager", parent)->Add<Sprite2DPerspectiveSortManager>();
  return instance;
}

void Sprite2DRepeatingSprite::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Sprite2DRepeatingSprite::sprite, &Sprite2DRepeatingSprite::rows,
               &Sprite2DRepeatingSprite::columns>();
}

void Sprite2DRepeatingSprite::Start() {
  Component::Start();
  const Vector2 size = sprite ? sprite->Size() : Vector2();
  // Also keeps a missing sprite from the divisions and the copying below.
  if (size.x <= 0 || size.y <= 0) return;
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(Object());
  const Rect screen = camera ? camera->ScreenExtents() : Rect();
  // Rounded to the nearest whole number: a screen 10 high takes 3 rows of a sprite 3 high.
  if (rows == -1) rows = int(std::nearbyint(screen.height / size.y));
  if (columns == -1) columns = int(std::nearbyint(screen.width / size.x));
  for (int row = 0; row < std::min(rows, MOST_REPEATS); ++row) {
    for (int column = 0; column <= std::min(columns, MOST_REPEATS); ++column) {
      Copy(sprite->Object(), {.parent = Object(), .position = size * Vector2(float(column), float(row))})
          ->SetActive(true);
    }
  }
}

Vector3 Sprite2DSpriteInfo::getBounds() const {
  const Ref<Sprite> sprite = Object()->Get<Sprite>();
  Vector3 size = sprite ? sprite->Size() : Vector2();
  // Multiplies the local scales up to the root: a width of 2, scaled by 3 here and by 0.5 in the
  // parent, gives 3.
  for (Ref<SceneObject> object = Object(); object; object = object->Parent())
    size = size * object->LocalScale();
  return size;
}

void Sprite2DTexelAutoScale::Awake() {
  Component::Awake();
  const Ref<Sprite> sprite = Object()->Get<Sprite>();
  const SpriteShape* const shape = sprite ? sprite->Shape() : nullptr;
  if (!shape || shape->visible.width <= 0 || shape->visible.height <= 0) return;
  // A sliced sprite grows by its size, which leaves its borders unstretched; others grow by their
  // scale. With a source 100 wide of which 80 are visible, either becomes 1.25 times as wide.
  Vector2& measure = sprite->kind == Sprite::Kind::Sliced ? sprite->size : sprite->scale;
  measure = measure *
            Vector2(shape->source.width / shape->visible.width, shape->source.height / shape->visible.height);
}

void ButtonSizer::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ButtonSizer::buttonParts>();
}

void ButtonSizer::SetButtonSize(float width, float height) {
  for (const Ref<Sprite>& part : buttonParts) {
    if (part) part->size = {width, height};
  }
}

void AutoAnchor::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoAnchor::cameraChoice>();
}

void AutoAnchor::Awake() {
  Component::Awake();
  const Ref<CameraAnchor> anchor = Object()->Get<CameraAnchor>();
  const Ref<SceneObject> viewport = The<Scene>().Root("Viewport");
  if (anchor && viewport)
    anchor->camera =
        viewport->Find<Camera>(cameraChoice == CameraChoice::Main ? "MainCamera" : "SubViewCamera");
}

void Sprite2DAnchorSafeAreaAdjustment::Start() {
  Component::Start();
  const Ref<CameraAnchor> anchor = Object()->Get<CameraAnchor>();
  const SafeArea& hidden = The<DeviceFacts>().safeArea;
  const Vector2 lost{float(hidden.left + hidden.right), float(hidden.top + hidden.bottom)};
  if (!anchor || (lost.x <= 1 && lost.y <= 1)) return;
  // Turns the anchor's parts into a direction: 0 becomes 1, a half becomes 0 and 1 becomes -1. A
  // corner then moves sideways by half of what both sides lose, 30 for 40 and 20; a point at half
  // width moves up or down by the whole loss.
  const Vector2 inward = Vector2::One() - PartsOf(anchor->anchor) * 2;
  if (inward.y != 0)
    anchor->offset = inward.x != 0 ? Vector2(inward.x * lost.x / 2, 0) : Vector2(0, inward.y * lost.y);
}

}  // namespace Velmora
