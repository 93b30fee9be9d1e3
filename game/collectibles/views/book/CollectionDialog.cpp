/*
 * Hosts either one room's collection or the stamp book, and swaps between them in place. The
 * Create functions open the dialog and start the first swap; later ones arrive as events that
 * Awake subscribes to. Both ways lead through Change, which lets one swap run at a time. A swap
 * loads a template with coPlaceContent and then initializes the new content. hasAlert records
 * whether this dialog has asked for a loading alert, so that the ways of closing can take it down.
 */
#include "game/collectibles/views/book/CollectionDialog.h"

#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/collectibles/views/book/CollectibleSlider.h"
#include "game/collectibles/views/book/CollectionContent.h"
#include "game/collectibles/views/book/StampBook.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/time/TimeManager.h"
#include "game/fx/motion/TweenEffects.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr const char* TEMPLATE = "UIRefresh/Meta/UI/MT_CollectionDialog";

}  // namespace

Tween BounceTo(Ref<SceneObject> object, Vector3 position) {
  return TweenEffects::BounceTransformRealTime(object, position, {-20, 0, 0}, CARD_SLIDE_INTERVAL, 0.25f,
                                               Ease::ExpoInOut, Ease::QuadOut, Ease::QuadIn);
}

void CollectionDialog::CreateWithCollectionContent(std::string gameName, std::string roomName) {
  DialogManager::GetInstance()->ShowDialogInAssetBundle<CollectionDialog>(
      "main", TEMPLATE,
      [=](Ref<CollectionDialog> dialog) {
        dialog->Change(dialog->coSwapToCollectionContent(gameName, roomName, false));
      },
      {.queued = true});
}

void CollectionDialog::CreateWithCurrentRoom() {
  const Ref<BlackjackGameManager> here = BlackjackGameManager::GetInstance();
  CreateWithCollectionContent(here->gameID, here->roomName);
}

void CollectionDialog::CreateWithStampBookContent(Callback<> loaded) {
  DialogManager::GetInstance()->ShowDialogInAssetBundle<CollectionDialog>(
      "main", TEMPLATE,
      [loaded](Ref<CollectionDialog> dialog) {
        // Called before the swap starts, and also passed as the failure callback, so the caller
        // hears back in both cases.
        loaded();
        dialog->Change(dialog->coSwapToStampBookContent());
      },
      {.failed = loaded});
}

void CollectionDialog::Awake() {
  Dialog::Awake();
  bottomBacker = Object()->Find("Body/Backer/BottomBacker");
  BlackjackEventManager::SwapToCollectionContent.Subscribe(
      *this, [this](const std::string& game, const std::string& room) {
        Change(coSwapToCollectionContent(game, room, true));
      });
  BlackjackEventManager::SwapToStampBookContent.Subscribe(*this,
                                                          [this] { Change(coSwapToStampBookContent()); });
}

void CollectionDialog::OnDestroy() {
  // The swap runs on the dialog manager and uses this dialog's members between its waits, so it
  // must not go on without it.
  changingContent.Stop();
  Dialog::OnDestroy();
}

void CollectionDialog::Change(FrameTask swap) {
  // A request that comes during a swap is dropped, not kept for later.
  if (!changingContent.IsRunning()) changingContent = GetManager()->StartTask(std::move(swap));
}

FrameTask CollectionDialog::coSwapToCollectionContent(std::string gameName, std::string roomName,
                                                      bool fromBook) {
  UniversalAnalyticsManager::LogEvent(
      TrackingBlackjack::CollectionInGameMenu,
      {{"st2", ToLower(gameName + '_' + roomName)}, {"st3", "collectible"}, {"v", "10"}});
  cameFromBook = fromBook;
  bottomBacker->SetActive(fromBook);
  // Hidden for the length of the swap, when Change would drop a press. It returns even if the
  // content couldn't be placed, and also when the dialog wasn't opened from the book.
  backButton->Object()->SetActive(false);
  if (const Ref<SceneObject> content = co_await coPlaceContent("CollectionContent"))
    co_await content->Get<CollectionContent>()->coInitialize(this, gameName, roomName);
  backButton->Object()->SetActive(true);
}

FrameTask CollectionDialog::coSwapToStampBookContent() {
  cameFromBook = false;
  bottomBacker->SetActive(false);
  backButton->Object()->SetActive(false);
  // Only a room's page flies out; at the first opening there is no content yet, and the step is
  // skipped.
  if (const auto room = activeContent ? activeContent->Get<CollectionContent>() : nullptr)
    co_await room->coTransitionOut();
  if (const Ref<SceneObject> content = co_await coPlaceContent("StampBookContent"))
    co_await content->Get<StampBookContent>()->coInitialize(this);
}

