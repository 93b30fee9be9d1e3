#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Event.h"

namespace Velmora {

class BaseButton;

/// The bar of buttons that rises at the foot of the catalogue and of the wallet. The chosen one shows its
/// child "Selected".
class SortByPopsicle : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<BaseButton>> buttons;
  /// With the name of the button.
  Event<std::string> Pressed;

  void ButtonSelected(std::string_view name);
  void Show(bool show);

  void Awake() override;
};

}  // namespace Velmora
