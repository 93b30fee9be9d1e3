/*
 * Keeps a stack of dialogs: `activeDialog` is its top, and `dialogList` holds the hidden ones
 * beneath, oldest first. New dialogs come from CreateDialog, which copies a template under the
 * anchor and hands the copy to ActivateDialog; that hides the former top before it takes the new
 * one. RemoveDialogFromList takes a hidden dialog out in its place, or closes the top and brings
 * back the one below. Forget does the bookkeeping for a dialog that has ended, closed or not, and
 * starts the release of unused assets.
 */
#include "game/dialogs/DialogManager.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "game/dialogs/AlertManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/time/TimeManager.h"

namespace Velmora {
namespace {

constexpr float QUEUED_SECONDS = 0.1f;

}  // namespace

void DialogManager::Describe(ClassTable& table) { Manager::Describe(table); }

/// From now on dialogs end without bringing back others.
void DialogManager::OnApplicationQuit() {
  Manager::OnApplicationQuit();
  dialogList.clear();
  activeDialog = {};
}

FrameTask DialogManager::coShowDialog(std::string bundle, std::string path, DialogKind kind,
                                      Callback<Ref<Dialog>> loaded, DialogOptions how) {
  // Waits once at most. If the other dialog is still open afterwards, the new one is simply put on
  // top of it.
  if (how.queued && IsDialogVisible()) co_await RealSeconds(QUEUED_SECONDS);
  const Ref<SceneObject> found =
      co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path, {.forceBundleLoad = true});
  // Only logs: CreateDialog answers an empty template with an empty dialog, and that leads to
  // `failed` below.
  if (!found) KQLog::LogError(fmt::format("Prefab for dialog at path[{}] not found", path));
  const Ref<Dialog> dialog = CreateDialog(found, how.tag, kind);
  if (!dialog) co_return how.failed();
  dialog->SetDialogState();
  // No wait lies between the copying and this call, so the caller can fill the dialog before a
  // frame shows it. OnActivated has already run by then.
  loaded(dialog);
}

Ref<Dialog> DialogManager::CreatePrompt(const PromptDialog& prompt, DialogKind kind) {
  // The form's name picks the template: Information gives "Prefabs/Dialogs/InformationDialog".
  const std::string path = fmt::format("Prefabs/Dialogs/{}Dialog", NameOf(prompt.type));
  const Ref<SceneObject> found = The<TemplateLibrary>().Template(path);
  if (!found) KQLog::LogError(fmt::format("Prefab for dialog at path[{}] not found", path));
  const Ref<Dialog> dialog = CreateDialog(found, prompt.tag, kind);
  if (dialog) dialog->BuildDialog(prompt);
  return dialog;
}

Ref<Dialog> DialogManager::CreateDialog(Ref<SceneObject> dialogTemplate, DialogTagEnum tag, DialogKind kind,
                                        const std::function<void(Ref<SceneObject>)>& beforeAwake) {
  if (!dialogTemplate) return {};
  Ref<Dialog> dialog;
  // The hook runs within Copy, before the copy wakes: the dialog component is found or added
  // first, then tagged, so `beforeAwake` can count on both.
  Copy(dialogTemplate,
       {.parent = Anchor(), .position = Vector3(), .beforeAwake = [&](const Ref<SceneObject>& object) {
          dialog = kind(object);
          dialog->DialogTag = tag;
          if (beforeAwake) beforeAwake(object);
        }});
  ActivateDialog(dialog);
  return dialog;
}

void DialogManager::ActivateDialog(Ref<Dialog> dialog) {
  // Must come first, so that the list tells whether something lies beneath: the first dialog gets
  // true, one opened upon it false.
  PushActiveDialog();
  activeDialog = dialog;
  dialog->OnActivated(dialogList.empty());
}

void DialogManager::PushActiveDialog() {
  // Compares with an empty reference instead of testing for truth: a dialog that is ending tests
  // false, but keeps its place until Forget strikes it out.
  if (activeDialog == Ref<Dialog>()) return;
  dialogList.push_back(activeDialog);
  if (activeDialog) activeDialog->Object()->SetActive(false);
  activeDialog = {};
}

void DialogManager::BringToFront(Ref<Dialog> dialog) {
  // Taken from the list first, because ReActivateDialog turns away whatever is still listed. The
  // active dialog isn't in `dialogList`, so for it nothing happens.
  if (std::erase(dialogList, dialog)) ReActivateDialog(dialog);
}

void DialogManager::ReActivateDialog(Ref<Dialog> dialog) {
  if (!dialog || IsDialogInList(dialog)) return;
  dialog->Object()->SetParent(Anchor(), Keep::Local);
  dialog->Object()->SetLocalPosition({});
  dialog->Object()->SetActive(true);
  ActivateDialog(dialog);
}

Ref<SceneObject> DialogManager::Anchor() const { return The<Scene>().Find("/Viewport/DialogAnchor"); }

