#include "game/menus/actions/OnClickDecoratorController.h"

#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/menus/MenuCard.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

void Act(const OnClickDecorator& click) {
  switch (click.action) {
    case DataDrivenClickType::MENU:
      return EventManager::OnTransitionToMenu(click.path, false);
    case DataDrivenClickType::NO_OP:
      return KQLog::LogWarning("OnClickDecorator: Onclick handler set to no-op.");
    default:
      return KQLog::LogError("OnClickDecorator: this game has no action " + NameOf(click.action));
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
  SetState(DecoratorState::HandlingClick);
  Act(DecoratorAs<OnClickDecorator>());
  SetState(DecoratorState::Ready);
}

}  // namespace Velmora
