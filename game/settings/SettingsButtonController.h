#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class ProfilePicController;

/// Shows the player's picture on the settings button while he is logged in to Facebook.
class SettingsButtonController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<ProfilePicController> profilePicController;

  void Start() override;

 private:
  void ShowPlayer();
};

}  // namespace Velmora
