#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Challenges.h"

namespace Velmora {

class StripSubView;

/// A friend's pin on the map. A tap opens his card, into which a copy of the pin hops.
class FriendPinController : public Component {
 public:
  static void Describe(ClassTable& table);

  StripFriend stripFriend;

  /// The scale that it has now is the one at which it rests.
  void Initialize(const StripFriend& shown, Ref<StripSubView> page);
  void PopupFriendPin(float delaySeconds = 0);
  void PopDownFriendPin();
  void FriendPinTapped();

  /// A copy that only shows, at the placeholder's place and size.
  Ref<FriendPinController> CopyTo(Ref<SceneObject> placeholder) const;
  /// For that copy: it flies off and ends, and the pin on the map comes back.
  FrameTask PopDownFriendPinFromDialog(Ref<FriendPinController> mapPin);
  void ResetFriendPinAfterDialog() { PopupFriendPin(0.1f); }

 private:
  FrameTask coPopDown();

  Ref<StripSubView> page;
  Vector3 restingScale = Vector3::One();
  TaskHandle poppingDown;
};

}  // namespace Velmora
