#pragma once
#include <vector>

#include "game/choreography/EventTriggerLocation.h"
#include "game/menus/CardSliderView.h"

namespace Velmora {

/// What the lobby's pages share: a configured menu, and trigger locations for coming, paging and leaving.
class LobbyView : public CardSliderView {
 public:
  static void Describe(ClassTable& table) { CardSliderView::Describe(table); }

  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  void OnViewWillAppear() override;
  void OnViewWillDisappear() override;
  FrameTask PlayClosingAnimation() override;

 protected:
  using Locations = std::vector<EventTriggerLocation>;
  struct Setup {
    std::string menu;
    /// Beside the settings panel, which no menu shows.
    HUDElementType hidden;
    Locations entry, pageTurned, leaving;
  };
  virtual Setup GetSetup() const = 0;

  FrameTask coSetupMenuData() override { return coFetchMenu(GetSetup().menu); }
  FrameTask coBuildCards() override;
  void PageSlideFinished() override;
  /// It turns over and grows while the clouds come.
  void FlipCard(Ref<SceneObject> card);
  /// Each with its popups and ads, one after the other.
  static FrameTask coVisitAll(Locations locations);
  static void RefreshJackpots();

  /// The last one that was tapped and isn't locked.
  Ref<SceneObject> launchCard;

 private:
  void OnGameServerLoginChange() { ReloadView(); }
};

}  // namespace Velmora
