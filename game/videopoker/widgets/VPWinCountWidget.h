#pragma once
#include "game/net/models/games/VideoPoker.h"
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

/// Counts up what all hands of a draw have won, and pays it into the chip meter.
class VPWinCountWidget : public VPWidget {
 public:
  static void Describe(ClassTable& table) { VPWidget::Describe(table); }
  FrameTask Initialize();

 private:
  void OnPokerHoldComplete(const std::vector<std::shared_ptr<const VideoPoker::Hand>>& hands);

  Ref<SceneObject> vpWinCount;
};

}  // namespace Velmora
