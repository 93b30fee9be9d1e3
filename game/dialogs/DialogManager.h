#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/tasks/Answer.h"
#include "game/dialogs/Dialog.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// How a dialog of a bundle is opened.
struct DialogOptions {
  DialogTagEnum tag = DialogTagEnum::None;
  /// Instead of the callback that gets the dialog, when it can't be had.
  Callback<> failed;
  /// A dialog that is open gets a moment to close.
  bool queued = false;
};

/// Opens and closes all dialogs:
///
///     DialogManager::GetInstance()->ShowDialogInAssetBundle<HelpDialog>(
///         "main", "prefabs/Dialogs/HelpDialog", [](Ref<HelpDialog> dialog) { ... });
///
/// One is active; those that it was opened upon are hidden, and come back one by one.
class DialogManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<DialogManager> GetInstance() { return Manager::GetInstance<DialogManager>(); }

  /// `loaded` fills the dialog before it is seen. When it can't be had, that is logged and `loaded` is
  /// dropped.
  template <class T = Dialog>
  void ShowDialogInAssetBundle(std::string bundle, std::string path,
                               std::type_identity_t<Callback<Ref<T>>> loaded = {}, DialogOptions how = {}) {
    StartTask(coShowDialog(
        std::move(bundle), std::move(path), Kind<T>, [loaded](Ref<Dialog> dialog) { loaded(dialog.As<T>()); },
        std::move(how)));
  }
  /// The same for a task, which gets the dialog before it is seen; none when it can't be had.
  template <class T = Dialog>
  static Task<Ref<T>> coOpen(std::string bundle, std::string path, DialogTagEnum tag = DialogTagEnum::None) {
    Answer<Ref<T>> opened;
    GetInstance()->ShowDialogInAssetBundle<T>(std::move(bundle), std::move(path), opened.Callback(),
                                              {.tag = tag});
    co_return co_await opened;
  }
  /// The hook sees the dialog before anything in it wakes.
  template <class T = Dialog>
  Ref<T> ShowDialog(Ref<SceneObject> dialogTemplate, DialogTagEnum tag = DialogTagEnum::None,
                    std::function<void(Ref<SceneObject>)> beforeAwake = {}) {
    return CreateDialog(dialogTemplate, tag, Kind<T>, beforeAwake).template As<T>();
  }
  /// A question or notice in one of the general forms; none when there is no such form.
  template <class T = Dialog>
  Ref<T> ShowDialog(const PromptDialog& prompt) {
    return CreatePrompt(prompt, Kind<T>).template As<T>();
  }

  /// Closes the active one, unless the player has to answer it.
  void DismissDialog() { DismissDialog(activeDialog); }
  void DismissDialog(Ref<Dialog> dialog);
  void DismissAllDialogs();
  void DismissDialogsWithTag(DialogTagEnum tag);
  /// Closes this one, wherever it is.
  void RemoveDialogFromList(Ref<Dialog> dialog);
  /// Takes up one again that isn't listed any more but still exists.
  void ReActivateDialog(Ref<Dialog> dialog);
  /// One that is hidden hides the active one instead.
  void BringToFront(Ref<Dialog> dialog);

  Ref<Dialog> ActiveDialog() const { return activeDialog; }
  bool IsDialogVisible() const { return bool(activeDialog); }
  /// The active one last.
  std::vector<Ref<Dialog>> AllDialogs() const;
  /// Active or hidden.
  bool IsDialogInList(Ref<Dialog> dialog) const;

  /// For dialogs that show somebody: as large as the parent, so far from it. The bundle is loaded already.
  FrameTask coLoadCharacter(Ref<SceneObject> parent, std::string bundle, std::string path, Vector3 offset);
  /// For dialogs whose templates leave open from where their looks come.
  FrameTask coLoadPlaceholdersForDialog(Ref<SceneObject> object);

  /// Offers the device's back key to the alert, then to the dialog. Answers whether one of them took it.
  static bool HandleBackKey();
  bool OnAndroidBackButtonPressed() { return activeDialog && activeDialog->OnAndroidBackButtonPressed(); }

  void OnApplicationQuit() override;

 protected:
  void DeactivateActiveDialog();
  /// Under which its dialogs hang.
  virtual Ref<SceneObject> Anchor() const;
  /// Makes room for a new one.
  virtual void PushActiveDialog();

 private:
  friend class Dialog;
  /// Finds the dialog on its top object, or puts it there.
  using DialogKind = Ref<Dialog> (*)(Ref<SceneObject>);
  template <class T>
  static Ref<Dialog> Kind(Ref<SceneObject> object) {
    return object->GetOrAdd<T>();
  }

  FrameTask coShowDialog(std::string bundle, std::string path, DialogKind kind, Callback<Ref<Dialog>> loaded,
                         DialogOptions how);
  Ref<Dialog> CreatePrompt(const PromptDialog& prompt, DialogKind kind);
  Ref<Dialog> CreateDialog(Ref<SceneObject> dialogTemplate, DialogTagEnum tag, DialogKind kind,
                           const std::function<void(Ref<SceneObject>)>& beforeAwake = {});
  void ActivateDialog(Ref<Dialog> dialog);
  void PopActiveDialog();
  /// One has ended, perhaps without having been closed.
  void Forget(Ref<Dialog> dialog);
  static FrameTask coCleanUpMemory();

  /// Those that are hidden, the last one last.
  std::vector<Ref<Dialog>> dialogList;
  Ref<Dialog> activeDialog;
  TaskHandle cleaning;
};

}  // namespace Velmora
