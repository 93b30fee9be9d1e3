/*
 * Changes the page of the main view between menus, games, bonus games and the strip. The
 * TransitionTo methods answer events: they trim the stack of pages where needed and hand a
 * PageChange to Begin, which notes the destination and starts coChangePage in place of a change
 * under way. That task closes the old page, starts the loader, fetches data, swaps the sub-view
 * behind the covered screen and then reveals it. While it runs, destination tells where it is
 * going, and closing is shared between changes that replace each other.
 */
#include "game/views/MainController.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/published/PublishedWords.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/NetworkEventHandler.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/ViewDataGrabber.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;
using Type = SubViewStackData::Type;

constexpr KQLog::Category Trace{KQLog::LogFilter::UI};

// An unknown name is only logged: the page comes back with an empty bundle, and its failure shows
// when it is loaded.
SubViewStackData MenuPage(std::string_view name) {
  std::string_view bundle;
  if (std::ranges::count(Config::MENU_VIEWS, name)) bundle = Config::BUNDLE_MAIN;
  if (name == Config::VIEW_STRIP) bundle = Config::BUNDLE_STRIP;
  if (bundle.empty()) Trace(fmt::format("Cannot get bundleName for unknown viewName[{}]", name));
  return {Type::MENU, std::string(bundle), fmt::format("prefabs/subviews/{}View", name), ""};
}

SubViewStackData GamePage(const std::string& name, std::string bundle) {
  return {Type::GAME, std::move(bundle), fmt::format("prefabs/subviews/{}SubView", name), name};
}

SubViewStackData StripPage() {
  return {Type::STRIP, std::string(Config::BUNDLE_STRIP), std::string(Config::STRIP_SUBVIEW_PATH), ""};
}

void StopLoops() { SoundManager::GetInstance()->stopAllLoopingSoundEffects(); }

/// Tells the analysts when a game or the strip begins to load, and how long that took.
class LoadingReport {
 public:
  // For the strip the subject is the page on top of the stack, so the report must be made before
  // the new page is pushed. Menus are not reported, here or in Loaded.
  explicit LoadingReport(const SubViewStackData& page)
      : type(page.type),
        subject(type == Type::GAME ? ToLower(page.gameName) : ViewManager::GetInstance()->GetTopViewName()) {
    if (type == Type::STRIP)
      UniversalAnalyticsManager::LogEvent(TrackingCommon::StripLoading, {{"st2", subject}});
    if (type != Type::GAME) return;
    TrackingParameters parameters{{"st2", subject}};
    if (Config::GetGameTypeForGameName(page.gameName) == Config::GameType::Table)
      parameters.push_back({"st3", room});
    UniversalAnalyticsManager::LogEvent(TrackingCommon::GameLoading, parameters);
  }

  // The time runs from the construction of the report, so it includes the closing of the old page
  // and the wait for data.
  void Loaded() const {
    const std::string time = AnalyticsConfig::GetAnalyticsTime(float(RealTime() - start));
    if (type == Type::STRIP)
      UniversalAnalyticsManager::LogEvent(TrackingCommon::StripLoaded, {{"st2", subject}, {"v", time}});
    if (type != Type::GAME) return;
    const auto stored = [](std::string_view key) {
      return std::to_string(The<KeyValueStore>().GetInteger(key));
    };
    UniversalAnalyticsManager::LogEvent(
        TrackingCommon::GameLoaded, {{"st2", subject},
                                     {"st3", room},
                                     {"v", time},
                                     {"player_bjs", stored(BlackjackGameManager::PLAYER_BLACKJACKS_KEY)},
                                     {"dealer_bjs", stored(BlackjackGameManager::DEALER_BLACKJACKS_KEY)}});
  }

 private:
  // Must stay declared before subject, whose initializer reads it; members are initialized in the
  // order of declaration.
  const Type type;
  /// The game, or the page from which the strip is opened.
  const std::string subject;
  // Read once at the start, so both events name the same room even if it changes during loading.
  const std::string room = ToLower(BlackjackGameManager::GetInstance()->roomName);
  const double start = RealTime();
};

}  // namespace

