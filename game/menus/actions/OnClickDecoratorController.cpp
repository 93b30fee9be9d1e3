#include "game/menus/actions/OnClickDecoratorController.h"

#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

void GoToMenu(std::string_view menu) { EventManager::OnTransitionToMenu(std::string(menu), false); }

/// What doesn't come now is the page's matter.
FrameTask coDownload(std::vector<std::string> bundles, std::string message) {
  const Ref<AssetBundleManager> assets = AssetBundleManager::GetInstance();
  if (assets->AreBundlesCached(bundles)) co_return;
  EventManager::OnShowWaitingAlert(false, message, {});
  // On the manager, so that the alert goes even when the card does.
  const auto download = [](std::vector<std::string> bundles) -> FrameTask {
    co_await AssetBundleManager::GetInstance()->WaitForBundles(
        bundles, {.loadAfterDownload = false, .bypassLoadQueue = true});
    EventManager::OnHideWaitingAlert({});
  };
  co_await assets->StartTask(download(bundles));
}

/// `path` is "Slots_Rurezozu" or "SingleDeck_corvel". What is locked leads to the menu that shows it.
FrameTask coGoToGame(std::string path) {
  const auto parts = Split(path, "_");
  if (parts.size() != 2) co_return KQLog::LogError("OnClickDecorator: this is no path of a game: " + path);
  const bool isMachine = parts[0] == Config::VIEW_SLOTS;
  const std::string game(parts[isMachine ? 1 : 0]), room(isMachine ? "" : parts[1]);
  const bool isGameUnlocked = PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game);
  std::vector<std::string> bundles{Config::GetBundleForGame(game)};

  if (isMachine) {
    if (!isGameUnlocked) co_return GoToMenu(Config::VIEW_SLOTS);
    GameLaunch::ChooseMachine(game);
  } else if (CollectibleManager::GetInstance()->IsRoomUnlocked(game, room) &&
             GameLaunch::ChooseRoom(game, room)) {
    bundles.insert(bundles.end(), {"_menus/_rooms/" + ToLower(room), "_rooms/" + ToLower(room)});
  } else {
    if (isGameUnlocked) BlackjackGameManager::GetInstance()->gameID = game;
    co_return GoToMenu(isGameUnlocked ? Config::VIEW_ROOMS : Config::VIEW_GAMES);
  }
  co_await coDownload(bundles, "Downloading Game...");
  EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
}

FrameTask coAct(DataDrivenClickType action, std::string path) {
  switch (action) {
    case DataDrivenClickType::MENU:
      co_return GoToMenu(path);
    case DataDrivenClickType::GAME:
      co_await coGoToGame(path);
      co_return;
    case DataDrivenClickType::COLLECTIBLES: {
      Answer<> loaded;
      CollectionDialog::CreateWithStampBookContent(loaded.Callback());
      co_await loaded;
      co_return;
    }
    case DataDrivenClickType::NO_OP:
      co_return KQLog::LogWarning("OnClickDecorator: Onclick handler set to no-op.");
    default:
      co_return KQLog::LogError("OnClickDecorator: this game has no action " + NameOf(action));
  }
}

}  // namespace

void OnClickDecoratorController::Build() {
  if (card) {
    card->OnClick.Subscribe(*this, &OnClickDecoratorController::HandleClick);
  } else {
    associatedButton = Object()->GetOrAdd<ScalingButton>();
    associatedButton->ButtonPressedEvent.Subscribe(*this, &OnClickDecoratorController::HandleClick);
  }
  SetListening(false);
  SetState(DecoratorState::Ready);
}

void OnClickDecoratorController::SetListening(bool listening) {
  isListening = listening;
  if (associatedButton) associatedButton->SetButtonEnabled(listening);
}

void OnClickDecoratorController::HandleClick() {
  if (!isListening || (card && card->IsCardLocked())) return;
  StartTask(coHandleClick());
}

FrameTask OnClickDecoratorController::coHandleClick() {
  SetState(DecoratorState::HandlingClick);
  const OnClickDecorator& click = DecoratorAs<OnClickDecorator>();
  co_await coAct(click.action, click.path);
  SetState(DecoratorState::Ready);
}

}  // namespace Velmora
