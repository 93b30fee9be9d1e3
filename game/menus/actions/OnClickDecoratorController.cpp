/*
 * Decides what a tap on a card or a plain button does, and whether it is heard at all. The
 * decorator gives an action and a path; DoesDestinationExist and IsDestinationAvailable judge
 * them, and coAct carries them out. It listens while it is activated and its destination is open,
 * which LookAtDestination works out at activation, when the lock has come, and when the state of
 * the videos changes. During a click the state is HandlingClick, by which MenuCard drops further
 * taps.
 */
#include "game/menus/actions/OnClickDecoratorController.h"

#include "engine/device/Browser.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "game/ads/BlackjackAdManager.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/ViewAttributionDecoratorController.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "game/popups/PopupManager.h"
#include "game/social/LoginButtons.h"
#include "game/store/purchase/IAPPurchaser.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;
using enum DataDrivenClickType;

/// A card takes no taps while its tracking address is being told.
constexpr float TRACKING_SECONDS = 10;

bool IsGameUnlocked(std::string_view game) {
  return PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game);
}
void GoToMenu(std::string_view menu) { EventManager::OnTransitionToMenu(std::string(menu), false); }

/// What doesn't come now is the page's matter.
FrameTask coDownload(std::vector<std::string> bundles, std::string message) {
  const Ref<AssetBundleManager> assets = AssetBundleManager::GetInstance();
  // With everything cached, no alert flashes up.
  if (assets->AreBundlesCached(bundles)) co_return;
  EventManager::OnShowWaitingAlert(false, message, {});
  // On the manager, so that the alert goes even when the card does.
  const auto download = [](std::vector<std::string> bundles) -> FrameTask {
    // The names come in as a parameter, which lives in the task's own frame. A capture would go
    // with the lambda if the card's task ended first.
    co_await AssetBundleManager::GetInstance()->WaitForBundles(
        bundles, {.loadAfterDownload = false, .bypassLoadQueue = true});
    EventManager::OnHideWaitingAlert({});
  };
  co_await assets->StartTask(download(bundles));
}

/// What a path such as "Slots_Rurezozu" or "SingleDeck_corvel" leads to.
struct GamePlace {
  bool isMachine;
  std::string game, room;

  /// None when there is no such game or room.
  static std::optional<GamePlace> Of(std::string_view path) {
    const auto parts = Split(path, "_");
    // Exactly one underscore is needed: "Slots" gives one part and "A_b_c" three, and neither is a
    // place.
    if (parts.size() != 2) return {};
    const bool isMachine = EqualIgnoringCase(parts[0], Config::VIEW_SLOTS);
    // "Slots_Rurezozu" has its game in the second part, "SingleDeck_corvel" in the first, with
    // "corvel" as its room. From here on the name that GameNamed returns is used, not the path's
    // spelling.
    const std::optional<std::string> game = GameNamed(parts[isMachine ? 1 : 0]);
    if (!game) return {};
    if (isMachine) return GamePlace{true, *game};
    if (!The<RoomInformation>().GetRoomId(*game, parts[1])) return {};
    return GamePlace{false, *game, std::string(parts[1])};
  }
  bool IsUnlocked() const {
    // A machine goes by the lock of its game, a room by what CollectibleManager says of that room.
    return isMachine ? IsGameUnlocked(game) : CollectibleManager::GetInstance()->IsRoomUnlocked(game, room);
  }
};

bool IsDestinationAvailable(const OnClickDecorator& click) {
  switch (click.action) {
    case STRIP:
      return BlackjackGameManager::GetInstance()->IsStripUnlocked();
    case GAME: {
      const std::optional<GamePlace> place = GamePlace::Of(click.path);
      // A path that names no place counts as open and so shows no lock. Whether it exists is asked
      // elsewhere: by LeadsNowhere when a card is built, and by coAct at the tap.
      return !place || place->IsUnlocked();
    }
    case ROOM_MENU:
      return IsGameUnlocked(click.path);
    case VIDEO_AD:
      return BlackjackAdManager::GetInstance()->IsAdTriggerLocationPrimedToTriggerNextVisit(click.path);
    case DATADRIVEN_POPUP:
      return PopupManager::GetInstance()->IsPopupTriggerLocationPrimedToTriggerNextVisit(click.path);
    default:
      return true;
  }
}

/// The packer asks the same of the published files: `NamesIn` of PublishedNames.cpp.
bool DoesDestinationExist(const OnClickDecorator& click) {
  const std::string& path = click.path;
  switch (click.action) {
    case MENU:
      return MainController::HasMenu(path);
    case GAME:
      return GamePlace::Of(path).has_value();
    case ROOM_MENU:
      return GameNamed(path).has_value();
    case BUNDLE_PURCHASE:
      return UniversalIAPManager::GetInstance()->GetIAPProductWithIdentifier(path).has_value();
    case VIDEO_AD:
      return std::ranges::any_of(
          BlackjackAdManager::GetInstance()->GetExperiences(AdType::RewardedVideo),
          [&](const auto& experience) { return experience->IsExperienceConfiguredForLocation(path); });
    case DATADRIVEN_POPUP:
      return PopupManager::GetInstance()->IsConfiguredFor(path);
    default:
      // The other actions count as existing whatever their path is, so they never keep a card from
      // being built.
      return true;
  }
}

