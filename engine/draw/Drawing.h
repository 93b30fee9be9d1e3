#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/world/World.h"

namespace Velmora {

/// Draws the scene on `The<Gpu>()` at the end of each frame, once `The<Drawing>()` was called.
class Drawing {
 public:
  Drawing();
  /// The scene as it is now, drawn anew on any screen.
  Picture TakePicture(Gpu& screen = The<Gpu>());

 private:
  void Draw(Gpu& screen);
  void Collect();
  void Add(Renderer& renderer);
  void Mark(SortingGroup& group);

  DrawQueue queue;
  std::vector<Ref<Camera>> cameras;
  /// Those that turn to each camera, with the number of their first thing in the queue.
  std::vector<std::pair<Ref<Renderer>, std::size_t>> facing;
};

}  // namespace Velmora
