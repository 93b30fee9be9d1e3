/*
 * Hangs a transition below its own object and hands it the plan of a page change, or runs the
 * plan's callbacks itself when there is no transition. The transition has to be set before
 * StartLoader, and EndLoader comes once the new page is ready. With a transition, the later
 * callbacks and the removal of an abandoned change are left to it.
 */
#include "game/views/loading/ViewLoader.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/time/CodeTimer.h"

namespace Velmora {
namespace {

using enum ViewTransitionType;

/// Built in, so the loading screen is there in the first frame.
struct TransitionTemplate {
  ViewTransitionType type;
  std::string_view path;
};
constexpr TransitionTemplate TRANSITIONS[] = {
    {MENU, "Bundles/main/UIRefresh/System/MenuTransition/MenuTransition"},
    {STRIP, "Prefabs/Transitions/Strip/StripTransition"},
    {GAME, "Prefabs/Transitions/Game/GameTransition"},
};

}  // namespace

void ViewLoader::Describe(ClassTable& table) { Component::Describe(table); }

void ViewLoader::SetViewTransition(ViewTransitionType type, const std::string& gameName) {
  if (type == NONE) return;
  const auto row = std::ranges::find(TRANSITIONS, type, &TransitionTemplate::type);
  // The bonus game types have no row here, as their template comes from a bundle; they need
  // coSetViewTransition.
  if (row == std::end(TRANSITIONS))
    return KQLog::LogError(
        fmt::format("Cannot add ViewTransition of unknown transitionType[{}]", NameOf(type)));
  Attach(The<TemplateLibrary>().Template(row->path), type, gameName);
}

FrameTask ViewLoader::coSetViewTransition(ViewTransitionType type, std::string gameName) {
  if (type != BONUSGAME_IN && type != BONUSGAME_OUT) co_return SetViewTransition(type, gameName);
  if (gameName.empty())
    co_return KQLog::LogError(
        "Cannot add ViewTransition of type BONUSGAME without providing gameName paramater");
  // The single deck table has its transition in the bundle of the dice bonus.
  const bool isTable = gameName == BlackJackConfig::GAME_BLACKJACK_SINGLE_DECK;
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(
      BlackJackConfig::GetBundleForBonusGame(isTable ? "DiceBonus" : gameName),
      "Prefabs/Transitions/BonusTransition");
  Attach(found, type, gameName);
}

void ViewLoader::Attach(Ref<SceneObject> source, ViewTransitionType type, const std::string& gameName) {
  if (!source) return;
  // The copy becomes a child of this object, so when the transition removes itself with its
  // parent, the loader goes too.
  viewTransition = Copy(source->Get<ViewTransition>(), {.parent = Object()});
  if (!viewTransition) return;
  viewTransition->type = type;
  viewTransition->gameName = gameName;
}

void ViewLoader::StartLoader(TransitionPlan plan) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIEW, "ViewLoader Start");
  hasStarted = true;
  if (viewTransition) return viewTransition->StartTransition(std::move(plan));
  completionCallback = std::move(plan.completion);
  // With nothing to cover the screen, the first two callbacks come at once and in their order; the
  // completion is kept for EndLoader.
  plan.readyToLoad();
  plan.waitingForLoad();
}

void ViewLoader::EndLoader() {
  KQLog::LogWithFilter(KQLog::LogFilter::VIEW, "ViewLoader End: " + CodeTimer().ToString());
  if (viewTransition) return viewTransition->EndTransition();
  Destroy(Object());
  completionCallback();
}

void ViewLoader::Abandon() {
  if (!viewTransition || !hasStarted) return Destroy(Object());
  // An idle transition has ended already and is left alone. Otherwise the plan is dropped, and the
  // transition takes this object along when it goes.
  if (viewTransition->GetState() != ViewTransition::State::IDLE) viewTransition->EndTransition(true);
}

}  // namespace Velmora
