#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"

namespace Velmora {

/// The little banner across a card's corner: its children "Fill" and "Text". No template uses it yet.
class CardSnipe : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void SetFillColor(Color color);
  void SetText(const std::string& text);
};

}  // namespace Velmora
