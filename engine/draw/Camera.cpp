/*
 * Turns a camera's fields into a View and converts points through it. Cameras enter a shared list
 * when they are constructed; CameraOfLayer searches it, and an anchor without a camera of its own
 * asks there whenever it places itself. An anchor picks a pixel in the screen area, keeps its
 * present depth and lets the view turn both back into a place in the world.
 */
#include "engine/draw/Camera.h"

#include "engine/device/DeviceFacts.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/SceneObject.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// Every layout has room on a screen of this width by height.
constexpr float NARROWEST_LAYOUT = 4.f / 3;

/// Anchors ask for their camera in every frame, which is too often to search the scene.
struct AllCameras : std::vector<Ref<Camera>> {};

}  // namespace

Camera::Camera() : PicturePart(Role::Camera) {
  AllCameras& all = The<AllCameras>();
  // Empty references are swept out only here, so readers of the list must still test what they
  // find.
  std::erase_if(all, [](Ref<Camera> camera) { return !camera; });
  all.emplace_back(this);
}

void Camera::Describe(ClassTable& table) {
  PicturePart::Describe(table);
  table.Fields<&Camera::orthographic, &Camera::size, &Camera::fieldOfView, &Camera::nearest,
               &Camera::farthest, &Camera::depth, &Camera::cullingMask, &Camera::clears, &Camera::background,
               &Camera::clips, &Camera::clip>();
}

View Camera::Look() const {
  const Placement& place = Object()->World();
  View view;
  view.place = {place.right.Normalized(), place.up.Normalized(), place.forward.Normalized(), place.origin};
  view.orthographic = orthographic;
  view.screen = The<Gpu>().Size();
  // On 1536 by 2048 pixels the factor is 4/3 * 2048 / 1536 = 1.78: size 768 then gives 2731 units
  // from bottom to top and 2048 across, as wide as on a 4:3 screen.
  view.height = 2 * size * std::max(1.f, NARROWEST_LAYOUT * view.screen.y / view.screen.x);
  view.fieldOfView = fieldOfView;
  view.nearest = nearest, view.farthest = farthest;
  if (clears) view.background = background;
  view.depth = depth;
  view.layers = cullingMask;
  if (clips) {
    const float pixels = view.screen.y / view.Extent().y;
    view.clip = Rect{clip.x * pixels, clip.y * pixels, clip.width * pixels, clip.height * pixels};
  }
  return view;
}

Rect Camera::ScreenExtents() const {
  const Vector2 extent = Look().Extent();
  return {-extent.x / 2, -extent.y / 2, extent.x, extent.y};
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
  const View view = Look();
  const Vector3 point = view.ToScreen(world);
  return {point.x / view.screen.x, point.y / view.screen.y, point.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
  const View view = Look();
  return view.ToWorld({point.x * view.screen.x, point.y * view.screen.y, point.z});
}

Ref<Camera> CameraOfLayer(int layer) {
  Ref<Camera> last;
  for (const Ref<Camera>& camera : The<AllCameras>()) {
    // At equal depth the later constructed camera wins, as the list is in order of construction.
    if (camera && camera->IsActive() && camera->Sees(layer) && (!last || camera->depth >= last->depth))
      last = camera;
  }
  return last;
}

void CameraAnchor::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CameraAnchor::camera, &CameraAnchor::anchor, &CameraAnchor::offset,
               &CameraAnchor::insideSafeArea, &CameraAnchor::nativeBounds>();
}

void CameraAnchor::Place() {
  const Ref<Camera> watched = camera ? camera : CameraOfLayer(Object()->layer);
  if (!watched) return;
  const View view = watched->Look();
  Rect area{0, 0, view.screen.x, view.screen.y};
  if (insideSafeArea) {
    const SafeArea& hidden = The<DeviceFacts>().safeArea;
    area = {float(hidden.left), float(hidden.bottom), area.width - float(hidden.left + hidden.right),
            area.height - float(hidden.bottom + hidden.top)};
  }
  if (nativeBounds) {
    const float width = std::min(area.width, area.height * NARROWEST_LAYOUT);
    // An area of 2000 by 900 keeps a width of 1200 and begins 400 further right; one narrower than
    // 4:3 stays whole.
    area = {area.x + (area.width - width) / 2, area.y, width, area.height};
  }
  const Vector2 parts = PartsOf(anchor);
  const Vector3 here = Object()->WorldPosition();
  // Measured along the camera's forward axis, not in a straight line, because that is the z which
  // ToWorld takes back.
  const float distance = Dot(here - view.place.origin, view.place.forward);
  const Vector3 there = view.ToWorld(
      {area.x + parts.x * area.width + offset.x, area.y + parts.y * area.height + offset.y, distance});
  // Tiny differences come from rounding in the conversion; without this limit they could move the
  // object in every frame.
  if ((there - here).Length() > 1e-3f) Object()->SetWorldPosition(there);
}

void CameraAnchor::OnEnable() {
  Component::OnEnable();
  Place();
}

void CameraAnchor::LateUpdate() { Place(); }

}  // namespace Velmora
