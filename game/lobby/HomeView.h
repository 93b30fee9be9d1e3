#pragma once
#include "game/lobby/LobbyView.h"

namespace Velmora {

/// The first page, to which every way leads back.
class HomeView : public LobbyView {
 public:
  static void Describe(ClassTable& table);

  /// Comes when the page has the screen. May be missing.
  Ref<SceneObject> banner;

  std::string GetSubviewName() const override { return "Home"; }
  FrameTask PrepareView() override;
  void OnViewDidAppear() override;
  FrameTask PlayOpeningAnimation() override;
  void OnViewWillDisappear() override;
  FrameTask PlayClosingAnimation() override;
  /// Asks whether to quit.
  bool OnAndroidBackButtonPressed() override;

 private:
  Setup GetSetup() const override;
  void PageChanged() override;
  void UnlockView();

  bool isViewLocked = false;
};

}  // namespace Velmora
