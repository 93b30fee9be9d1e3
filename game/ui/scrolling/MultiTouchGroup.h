#pragma once
#include "engine/input/BoxCollider.h"

namespace Velmora {

/// Colliders that several fingers may tap at once, which widgets don't allow. Each tap is a message to the
/// receiver.
class MultiTouchGroup : public Component {
 public:
  static void Describe(ClassTable& table);

  void AddTouchObject(Ref<BoxCollider> collider, Ref<SceneObject> receiver, std::string message);
  void ClearGroup() { ObjectGroup.clear(); }

  void Update() override;

 private:
  struct MultiTouchObject {
    Ref<BoxCollider> TouchCollider;
    Ref<SceneObject> Receiver;
    std::string ReceiverMessage;
  };
  std::vector<MultiTouchObject> ObjectGroup;
};

}  // namespace Velmora
