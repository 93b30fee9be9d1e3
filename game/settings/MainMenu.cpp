/*
 * Moves the main menu's drawer and acts on its buttons. Awake stacks the buttons and subscribes to
 * them and to the view's locking; OnPopMenu then opens or closes the drawer through the base
 * class, which leaves the movement to OnOpen and OnClose. How far it stands out and how far it
 * rises both depend on whether the log-in button is showing, so the two calculations have to
 * change together.
 */
#include "game/settings/MainMenu.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/settings/BlackjackSettingsDialog.h"
#include "game/social/AuthManager.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr Vector3 VISIBLE_OFFSET{154, 133, -115};
constexpr Vector3 BUTTON_START_OFFSET{0, -232, 0}, BUTTON_OFFSET{0, -188, 0};
constexpr std::string_view PAGES_WITH_AUTH_BUTTON[] = {"Home",    "Games", "Slots",
                                                       "Rewards", "Rooms", "RewardsWallet"};
constexpr float POP_SECONDS = CommonConfig::MasterAnimationTuner(CommonConfig::MAIN_MENU_POP_INTERVAL);

}  // namespace

void MainMenu::Describe(ClassTable& table) {
  PopSlideItem::Describe(table);
  table
      .Fields<&MainMenu::LoginButton, &MainMenu::alertBadge, &MainMenu::homeButton, &MainMenu::settingsButton,
              &MainMenu::userStatsButton, &MainMenu::gripSprite, &MainMenu::xOffset>();
  table.Operations<&MainMenu::OnPopMenu>();
}

void MainMenu::Awake() {
  PopSlideItem::Awake();
  The<KeyValueStore>().SetInteger("MainMenu_FirstTimeAlertBadge", 1);
  The<KeyValueStore>().Save();
  LimitTouchesWhileDragged(CommonConfig::ZPOS_MAIN_MENU);
  SetActive(alertBadge, false);

  // The buttons run downwards in equal steps: log-in at y -232, home at -420, settings at -608.
  LoginButton->SetLocalPosition(BUTTON_START_OFFSET);
  homeButton->Object()->SetLocalPosition(BUTTON_START_OFFSET + BUTTON_OFFSET);
  settingsButton->Object()->SetLocalPosition(BUTTON_START_OFFSET + BUTTON_OFFSET * 2);
  homeButton->ButtonPressedEvent.Subscribe(*this, &MainMenu::OnViewHome);
  settingsButton->ButtonPressedEvent.Subscribe(*this, &MainMenu::OnViewSettings);
  userStatsButton->ButtonPressedEvent.Subscribe(*this, &MainMenu::OnFacebookProfilePictureButtonPressed);
  EventManager::LockView.Subscribe(*this, &MainMenu::Lock);
  EventManager::UnlockView.Subscribe(*this, &MainMenu::Unlock);
}

// Subtracting the downward offset lifts the drawer by one button: y is 133 without the log-in
// button and 133 + 188 = 321 with it.
Vector3 MainMenu::GetVisiblePosition() const {
  return VISIBLE_OFFSET + Vector3(xOffset, 0, 0) - BUTTON_OFFSET * (IsAuthButtonShowing() ? 1 : 0);
}

// On the listed pages the button counts as showing whether or not the player is logged in; on
// other pages only while he is logged out.
bool MainMenu::IsAuthButtonShowing() const {
  return std::ranges::count(PAGES_WITH_AUTH_BUTTON, ViewManager::GetInstance()->GetTopViewName()) ||
         !AuthManager::GetInstance()->IsAnyAuthLoggedIn();
}

// Any state but CLOSED leads to closing, a drawer still on its way included.
void MainMenu::OnPopMenu() { GetState() == State::CLOSED ? PopOpen() : PopClose(); }

FrameTask MainMenu::OnOpen() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::MenuButton,
                                      {{"st2", ViewManager::GetInstance()->GetTopViewName() + "_Menu"}});
  // The target is y 376 with the log-in button and 564 without. GetVisiblePosition has already
  // added 188 in the first case, so both sums come to 697.
  co_await MoveTo(Object(), BUTTON_OFFSET * (IsAuthButtonShowing() ? -2 : -3), POP_SECONDS, Ease::QuadIn);
}

// Back to the origin, which undoes either height that OnOpen may have chosen.
FrameTask MainMenu::OnClose() { co_await MoveTo(Object(), {}, POP_SECONDS, Ease::QuadIn); }

void MainMenu::OnViewHome() {
  Reset();
  EventManager::OnTransitionToHome();
}

void MainMenu::OnViewSettings() {
  Reset();
  BlackjackSettingsDialog::Queue();
}

void MainMenu::OnFacebookProfilePictureButtonPressed() {
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main",
                                                        "prefabs/Dialogs/Challenges/SolvantaProgressDialog");
}

// Besides what the base does, the grip's picture shows that it can't be used; Unlock puts the
// usual one back.
void MainMenu::Lock() {
  PopSlideItem::Lock();
  gripSprite->sprite = "Menu_Grip_Disabled";
}

void MainMenu::Unlock() {
  PopSlideItem::Unlock();
  gripSprite->sprite = "Menu_Grip";
}

}  // namespace Velmora