// Logs and gives false in one statement, for the tasks that answer whether a click went through.
bool Refuse(const std::string& reason) {
  KQLog::LogError(reason);
  return false;
}

void GoToRooms(const std::string& game) {
  // A locked game leads to the menu of games, and the current game stays as it was.
  if (!IsGameUnlocked(game)) return GoToMenu(Config::VIEW_GAMES);
  // Set before the transition, so that the game is chosen by the time the rooms show. A name that
  // GameNamed doesn't know is used as it stands.
  BlackjackGameManager::GetInstance()->gameID = GameNamed(game).value_or(game);
  GoToMenu(Config::VIEW_ROOMS);
}

/// What is locked leads to the menu that shows it.
FrameTask coGoToGame(GamePlace place) {
  // The place is taken by value because these names refer into it, also after the download has
  // been awaited.
  const auto& [isMachine, game, room] = place;
  std::vector<std::string> bundles = Config::GetBundlesToPlay(game);
  if (isMachine) {
    if (!place.IsUnlocked()) co_return GoToMenu(Config::VIEW_SLOTS);
    GameLaunch::ChooseMachine(game);
  } else {
    // The lock is asked first, so a locked room is never chosen. If ChooseRoom finds no such room,
    // the way is the same: to the game's rooms, or to the games when the game itself is locked.
    if (!place.IsUnlocked() || !GameLaunch::ChooseRoom(game, room)) co_return GoToRooms(game);
    // A room needs two bundles more than its game, named in lower case: "corvel" adds
    // "_menus/_rooms/corvel" and "_rooms/corvel".
    bundles.insert(bundles.end(), {"_menus/_rooms/" + ToLower(room), "_rooms/" + ToLower(room)});
  }
  co_await coDownload(bundles, Localized("DOWNLOADING_GAME"));
  EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
}

Task<bool> coGoToStrip() {
  // Asked again at the tap, since what LookAtDestination found may date from the activation.
  if (!BlackjackGameManager::GetInstance()->IsStripUnlocked()) {
    co_return Refuse(
        "OnClickMCDecorator: trying to go to strip when locked, usage thru non-strip card.  Need to "
        "setup restraint on use of this");
  }
  co_await coDownload(Config::GetBundlesForStrip(), Localized("DOWNLOADING_STRIP"));
  EventManager::OnTransitionToStrip();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::StripCardClick, {{"st3", "Strip"}});
  co_return true;
}

void ToggleDontShowAgain(std::string_view popup) {
  const std::string key = PopupExperience::DontShowAgainKey(popup);
  // Any value other than 0 goes back to 0, so two taps in a row leave the popup as it was when the
  // value was 0 or 1.
  The<KeyValueStore>().SetInteger(key, The<KeyValueStore>().GetInteger(key) == 0 ? 1 : 0);
}

/// The actions that can't fail, and for which nobody waits.
void ActAtOnce(const OnClickDecorator& click) {
  const std::string& path = click.path;
  switch (click.action) {
    case MENU:
      return GoToMenu(path);
    case ROOM_MENU:
      return GoToRooms(path);
    case OPEN_URL:
      // The placeholders are filled at the tap, not when the card is built. An empty address opens
      // nothing.
      if (!path.empty()) The<Browser>().Open(FillUrlPlaceholders(path));
      return;
    case FACEBOOK_LOGIN:
      return LogInWithFacebook();
    case VIDEO_AD:
      BlackjackAdManager::GetInstance()->TriggerLocationForAds(path);
      return;
    case DATADRIVEN_POPUP:
      PopupManager::GetInstance()->TriggerLocationForPopups(path);
      return;
    case KQ_BI_TRACKING_CLICK:
      return UniversalAnalyticsManager::LogEvent(TrackingCommon::MarketingBlocker,
                                                 {{"st2", path}, {"st3", click.data}, {"n", "click"}});
    case DONT_SHOW_AGAIN:
      return ToggleDontShowAgain(path);
    default:
      // What has a case of its own in coAct doesn't get here, so this is for an action that
      // neither switch knows.
      KQLog::LogWarning("OnClickDecorator: Onclick handler set to no-op.");
  }
}

}  // namespace

void OnClickDecoratorController::Build() {
  // A card passes its taps on through OnClick, after its own guard and sound. Anything else gets a
  // button on its object, which is then this controller's to enable and disable.
  if (card) {
    card->OnClick.Subscribe(*this, &OnClickDecoratorController::HandleClick);
  } else {
    associatedButton = Object()->GetOrAdd<ScalingButton>();
    associatedButton->ButtonPressedEvent.Subscribe(*this, &OnClickDecoratorController::HandleClick);
  }
  if (card && AssociatedDecorator().HasTrait("LOCKABLE")) StartLoading(coPlaceLock());
  // A video falls due, or has been watched, while the player looks on.
  if (DecoratorAs<OnClickDecorator>().action == VIDEO_AD)
    BlackjackAdManager::GetInstance()->AdStateChanged.Subscribe(
        *this, &OnClickDecoratorController::LookAtDestination);
  // Deaf until DecoratorActivated, though Ready from the start: Ready tells that it is built, not
  // that it may be tapped.
  SetListening(false);
  SetState(DecoratorState::Ready);
}

