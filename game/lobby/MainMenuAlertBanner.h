#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// A number that a menu can pin on something; it stands in the text of its child "AlertCountText".
class MainMenuAlertBanner : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void SetAlertCount(int alertCount);
  void SetVisible(bool isVisible) { Object()->SetActive(isVisible); }
  bool IsVisible() const { return Object()->IsActiveInScene(); }
};

}  // namespace Velmora
