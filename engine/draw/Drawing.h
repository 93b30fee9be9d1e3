#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"

namespace Velmora {

class ClassList;

/// Draws the scene on `The<Gpu>()` at the end of each frame, once `The<Drawing>()` was called.
class Drawing {
 public:
  Drawing();
  /// The scene as it is now, drawn anew, for pictures of it.
  Picture TakePicture();
  /// Of the frame drawn last.
  std::size_t ThingsDrawn() const { return queue.Count(); }

 private:
  void Draw();
  void Collect();
  void Add(Renderer& renderer);
  void Mark(SortingGroup& group);

  DrawQueue queue;
  std::vector<Ref<Camera>> cameras;
  /// Those that turn to each camera, with the number of their first thing in the queue.
  std::vector<std::pair<Ref<Renderer>, std::size_t>> facing;
};

/// Cameras, sprites, texts and their kin.
void AddDrawClasses(ClassList& classes);

}  // namespace Velmora
