#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BlackjackSubView;

/// Hears for a table what happens in the rest of the game, as long as its page lives.
class BJEventController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> table);

 private:
  void HearOfNewButtons(Ref<BlackjackSubView> table);
};

}  // namespace Velmora
