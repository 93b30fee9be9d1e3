/*
 * Rebuilds the draw queue from the active scene and draws it on a screen. The end-of-frame hook
 * and TakePicture both go through Draw, which collects cameras, groups and renderers and then has
 * the queue draw one view for each camera. Renderers that turn to the camera are prepared again
 * before each view that sees them.
 */
#include "engine/draw/Drawing.h"

#include "engine/draw/sprites/SpriteMask.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {

Drawing::Drawing() {
  World::Get().At(Phase::Draw, [this] {
    Gpu& screen = The<Gpu>();
    Draw(screen);
    screen.Show();
  });
}

Picture Drawing::TakePicture(Gpu& screen) {
  Draw(screen);
  return screen.ReadFrame();
}

void Drawing::Draw(Gpu& screen) {
  Collect();
  std::vector<View> views;
  for (const Ref<Camera>& camera : cameras) views.push_back(camera->Look());
  // `views` is filled in the order of `cameras`, so one index serves both.
  queue.Draw(screen, views, [this](std::size_t view) {
    for (const auto& [renderer, number] : facing) {
      if (!cameras[view]->Sees(renderer->Object()->layer)) continue;
      renderer->FaceCamera(cameras[view]);
      queue.Replace(number);
      renderer->AddTo(queue, renderer->Item());
    }
  });
}

void Drawing::Collect() {
  queue.Clear();
  cameras.clear();
  facing.clear();
  for (const Ref<SceneObject>& root : The<Scene>().Roots()) {
    if (!root->IsActive()) continue;
    const std::vector<Ref<PicturePart>> parts = root->AllBelow<PicturePart>();
    // Numbers from an earlier collecting refer to groups that the queue has since dropped.
    for (const Ref<PicturePart>& part : parts) part->group = 0;
    // Groups are marked before any renderer is added, because Item copies the group's number into
    // the order.
    for (const Ref<PicturePart>& part : parts) {
      if (part->role == PicturePart::Role::Renderer || !part->IsActive()) continue;
      if (part->role == PicturePart::Role::Camera) {
        cameras.push_back(static_cast<Camera*>(part.operator->()));
      } else {
        Mark(*static_cast<SortingGroup*>(part.operator->()));
      }
    }
    for (const Ref<PicturePart>& part : parts) {
      if (part->role == PicturePart::Role::Renderer && part->IsActive()) {
        Add(*static_cast<Renderer*>(part.operator->()));
      }
    }
  }
}

void Drawing::Add(Renderer& renderer) {
  const DrawItem item = renderer.Item();
  if (item.ink == Ink{0, 0, 0, 0}) return;
  // The count before adding is the number of the renderer's first item, so this has to precede
  // AddTo.
  if (renderer.facesCameras) facing.emplace_back(&renderer, queue.Count());
  if (renderer.facesCameras || renderer.overrides.values.empty()) return renderer.AddTo(queue, item);
  const std::vector<ClipArea> windows = SpriteMask::WindowsOf(renderer);
  if (windows.empty()) renderer.AddTo(queue, item);
  for (const ClipArea& window : windows) {
    DrawItem part = item;
    // Each window gets a group and a copy of the item: three windows make three of both. The new
    // group inherits the item's order with its outer group, and so stays nested there.
    part.order.group = queue.AddGroup(item.order, renderer.Object()->WorldPosition(), window);
    renderer.AddTo(queue, part);
  }
}

/// Groups within groups are found after them, and so have the last word on what is in them.
void Drawing::Mark(SortingGroup& group) {
  const Ref<SceneObject> object = group.Object();
  // A number left here by an outer group makes this group a member of that one; 0 lets it stand
  // alone.
  const DrawOrder order{.order = std::int16_t(group.sortingOrder),
                        .layer = std::int8_t(group.sortingLayer),
                        .group = group.group};
  const std::uint16_t number = queue.AddGroup(order, object->WorldPosition(), group.Clip());
  for (const Ref<PicturePart>& part : object->AllBelow<PicturePart>()) part->group = number;
}

}  // namespace Velmora
