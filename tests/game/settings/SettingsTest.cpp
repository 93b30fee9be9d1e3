/*
 * Plays the settings of a whole game as a player would: taps, drags and the back key lead through
 * the side panel, the dialog's pages and the drawer, and what comes of them is read from the
 * screen, the managers or the key-value store. Replies that the server refuses or delays are
 * arranged before the tap that asks for them, so the order of those lines matters. Restarts in
 * mid-test show what is kept on the device. The last test has another fixture, since it needs a
 * game with bonuses.
 */
#include "engine/device/Browser.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/VibrationManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/settings/BlackjackSettingsDialog.h"
#include "game/settings/HelpDialog.h"
#include "game/settings/MainMenu.h"
#include "game/social/AuthManager.h"
#include "game/social/LoginButtons.h"
#include "game/table/GameState.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/buttons/ToggleButton.h"
#include "tests/game/player/bonuses/BonusTest.h"
#include "tests/support/EmptyLobby.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using VoiceType = VoiceManager::VoiceType;

class SettingsTest : public GameTest {
 protected:
  // 777 chips mark this account: tests that sign out, reset or restart look for that number to see
  // that the same balance is back.
  void SetUp() override { Start({.level = 5, .chips = 777}); }

  // The first tap brings out the panel in which the second finds its button, so the panel must be
  // shut on entry. Without a tab the dialog stays on the page it opens with.
  void Open(std::string_view tab = {}) {
    Tap("SettingsElement/SettingsButton");
    Tap("Buttons/SettingsButton");
    if (!tab.empty()) Tap(tab);
  }
  /// No page has one.
  static Ref<MainMenu> Drawer() {
    const Ref<SceneObject> corner = NewObject("DrawerCorner");
    const auto drawer =
        Copy(The<TemplateLibrary>().Template("settings/MainMenu"), {.parent = corner})->Get<MainMenu>();
    // The corner can be placed only after the copy is made, because the drawer's own visible
    // position is part of the sum. It hangs half a screen width to the left of the middle.
    corner->SetLocalPosition(Vector3(-CameraUtils::GetScaledResolution().x / 2, -768, 0) +
                             drawer->GetVisiblePosition());
    return drawer;
  }
  // Asks the manager and not the checkbox, so a test can tell a voice that is in use from one that
  // is merely ticked.
  static VoiceType Voice() { return VoiceManager::GetInstance()->GetVoice(); }
  static std::string SupportCode() { return PlayerProgressManager::GetInstance()->accountSupportCode; }
};

TEST_F(SettingsTest, ThePanelClosesAtATapBesideItOrTheBackKeyAndItsWalletAsksForALogIn) {
  Tap("SettingsElement/SettingsButton");
  Look("settings-panel");
  // The point lies on a navigation button beside the panel. The home view must still be there
  // afterwards: the tap shuts the panel and does not also change the page.
  TapAt(PointOf(Find("NavSlots")));
  UntilGone("WalletButton");
  EXPECT_TRUE(Has("HomeView"));
  Tap("SettingsElement/SettingsButton");
  Find("WalletButton");
  Back();
  UntilGone("WalletButton");
  // The back key is used up by the panel. Had it gone further, the question whether to quit would
  // be on the screen.
  EXPECT_FALSE(Shows("QUIT"));
  Tap("SettingsElement/SettingsButton");
  Tap("WalletButton");
  Find("LoginBenefitsDialog");
  UntilGone("WalletButton");
}

TEST_F(SettingsTest, TheDrawerRisesAtItsGripAndLeadsToTheSettings) {
  EmptyLobby(*this);
  Drawer();
  Tap("Grip");
  Look("main-menu");
  Tap("DrawerCorner/Progress");
  Sees("UNLOCKING THE STRIP!");
  Back();
  Tap("DrawerCorner/Settings");
  Sees("Sound effects");
}

