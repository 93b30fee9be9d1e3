/*
 * Runs the settings dialog, whose controls edit state that is kept elsewhere: in the sound,
 * effects, vibration and voice managers, in the key-value store and in the system's notification
 * settings. Start wires the controls and fills in the info text. From then on Update reads back
 * the voice, the insurance option and the log-in state, so those controls show what is stored and
 * not what was last tapped. Notifications take a detour through the system's settings, and the
 * outcome is read when the application resumes. A small separate component writes the support code
 * into a text.
 */
#include "game/settings/BlackjackSettingsDialog.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/audio/VibrationManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/config/ConfigManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/platform/NativeBridge.h"
#include "game/platform/services/NotificationManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/AuthManager.h"
#include "game/table/GameState.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/buttons/ToggleButton.h"

namespace Velmora {
namespace {

using Self = BlackjackSettingsDialog;
using VoiceType = VoiceManager::VoiceType;

// One row for each switch that the game can flip by itself. Pointers to members let a single table
// serve whichever dialog is open. SetUpSwitches keeps references to the rows in its handlers, so
// the table has to outlive the dialogs, which its static storage ensures.
const struct {
  Ref<ToggleButton> Self::* button;
  PlayerSwitch setting;
  void (*toggle)();
  // Empty for a switch whose change isn't logged, as with vibration.
  std::optional<TrackingCommon> event;
} SWITCHES[] = {
    {&Self::soundToggleButton, SOUND_EFFECTS, [] { SoundManager::GetInstance()->toggleSound(); },
     TrackingCommon::SoundSetting},
    {&Self::musicToggleButton, MUSIC, [] { SoundManager::GetInstance()->toggleMusic(); },
     TrackingCommon::MusicSetting},
    {&Self::fxToggleButton, BACKGROUND_EFFECTS, [] { EffectsManager::GetInstance()->toggleFx(); },
     TrackingCommon::FXSetting},
    {&Self::vibrationToggleButton, VIBRATION, VibrationManager::ToggleVibration, std::nullopt},
};

// What the analysts call the choices.
constexpr const char* INSURANCE_NAMES[] = {"always", "only_on_bj", "never"};

// How many leading characters of the manifest's date stand in for a missing hash.
constexpr std::size_t DATE_AS_KEY = 13;

void PlayToggleSound(float volume = 0.5f) { PlayMainSound(SoundList::SFX_settings_button_toggle, volume); }

// Takes the state after the change, so callers flip the setting first.
void LogSwitch(TrackingCommon event, bool isOn) {
  UniversalAnalyticsManager::LogEvent(event, {{"st3", isOn ? "On" : "Off"}});
}

// Makes a row of checkboxes act as one choice: the box at the chosen index is checked and the
// others are cleared. An index without a box, such as -1, clears them all.
void CheckOnly(const std::vector<Ref<CheckboxBase>>& boxes, int chosen) {
  for (int i = 0; i < std::ssize(boxes); ++i) boxes[i]->SetIsChecked(i == chosen);
}

bool AreNotificationsOn() { return NotificationManager::GetInstance()->ArePushNotificationsActive(); }

// Names the content in use by the best thing at hand: the manifest's hash, else the start of its
// date, else a fixed word. A date shorter than the limit is kept whole, as substr clips its count.
std::string ContentKey() {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  if (!bundles->GetAssetManifestHash().empty()) return bundles->GetAssetManifestHash();
  const std::string& date = bundles->GetAssetManifestDate();
  return date.empty() ? "Tallyho" : date.substr(0, DATE_AS_KEY);
}

}  // namespace

// Lists the dialog's public references and the methods that can be called by way of the table; a
// control added to the header belongs here too.
void BlackjackSettingsDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&Self::soundToggleButton, &Self::musicToggleButton, &Self::fxToggleButton,
               &Self::vibrationToggleButton, &Self::notificationsButton, &Self::dealerVoiceCheckboxes,
               &Self::insuranceCheckboxes, &Self::downloading, &Self::connected, &Self::notConnected,
               &Self::tabs, &Self::infoText>();
  table.Operations<&Self::SwitchTab, &Self::OnHelpButtonPressed, &Self::OnClearCachePressed,
                   &Self::OnDeleteAccountPressed>();
}

