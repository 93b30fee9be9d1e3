#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

class CheckboxBase;
class ToggleButton;

/// The player's switches and choices, and his account. Each change holds at once, and is stored.
class BlackjackSettingsDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  /// It opens when its turn has come.
  static void Queue();

  Ref<ToggleButton> soundToggleButton, musicToggleButton, fxToggleButton, vibrationToggleButton,
      notificationsButton;
  /// In the order of `VoiceManager::VoiceType`, and of `InsuranceOption`.
  std::vector<Ref<CheckboxBase>> dealerVoiceCheckboxes, insuranceCheckboxes;
  /// Turns on the box of a voice that is on its way.
  Ref<SceneObject> downloading;
  /// With and without a social log-in.
  Ref<SceneObject> connected, notConnected;
  std::vector<Ref<SceneObject>> tabs;
  Ref<RichText> infoText;

  void SwitchTab(int index);
  void OnHelpButtonPressed();
  void OnClearCachePressed();
  void OnDeleteAccountPressed();
  /// For a panel with a "ProgressBar" and a "ProgressText"; it may be none, and may lack either.
  static void ConfigureVoiceBundleProgressMeter(Ref<SceneObject> panel, int percent);

  void Start() override;
  void Update() override;
  void OnApplicationPause(bool paused) override;

 private:
  void SetUpSwitches();
  void OnNotificationButtonToggled();
  void ChooseVoice(int voice);
  void ShowVoice();
  void ChooseInsurance(int option);
  void SetContentInfo();

  /// The player was sent to the system's settings.
  bool changingNotificationState = false;
};

/// Shows the code by which the support desk knows the player, on its object's text.
class SupportCodeSprite2DText : public Component {
 public:
  static void Describe(ClassTable& table);
  std::string stringFormat = "Support Code: {0}";
  void Start() override;
};

}  // namespace Velmora
