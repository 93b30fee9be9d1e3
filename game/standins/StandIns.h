#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

/// Where `env.json` says LOCAL, gives the World a stand-in for each service of another maker that it has not
/// been given yet. It wakes before all other managers.
class StandIns : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
