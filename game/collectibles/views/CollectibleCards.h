#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

class Sprite;

/// One place of a room's set: the collectible with its title, or a locked card.
class CollectibleCard : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// One that the player owns gets a button.
  FrameTask coInitialize(std::optional<CollectionItem> itemModel,
                         std::optional<CollectibleStatNode> roomNode);
  /// The thing that it shows; none on a locked card.
  Ref<Sprite> item;
};

/// What a room's next set still needs, and what it pays.
class CollectibleAwardCard : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> roomCardContainer;
  FrameTask Init(std::string gameName, std::string roomName);

 private:
  void ShowAmounts(const std::vector<CollectionAwardState>& awards);
  FrameTask coShowNextRoom(std::string gameName, std::string roomName);
};

/// A tray that a drag turns, the faster the longer the drag. Its first child shows while it faces the player.
/// No template uses it yet.
class CollectableTrayFunctionality : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Update() override;

 private:
  std::optional<Vector2> firstClickPosition;
};

}  // namespace Velmora
