/*
 * Creates the widgets of the video poker page and lets them build themselves one after another.
 * Both layouts set SubView first, because CreateWidget takes the anchors from it and passes it on
 * to each widget, whose Initialize relies on it. Each Initialize is awaited before the next widget
 * is created, so the order of the lines is the order in which widgets appear and subscribe to
 * events.
 */
#include "game/videopoker/widgets/VPWidgetLayout.h"

#include "game/videopoker/widgets/VPBettingWidget.h"
#include "game/videopoker/widgets/VPMultihandGridWidget.h"
#include "game/videopoker/widgets/VPPaytableWidget.h"
#include "game/videopoker/widgets/VPPaytableWidgetMulti.h"
#include "game/videopoker/widgets/VPWinCountWidget.h"

namespace Velmora {
namespace {

using enum NinePointAnchor::Location;

// The main hand isn't counted: the grid of 49 serves a draw of 50. Counts are whole multiples of
// handsPerRow, so the rows are full, as with 9 hands in 3 rows of 3.
constexpr struct {
  VPMultihandGridWidget::Shape shape;
  /// Of its first hand, from the middle of the screen.
  Vector3 position;
} GRIDS[] = {
    {{.handCount = 2, .handsPerRow = 1, .handOffsets = {800, 240}, .handScale = 1.25f}, {0, 80, 0}},
    {{.handCount = 4, .handsPerRow = 2, .handOffsets = {900, 240}, .handScale = 1.23f}, {-440, 80, 0}},
    {{.handCount = 9, .handsPerRow = 3, .handOffsets = {600, 150}, .handScale = 0.78f}, {-590, 80, 0}},
    {{.handCount = 24, .handsPerRow = 4, .handOffsets = {400, 100}, .handScale = 0.5f}, {-605, -42, 0}},
    {{.handCount = 49, .handsPerRow = 7, .handOffsets = {285, 80}, .handScale = 0.38f}, {-855, -42, 0}},
};

/// Before the cards, so that the chip selector takes the taps that fall on it.
constexpr Vector3 BETTING_OFFSET{0, 0, -60};

}  // namespace

// The body is in this source file, so a layout written in another file couldn't instantiate it
// from the header alone.
template <class T>
Ref<T> VPWidgetLayout::CreateWidget(std::string_view name, NinePointAnchor::Location anchor, Vector3 offset) {
  const Ref<SceneObject> object = NewObject(name, SubView->viewAnchors->At(anchor));
  object->SetLocalPosition(offset);
  const Ref<T> widget = object->Add<T>();
  widget->subView = SubView;
  // Kept as the base type; GetWidgets casts each entry back to find those of one kind.
  LayoutWidgets.push_back(widget);
  return widget;
}

FrameTask MultiHandVPLayout::Initialize(Ref<VideoPokerSubView> page, Paytable paytable) {
  SubView = page;
  co_await CreateWidget<VPPaytableWidget>("VPPaytableWidget", UpperCenter, {0, -126, -12})
      ->Initialize(paytable);
  co_await CreateWidget<VPPaytableWidgetMulti>("VPPaytableWidgetMulti", LowerCenter, {0, -150, -12})
      ->Initialize();
  co_await CreateWidget<VPBettingWidget>("VPBettingWidget", LowerRight, BETTING_OFFSET)->Initialize();
  // Every grid is built up front, whatever number of hands is chosen later. The names run from
  // multiHand2 to multiHand49.
  for (const auto& grid : GRIDS) {
    const std::string name = "multiHand" + std::to_string(grid.shape.handCount);
    co_await CreateWidget<VPMultihandGridWidget>(name, MiddleCenter, grid.position)->Initialize(grid.shape);
  }
  co_await CreateWidget<VPWinCountWidget>("VPWinCountWidget", MiddleCenter, {0, -515, -15})->Initialize();
}

FrameTask SingleHandVPLayout::Initialize(Ref<VideoPokerSubView> page, Paytable paytable) {
  SubView = page;
  co_await CreateWidget<VPPaytableWidget>("VPPaytableWidget", UpperCenter, {0, -150, -12})
      ->Initialize(paytable);
  co_await CreateWidget<VPBettingWidget>("VPBettingWidget", LowerRight, BETTING_OFFSET)->Initialize();
}

}  // namespace Velmora
