/*
 * Arranges items in a row by their distance from the selected one, counted around the ring. Each
 * selection sends all of them to their new places and scales.
 */
#include "game/ui/scrolling/Carousel.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

constexpr float ROTATION_SECONDS = 0.3f;

}  // namespace

void Carousel::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Carousel::SelectedScaleFactor, &Carousel::UnSelectedScaleFactor, &Carousel::ItemSpacing>();
  table.Operations<&Carousel::RotateLeftByOne, &Carousel::RotateRightByOne>();
}

void Carousel::InitializeCarousel(std::vector<Ref<SceneObject>> items) {
  CarouselObjects = std::move(items);
  selected = 0;
  for (const Ref<SceneObject>& item : CarouselObjects) item->SetParent(Object());
  Place(0);
}

void Carousel::Select(std::size_t item) {
  if (CarouselObjects.empty()) return;
  // Wraps around at the end. Turning right adds the count less one, as an unsigned index can't go
  // below zero.
  selected = item % CarouselObjects.size();
  Place(ROTATION_SECONDS);
}

void Carousel::Place(float seconds) {
  const int count = int(CarouselObjects.size());
  // Of five items with the first selected, the last gets 11 % 5 - 2 = -1 and stands just before
  // it. An even count has one more on the negative side: four run from -2 to 1.
  for (int i = 0; i < count; ++i) {
    // Half of them stand on either side.
    const int fromMiddle = (i - int(selected) + count + count / 2) % count - count / 2;
    const float scale = fromMiddle == 0 ? SelectedScaleFactor : UnSelectedScaleFactor;
    MoveTo(CarouselObjects[i], ItemSpacing * float(fromMiddle), seconds);
    ScaleTo(CarouselObjects[i], scale, seconds);
  }
}

}  // namespace Velmora
