#pragma once
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

class LoadingBar;
class Renderer;

/// The loading screen of the start and of every menu: the game's logo lights up over the background, with a
/// bar below it.
class MenuTransition : public ViewTransition {
 public:
  static void Describe(ClassTable& table);

  /// The logo twice, alight and faded, of which one shows through the other; and its shadow.
  Ref<Renderer> brilliantLogo, fadedLogo, logoShadow;
  /// Its child "Text" is hidden while the network rests.
  Ref<SceneObject> loadingText;
  Ref<LoadingBar> loadingBar;

  /// From 0 to 100; within one loading it never goes back.
  void OnLoadingProgress(float progress);

  void Awake() override;
  void OnDisable() override;

 protected:
  FrameTask PrepareToLoad() override;
  FrameTask OnLoading() override;
  FrameTask OnEnding() override;

 private:
  struct LogoLook {
    float brilliant, faded, shadow;
  };
  static const LogoLook BRILLIANT, FADED;
  /// Until the logo looks so.
  FrameTask coCrossfadeLogo(LogoLook look);
};

}  // namespace Velmora
