/*
 * Builds a button in one task: first its body, then its child decorators one after another, last
 * its click action. The body stays inactive until the children have finished or failed to load,
 * and then EndLoad and ShowAsset reveal it. Activation and deactivation are handed on to the
 * children, and the latest of them is remembered for a build still under way.
 */
#include "game/menus/decorators/ButtonDecoratorController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/menus/decorators/DecoratorFactory.h"

namespace Velmora {
namespace {

// Both sides together: a button 400 wide leaves its text 300.
constexpr float TEXT_MARGINS = 100;
// Children that load bring the progress to 0.35, 0.7 and then 0.95, where it stays until EndLoad
// makes it 1.
constexpr float PROGRESS_PER_CHILD = 0.35f, MOST_PROGRESS = 0.95f;

bool IsArt(const std::shared_ptr<Decorator>& child) {
  return dynamic_cast<SpriteDecorator*>(child.get()) || dynamic_cast<SceneObjectDecorator*>(child.get());
}

}  // namespace

void ButtonDecoratorController::Build() {
  SetState(DecoratorState::Initialized);
  StartLoading(coCreateButtonObject());
}

FrameTask ButtonDecoratorController::coCreateButtonObject() {
  const ButtonDecorator& decorator = DecoratorAs<ButtonDecorator>();
  BeginLoad();
  SetProgress(0);
  const Ref<SceneObject> button = co_await coMakeBody();
  if (button) {
    button->name = decorator.label;
    button->SetActive(false);
    decorator.decoTransform.SetTransform(button);
    // A collider size of zero stands for none given, and the button's own size is taken.
    const Vector2 size = decorator.colliderSize == Vector2() ? decorator.buttonSize : decorator.colliderSize;
    const Ref<BoxCollider> collider = button->GetOrAdd<BoxCollider>();
    collider->size = {size.x, size.y, 0};
    collider->center = {};
    co_await coBuildChildren(button);
    AddClick(button);
  }
  // Without a body this marks the load as failed, so that an owner waiting for its end can go on.
  EndLoad(button);
  ShowAsset();
  // An activation during the load reached only the children made by then, so it is repeated for
  // all of them.
  if (isActivated) DecoratorActivated();
  SetState(DecoratorState::Ready);
}

Task<Ref<SceneObject>> ButtonDecoratorController::coMakeBody() {
  const ButtonDecorator& decorator = DecoratorAs<ButtonDecorator>();
  // One child with art is enough to do without the usual body, which is then not even loaded.
  if (std::ranges::any_of(decorator.buttonDecorators, IsArt)) co_return NewObject(decorator.label, parent);

  const Ref<SceneObject> source =
      co_await AssetBundleManager::GetInstance()->GetTemplate("main", "prefabs/Dialogs/ProgrammableButton");
  // The parent is looked at after the wait, since it may have gone in the meantime.
  if (!source || !parent) co_return {};
  const Ref<SceneObject> button = Copy(source, {.parent = parent});
  if (const Ref<Sprite> backer = button->Find<Sprite>("Backer")) backer->size = decorator.buttonSize;
  if (const Ref<RichText> text = button->Find<RichText>("Text")) {
    text->width = decorator.buttonSize.x - TEXT_MARGINS;
    RichTextHelper::SetTextWithUnderlay(text, decorator.buttonText);
  }
  co_return button;
}

FrameTask ButtonDecoratorController::coBuildChildren(Ref<SceneObject> button) {
  for (const std::shared_ptr<Decorator>& decorator : DecoratorAs<ButtonDecorator>().buttonDecorators) {
    const auto child = The<DecoratorFactory>().CreateAndAddDecoratorBuilderToSceneObject(decorator, button);
    if (child) children.push_back(child);
    const Ref<DecoratorLoader> loader = child.As<DecoratorLoader>();
    if (!loader) continue;
    // A failed load counts as over too, so a missing picture doesn't hold back the button.
    co_await Until([loader] { return loader->IsLoadOver(); });
    loader->ShowAsset();
    SetProgress(std::min(AssetLoadingPercentage() + PROGRESS_PER_CHILD, MOST_PROGRESS));
  }
}

void ButtonDecoratorController::AddClick(Ref<SceneObject> button) {
  const std::shared_ptr<OnClickDecorator> action = DecoratorAs<ButtonDecorator>().onClickAction;
  if (!action || action->action == DataDrivenClickType::NO_OP) return;
  const auto click = The<DecoratorFactory>().CreateAndAddDecoratorBuilderToSceneObject(action, button);
  if (!click) return;
  // The owner listens to the button alone, so the states of the click are passed on as the
  // button's own.
  click->DecoratorReady.Subscribe(*this, [this] { SetState(DecoratorState::Ready); });
  click->DecoratorHandlingClick.Subscribe(*this, [this] { SetState(DecoratorState::HandlingClick); });
  // At the front, it hears of an activation before the other children do.
  children.insert(children.begin(), click);
}

void ButtonDecoratorController::DecoratorActivated() {
  isActivated = true;
  for (const Ref<IDecoratorBuilder>& child : children) child->DecoratorActivated();
}

void ButtonDecoratorController::DecoratorDeactivated() {
  isActivated = false;
  for (const Ref<IDecoratorBuilder>& child : children) child->DecoratorDeactivated();
}

}  // namespace Velmora
