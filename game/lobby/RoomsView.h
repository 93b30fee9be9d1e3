#pragma once
#include "game/lobby/LobbyView.h"

namespace Velmora {

/// The rooms of the table game that the player has chosen. The card of the one that he enters turns over and
/// grows, while the clouds come.
class RoomsView : public LobbyView {
 public:
  static void Describe(ClassTable& table) { LobbyView::Describe(table); }
  void Awake() override;

  std::string GetSubviewName() const override { return "Rooms"; }
  std::string GetDisplayName() const override;
  bool IsOutdated() const override;
  std::vector<std::string> GetAccessories() const override;
  void OnViewWillAppear() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;

 private:
  Setup GetSetup() const override;

  std::string shownGame;
  /// Not every tap leads on: some only fetch a room.
  bool isEnteringRoom = false;
};

}  // namespace Velmora
