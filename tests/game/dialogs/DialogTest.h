#pragma once
#include <gmock/gmock.h>

#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/ShippedContent.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {

/// The game's own general dialogs over a page, and what one hears of them: "A ready", "A gone".
class DialogTest : public UiTest {
 protected:
  /// Stays until the World has ended: when a dialog goes then, the one under it is told that it is back.
  struct Diary : std::vector<std::string> {};
  Diary& told = world.The<Diary>();
  Ref<DialogManager> dialogs;
  Ref<AlertManager> alerts;
  Ref<BoxCollider> page;

  DialogTest() {
    OpenShippedContent();
    dialogs = DialogManager::GetInstance();
    alerts = AlertManager::GetInstance();
    page = NewObject("Page")->Add<BoxCollider>();
    page->Object()->SetLocalZ(100);
  }

  PromptDialog Prompt(const std::string& name, DialogTagEnum tag = DialogTagEnum::None) {
    return {.title = name,
            .message = "Really?",
            .ok = [this, name](const auto&) { told.push_back(name + " ok"); },
            .cancel = [this, name](const auto&) { told.push_back(name + " cancel"); },
            .loaded =
                [this, name](const Ref<Dialog>& dialog) {
                  dialog->readyCallback = [this, name](const auto&) { told.push_back(name + " ready"); };
                  dialog->dismissedCallback = [this, name] { told.push_back(name + " gone"); };
                },
            .tag = tag};
  }
  Ref<Dialog> Open(const std::string& name, DialogTagEnum tag = DialogTagEnum::None) {
    return dialogs->ShowDialog(Prompt(name, tag));
  }
  std::string Told() { return Join(std::exchange(told, {}), ", "); }

  /// Long enough for whatever opens or closes.
  void Settle() { Seconds(0.5); }
  static std::string TitleOf(Ref<Dialog> dialog) { return dialog ? dialog->titleText->text : ""; }
  bool IsPageInReach() { return RaycastManager::GetInstance()->Raycast(page, ScreenPoint({})).has_value(); }
  bool IsPaused() const { return world.clock.scale == 0; }
  static bool IsInputEnabled() { return GuiWidgetManager::GetInstance()->IsInputEnabled(); }
  void TapOn(Ref<ScalingButton> button) {
    const Vector3 place = button->Object()->WorldPosition();
    Tap({place.x, place.y});
  }
};

}  // namespace Velmora