TEST_F(SettingsTest, TheDrawerLeadsHomeAndIsLockedWithTheView) {
  const auto drawer = Drawer();
  // The badge is already noted in the store once the drawer exists, before anything has been
  // tapped.
  EXPECT_EQ(The<KeyValueStore>().GetInteger("MainMenu_FirstTimeAlertBadge"), 1);
  Tap("NavSlots");
  Find("SlotsView");
  Seconds(3);
  Tap("Grip");
  Tap("DrawerCorner/Home");
  Find("HomeView");
  Seconds(3);
  EXPECT_EQ(drawer->GetState(), MainMenu::State::CLOSED);

  Tap("Grip");
  Seconds(0.5);
  // Makes sure that the drawer is really up before the view is locked; otherwise the CLOSED below
  // would prove nothing.
  EXPECT_EQ(drawer->Object()->LocalPosition().y, 376);
  EventManager::OnLockView();
  Seconds(0.5);
  // Calls the handler directly, so that the drawer's own refusal is tested and not just a grip
  // that takes no taps.
  drawer->OnPopMenu();
  EXPECT_EQ(drawer->GetState(), MainMenu::State::CLOSED);
  EXPECT_EQ(drawer->gripSprite->sprite, "Menu_Grip_Disabled");
  EventManager::OnUnlockView();
  // Once unlocked, the grip answers to a drag as well as to the taps used above.
  Drag("Grip", {0, 120});
  Until([&] { return drawer->GetState() == MainMenu::State::OPEN; });
}

TEST_F(SettingsTest, SwitchesAndChoicesOutlastARestart) {
  // The name is both the row's path in the dialog and the label of a failure; the switch beside it
  // is the stored setting that the row must change.
  const std::pair<std::string, PlayerSwitch> SWITCHES[] = {
      {"Sound", SOUND_EFFECTS}, {"Music", MUSIC}, {"Effects", BACKGROUND_EFFECTS}, {"Vibration", VIBRATION}};
  Open();
  Sees("Support Code: " + SupportCode());
  Look("settings-general");
  for (const auto& [row, setting] : SWITCHES) {
    // Each switch has to start on, or the tap would turn it on and the check after the restart
    // would look for the wrong state.
    EXPECT_TRUE(setting.IsOn()) << row;
    Tap(row + "/Toggle");
    EXPECT_FALSE(setting.IsOn()) << row;
  }
  Tap("TABLE");
  EXPECT_TRUE(Find<CheckboxBase>("Insurance/Always")->IsChecked());
  // "Never" is tapped twice on purpose: these boxes are a choice of one, so a second tap must not
  // clear the box. The check after the restart would find it empty.
  for (const char* box : {"Insurance/Never", "Insurance/Never", "Voice/None"}) Tap(box);
  Look("settings-table");

  Restart();
  Open();
  Seconds(0.5);
  // Before the restart the settings themselves were read; now it is the buttons, which must have
  // been drawn from what was stored.
  for (const auto& [row, setting] : SWITCHES)
    EXPECT_FALSE(Find<ToggleButton>(row + "/Toggle")->isButtonActive) << row;
  Tap("TABLE");
  EXPECT_TRUE(Find<CheckboxBase>("Insurance/Never")->IsChecked());
  EXPECT_FALSE(Find<CheckboxBase>("Insurance/Always")->IsChecked());
  EXPECT_TRUE(Find<CheckboxBase>("Voice/None")->IsChecked());
  // The stored number is turned back into the enum, so the choice is checked in the store too and
  // not only in the box that shows it.
  EXPECT_EQ(InsuranceOption(The<KeyValueStore>().GetInteger(INSURANCE_OPTION_KEY)), InsuranceOption::Never);
}

TEST_F(SettingsTest, WhereTheSystemHasNoPageForNotificationsTheirSwitchSaysSo) {
  Open();
  Tap("Notifications/Toggle");
  Sees("can't be changed on this device");
  Look("settings-no-notifications");
  Tap("InformationDialog/OKButton");
  // The tab can be reached again once the notice is dismissed, so nothing is left lying over the
  // dialog.
  Tap("TABLE");
}