FrameTask OnClickDecoratorController::coPlaceLock() {
  co_await NextFrame();  // the card has all its pictures' builders then
  lock = co_await coPlaceCardPart("LockSign", card->bottomAnchorObject, "Lock");
  // The activation may have come before the lock did, so the look is repeated to show or hide it
  // and to tint the card.
  LookAtDestination();
}

bool OnClickDecoratorController::LeadsNowhere() const {
  return !DoesDestinationExist(DecoratorAs<OnClickDecorator>());
}

void OnClickDecoratorController::DecoratorActivated() {
  isActivated = true;
  LookAtDestination();
}

void OnClickDecoratorController::DecoratorDeactivated() {
  isActivated = false;
  SetListening(false);
}

void OnClickDecoratorController::LookAtDestination() {
  const bool isOpen = IsDestinationAvailable(DecoratorAs<OnClickDecorator>());
  // A card that already listens goes on doing so when its destination closes: once a video that
  // was due has been watched, the card still takes the tap, while a plain button is disabled at
  // once. A card that was activated with its destination closed stays deaf until it opens.
  // Deactivation clears isListening, so the next activation judges afresh.
  SetListening(isActivated && (isOpen || (card && isListening)));
  if (!lock) return;
  // A lock is only ever placed on a card, so the card needs no test here.
  lock->SetActive(!isOpen);
  card->ShowAsLocked(!isOpen);
}

void OnClickDecoratorController::SetListening(bool listening) {
  // On a card this flag alone decides, as MenuCard switches the button there.
  isListening = listening;
  if (associatedButton) associatedButton->SetButtonEnabled(listening);
}

void OnClickDecoratorController::HandleClick() {
  // One builder in the state Locked is enough to block the tap, even if it isn't this one.
  if (!isListening || (card && card->IsCardLocked())) return;
  StartLoading(coHandleClick());  // what it opens may hide its dialog
}

FrameTask OnClickDecoratorController::coHandleClick() {
  SetState(DecoratorState::HandlingClick);
  // Ready returns only when coAct answers true. After a refusal the state stays at HandlingClick.
  if (co_await coAct(DecoratorAs<OnClickDecorator>())) SetState(DecoratorState::Ready);
}

Task<bool> OnClickDecoratorController::coAct(OnClickDecorator click) {
  // The click is a copy in this task's frame, so the path holds through all the waits below.
  const std::string& path = click.path;
  // Whoever takes its callback is waited for, until he calls or drops it.
  Answer<> isThere;
  switch (click.action) {
    case STORE:
      co_await ViewManager::GetInstance()->GetMainView()->DisplayStore(path);
      break;
    case COLLECTIBLES:
      CollectionDialog::CreateWithStampBookContent(isThere.Callback());
      break;
    case SETTINGS:
      // The callback lives inside the lambda: it is told when the dialog calls, and dropped when
      // the lambda is destroyed uncalled. Either ends the wait.
      DialogManager::GetInstance()->ShowDialogInAssetBundle(
          "main", "Prefabs/Dialogs/SettingsDialog", [tell = isThere.Callback()](Ref<Dialog>) { tell(); });
      break;
    case STRIP:
      co_return co_await coGoToStrip();
    case GAME: {
      const std::optional<GamePlace> place = GamePlace::Of(path);
      if (!place) co_return Refuse("A click leads to no game: " + path);
      co_await coGoToGame(*place);
      break;
    }
    case BUNDLE_PURCHASE:
      IAPPurchaser::BuyCredits(path, isThere.Callback());
      break;
    case CLOSE_DIALOG:
      if (!DialogManager::GetInstance()->IsDialogVisible())
        co_return Refuse("A click finds no dialog to close");
      DialogManager::GetInstance()->DismissDialog();
      break;
    case TRACKING_CLICK:
      co_await coTrackingClick(path);
      break;
    default:
      ActAtOnce(click);
  }
  // Actions that handed out no callback, such as STORE, pass here at once. The others hold the
  // click, and with it HandlingClick, until they are through.
  co_await isThere;
  co_return true;
}

FrameTask OnClickDecoratorController::coTrackingClick(std::string url) {
  // The order counts: an empty address leaves the flag alone, and otherwise it is set before the
  // request goes out, so a second tap meanwhile sends nothing.
  if (url.empty() || std::exchange(isTracked, true)) co_return;
  const HttpAnswer answer =
      co_await The<HttpClient>().Fetch({.url = url, .timeLimitSeconds = TRACKING_SECONDS});
  // After a failure the flag is cleared and the next tap tries again. After a success it stays
  // set, and this controller doesn't send again.
  isTracked = bool(answer);
  if (!answer) KQLog::LogError("Tracking Click Attribution Error completing because: " + answer.error);
}

}  // namespace Velmora
