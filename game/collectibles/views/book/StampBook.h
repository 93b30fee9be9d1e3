#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class CollectionDialog;

/// One game's stamps, in rows that are its children. They wait a screen's width to the right.
class StampBookSection : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  FrameTask coInitialize(std::string game);
  /// Row by row, a screen's width to the left; and as far again.
  FrameTask coTransitionIn();
  FrameTask coTransitionOut() { return coTransitionIn(); }
};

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

  std::string activeGame;
  Ref<StampBookSection> section;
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
