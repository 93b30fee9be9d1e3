#pragma once
#include "game/collectibles/views/book/CollectionSlider.h"

namespace Velmora {

/// A room's set: what it pays, two columns wide, and then its ten cards. A tap zooms one that the player
/// owns.
class CollectibleSlider : public CollectionSlider {
 public:
  static void Describe(ClassTable& table) { CollectionSlider::Describe(table); }

  /// Before it is built.
  void SetGroup(std::string game, std::string room);
  FrameTask coTransitionIn() override;

  /// Also while it is on its way.
  bool HasZoomedCard() const { return bool(zoomed); }
  /// Only one that has arrived.
  void PutCardBack();

  void OnDestroy() override;

 protected:
  FrameTask FillContent(std::vector<CollectionItem> models) override;

 private:
  FrameTask coGenerateCollectibleIcons();
  void CardPressed(Ref<SceneObject> card);
  FrameTask coCardZoomed();
  FrameTask coCardMinimized();

  std::string gameName, roomName;
  Ref<SceneObject> alphaMaskTemplate, alphaMaskInstance, zoomed;
  /// Where the zoomed card has come from.
  Vector3 minimizedPosition;
  TaskHandle zooming;
};

/// All cards of a slider as small icons, in a group for each page. The current page's is enlarged, and pushes
/// the others aside.
class CoverFlowSelector : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// One for each column; none leaves a gap.
  void Initialize(const std::vector<Ref<SceneObject>>& icons);
  int ActiveGroup() const { return activeId; }

 private:
  void TransitionToNewActiveGroup(int newActiveId);

  std::vector<Ref<SceneObject>> groups;
  int activeId = 0;
};

}  // namespace Velmora
