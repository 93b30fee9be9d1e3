#pragma once
#include "game/lobby/LobbyView.h"

namespace Velmora {

/// Cards that lead to all kinds of offers.
class CrossPromoView : public LobbyView {
 public:
  static void Describe(ClassTable& table) { LobbyView::Describe(table); }

  std::string GetSubviewName() const override { return "CrossPromo"; }
  /// Its cards stay as they are when the player logs in or out.
  void OnViewWillAppear() override { CardSliderView::OnViewWillAppear(); }
  FrameTask PlayOpeningAnimation() override;
  bool OnAndroidBackButtonPressed() override { return true; }

 private:
  Setup GetSetup() const override;
};

}  // namespace Velmora
