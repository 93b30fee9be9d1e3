#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class CollectibleSlider;
class CollectionDialog;

/// One room's page of the collection dialog. It asks the server anew each time.
class CollectionContent : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Without an answer it says so, and has no cards.
  FrameTask coInitialize(Ref<CollectionDialog> dialog, std::string gameName, std::string roomName);
  FrameTask coTransitionOut();

 private:
  Ref<CollectibleSlider> slider;
};

}  // namespace Velmora