TEST_F(SettingsTest, AVoiceIsTakenWhenItHasComeAndNotWhenItFails) {
  ExpectError("female");
  // Must be arranged before the tap, which starts the download. The refusal leaves the old voice
  // in use, the box empty and no progress on show.
  server.Fail({.path = "female.bundle", .refusal = 404});
  Open("TABLE");
  Tap("Female");
  Seconds(3);
  EXPECT_EQ(Voice(), VoiceType::Male);
  EXPECT_FALSE(Has("Downloading") || Find<CheckboxBase>("Voice/Female")->IsChecked());

  // The second try is only slow, not refused. That leaves three seconds in which the download is
  // seen running while the male voice is still in use.
  server.Fail({.path = "female.bundle", .delaySeconds = 3});
  Tap("Female");
  Look("settings-voice");
  EXPECT_EQ(Voice(), VoiceType::Male);
  // The box is awaited and the voice checked right after it: a ticked box must mean that the voice
  // has already changed.
  Until([&] { return Find<CheckboxBase>("Voice/Female")->IsChecked(); });
  EXPECT_EQ(Voice(), VoiceType::Female);
}

TEST_F(SettingsTest, ALateVoiceDoesNotOverruleALaterChoice) {
  server.Fail({.path = "female.bundle", .delaySeconds = 6});
  Open("TABLE");
  Tap("Female");
  Tap("None");
  Back();
  Seconds(1);
  Open("TABLE");
  // One second after closing and seven here make eight, more than the six that the bundle is held
  // back. It has therefore arrived by the time the voice is read, and "None" must still stand.
  Seconds(7);
  EXPECT_EQ(Voice(), VoiceType::None);
}

TEST_F(SettingsTest, AVoiceIsTakenThoughTheDialogHasClosed) {
  server.Fail({.path = "female.bundle", .delaySeconds = 8});
  Open("TABLE");
  Tap("Female");
  Back();
  Seconds(1);
  Open("TABLE");
  // The reopened dialog is a new one, yet it has to show the download that the earlier one began.
  // Eight seconds of delay leave room for closing and opening in between.
  EXPECT_TRUE(Has("Female/Downloading"));
  Back();
  // No dialog is open now, so the voice can't depend on one being there when the bundle arrives.
  Until([&] { return Voice() == VoiceType::Female; });
}

TEST_F(SettingsTest, AVoicesProgressIsShownOnWhateverItsPanelHas) {
  const Ref<SceneObject> panel = NewObject("Panel");
  const Ref<RichText> text = NewObject("ProgressText", panel)->Add<RichText>();
  // At first the panel has a text and no bar, later both. The meter has to fill what it finds and
  // pass over what is absent.
  BlackjackSettingsDialog::ConfigureVoiceBundleProgressMeter(panel, 25);
  EXPECT_EQ(text->text, "25%");
  const Ref<SceneObject> bar = Copy(The<TemplateLibrary>().Template("ui/ProgressBar"), {.parent = panel});
  bar->name = "ProgressBar";
  // The copy gets its name before this call. A percentage goes in and the bar holds a fraction: 50
  // becomes 0.5.
  BlackjackSettingsDialog::ConfigureVoiceBundleProgressMeter(panel, 50);
  EXPECT_EQ(bar->Get<ProgressBarController>()->PercentProgress(), 0.5f);
}

TEST_F(SettingsTest, HelpOpensItsPagesAndLeadsBack) {
  Open("HELP");
  // An object that carries the component but no text must not disturb the page, whose own support
  // code is looked for next.
  NewObject("Without a text")->Add<SupportCodeSprite2DText>();
  Sees("Support Code: " + SupportCode());
  Look("settings-help");
  for (const char* link : {"Our Fan Page", "Privacy Policy", "Terms of Service", "HelpDialog/BackButton",
                           "ACCOUNT", "DELETE ACCOUNT"})
    Tap(link);
  const WebPages& pages = ConfigManager::getConfigModel().pages;
  // The browser of the tests opens nothing and notes each address. Six taps give four entries, in
  // the order of the taps, because the back button and the account tab open no page. The cast to a
  // reference throws if another kind of browser is installed.
  EXPECT_EQ(dynamic_cast<NoBrowser&>(The<Browser>()).opened,
            (std::vector{pages.fanPage, pages.privacy, pages.terms, pages.deleteAccount}));
}

