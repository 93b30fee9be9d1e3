/*
 * Answers what a player could read and touch in the running scene, by walking its object tree.
 * Active gathers components by type, while Collect and HangsFrom find objects by a path of names.
 * ObstacleTo decides about touches: it lets IsInView check the object's middle first, then casts a
 * ray from the same point through RaycastManager. Reachable and Describe run that check over the
 * whole scene. Nothing is kept between calls, so an answer holds only until the next change of the
 * scene.
 */
#include "tests/support/Screen.h"

#include <fmt/format.h>

#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/Scene.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora::Screen {
namespace {

// A text with less alpha than the first counts as invisible, an object with a world scale below
// the second in x or y as flattened to nothing.
constexpr float FAINTEST = 0.05f, SMALLEST = 0.001f;

template <class T>
std::vector<Ref<T>> Active(Ref<SceneObject> top = {}) {
  std::vector<Ref<T>> all;
  for (const Ref<SceneObject>& root : top ? std::vector{top} : The<Scene>().Roots()) {
    for (const Ref<T>& found : root->AllBelow<T>()) {
      if (found->IsActive()) all.push_back(found);
    }
  }
  return all;
}

// For "Slot" this accepts "Slot" and "Slot(Clone)", but not "Slots": what follows the name must be
// nothing or begin with the clone suffix.
bool IsCalled(Ref<SceneObject> object, std::string_view name) {
  const std::string_view own = object->name;
  return own.starts_with(name) &&
         (own.size() == name.size() || own.substr(name.size()).starts_with("(Clone)"));
}

// Climbs from the parent and strikes off the last name at each match, so strangers may stand
// between. For A/X/B/C and the names A, B, it strikes B, passes X and strikes A. No names hold at
// once.
bool HangsFrom(Ref<SceneObject> object, std::span<const std::string_view> names) {
  for (object = object->Parent(); object && !names.empty(); object = object->Parent()) {
    if (IsCalled(object, names.back())) names = names.first(names.size() - 1);
  }
  return names.empty();
}

// There must be at least one name, since the last is read without a check. An inactive object ends
// the descent, and a match doesn't, so matches inside matches are found too.
void Collect(Ref<SceneObject> object, std::span<const std::string_view> names,
             std::vector<Ref<SceneObject>>& found) {
  if (!object || !object->IsActive()) return;
  if (IsCalled(object, names.back()) && HangsFrom(object, names.first(names.size() - 1)))
    found.push_back(object);
  for (std::size_t i = 0; i < object->ChildCount(); ++i) Collect(object->Child(i), names, found);
}

// An object is within itself; a null top contains nothing, because the climb then ends at null.
bool IsWithin(Ref<SceneObject> object, Ref<SceneObject> top) {
  while (object && object != top) object = object->Parent();
  return bool(object);
}

Ref<Camera> CameraOf(Ref<SceneObject> object) {
  const Ref<GuiWidgetBase> widget = object->Get<GuiWidgetBase>();
  return widget && widget->viewCamera ? widget->viewCamera : RaycastManager::GetInstance()->CameraOf(object);
}

// The collider comes first because it is what a ray can hit; the drawn bounds and the bare
// position only stand in for it.
Vector3 MiddleOf(Ref<SceneObject> object) {
  if (const Ref<BoxCollider> collider = object->Get<BoxCollider>()) return collider->WorldBounds().center;
  const std::optional<Bounds> shown = WorldBoundsBelow(object);
  return shown ? shown->center : object->WorldPosition();
}

/// That point of it is on the screen, and inside all frames that it slides through.
bool IsInView(Ref<SceneObject> object, Vector3 point) {
  const Ref<Camera> camera = CameraOf(object);
  const Vector3 scale = object->WorldScale();
  if (!camera || std::abs(scale.x) < SMALLEST || std::abs(scale.y) < SMALLEST) return false;
  const Vector3 seen = camera->WorldToViewport(point);
  // The viewport runs from 0 to 1 both ways, and a negative z lies behind the camera.
  if (seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1 || seen.z < 0) return false;
  for (; object; object = object->Parent()) {
    const Ref<SortingGroup> group = object->Get<SortingGroup>();
    if (const auto clip = group ? group->Clip() : std::nullopt; clip && !clip->Contains(point)) return false;
  }
  return true;
}

// Sprites drop out and line breaks become blanks, so "Win\nbig" reads "Win big".
std::string Plain(std::string_view text) {
  std::string plain;
  for (const MarkupPiece& piece : ReadMarkup(text)) {
    if (piece.sprite.empty()) AppendCodePoint(plain, piece.letter == '\n' ? ' ' : piece.letter);
  }
  return std::string(Trim(plain));
}

}  // namespace

