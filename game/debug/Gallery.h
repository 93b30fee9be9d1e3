#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// For the templates of `fx/gallery`: writes its name under each child, and stands those that have no place
/// of their own in rows over a wide screen.
class Gallery : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