FrameTask DialogManager::coLoadCharacter(Ref<SceneObject> parent, std::string bundle, std::string path,
                                         Vector3 offset) {
  const Ref<SceneObject> found =
      co_await AssetBundleManager::GetInstance()->GetTemplate(std::move(bundle), std::move(path));
  const Ref<SceneObject> character = Copy(found, {.parent = parent, .position = offset});
  if (character && parent) character->SetLocalScale(parent->LocalScale());
}

FrameTask DialogManager::coLoadPlaceholdersForDialog(Ref<SceneObject> object) {
  const auto references = co_await SpriteCollectionRefUtil::LoadLocalPlaceholders();
  SpriteCollectionRefUtil::InitializePlaceholders(*references, object);
}

void DialogManager::DismissDialog(Ref<Dialog> dialog) {
  TimeManager::PauseGameTime(false);
  if (dialog && dialog->DialogTag != DialogTagEnum::UserConfirm) RemoveDialogFromList(dialog);
}

// Doesn't look at the tag: UserConfirm holds off DismissDialog only. Game time is not resumed here
// either.
void DialogManager::RemoveDialogFromList(Ref<Dialog> dialog) {
  if (!dialog) return;
  if (dialog == activeDialog) return DeactivateActiveDialog();
  // Neither active nor hidden means closed before, so OnDeactivated isn't called a second time.
  if (std::erase(dialogList, dialog) == 0) return;
  // Read before OnDeactivated, which may change the clock: the end of a hidden dialog must not
  // alter time for the one in front.
  const float timeScale = World::Get().clock.scale;
  dialog->OnDeactivated(false);
  // As the active one has it.
  if (activeDialog) World::Get().clock.scale = timeScale;
}

void DialogManager::DeactivateActiveDialog() {
  if (!activeDialog) return;
  // Emptied before the call, so a dialog opened from within OnDeactivated doesn't push the closing
  // one back into the list.
  std::exchange(activeDialog, {})->OnDeactivated(dialogList.empty());
  // Whoever was told may have opened another.
  if (!activeDialog) PopActiveDialog();
}

void DialogManager::PopActiveDialog() {
  if (dialogList.empty()) return;
  activeDialog = dialogList.back();
  dialogList.pop_back();
  if (!activeDialog) return;  // it ends with this frame, and `Forget` goes on from there
  activeDialog->Object()->SetActive(true);
  // The list is already shorter here. With A and B hidden under C, closing C activates B with
  // false, and closing B then activates A with true.
  activeDialog->OnActivated(dialogList.empty());
}

void DialogManager::DismissAllDialogs() {
  TimeManager::PauseGameTime(false);
  // Both are emptied before anybody is told, so a dialog opened from within OnDeactivated starts a
  // new stack and doesn't disturb the loop.
  const std::vector<Ref<Dialog>> hidden = std::exchange(dialogList, {});
  const Ref<Dialog> last = std::exchange(activeDialog, {});
  for (auto dialog = hidden.rbegin(); dialog != hidden.rend(); ++dialog) (*dialog)->OnDeactivated(false);
  if (last) last->OnDeactivated(true);
}

void DialogManager::DismissDialogsWithTag(DialogTagEnum tag) {
  // Goes over a copy, since removing changes the list. The active one comes last, so hidden ones
  // with the same tag are gone before it closes and don't come back in between.
  for (const Ref<Dialog>& dialog : AllDialogs()) {
    if (dialog && dialog->DialogTag == tag) RemoveDialogFromList(dialog);
  }
}

std::vector<Ref<Dialog>> DialogManager::AllDialogs() const {
  std::vector<Ref<Dialog>> all = dialogList;
  if (activeDialog) all.push_back(activeDialog);
  return all;
}

bool DialogManager::IsDialogInList(Ref<Dialog> dialog) const {
  return dialog && (dialog == activeDialog || std::ranges::find(dialogList, dialog) != dialogList.end());
}

bool DialogManager::HandleBackKey() {
  return AlertManager::GetInstance()->OnAndroidBackButtonPressed() ||
         GetInstance()->OnAndroidBackButtonPressed();
}

void DialogManager::Forget(Ref<Dialog> dialog) {
  std::erase(dialogList, dialog);
  if (dialog == activeDialog) {
    // One that was closed properly is no longer active, so this branch is for a dialog that ended
    // while it was still in front. OnDeactivated isn't called for it.
    activeDialog = {};
    TimeManager::PauseGameTime(false);
    PopActiveDialog();
  }
  // Dialogs that end in the same frame share one clean-up, as each replaces the task that still
  // waits.
  if (IsActive()) ReplaceTask(cleaning, coCleanUpMemory());
}

FrameTask DialogManager::coCleanUpMemory() {
  co_await NextFrame();
  KQLog::LogWithFilter(KQLog::LogFilter::UI, "--- UNLOADING UNUSED ASSETS FROM MEMORY");
  AssetBundleManager::GetInstance()->ReleaseUnusedAssets();
}

}  // namespace Velmora