std::vector<ShownText> Texts(Ref<SceneObject> top) {
  std::vector<ShownText> texts;
  for (const Ref<RichText>& text : Active<RichText>(top)) {
    if (text->text.empty() || text->color.a < FAINTEST) continue;
    if (IsInView(text->Object(), text->WorldBounds().center))
      texts.push_back({text->Object(), Plain(text->text)});
  }
  return texts;
}

std::vector<Ref<SceneObject>> Named(std::string_view name) {
  const std::vector<std::string_view> names = Split(name, "/");
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SceneObject>& root : The<Scene>().Roots()) Collect(root, names, found);
  return found;
}

Ref<SceneObject> TouchedBy(Ref<SceneObject> object) {
  if (object->Get<BoxCollider>()) return object;
  const std::vector<Ref<GuiWidgetBase>> below = Active<GuiWidgetBase>(object);
  // With several widgets below, or none, the choice would be arbitrary, so the one above is taken.
  const Ref<GuiWidgetBase> widget = below.size() == 1 ? below[0] : object->Above<GuiWidgetBase>();
  return widget ? widget->Object() : object;
}

Vector2 PointOf(Ref<SceneObject> object) {
  const Ref<Camera> camera = CameraOf(object);
  // Without a camera the point is (0, 0), a real corner of the screen. ObstacleTo isn't misled by
  // it, as IsInView has already refused such an object.
  const Vector3 point = camera ? camera->WorldToScreen(MiddleOf(object)) : Vector3();
  return {point.x, point.y};
}

std::string ObstacleTo(Ref<SceneObject> object) {
  if (!object->IsActiveInScene()) return "is switched off";
  if (!IsInView(object, MiddleOf(object))) return "is not on the screen";
  const Vector2 point = PointOf(object);
  const std::optional<RayHit> nearest = RaycastManager::GetInstance()->Raycast(point);
  const Ref<SceneObject> cover = nearest ? nearest->collider->Object() : nullptr;
  const auto covered = [&] { return "is covered by " + (cover ? cover->Path() : "a dialog"); };

  const Ref<GuiWidgetBase> widget = object->Get<GuiWidgetBase>();
  if (!widget) {
    // A plain object isn't covered by its own parts, nor by a collider whose parent it also hangs
    // below, such as a sibling's.
    if (!cover || IsWithin(cover, object) || IsWithin(object, cover->Parent())) return {};
    // Depths are compared only under one camera, where the smaller z is in front; a hit seen by
    // another camera counts as a cover at once.
    const bool isOnTable = CameraOf(object) != CameraOf(cover);
    return isOnTable || nearest->point.z < MiddleOf(object).z ? covered() : "";
  }
  const Ref<BaseButton> button = widget.As<BaseButton>();
  if ((button && !button->IsEnabled()) || !widget->IsAcceptingInput()) return "is disabled";
  // The ray may hit the object itself though the widget denies the touch, so that case gets its
  // own words instead of "covered by" itself.
  if (!widget->IsTouchedAt(point)) return cover == object ? "lies deeper than touches reach" : covered();
  // The lock of all input is asked about last, so that a reason of the widget's own is told first.
  return GuiWidgetManager::GetInstance()->IsInputEnabled() ? "" : "waits: all input is locked";
}

std::vector<Ref<SceneObject>> Reachable() {
  std::vector<Ref<SceneObject>> reachable;
  for (const Ref<BoxCollider>& collider : Active<BoxCollider>()) {
    if (ObstacleTo(collider->Object()).empty()) reachable.push_back(collider->Object());
  }
  return reachable;
}

std::string Describe() {
  std::string told = "Texts on the screen:\n";
  for (const auto& [object, text] : Texts()) told += fmt::format("  \"{}\"  {}\n", text, object->Path());
  told += "Widgets:\n";
  for (const Ref<GuiWidgetBase>& widget : Active<GuiWidgetBase>())
    told += fmt::format("  {} {}\n", widget->Object()->Path(), ObstacleTo(widget->Object()));
  return Replace(told, "(Clone)", "");
}

}  // namespace Velmora::Screen
