#pragma once
#include "game/lobby/LobbyView.h"

namespace Velmora {

/// The table games.
class GamesView : public LobbyView {
 public:
  static void Describe(ClassTable& table);

  /// The card that was tapped flips, instead of all flying out.
  bool ShouldSpinCard = false;

  std::string GetSubviewName() const override { return "Games"; }
  std::string GetDisplayName() const override;
  void OnViewWillAppear() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;

 private:
  Setup GetSetup() const override;
  void PageChanged() override;
};

/// The slot machines and video poker.
class SlotsView : public GamesView {
 public:
  static void Describe(ClassTable& table) { GamesView::Describe(table); }

  std::string GetSubviewName() const override { return "Slots"; }
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override { return LobbyView::PlayClosingAnimation(); }

 private:
  Setup GetSetup() const override;
  void PageChanged() override {}
};

}  // namespace Velmora
