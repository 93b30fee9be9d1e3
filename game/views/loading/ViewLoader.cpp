#include "game/views/loading/ViewLoader.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"

namespace Velmora {
namespace {

struct TransitionTemplate {
  ViewTransitionType type;
  std::string_view bundle, path;
};
constexpr TransitionTemplate TRANSITIONS[] = {
    {ViewTransitionType::MENU, CommonConfig::BUNDLE_MAIN, "UIRefresh/System/MenuTransition/MenuTransition"},
};

}  // namespace

void ViewLoader::Describe(ClassTable& table) { Component::Describe(table); }

void ViewLoader::SetViewTransition(ViewTransitionType type) {
  if (type == ViewTransitionType::NONE) return;
  const auto row = std::find_if(std::begin(TRANSITIONS), std::end(TRANSITIONS),
                                [type](const auto& each) { return each.type == type; });
  if (row == std::end(TRANSITIONS)) {
    KQLog::LogError(fmt::format("Cannot add ViewTransition of unknown transitionType[{}]", NameOf(type)));
    return;
  }
  // Built in, so the loading screen is there in the first frame.
  const Ref<SceneObject> found =
      AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(row->bundle, row->path);
  const Ref<SceneObject> transition = Copy(found, {.parent = Object()});
  if (!transition) return;
  viewTransition = transition->Get<ViewTransition>();
  viewTransition->type = type;
}

void ViewLoader::StartLoader(TransitionPlan plan) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIEW, "ViewLoader Start");
  if (viewTransition) return viewTransition->StartTransition(std::move(plan));
  completionCallback = std::move(plan.completion);
  plan.readyToLoad();
  plan.waitingForLoad();
}

void ViewLoader::EndLoader() {
  KQLog::LogWithFilter(KQLog::LogFilter::VIEW, "ViewLoader End");
  if (viewTransition) return viewTransition->EndTransition();
  Destroy(Object());
  completionCallback();
}

}  // namespace Velmora
