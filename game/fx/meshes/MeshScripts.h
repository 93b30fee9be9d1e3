#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

/// Gives its object a square from -1 to 1 to show.
class PlaneScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Start() override;
};

/// Hides the mesh of the object that it hangs from.
class MeshOffline : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