void MainController::Awake() {
  TieredController::Awake();
  using Self = MainController;
  EventManager::TransitionToHome.Subscribe(*this, &Self::TransitionToHome);
  EventManager::TransitionToMenu.Subscribe(*this, &Self::TransitionToMenu);
  EventManager::TransitionToGame.Subscribe(
      *this, [this](const std::string& name, const std::any&, ViewTransitionType transition, bool) {
        TransitionToGame(name, transition);
      });
  EventManager::TransitionToBonusGame.Subscribe(*this, &Self::TransitionToBonusGame);
  EventManager::TransitionToStrip.Subscribe(*this, &Self::TransitionToStrip);
  EventManager::TransitionToPrevious.Subscribe(*this, &Self::TransitionToPrevious);
  NetworkEventHandler::OnClearPageStack.Subscribe(*this, &Self::OnSessionRestart);
}

Ref<MainView> MainController::View() const { return Object()->Get<MainView>(); }

bool MainController::IsSubViewCurrentlyLoaded(std::string_view menuViewName) const {
  return SubViewCurrentlyLoaded(MenuPage(menuViewName));
}

bool MainController::HasMenu(std::string_view name) {
  return std::ranges::count(Config::MENU_VIEWS, name) > 0;
}

void MainController::TransitionToHome() {
  Trace("TransitionToHome");
  TransitionToMenu(std::string(Config::VIEW_HOME), true);
}

void MainController::TransitionToMenu(const std::string& menuViewName, bool clearSubViewStack) {
  StopLoops();
  View()->UpdateMainViewHUDItems();
  const SubViewStackData page = MenuPage(menuViewName);
  // An outdated sub-view doesn't count as being there, so the same page can be loaded afresh.
  const bool isThere = SubViewCurrentlyLoaded(page) && GetSubview() && !GetSubview()->IsOutdated();
  // During a change the destination decides, not the page still loaded. On the way from A to B, a
  // second call for B is skipped, but a call for A is obeyed and turns back.
  if (destination ? destination->Matches(page) : isThere) {
    return Trace(fmt::format("Skipping transition to already current SubView: bundle[{}] prefabPath[{}]",
                             page.bundleName, page.templatePath));
  }
  // Taken before the stack is trimmed below, while the page being left is still on top.
  const ViewTransitionType transition =
      (IsAnySubViewCurrentlyLoaded() ? GetSubViewStack().back() : page).GetBackViewTransitionType();
  // The strip is no way back, nor is the game from which it was opened.
  if (menuViewName != Config::VIEW_HOME && PopSubView(Type::STRIP) && PopSubView(Type::GAME)) {
    // coChangePage will push the page again, so an entry left here for it would stand on the stack
    // twice.
    PopToView(page);
    PopSubView(Type::MENU);
  }
  Begin({.page = page, .transition = transition, .clearsStack = clearSubViewStack});
}

void MainController::TransitionToGame(std::string gameName, ViewTransitionType transition) {
  StopLoops();
  // This machine has one page for all its names.
  if (Contains(gameName, "_Slots") && Contains(gameName, "Gloomgobblers"))
    gameName = Config::GetBaseGameName(gameName);
  gameName = GameNamed(gameName).value_or(gameName);  // a challenge may write it in other letters
  // Set after both renamings, so gameID and the page carry the same name. A name that GameNamed
  // doesn't know is kept as it came.
  BlackjackGameManager::GetInstance()->gameID = gameName;
  // It takes the place of the game, the bonus game or the strip that is left for it.
  if (PopSubView(Type::STRIP) || PopSubView(Type::GAME)) PopSubView(Type::GAME);
  Begin({.page = GamePage(gameName, Config::GetBundleForGame(gameName)), .transition = transition});
  PlayMainSound(SoundList::SFX_game_card_click, 0.5f);
}

