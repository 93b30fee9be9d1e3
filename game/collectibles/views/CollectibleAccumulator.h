#pragma once
#include "game/collectibles/CollectibleManager.h"

namespace Velmora {

/// The meter beside a table: how far the room's next set is. A tap opens the collection.
class CollectibleAccumulator : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;

  // The server's news come before the card does, so the table says when to show them.
  void UpdateStats();
  void DisplayAwards();

 private:
  void ButtonPressed();

  SetAwards pending;
};

}  // namespace Velmora
