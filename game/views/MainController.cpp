#include "game/views/MainController.h"

#include "engine/scene/ClassTable.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"

namespace Velmora {

void MainController::Describe(ClassTable& table) { Component::Describe(table); }

void MainController::Awake() {
  Component::Awake();
  EventManager::TransitionToHome.Subscribe(*this, &MainController::TransitionToHome);
}

void MainController::TransitionToHome() {
  if (!IsActive()) return;  // the view goes home by itself when it appears
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  ReplaceTask(transition, coTransitionToHome());
}

FrameTask MainController::coTransitionToHome() {
  const InputLock untilItIsThere;
  const Ref<ViewManager> views = ViewManager::GetInstance();
  Answer<> shown;
  views->StartMenuLoader(ViewTransitionType::MENU,
                         {.completion = shown.Callback(),
                          .minStartDelay = CommonConfig::MENU_LOADER_MIN_START_DELAY,
                          .minWaitDelay = CommonConfig::MENU_LOADER_MIN_WAIT_DELAY});
  // No page has to be built: home is the main view itself.
  views->EndLoader();
  SoundManager::GetInstance()->switchMusic("main", "Audio/LobbyTheme",
                                           {.volume = 0.18f, .delay = 3, .fadeIn = 2});
  co_await shown;
  EventManager::OnUnlockView();
}

}  // namespace Velmora
