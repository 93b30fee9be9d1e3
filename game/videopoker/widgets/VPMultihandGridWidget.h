#pragma once
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

class VPHand;

/// The hands that play beside the main one: rows that fill from the left and stack upwards.
class VPMultihandGridWidget : public VPWidget {
 public:
  struct Shape {
    int handCount = 0, handsPerRow = 1;
    Vector2 handOffsets;
    float handScale = 1;
  };
  static void Describe(ClassTable& table) { VPWidget::Describe(table); }

  FrameTask Initialize(Shape gridShape);
  /// Once the cards' art is there.
  void CreateHands();
  const std::vector<Ref<VPHand>>& GetHands() const { return hands; }

 private:
  Shape shape;
  Ref<SceneObject> handWinFrameTemplate;
  std::vector<Ref<VPHand>> hands;
};

}  // namespace Velmora