#ifndef NDEBUG
TEST_F(SettingsTest, ADeveloperIsToldWhatSupportWouldGetButNotItsValues) {
  Open("HELP");
  const Ref<HelpDialog> help = Find<HelpDialog>();
  std::string told;
  // The subscription lasts as long as this object, so it has to be made before the call whose
  // lines it gathers. They are joined without a break, which is enough for a search.
  const ScopedSubscription listening = KQLog::Broadcaster.Subscribe(
      Listener(), [&](std::string_view, std::string_view line) { told += line; });
  help->TestSupportMetadata();
  const auto facts = PlayerProgressManager::GetInstance()->ExtractSupportMetaData();
  // With no facts at all the loop below would pass without having checked anything.
  ASSERT_FALSE(facts.empty());
  for (const auto& [name, value] : facts) EXPECT_NE(told.find(name), told.npos) << name;
  // The support code serves as the sample of a value: the names may be told, this must not be.
  EXPECT_EQ(told.find(SupportCode()), told.npos);
}
#endif

TEST_F(SettingsTest, ThePlayerSignsInAndOut) {
  Open("ACCOUNT");
  Look("settings-account");
  for (const char* step : {"Sign in with Facebook", "StandInSheet/Mara Quill",
                           "AuthLoginDeviceSyncedDialog/OKButton", "SocialSignInBonusChipDialog/OKButton"})
    Tap(step);
  // 777 and a bonus of 2,500 make 3,277.
  Until([&] { return TextOf("TOPNAV_ChipMeter") == "3,277"; });
  Open("ACCOUNT");
  Sees("You are signed in");
  Look("settings-signed-in");
  Tap("Disconnect Facebook");
  // Both have to be true at the same moment, as the login may end before the meter shows the
  // former balance again.
  Until([&] {
    return !AuthManager::GetInstance()->IsAnyAuthLoggedIn() && TextOf("TOPNAV_ChipMeter") == "777";
  });
  Seconds(3);
  Seconds(0.6);
}

TEST_F(SettingsTest, TheCacheIsClearedOnlyAfterTwoYesesAndTheGameEnds) {
  const auto isCached = [] { return AssetBundleManager::GetInstance()->IsBundleCached("_games/dailybonus"); };
  Open("ACCOUNT");
  Tap("CLEAR CACHE");
  Look("settings-cache");
  // The place of the first YES is taken while its dialog is open, since the tap that follows
  // replaces it with the second one.
  const Vector2 yes = PointOf(Find("ClearCacheDialog/YesButton"));
  Tap("YES");
  Find("ClearCacheAreYouSureDialog");
  TapAt(yes);  // so hastily he can't have meant the second one
  Look("settings-cache-sure");
  Tap("ClearCacheAreYouSureDialog/NoButton");
  UntilGone("AlphaMask");
  // This also proves that the bundle was cached to begin with, without which its absence further
  // down would mean nothing.
  EXPECT_TRUE(isCached());

  Open("ACCOUNT");
  for (const char* step : {"CLEAR CACHE", "YES", "ClearCacheAreYouSureDialog/YesButton"}) Tap(step);
  Until([] { return World::Get().Quits(); });
  EXPECT_FALSE(isCached());
  Restart();
  // Only downloaded files are gone; the account and its chips are still there at the next start.
  Sees("777");
}

