#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class VideoPokerSubView;

/// Puts the cabinet behind the cards.
class VPThemeController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  FrameTask coInit(Ref<VideoPokerSubView> subView);
};

}  // namespace Velmora
