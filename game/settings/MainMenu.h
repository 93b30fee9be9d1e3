#pragma once
#include "game/hud/PopSlideItem.h"

namespace Velmora {

class Sprite;

/// A drawer that rises from the lower edge, with buttons for logging in, going home and the settings.
class MainMenu : public PopSlideItem {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> LoginButton, alertBadge;
  Ref<BaseButton> homeButton, settingsButton, userStatsButton;
  /// Its collection has "Menu_Grip" and "Menu_Grip_Disabled".
  Ref<Sprite> gripSprite;
  float xOffset = 0;

  /// For the grip.
  void OnPopMenu();
  void Lock() override;
  void Unlock() override;
  bool IsAuthButtonShowing() const;
  /// Where its owner puts it.
  Vector3 GetVisiblePosition() const;

  void Awake() override;

 private:
  FrameTask OnOpen() override;
  FrameTask OnClose() override;
  void OnViewHome();
  void OnViewSettings();
  void OnFacebookProfilePictureButtonPressed();
};

}  // namespace Velmora