Task<Ref<SceneObject>> CollectionDialog::coPlaceContent(std::string name) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string bundle(BlackJackConfig::BUNDLE_COLLECTIBLES_DIALOG);
  if (!bundles->AreBundlesCached({bundle})) co_await coShowLoadingAlert();
  const auto pictures = co_await bundles->GetAssetFromBundle<SpriteCollectionReference>(
      bundle, "CollectionDialogCollectionRef", {.forceBundleLoad = true});
  const Ref<SceneObject> source = co_await coGetCollectionTemplate(name);
  // The old content stays until pictures and template have been fetched, so the area isn't empty
  // while they load.
  Destroy(activeContent);
  activeContent = Copy(source, {.parent = Object()->Find("Body/InnerContentArea"), .position = Vector3()});
  if (activeContent) {
    SpriteCollectionRefUtil::InitializePlaceholders(pictures, activeContent);
  } else {
    // Without content nobody else would take the alert down. With it the alert stays up, and
    // CollectionContent hides it when its cards are ready.
    co_await coHideLoadingAlert();
  }
  co_return activeContent;
}

FrameTask CollectionDialog::coShowLoadingAlert() {
  // If another dialog is on top, no alert appears and hasAlert stays as it was.
  if (GetManager()->ActiveDialog() != Ref<Dialog>(this)) co_return;
  // Set before the wait, so that a close in the meantime knows there is an alert to hide.
  hasAlert = true;
  Answer<Ref<Dialog>> shown;
  EventManager::OnShowWaitingAlert(false, Localized("COLLECTION_LOADING"), shown.Callback());
  const Ref<Dialog> alert = co_await shown;
  // The game behind the dialog stays paused.
  if (alert) alert->shouldModifyTime = false;
  // The dialog may have closed while the alert was opening, and the pause must not be set after
  // that.
  if (IsOpen()) TimeManager::PauseGameTime(true);
}

/// Each frame, since a slow network puts it back or brings a new one.
void CollectionDialog::LateUpdate() {
  Dialog::LateUpdate();
  PlaceLoadingAlert(CommonConfig::ZPOS_OFFSET_WAITING_ALERT_BLOCKING);
}

/// Another dialog has hidden this one.
void CollectionDialog::OnDisable() {
  PlaceLoadingAlert(CommonConfig::ZPOS_OFFSET_WAITING_ALERT_NON_BLOCKING);
  Dialog::OnDisable();
}

void CollectionDialog::PlaceLoadingAlert(float depth) {
  // The active alert may be of another kind; the cast then gives null and it is left where it is.
  const auto alert = hasAlert ? AlertManager::GetInstance()->ActiveDialog().As<WaitingAlert>() : nullptr;
  if (alert && !alert->IsBlocking()) alert->Object()->SetLocalZ(depth);
}

FrameTask CollectionDialog::coHideLoadingAlert() {
  // Clears the flag before waiting, which makes a second call do nothing.
  if (std::exchange(hasAlert, false)) co_await coHideWaitingAlert();
}

void CollectionDialog::OnBack() {
  PlayMainSound(SoundList::SFX_message_click_vanish_generic);
  // Goes by way of the event, whose handler from Awake starts the swap.
  BlackjackEventManager::OnSwapToStampBookContent();
}

// Taking the alert down needs a wait, so the real closing happens in a task.
void CollectionDialog::OnClose(bool force) { GetManager()->StartTask(coCloseAfterAlert(force)); }

FrameTask CollectionDialog::coCloseAfterAlert(bool force) {
  // Comes first, or the swap could raise a new alert while the old one is being hidden.
  changingContent.Stop();
  // Read before coHideLoadingAlert clears the flag. If an alert was up, the close is forced even
  // when the caller didn't ask for it.
  const bool hadAlert = hasAlert;
  co_await coHideLoadingAlert();
  Dialog::OnClose(force || hadAlert);
}

bool CollectionDialog::OnAndroidBackButtonPressed() {
  const Ref<CollectibleSlider> cards = Object()->FirstBelow<CollectibleSlider>();
  if (cards && cards->HasZoomedCard()) {
    // Backs out one level at a time: zoomed card, book, dialog. During a card's flight PutCardBack
    // does nothing, yet the press is used up and the dialog stays open.
    cards->PutCardBack();
  } else if (cameFromBook) {
    OnBack();
  } else {
    return Dialog::OnAndroidBackButtonPressed();
  }
  return true;
}

void CollectionDialog::OnDeactivated(bool animateOut) {
  // Covers closings that don't pass through coCloseAfterAlert; it can't wait here, so it just
  // sends the event. After that task the flag is already false.
  if (std::exchange(hasAlert, false)) EventManager::OnHideWaitingAlert({});
  Dialog::OnDeactivated(animateOut);
}

}  // namespace Velmora
