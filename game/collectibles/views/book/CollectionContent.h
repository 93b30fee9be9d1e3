#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/collectibles/CollectionDataController.h"

namespace Velmora {

class CollectionSlider;
class CollectionDialog;

/// One room's page of the collection dialog. It asks the server anew each time.
class CollectionContent : public Component {
 public:
  /// Only collectibles have a tab so far.
  enum class CollectionType { None, Collectibles, Charms, CardFronts, CardBacks };

  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Without an answer it says so, and has no cards.
  FrameTask coInitialize(Ref<CollectionDialog> owner, std::string game, std::string room);
  /// The cards that show fly out, and those of the template's slider in; nothing for the kind that shows.
  FrameTask coSelectCollection(CollectionType collection, Ref<SceneObject> sliderTemplate,
                               Ref<SceneObject> tab, std::vector<CollectionItem> models);
  FrameTask coTransitionOut();

 private:
  static void ActivateTab(Ref<SceneObject> tab, bool activate);

  Ref<CollectionDialog> dialog;
  std::string gameName, roomName;
  CollectionType activeCollection = CollectionType::None;
  Ref<SceneObject> activeTab;
  Ref<CollectionSlider> slider;
};

}  // namespace Velmora
