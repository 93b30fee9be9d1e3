#pragma once
#include "game/dialogs/Alert.h"
#include "game/dialogs/DialogManager.h"

namespace Velmora {

/// Alerts interrupt everything else: they lie before the dialogs, and there is only one at a time. A new one
/// closes the one before.
class AlertManager : public DialogManager {
 public:
  static void Describe(ClassTable& table);
  static Ref<AlertManager> GetInstance() { return Manager::GetInstance<AlertManager>(); }

  Ref<Alert> ShowAlert(Ref<SceneObject> alertTemplate) { return ShowDialog<Alert>(alertTemplate); }
  void ShowAlertInAssetBundle(std::string bundle, std::string path, Callback<Ref<Alert>> loaded = {}) {
    ShowDialogInAssetBundle<Alert>(std::move(bundle), std::move(path), std::move(loaded));
  }
  /// The message begins with the sign of a warning, or each of its lines does.
  Ref<Alert> ShowAlert(PromptDialog prompt, bool addWarningToEachLine = false,
                       int layer = CommonConfig::LAYER_INDEX_TOPUI);

  void DismissAlert() { DeactivateActiveDialog(); }
  bool IsAlertVisible() const { return IsDialogVisible(); }

  /// Leaves the game through a dark screen.
  FrameTask AsyncQuitApplication();

  void Awake() override;

 protected:
  Ref<SceneObject> Anchor() const override;
  void PushActiveDialog() override { DeactivateActiveDialog(); }
};

}  // namespace Velmora
