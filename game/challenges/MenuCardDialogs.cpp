/*
 * Dialogs that put a lobby card on show, drive its download and then lead on to the strip or to a
 * game. The static entry points first ask whether the bundles are cached and skip the dialog if
 * so. Otherwise the dialog builds a card through the shared base and waits for it to be ready. The
 * waiting tasks are started on the dialog manager, so those that move the player on by themselves
 * check first that their dialog is still listed.
 */
#include "game/challenges/MenuCardDialogs.h"

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr float CARD_SCALE = 0.75f, CARD_SCALE_SPEED = 1.5f;

}  // namespace

void MenuCardDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&MenuCardDialog::cardPlace>();
}

// The asker serves only as the start of the log message, as in "LoadGameDialog: No menucarddata
// found for ".
Task<Ref<MenuCard>> MenuCardDialog::coBuildCard(std::vector<std::string> menus, std::string gameId,
                                                std::string asker) {
  return cardFactory->coBuildCardOfGame(std::move(gameId), std::move(menus), cardPlace,
                                        asker + ": No menucarddata found for ");
}

// Relies on the statuses being in ascending order: a card that jumps past INITIALIZED still
// satisfies the first wait. Raising OnClick stands in for the player's tap and is left out when
// the card is READY already.
FrameTask MenuCardDialog::coDownload(Ref<MenuCard> card) {
  card->ActivateCard();
  const auto hasReached = [card](MenuCardStatus status) { return card->CurrentCardStatus() >= status; };
  co_await Until([=] { return hasReached(MenuCardStatus::INITIALIZED); });
  if (!hasReached(MenuCardStatus::READY)) card->OnClick.Raise(card);
  co_await Until([=] { return hasReached(MenuCardStatus::READY); });
  // From here on it is the dialog that leads there.
  card->associatedButton->SetAcceptingInput(false);
}

void DownloadStripDialog::GoToStrip() {
  if (AssetBundleManager::GetInstance()->IsBundleCached(BlackJackConfig::BUNDLE_STRIP))
    return EventManager::OnTransitionToStrip();
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/Strip/DownloadStripDialog");
}

void DownloadStripDialog::Awake() {
  MenuCardDialog::Awake();
  GetManager()->StartTask(coLoadCard());
}

FrameTask DownloadStripDialog::coLoadCard() {
  const Ref<MenuCard> card = co_await coBuildCard({"HomeMenu"}, "Strip", "DownloadStripDialog");
  if (!card) co_return;
  co_await coDownload(card);
  // The player may have closed it just now.
  if (!GetManager()->IsDialogInList(this)) co_return;
  // Clears the dialogs before the transition, this one among them, so none is left lying over the
  // strip.
  GetManager()->DismissAllDialogs();
  EventManager::OnTransitionToStrip();
}

void PreStripTransitionDialog::Start() {
  MenuCardDialog::Start();
  GetManager()->StartTask(DisplayStripUnlock());
}

FrameTask PreStripTransitionDialog::DisplayStripUnlock() {
  // OK stays disabled until the card is ready. With no card to be had it is enabled straight away,
  // and the close button stays as well.
  okButton->SetButtonEnabled(false);
  cardPlace->SetLocalScale(0);
  const Ref<MenuCard> card = co_await coBuildCard({"HomeMenu"}, "Strip", "DisplayStripUnlock");
  if (card) {
    ScaleTo(cardPlace, Vector3(CARD_SCALE, CARD_SCALE, 1), CARD_SCALE_SPEED, Ease::ElasticOut).OnRealTime();
    co_await coDownload(card);
    // Once the download is done, OK is the way on.
    closeButton->Object()->SetActive(false);
  }
  okButton->SetButtonEnabled(true);
}

void LoadGameDialog::GoToGame(std::string gameName) {
  // Shared by the direct way and the dialog's OK. It holds the name by value, since the callback
  // runs long after this function has returned.
  const auto play = [gameName] {
    PlayMainSound(SoundList::SFX_playgame_select, 0.5f);
    GameLaunch::Choose(gameName);
    EventManager::OnTransitionToGame(gameName, {}, ViewTransitionType::GAME, false);
  };
  if (AssetBundleManager::GetInstance()->AreBundlesCached(BlackJackConfig::GetBundlesToPlay(gameName)))
    return play();
  DialogManager::GetInstance()->ShowDialogInAssetBundle<LoadGameDialog>(
      "main", "prefabs/Dialogs/LoadGameDialog", [gameName, play](Ref<LoadGameDialog> dialog) {
        // Has to be set before Init, whose task ends by pressing OK.
        dialog->okCallback = [play](Ref<Dialog>) { play(); };
        dialog->Init(gameName);
      });
}

// The name is moved into the coroutine's own parameter, which lives as long as the task.
void LoadGameDialog::Init(std::string gameName) { GetManager()->StartTask(coLoadCard(std::move(gameName))); }

FrameTask LoadGameDialog::coLoadCard(std::string gameName) {
  const Ref<MenuCard> card = co_await coBuildCard({"BlackjackMenu", "SlotsMenu"}, gameName, "LoadGameDialog");
  if (!card) co_return;
  co_await coDownload(card);
  // Nothing can be pressed while it still opens.
  co_await Until([] { return GuiWidgetManager::GetInstance()->IsInputEnabled(); });
  // If the player has closed the dialog during the download, the game must not start after all.
  if (GetManager()->IsDialogInList(this)) OnOk();
}

}  // namespace Velmora
