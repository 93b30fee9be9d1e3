#pragma once
#include "engine/tasks/Event.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// For what is laid out by the screen's size, beyond the anchors that keep their places by themselves:
///
///     FitCabinet();
///     The<ScreenSize>().Changed.Subscribe(*this, &SlotsSubView::FitCabinet);
///
/// The layout may depend on the size alone, not on the one before.
class ScreenSize {
 public:
  ScreenSize();
  /// At the start of the first frame that has it.
  Event<> Changed;

 private:
  Vector2 last;
};

}  // namespace Velmora
