/*
 * Shows alerts through the machinery of the dialog manager, under an anchor of their own. Prompts
 * get a warning sign in front of their message before the caller sees the alert. Quitting the game
 * is here too, as a task that fades the screen and then raises the quit event.
 */
#include "game/dialogs/AlertManager.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/CameraManager.h"

namespace Velmora {
namespace {

std::string WithWarning(std::string_view text) { return fmt::format(CommonConfig::WARNING_FORMAT, text); }

// Blank lines get a bare line break instead of a sign, so no sign stands alone.
std::string WithWarningOnEachLine(const std::string& text) {
  std::vector<std::string> lines;
  for (const std::string_view line : Split(text, "\n")) {
    lines.push_back(Trim(line).empty() ? "\n" : WithWarning(line));
  }
  return Join(lines, "\n");
}

}  // namespace

void AlertManager::Describe(ClassTable& table) { DialogManager::Describe(table); }

/// The dialog manager has connected both.
void AlertManager::Awake() { Manager::Awake(); }

Ref<SceneObject> AlertManager::Anchor() const { return The<Scene>().Find("/Viewport/AlertAnchor"); }

Ref<Alert> AlertManager::ShowAlert(PromptDialog prompt, bool addWarningToEachLine, int layer) {
  // The old callback is copied into the new one before it is overwritten. BuildDialog calls it
  // after setting the texts, so the message can be read back, given its sign and set as plain text
  // rather than a key. The caller's own callback runs last and may still change the result.
  prompt.loaded = [loaded = prompt.loaded, addWarningToEachLine](const Ref<Dialog>& alert) {
    const std::string message = alert->GetMessage();
    alert->SetMessage(false, addWarningToEachLine ? WithWarningOnEachLine(message) : WithWarning(message));
    loaded(alert);
  };
  const Ref<Alert> alert = ShowDialog<Alert>(prompt);
  // Opening may yield no alert; the caller then gets the null reference.
  if (alert) alert->Object()->SetLayerBelow(layer);
  return alert;
}

FrameTask AlertManager::AsyncQuitApplication() {
  co_await NextFrame();
  Answer<> faded;
  CameraManager::GetInstance()->Fade(CommonConfig::QUIT_FADE_COLOR, CommonConfig::QUIT_FADE_TIME, true,
                                     faded.Callback());
  // The quit event must wait for the camera's callback, or the game would end before the screen is
  // dark.
  co_await faded;
  EventManager::OnApplicationQuit();
}

}  // namespace Velmora