void BlackjackSettingsDialog::Queue() {
  ChoreographyManager::GetInstance()->AddDialogSequence("main", "UIRefresh/Meta/UI/MT_TOPNAV_SettingsDialog");
}

void BlackjackSettingsDialog::Start() {
  PlayMainSound(SoundList::SFX_settings_message_window_open, 0.5f);
  Dialog::Start();
  SetUpSwitches();
  // The index is captured by value, for the loop variable is gone when the tap comes. It is also
  // the choice itself: the third insurance box stores 2.
  for (int i = 0; i < std::ssize(dealerVoiceCheckboxes); ++i)
    dealerVoiceCheckboxes[i]->OnCheckboxModifiedEvent.Subscribe(*this, [this, i] { ChooseVoice(i); });
  for (int i = 0; i < std::ssize(insuranceCheckboxes); ++i)
    insuranceCheckboxes[i]->OnCheckboxModifiedEvent.Subscribe(*this, [this, i] { ChooseInsurance(i); });
  SetContentInfo();
  // Leaves the first tab alone active, whichever ones the template had switched on.
  SwitchTab(0);
}

// The boxes' handlers only pass the choice on; the check marks move here. A log-in or a voice that
// arrives while the dialog is open shows up the same way, without a subscription.
void BlackjackSettingsDialog::Update() {
  ShowVoice();
  CheckOnly(insuranceCheckboxes, int(The<KeyValueStore>().GetInteger(INSURANCE_OPTION_KEY)));
  const bool isConnected = AuthManager::GetInstance()->IsAnyAuthLoggedIn();
  connected->SetActive(isConnected);
  notConnected->SetActive(!isConnected);
}

// An index out of range leaves the present tab standing; without the check, every tab would go
// dark. With three tabs, 0 to 2 are accepted.
void BlackjackSettingsDialog::SwitchTab(int index) {
  if (index < 0 || index >= std::ssize(tabs)) return;
  for (int i = 0; i < std::ssize(tabs); ++i) tabs[i]->SetActive(i == index);
}

// Each button gets its state before its handler is subscribed, so this first setting can't flip
// the very switch it shows.
void BlackjackSettingsDialog::SetUpSwitches() {
  for (const auto& row : SWITCHES) {
    (this->*row.button)->SetButtonActive(row.setting.IsOn(), false);
    (this->*row.button)->ButtonToggledEvent.Subscribe(*this, [&row] {
      // The flip comes before IsOn is read for the log, which therefore tells what the player
      // switched to.
      row.toggle();
      PlayToggleSound();
      if (row.event) LogSwitch(*row.event, row.setting.IsOn());
    });
  }
  // Not a row of the table, since the game has no function of its own to flip this one.
  notificationsButton->SetButtonActive(AreNotificationsOn(), false);
  notificationsButton->ButtonToggledEvent.Subscribe(*this, &Self::OnNotificationButtonToggled);
}

// Only the system can switch them; the toggle shows what it says.
void BlackjackSettingsDialog::OnNotificationButtonToggled() {
  PlayToggleSound();
  // True leaves a mark for OnApplicationPause, which logs the outcome once the player is back.
  changingNotificationState = NotificationManager::GetInstance()->OpenAppSettingsForNotifications();
  // The tap has changed the button alone, so it is put back to the system's answer.
  notificationsButton->SetButtonActive(AreNotificationsOn(), false);
  if (changingNotificationState) return;
  DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                            .title = "SETTINGS_NOTIFICATIONS",
                                            .message = "SETTINGS_NOTIFICATIONS_UNAVAILABLE",
                                            .type = DialogType::Information});
}

