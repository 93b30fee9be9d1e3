#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// What drops from the settings button: the ways to the settings, the stamp book and the wallet. It stands
/// beside the panel's `HUDElementController`, and its template's buttons call it.
class SettingsPanelController : public Component {
 public:
  static void Describe(ClassTable& table);

  void OnSettingsButtonPressed();
  void OnCollectionsButtonPressed();
  void OnWalletButtonPressed();
  void Hide();

  /// It folds for whatever opens over the page.
  void Update() override;
};

}  // namespace Velmora