TEST_F(SettingsTest, AnAccountThatTheServerDoesNotKnowIsTriedAgainOrReset) {
  const std::string code = SupportCode();
  // Music serves as the witness of a reset: it is on by default, stays off when the player cancels
  // and is on again after the account has been reset.
  MUSIC.Set(false);
  ExpectError("GET startup");
  // Two refusals: one for the relaunch, one for the retry. The start after the reset is the first
  // to get through.
  server.Fail({.path = "startup", .refusal = 401, .body = R"({"ShouldCreateNewAccount": true})", .times = 2});
  Relaunch();
  Sees(code);
  Look("account-issue");
  // The back key must not dismiss this dialog; the retry button is tapped right after it.
  Back();
  Tap("RetryButton");
  UntilGone("AccountResetDialog");
  Tap("ResetButton");
  Look("account-reset");
  Tap("Cancel");
  EXPECT_FALSE(MUSIC.IsOn());
  Tap("ResetButton");
  Tap("OKButton");
  Tap("LoginBenefitsDialog/CloseButton");  // as on a new device
  Sees("777");
  EXPECT_TRUE(MUSIC.IsOn());
  // One registration from the first start and one after the reset make two.
  EXPECT_EQ(Sent("users/device").size(), 2u) << "the device has registered anew";
}

TEST_F(SettingsTest, WhoResetsARefusedAccountIsSignedOutOfIt) {
  ExpectError("GET startup");
  constexpr int NEWCOMER_CHIPS = 11;
  const struct {
    const char* person;
    int chipsAfterwards;
  } CASES[] = {{"Odo Fenwick", 777}, {"Mara Quill", NEWCOMER_CHIPS}};
  // New accounts get 11 chips, so the balance tells whether a reset led to a new account or to the
  // one with 777.
  server.Welcome({.chips = NEWCOMER_CHIPS});
  for (const auto& [person, chipsAfterwards] : CASES) {
    AskToLogIn("");
    Tap("Sign in with Facebook");
    Tap(std::string("StandInSheet/") + person);
    // This compares addresses, not letters. It holds because both pointers come from the same
    // array entry; a copy of the name would not match.
    Tap(person == CASES[0].person ? "YES, PLAY" : "AuthLoginDeviceSyncedDialog/OKButton");
    Seconds(5);
    server.Fail({.path = "startup", .refusal = 401, .body = R"({"ShouldCreateNewAccount": true})"});
    Relaunch();
    Tap("ResetButton");
    Tap("OKButton");
    Until([] { return !AuthManager::GetInstance()->IsAnyAuthLoggedIn(); });
    Until([&] { return PlayerProgressManager::GetInstance()->CreditsBalance() == chipsAfterwards; });
    Seconds(5);
  }
}

using SettingsPanelTest = BonusTest;

TEST_F(SettingsPanelTest, FoldsForWhateverOpensOverThePageButNotForAMereNotice) {
  Start(WithBonuses());
  // Each text is the button of what the function opens. It shows when that has appeared and,
  // later, when it has gone.
  const std::pair<const char*, std::function<void()>> CASES[] = {
      {"OK", [] { AlertManager::GetInstance()->ShowAlert({.title = "TITLE", .okText = "OK"}); }},
      {"CHECK IT OUT", [] { TimedBonusManager::GetInstance()->ShowDailyBonusOverlay(); }},
  };
  for (const auto& [answer, open] : CASES) {
    Tap("SettingsElement/SettingsButton");
    // The panel has to be out before anything is opened over it, or its absence would not show
    // that it folded.
    Until([&] { return CanTap("WalletButton"); });
    open();
    Until([&] { return CanTap(answer); });
    EXPECT_FALSE(Has("WalletButton")) << answer;
    Back();
    UntilGone(answer);
  }

  // A waiting notice has no such effect: the panel comes out under it and its wallet still works.
  EventManager::OnShowWaitingAlert(false, "Downloading", {});
  Sees("Downloading");
  Seconds(1);
  Tap("SettingsElement/SettingsButton");
  Tap("WalletButton");
  Find("LoginBenefitsDialog");
}

}  // namespace
}  // namespace Velmora
