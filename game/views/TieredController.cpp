/*
 * Keeps a stack of page descriptions and, apart from it, the one live page in subView. Popping
 * changes the descriptions only; the live page goes through coLoadSubView, ShowSubView, the
 * closing animation and DestroySubView. Loading and showing are separate steps, and wasShown
 * remembers whether the second was reached, so that a page that never appeared isn't told that it
 * disappeared.
 */
#include "game/views/TieredController.h"

#include <fmt/format.h>

#include "engine/tasks/FrameTask.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/time/CodeTimer.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::VIEW};

}  // namespace

std::string SubViewStackData::ToString() const {
  return fmt::format(
      "SubViewStackData: \n   type[{}]\n   bundleName[{}]\n   prefabPath[{}]\n   "
      "backViewTransitionType[{}]",
      NameOf(type), bundleName, templatePath, NameOf(GetBackViewTransitionType()));
}

// Looks at the top of the stack only; a match further down doesn't count, nor does the live page.
bool TieredController::SubViewCurrentlyLoaded(const SubViewStackData& page) const {
  return !subViewStack.empty() && subViewStack.back().Matches(page);
}

void TieredController::PushSubView(const SubViewStackData& page, bool clearSubViewStack) {
  Trace("--- PUSHSUBVIEW START");
  if (clearSubViewStack) {
    Trace("--- CLEARING SUBVIEW STACK");
    ClearSubViewStack();
  }
  // A page that matches the top replaces it, so the newer description is kept and going back
  // doesn't lead to the same page twice. With A, B on the stack, pushing B leaves A, B, but
  // pushing A gives A, B, A.
  if (SubViewCurrentlyLoaded(page)) subViewStack.pop_back();
  Trace("--- PUSHING SUBVIEW STACK ON STACK: " + page.ToString());
  subViewStack.push_back(page);
  PrintSubViewStack();
  Trace("--- PUSHSUBVIEW END");
}

std::optional<SubViewStackData> TieredController::PopSubView() {
  Trace("--- POPSUBVIEW START");
  if (subViewStack.empty()) {
    KQLog::LogError(
        "Unable to pop SubView from stack: No SubViews in stack. returning null, should return to home");
    return std::nullopt;
  }
  Trace("--- POP SUBVIEW FROM STACK");
  // Moved out first, because pop_back destroys the element.
  SubViewStackData top = std::move(subViewStack.back());
  subViewStack.pop_back();
  PrintSubViewStack();
  Trace("--- POPSUBVIEW END");
  return top;
}

// Pops only if the top has this type, and answers whether it did. The test for an empty stack
// comes first, so that case gives false without the error that PopSubView logs.
bool TieredController::PopSubView(SubViewStackData::Type type) {
  return !subViewStack.empty() && subViewStack.back().type == type && PopSubView();
}

// The page itself stays on top: from A, B, C, going to A leaves A. If it isn't on the stack,
// everything is popped.
void TieredController::PopToView(const SubViewStackData& page) {
  Trace("--- POPTOVIEW START");
  while (IsAnySubViewCurrentlyLoaded() && !SubViewCurrentlyLoaded(page)) PopSubView();
  Trace("--- POPTOVIEW END");
}

void TieredController::PrintSubViewStack() const {
  for (auto page = subViewStack.rbegin(); page != subViewStack.rend(); ++page) Trace(page->ToString());
}

Task<bool> TieredController::coLoadSubView(SubViewStackData page) {
  EventManager::OnSubViewLoad();
  KQLog::LogWithFilter(KQLog::LogFilter::ASSETBUNDLE,
                       fmt::format("WaitForBundleLoad of {} and {}", page.bundleName, page.templatePath));
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(
      page.bundleName, page.templatePath, {.forceBundleLoad = true});
  if (!found || !found->Get<SubViewController>()) co_return false;

  const Ref<SceneObject> middle =
      Object()->Get<MainView>()->viewAnchors->At(NinePointAnchor::Location::MiddleCenter);
  // Runs before the copy awakes, so that the page's own Awake can already read GameID and the
  // controller already knows the page.
  const auto tellGame = [&](Ref<SceneObject> copy) {
    subView = copy->Get<SubViewController>();
    subView->GameID = CommonConfig::GetBaseGameName(page.gameName);
  };
  Copy(found, {.parent = middle, .position = Vector3(), .beforeAwake = tellGame});
  const bool hasItsBundles = co_await subView->PrepareViewDependencies();
  // The page may have been destroyed during the wait, hence the test of subView. When bundles are
  // missing, the copy stays in subView until DestroySubView takes it away.
  if (!subView || !hasItsBundles) co_return false;

  // Without a time limit: it may be asking the server, and the player is told when that takes long.
  const TaskHandle building = StartTask(subView->PrepareView());
  // Ends when the page is gone, ready or has failed in building. Without the first and last, a
  // page that never gets ready would hold the loader forever.
  co_await Until([=, this] { return !subView || subView->IsInitialized() || building.HasFailed(); });
  Trace("PrepareView END: " + CodeTimer().ToString());
  co_return subView && subView->IsInitialized();
}

void TieredController::ShowSubView() {
  // Input comes back before the page is looked at, so the player isn't left locked out when there
  // is none.
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  // Held locally, so that all the steps below go to the same page even if one of them changes
  // subView.
  const Ref<SubViewController> page = subView;
  if (!page) return KQLog::LogError("ShowSubView: SubView is null");
  wasShown = true;
  page->OnViewWillAppear();
  page->Object()->SetActive(true);
  // Set before OnViewDidAppear, so that handlers there, and the HUD cascade it starts, find the
  // page active.
  page->isViewActive = true;
  page->OnViewDidAppear();
  StartTask(coPlaySubViewOpeningAnimation());
}

FrameTask TieredController::coPlaySubViewOpeningAnimation() {
  const Ref<SubViewController> page = subView;
  co_await page->PlayOpeningAnimation();
  KQLog::LogWithFilter(KQLog::LogFilter::UI, "SubViewOpeningAnimationComplete");
  // The page may have gone during its animation; then its load is no longer announced.
  if (page) PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::SubViewLoad);
}

FrameTask TieredController::coPlaySubViewClosingAnimation() {
  // On its own, so that a page that fails in it is left all the same.
  if (subView) co_await StartTask(subView->PlayClosingAnimation());
  // Runs even when there is no page to animate, and the leaving waits until it is through.
  co_await SubViewController::coVisit(EventTriggerLocation::LeavingSubView);
}

void TieredController::DestroySubView() {
  if (subView) {
    subView->isViewActive = false;
    if (wasShown) subView->OnViewDidDisappear();
    // subView is cleared before DestroyView runs, so code called from there no longer finds the
    // page here.
    std::exchange(subView, {})->DestroyView();
  }
  // From here on everything runs without a page too, so calling this twice is harmless to the
  // state: the next load starts with wasShown false.
  wasShown = false;
  Object()->Get<MainView>()->CancelBackButtonOverride();
  StartTask(ViewController::CleanUpMemory());
}

}  // namespace Velmora
