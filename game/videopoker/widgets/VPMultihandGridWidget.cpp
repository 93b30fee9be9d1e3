/*
 * Builds the grid of hands beside the main one from a given shape. Initialize stores the shape and
 * loads the win frame, and CreateHands needs both.
 */
#include "game/videopoker/widgets/VPMultihandGridWidget.h"

#include "game/videopoker/VPHands.h"

namespace Velmora {
namespace {

/// From one card to the next, at scale 1.
constexpr float CARD_X_OFFSET = 142;

}  // namespace

FrameTask VPMultihandGridWidget::Initialize(Shape gridShape) {
  shape = gridShape;
  handWinFrameTemplate = co_await subView->coLoadTemplate("Widgets/VPHandWinFrame");
}

void VPMultihandGridWidget::CreateHands() {
  for (int i = 0; i < shape.handCount; ++i) {
    // With 3 hands in a row, hand 4 lands in column 1 of row 1.
    const int column = i % shape.handsPerRow, row = i / shape.handsPerRow;
    const Ref<SceneObject> object = NewObject("hand" + std::to_string(i), Object());
    object->SetLocalPosition({shape.handOffsets.x * column, shape.handOffsets.y * row, -30});
    hands.push_back(object->Add<VPHand>());
    // The card step shrinks with the cards: at scale 0.5 it is 71.
    hands.back()->Init(subView, shape.handScale, shape.handScale * CARD_X_OFFSET, shape.handCount,
                       handWinFrameTemplate);
  }
}

}  // namespace Velmora
