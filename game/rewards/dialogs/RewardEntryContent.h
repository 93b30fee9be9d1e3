#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Event.h"

namespace Velmora {

class InputTextfield;

/// A form of the purchase dialog: the buyer, or his address. Its fields are its children.
class RewardEntryContent : public Component {
 public:
  static void Describe(ClassTable& table);

  /// May stay empty; may be none.
  Ref<InputTextfield> optionalField;
  /// Is red while it holds no address; may be none.
  Ref<InputTextfield> emailField;

  Event<> Changed;

  Ref<InputTextfield> Field(std::string_view name) const;
  bool IsValid() const;

  void Awake() override;
  void OnDisable() override;

 private:
  std::vector<Ref<InputTextfield>> Fields() const;
  bool IsValid(Ref<InputTextfield> field) const;
};

}  // namespace Velmora
