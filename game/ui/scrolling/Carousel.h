#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// A ring of items side by side; the selected one stands in the middle and is larger.
/// No template uses it yet.
class Carousel : public Component {
 public:
  static void Describe(ClassTable& table);

  float SelectedScaleFactor = 1, UnSelectedScaleFactor = 0.75f;
  /// From one item to the next.
  Vector3 ItemSpacing;

  /// The first one is selected.
  void InitializeCarousel(std::vector<Ref<SceneObject>> items);
  void RotateLeftByOne() { Select(selected + 1); }
  void RotateRightByOne() { Select(selected + CarouselObjects.size() - 1); }
  const std::vector<Ref<SceneObject>>& Items() const { return CarouselObjects; }

 private:
  void Select(std::size_t item);
  void Place(float seconds);

  std::vector<Ref<SceneObject>> CarouselObjects;
  std::size_t selected = 0;
};

}  // namespace Velmora
