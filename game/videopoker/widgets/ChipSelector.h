#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Event.h"

namespace Velmora {

/// A row of buttons on a plate, from which the player picks what a coin is worth. The template draws the
/// plate for one of them.
class ChipSelector : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Initialize(Ref<SceneObject> buttonTemplate);
  /// In place of the ones before.
  void SetChipRange(const std::vector<int>& chipRange);
  Event<int> ChipAmountSelected;

 private:
  Ref<SceneObject> chipAmountButtonTemplate;
  float widthForOne = 0;
  std::vector<Ref<SceneObject>> buttons;
};

}  // namespace Velmora
