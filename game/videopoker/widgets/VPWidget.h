#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/videopoker/VideoPokerSubView.h"

namespace Velmora {

/// A part of the video poker page that its layout places, and that then builds itself.
class VPWidget : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  Ref<VideoPokerSubView> subView;
};

}  // namespace Velmora
