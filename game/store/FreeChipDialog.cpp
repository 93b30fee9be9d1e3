/*
 * Offers free chips to a player who has run low, and carries out his choice. ShowFreeChipDialog
 * compares his chips with the offer and queues the dialog, which is filled with the amount before
 * use. Collecting asks the server, dismisses the dialogs, and then either counts the new chips up
 * and leads home or shows an error. Choosing the store closes the dialog first and opens the store
 * from the dismissal callback; closing the store there brings the offer back if he is still short.
 */
#include "game/store/FreeChipDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/net/models/TimedBonuses.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr const char* SOURCE = "FreeChipBlocker";

// Chips that the open page holds in bets; 0 when no page is open.
std::int64_t ChipsAtStake() {
  const Ref<SubViewController> page = ViewManager::GetInstance()->GetMainView()->GetSubview();
  return page ? page->ChipsAtStake() : 0;
}

void ShowGrantError(int chipValue) {
  DialogManager::GetInstance()->ShowDialog({.title = Localized("FREE_CHIPS_FAILED_TITLE"),
                                            .message = Localized("FREE_CHIPS_FAILED_MESSAGE", chipValue),
                                            .hideCloseButton = true,
                                            .type = DialogType::Information});
}

/// When he has seen his new chips arrive. Nobody is taken away from his bet, nor from where he goes
/// meanwhile.
FrameTask coTakeHome() {
  const Ref<ViewManager> views = ViewManager::GetInstance();
  EventManager::OnUpdateChipDisplay(true, false);
  const TaskHandle counting = views->GetMainView()->PlayChipCountLoop();
  // Leaves before the lock is taken, so a player with a bet on the table can play on while his
  // chips are counted.
  if (ChipsAtStake() > 0) co_return;
  const Ref<SubViewController> page = views->GetMainView()->GetSubview();
  // Holds until the coroutine ends, so it covers the check after the wait as well.
  const PageLock untilTheyAreCounted;
  co_await counting;
  // Asked again after the wait, since the page, a transition or a bet may have changed while the
  // chips were counted.
  if (page && !views->GetMainController()->IsTransitioning() && ChipsAtStake() == 0)
    EventManager::OnTransitionToHome();
}

}  // namespace

void ShowFreeChipDialog() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const int value = player->freeChipValue;
  // Chips at stake count as his own. With an offer of 200, a balance of 150 and 60 at stake make
  // 210, and nothing is shown; with 40 at stake it is 190, and the offer is queued.
  if (!player->freeChipFlow || player->CreditsBalance() + ChipsAtStake() >= value) return;
  ChoreographyManager::GetInstance()->AddDialogSequence(
      "main", "prefabs/Dialogs/FreeChipDialog",
      [value](Ref<Dialog> dialog) { dialog.As<FreeChipDialog>()->InitDialogWithChipValue(value); },
      {.priority = PriorityConfig::MUST_SHOW_DIALOG});
}

void VisitStoreInNeed(std::string source) {
  const auto loaded = [](Ref<Dialog> store) {
    store->SetOnCloseButtonPressedEvent([](const auto&) { ShowFreeChipDialog(); });
  };
  ViewManager::GetInstance()->GetMainView()->DisplayStore(std::move(source), loaded, true);
}

void FreeChipDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  using This = FreeChipDialog;
  table.Fields<&This::textObject200, &This::textObject1000, &This::textObject4000, &This::textObject5000,
               &This::chipText, &This::HomeMenuBtn, &This::StoreBtn>();
}

void FreeChipDialog::InitDialogWithChipValue(int value) {
  chipValue = value;
  chipText->text = Localized("FREE_CHIPS_AMOUNT", value);
  const std::pair<int, Ref<SceneObject>> readyMade[] = {
      {200, textObject200}, {1000, textObject1000}, {4000, textObject4000}, {5000, textObject5000}};
  Ref<SceneObject> shown = chipText->Object();
  // The plain text is the fallback: 1000 shows its ready-made object if the template has one,
  // while 300, or 1000 without that object, shows chipText.
  for (const auto& [amount, text] : readyMade) {
    if (amount == value && text) shown = text;
  }
  shown->SetActive(true);
}

void FreeChipDialog::Start() {
  Dialog::Start();
  // The manager runs the task, not the dialog, because collecting dismisses this very dialog
  // halfway through.
  HomeMenuBtn->ButtonPressedEvent.Subscribe(*this, [this] { GetManager()->StartTask(coCollect()); });
  StoreBtn->ButtonPressedEvent.Subscribe(*this, [this] { StoreButtonPressed(); });
}

FrameTask FreeChipDialog::coCollect() {
  // Every way out is shut before the request, so that a second press can't ask for the chips again
  // while the answer is pending.
  closeButtonAvailable = false;
  for (const Ref<ScalingButton>& button : {HomeMenuBtn, StoreBtn, closeButton}) {
    if (button) button->SetButtonEnabled(false);
  }
  const auto granted = co_await GameServer::GetInstance()->FreeChips();
  // Must be set before the dismissal below. It copies the amount, so it doesn't need the dialog
  // when it runs.
  if (!granted) dismissedCallback = [value = chipValue] { ShowGrantError(value); };
  GetManager()->DismissAllDialogs();
  if (granted) GetManager()->StartTask(coTakeHome());
}

void FreeChipDialog::StoreButtonPressed() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LowFundsGoToStore, {{"st3", SOURCE}});
  dismissedCallback = [] { VisitStoreInNeed(SOURCE); };
  OnClose(false);
}

}  // namespace Velmora
