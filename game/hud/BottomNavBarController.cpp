/*
 * Turns clicks on the navigation bar into transition events, and shows whether the strip is
 * locked. The menu buttons first ask the main controller whether their view is already loaded, and
 * then do nothing. The lock mark is set when the bar awakes and again at two events, while a click
 * on the strip asks the game manager afresh. A click on the locked strip opens a tooltip, which is
 * closed when the bar animates out.
 */
#include "game/hud/BottomNavBarController.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

bool IsShown(std::string_view menu) {
  return ViewManager::GetInstance()->GetMainController()->IsSubViewCurrentlyLoaded(menu);
}

void Open(std::string_view menu) {
  if (!IsShown(menu)) EventManager::OnTransitionToMenu(std::string(menu), false);
}

bool IsStripUnlocked() { return BlackjackGameManager::GetInstance()->IsStripUnlocked(); }

}  // namespace

void BottomNavBarController::Describe(ClassTable& table) {
  using Self = BottomNavBarController;
  GenericHUDElementController::Describe(table);
  table.Fields<&Self::showDisabled, &Self::tooltipsAnimator>();
  table.Operations<&Self::OnBlackJackClick, &Self::OnSlotsClick, &Self::OnRewardClick,
                   &Self::OnMoreGamesClick, &Self::OnStripClick>();
}

void BottomNavBarController::Awake() {
  GenericHUDElementController::Awake();
  EventManager::StripUnlocked.Subscribe(*this, &BottomNavBarController::OnStripStageChanged);
  PlayerProgressManager::OnProfileLoaded.Subscribe(*this, &BottomNavBarController::OnStripStageChanged);
  // The events tell only of later changes; this call shows the state that is already there when
  // the bar awakes.
  OnStripStageChanged();
}

void BottomNavBarController::OnStripStageChanged() { showDisabled->SetActive(!IsStripUnlocked()); }

void BottomNavBarController::OnBlackJackClick() {
  if (!IsShown(BlackJackConfig::VIEW_HOME)) EventManager::OnTransitionToHome();
}

void BottomNavBarController::OnSlotsClick() { Open(BlackJackConfig::VIEW_SLOTS); }
void BottomNavBarController::OnRewardClick() { Open(BlackJackConfig::VIEW_REWARDS); }
void BottomNavBarController::OnMoreGamesClick() { Open(BlackJackConfig::VIEW_CROSS_PROMO); }

void BottomNavBarController::OnStripClick() {
  if (IsStripUnlocked()) {
    EventManager::OnTransitionToStrip();
    return UniversalAnalyticsManager::LogEvent(TrackingCommon::StripCardClick);
  }
  // The text is filled in before the bubble opens, and looked for among inactive objects too,
  // since the bubble may be hidden until then. The value in `unlockables.strip` goes into the
  // localized sentence.
  tooltipsAnimator->Object()->FirstBelow<RichText>(Inactive::Include)->text =
      Localized("NAV_STRIP_LOCKED", BlackjackGameManager::GetInstance()->unlockables.strip);
  // The opposite trigger is taken back first, so that a "PopOut" still waiting from earlier cannot
  // close the bubble again. coAnimateOut does the same the other way round.
  tooltipsAnimator->ResetTrigger("PopOut");
  tooltipsAnimator->SetTrigger("Pop");
}

FrameTask BottomNavBarController::coAnimateOut() {
  tooltipsAnimator->ResetTrigger("Pop");
  tooltipsAnimator->SetTrigger("PopOut");
  // The bubble is set off without being waited for; the caller gets the base class's task for the
  // bar alone.
  return GenericHUDElementController::coAnimateOut();
}

}  // namespace Velmora