void MainController::TransitionToBonusGame(const std::string& gameName, const std::any& state,
                                           ViewTransitionType transition) {
  // Nothing is popped, so the game below stays on the stack as the way back. A state that is
  // passed along spares coGetViewData the request for game data.
  Begin({.page = GamePage(gameName, Config::GetBundleForBonusGame(gameName)),
         .transition = transition,
         .hasState = state.has_value()});
}

void MainController::TransitionToStrip() {
  StopLoops();
  Begin({.page = StripPage(), .transition = ViewTransitionType::STRIP});
  PlayMainSound(SoundList::SFX_StripQuest_card_click, 0.5f);
}

void MainController::TransitionToPrevious() {
  PlayMainSound(SoundList::SFX_back_button, 0.5f);
  // An override uses up the press and leaves the stack alone.
  if (View()->TryActivateBackButtonOverride()) return;
  if (GetSubViewStack().size() < 2) return TransitionToHome();
  // The page being left is popped here, and its type picks the transition: anything but a menu
  // leaves through the clouds.
  Return(PopSubView()->type != Type::MENU);
}

// Takes the target off the stack too, because coChangePage pushes it again on arrival. With home,
// menu and game on the stack, going back pops the game, then the menu, and ends with home and
// menu. An empty stack leads home.
void MainController::Return(bool throughClouds) {
  SubViewStackData page = IsAnySubViewCurrentlyLoaded() ? *PopSubView() : MenuPage(Config::VIEW_HOME);
  // coGetViewData may have given the stored page another template, so a game's page is built anew
  // from its base name.
  if (page.type == Type::GAME) {
    const std::string game(Config::GetBaseGameName(page.gameName));
    BlackjackGameManager::GetInstance()->gameID = game;
    page = GamePage(game, Config::GetBundleForGame(game));
  }
  Begin({.page = page,
         .transition = throughClouds ? ViewTransitionType::GAME : page.GetBackViewTransitionType()});
}

void MainController::OnSessionRestart() {
  ClearSubViewStack();
  // With no change under way, emptying the stack is all there is to do.
  if (!destination) return;
  destination.reset();
  changing.Stop();
  if (closing) closing->Stop();
  ViewManager::GetInstance()->AbandonLoader();
}

void MainController::Begin(PageChange change) {
  if (!View()->isViewActive) return;  // the view goes home by itself when it appears
  // Set before the task starts, so that a further request already sees where this one is going.
  destination = change.page;
  Trace("SetIsTransitioning to [True]");
  ReplaceTask(changing, coChangePage(std::move(change)));
}

