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
  void Mark(SortingGroup& group);

  DrawQueue queue;
  std::vector<Ref<Camera>> cameras;
  std::vector<Ref<Renderer>> renderers, facing;
};

/// Cameras, sprites, texts and their kin.
void AddDrawClasses(ClassList& classes);

}  // namespace Velmora