// The flag is exchanged only on resuming, because the && stops early while pausing; it thus
// outlives the way out and is used up on the way back. One visit gives one log entry, even if the
// player changed nothing there.
void BlackjackSettingsDialog::OnApplicationPause(bool paused) {
  if (!paused && std::exchange(changingNotificationState, false))
    LogSwitch(TrackingCommon::NotificationSetting, AreNotificationsOn());
  notificationsButton->SetButtonActive(AreNotificationsOn(), false);
}

// Relies on the boxes standing in the enum's order, as the index is cast straight to a voice. The
// mark isn't moved here: ShowVoice follows what the manager reports.
void BlackjackSettingsDialog::ChooseVoice(int voice) {
  PlayToggleSound(1);
  VoiceManager::GetInstance()->ChooseVoice(VoiceType(voice));
}

void BlackjackSettingsDialog::ShowVoice() {
  const Ref<VoiceManager> voices = VoiceManager::GetInstance();
  CheckOnly(dealerVoiceCheckboxes, int(voices->GetVoice()));
  const std::optional<VoiceType> coming = voices->ComingVoice();
  downloading->SetActive(coming.has_value());
  // The one indicator is moved to the box of the coming voice. Keeping its local placement gives
  // it the same offset in whichever box it lands, and there must be a box for each voice that can
  // be on its way.
  if (coming) downloading->SetParent(dealerVoiceCheckboxes[int(*coming)]->Object(), Keep::Local);
}

// Takes whole percents and doesn't clamp them: 42 sets the bar to 0.42 and the text to "42%". The
// divisor is a float, for in integers 42 / 100 would be 0.
void BlackjackSettingsDialog::ConfigureVoiceBundleProgressMeter(Ref<SceneObject> panel, int percent) {
  if (!panel) return;
  if (const auto bar = panel->Find<ProgressBarController>("ProgressBar"))
    bar->SetProgressMeter(percent / 100.f);
  if (const auto text = panel->Find<RichText>("ProgressText")) text->text = fmt::format("{}%", percent);
}

// The option is both the stored value and the index into INSURANCE_NAMES, so names, boxes and enum
// must keep one order, with no more boxes than names. It is saved at once rather than when the
// dialog closes.
void BlackjackSettingsDialog::ChooseInsurance(int option) {
  PlayToggleSound(1);
  The<KeyValueStore>().SetInteger(INSURANCE_OPTION_KEY, option);
  The<KeyValueStore>().Save();
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::AskForInsuranceSetting,
                                      {{"st3", INSURANCE_NAMES[option]}});
}

// Filled once, from Start. Outside production the version also carries the economy version and the
// environment, in the form "1.0 (57) [test]".
void BlackjackSettingsDialog::SetContentInfo() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const PlayerConfigModel& config = ConfigManager::getConfigModel();
  std::string version = ConfigManager::GetClientVersion();
  if (!config.isProd) version += fmt::format(" ({}) [{}]", player->economyVersion, config.enviroment);
  infoText->text = Localized("SETTINGS_INFO", version, player->accountSupportCode, ContentKey());
}

void BlackjackSettingsDialog::OnHelpButtonPressed() {
  PlayToggleSound();
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/HelpDialog");
}

// Deletes nothing yet; the dialog it opens asks, and then asks again.
void BlackjackSettingsDialog::OnClearCachePressed() {
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/ClearCacheDialog");
}

// The account isn't touched here: the player is sent to the web page that the config names.
void BlackjackSettingsDialog::OnDeleteAccountPressed() {
  NativeBridge::OpenUrl(ConfigManager::getConfigModel().pages.deleteAccount);
}

void SupportCodeSprite2DText::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SupportCodeSprite2DText::stringFormat>();
}

// Does nothing on an object without a RichText. The code takes the place of {0}, so with AB12 the
// default format gives "Support Code: AB12".
void SupportCodeSprite2DText::Start() {
  Component::Start();
  if (const Ref<RichText> text = Object()->Get<RichText>())
    text->text = Format(stringFormat, PlayerProgressManager::GetInstance()->accountSupportCode);
}

}  // namespace Velmora