FrameTask MainController::coChangePage(PageChange change) {
  // A local of the task, so it also covers the waits below; on the normal way out it is released
  // by hand before the new page is shown.
  PageLock untilItIsThere;
  const CountedLock opensIt(AssetBundleManager::GetInstance()->pageOpens);
  const Ref<ViewManager> views = ViewManager::GetInstance();
  const LoadingReport report(change.page);
  // A change may be replaced while the old page is still closing. The next one then finds this
  // task and waits for it, so the page isn't told twice that it will disappear.
  if (!closing) closing = StartTask(coClosePage());
  co_await TaskHandle(*closing);

  // The data is fetched while the transition covers the screen.
  Answer<> covered, uncovered;
  TransitionPlan plan{.readyToLoad = covered.Callback(), .completion = uncovered.Callback()};
  co_await coStartLoader(change, std::exchange(plan, {}));
  // A bet that the player has left behind may yet be placed, also in the game to which he comes back.
  if (change.page.type == Type::GAME)
    co_await Until([] { return NetworkManager::GetInstance()->IsQueueEmpty(); });
  const std::optional<SubViewStackData> page = co_await coGetViewData(change);
  // Data may arrive before the loader has covered the screen; without this wait the player would
  // see the old page vanish.
  co_await covered;
  // The new page isn't on the stack yet, so Return leads to whatever is on top. It begins another
  // change in place of this one, so nothing may follow it here.
  if (!page) co_return Return(false);

  if (page->type != Type::MENU) views->RemoveMenuScenery();
  DestroySubView();
  Trace(fmt::format("Changing the page: gameName[{}] bundleName[{}] subViewPath[{}] clear stack?{}",
                    page->gameName, page->bundleName, page->templatePath, change.clearsStack));
  PushSubView(*page, change.clearsStack);
  const bool isLoaded = co_await coLoadSubView(*page);
  if (!isLoaded) {
    KQLog::LogError(fmt::format("SubView [{}] failed to load", page->templatePath));
    // The page was pushed before loading, so a failure has to take both the sub-view and its entry
    // away again before going back.
    DestroySubView();
    PopSubView();
    // Home is left out because Return would choose home again on an empty stack, and a home that
    // can't load would be tried without end.
    if (!page->Matches(MenuPage(Config::VIEW_HOME))) co_return Return(false);
  }
  // Has to come before the wait for uncovered, which the loader answers on completion.
  views->EndLoader();
  if (isLoaded) {
    KQLog::Log("Subview loaded - " + GetSubview()->GetSubviewName());
    EventManager::OnSubViewLoaded(GetSubview());
  }
  co_await uncovered;

  if (page->type == Type::GAME) views->CurrentGame = page->gameName;
  destination.reset();
  untilItIsThere.Release();
  Trace("SetIsTransitioning to [False]");
  // Kept until the new page is there. From here on, the next change starts a closing task of its
  // own, for this page.
  closing.reset();
  View()->ShowMainViewHUDItems();
  ShowSubView();
  report.Loaded();
  KQLog::Log("Showing the page " + page->templatePath);
}

// With no sub-view, as on the first page, there is nothing to close and the task ends at once.
// Otherwise alerts and dialogs go first, and the closing animation is awaited last.
FrameTask MainController::coClosePage() {
  if (!GetSubview()) co_return;
  AlertManager::GetInstance()->DismissAlert();
  DialogManager::GetInstance()->DismissDialog();
  View()->HideMainViewHUDItems();
  GetSubview()->OnViewWillDisappear();
  co_await coPlaySubViewClosingAnimation();
}

FrameTask MainController::coStartLoader(PageChange change, TransitionPlan plan) {
  const Ref<ViewManager> views = ViewManager::GetInstance();
  if (change.page.type == Type::GAME) {
    co_await views->StartGameLoader(change.page.gameName, change.transition, std::move(plan));
  } else if (change.page.type == Type::STRIP) {
    co_await views->StartStripLoader(std::move(plan));
  } else {
    // Only menus set minimum delays and switch the music here; games and the strip leave the plan
    // as it came.
    plan.minStartDelay = Config::MENU_LOADER_MIN_START_DELAY;
    plan.minWaitDelay = Config::MENU_LOADER_MIN_WAIT_DELAY;
    views->StartMenuLoader(change.transition, std::move(plan));
    SoundManager::GetInstance()->switchMusic(Config::BUNDLE_MAIN, "Audio/LobbyTheme",
                                             {.volume = 0.18f, .delay = 3, .fadeIn = 2});
  }
}

// No value means that the data couldn't be had. The change is a copy, so the caller must go on
// with the returned page: edits made here don't reach its own.
Task<std::optional<SubViewStackData>> MainController::coGetViewData(PageChange change) {
  SubViewStackData& page = change.page;
  if (page.type == Type::STRIP) {
    const bool hasData = co_await ViewDataGrabber::coGetStripData();
    if (!hasData) co_return std::nullopt;
  } else if (ViewDataGrabber::NeedsGameData(page.gameName) && !change.hasState) {
    const std::optional<std::string> toLaunch = co_await ViewDataGrabber::coGetGameData(page.gameName);
    if (!toLaunch) co_return std::nullopt;
    // Only the template follows the game to launch. The name stays as asked, and that is what goes
    // on the stack and into CurrentGame.
    page.templatePath = GamePage(*toLaunch, page.bundleName).templatePath;
  }
  co_return page;
}

}  // namespace Velmora
