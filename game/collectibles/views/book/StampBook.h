#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class CollectionDialog;

/// The first page of the collection dialog: a tab for each blackjack game, and a stamp for each of its rooms.
class StampBookContent : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  FrameTask coInitialize(Ref<CollectionDialog> dialog);

 private:
  FrameTask coFetchLogos(Ref<CollectionDialog> dialog);
  /// Nothing happens for the game that shows, nor during a change.
  void SelectGame(std::string game);
  FrameTask coSelectGame();
  FrameTask coCreateStampBookSection();
  /// Row by row, a screen's width to the left.
  FrameTask coSlideRows();

  std::string activeGame;
  /// Its children are the rows.
  Ref<SceneObject> section;
  TaskHandle changing;
};

/// A room in the stamp book: locked, or with its progress. A tap on an open one shows its cards.
class StampIcon : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  FrameTask coInitialize(std::string gameName, std::string roomName);

 private:
  FrameTask coShowLogo(std::string roomName, bool isUnlocked);
};

}  // namespace Velmora
