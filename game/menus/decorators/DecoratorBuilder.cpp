/*
 * The groundwork of all builders. BuildDecorator stores what a builder works on and starts it, and
 * SetState tells its listeners how far it is. A loader calls BeginLoad, fetches its bundle and
 * template, and closes with EndLoad, while ShowAsset may come before or after that. On a card a
 * failed fetch ends the load for those who wait and is then tried again in the background.
 */
#include "game/menus/decorators/DecoratorBuilder.h"

#include <limits>

#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/menus/MenuCard.h"

namespace Velmora {
namespace {

constexpr float SEEMING_SECONDS = 3, SEEMING_MOST = 0.95f;
/// Its turn may come late, and a load that breaks off ends by itself.
constexpr float AS_LONG_AS_IT_TAKES = std::numeric_limits<float>::infinity();

}  // namespace

void IDecoratorBuilder::BuildDecorator(std::shared_ptr<Decorator> toBuild, Ref<SceneObject> below,
                                       Ref<MenuCard> onCard) {
  decorator = std::move(toBuild);
  parent = below;
  card = onCard;
  // Comes last, since Build reads the three members set above.
  Build();
}

void IDecoratorBuilder::SetState(DecoratorState newState) {
  // The new state is in place before the events, so a listener can already read it. Setting the
  // same state again raises nothing, and Locked has no event at all.
  if (std::exchange(state, newState) == newState) return;
  if (newState == DecoratorState::Initialized) DecoratorInitialized.Raise();
  if (newState == DecoratorState::Ready) DecoratorReady.Raise();
  if (newState == DecoratorState::HandlingClick) DecoratorHandlingClick.Raise();
}

TaskHandle StartLoading(FrameTask task) {
  return AssetBundleManager::GetInstance()->StartTask(std::move(task));
}

Task<Ref<SceneObject>> coPlaceCardPart(std::string templateName, Ref<SceneObject> parent, std::string name) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      "main", std::string(MenuCard::TEMPLATE_FOLDER) + templateName, {.forceBundleLoad = true});
  if (!source || !parent) co_return {};
  const Ref<SceneObject> part = CopyOnto(source, parent);
  part->name = name;
  co_return part;
}

void DecoratorLoader::ShowAsset() {
  // Kept for a load that isn't over yet: EndLoad then shows the object as soon as it is there.
  isShown = true;
  SetActive(made, true);
}

float DecoratorLoader::AssetLoadingPercentage() const {
  if (load != Load::Running) return load == Load::Done ? 1 : load == Load::Failed ? -1 : 0;
  const auto seconds = float(GameTime() - beginTime);
  // Progress that was told goes first. Otherwise time stands in for it: 1.5 seconds give 0.5, and
  // from 2.85 seconds on it stays at 0.95.
  return progress.value_or(std::min(seconds / SEEMING_SECONDS, SEEMING_MOST));
}

void DecoratorLoader::BeginLoad() {
  load = Load::Running;
  beginTime = GameTime();
}

// May come twice in one load: empty after a failure, and with the object once a later try
// succeeds.
void DecoratorLoader::EndLoad(Ref<SceneObject> object) {
  load = object ? Load::Done : Load::Failed;
  made = object;
  if (!made) return;
  made->SetLayerBelow(parent->layer);
  made->SetActive(isShown);
}

Task<bool> DecoratorLoader::coFetchBundle(std::string bundle) {
  // From here on the bundle's own progress counts, no longer the time gone by.
  SetProgress(0);
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const auto fetch = [&] {
    // A picture on a card's button has no `card` itself, so it passes the queue like one in a
    // popup.
    return bundles->WaitForBundle(bundle, {.bypassLoadQueue = !card}, AS_LONG_AS_IT_TAKES,
                                  [this](int percent) { SetProgress(float(percent) / 100); });
  };
  bool hasCome = co_await fetch();
  // Tries again only if the bundle is known to have failed and a card still waits for it. In any
  // other case the answer is false.
  while (!hasCome && bundles->DidBundleLoadFail(bundle) && co_await coWaitToTryAgain())
    hasCome = co_await fetch();
  co_return hasCome;
}

Task<bool> DecoratorLoader::coWaitToTryAgain() {
  const bool isPartOfCard = bool(Object()->Above<MenuCard>());  // perhaps of one of its buttons
  if (!isPartOfCard) co_return false;
  // The load is failed and the state ready before the wait begins, or the owner would wait through
  // all the tries.
  EndLoad({});
  SetState(DecoratorState::Ready);
  // The waits are 5, 10, 20 and 40 seconds and so on: the old value is used while the doubled one
  // is stored.
  co_await RealSeconds(std::exchange(secondsToNextTry, 2 * secondsToNextTry));
  co_return true;
}

Task<Ref<SceneObject>> DecoratorLoader::coLoadTemplate() {
  const AssetDecorator& decorator = DecoratorAs<AssetDecorator>();
  if (!co_await coFetchBundle(decorator.assetLoad.bundle)) co_return {};
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      decorator.assetLoad.bundle, decorator.assetLoad.path, {.forceBundleLoad = true});
  if (!source || !parent) co_return {};
  // The decorator's transform goes to the holder, so the copy below it keeps the place its
  // template gives it.
  const Ref<SceneObject> holder = NewObject(decorator.label, parent);
  Copy(source, {.parent = holder});
  decorator.decoTransform.SetTransform(holder);
  co_return holder;
}

}  // namespace Velmora
