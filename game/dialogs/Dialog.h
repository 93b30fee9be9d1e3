#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "game/dialogs/PromptDialog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

class BaseButton;
class DialogManager;
class Renderer;
class RichText;
class ScalingButton;
class TabSetController;

/// What a dialog shows at one of the occasions for which it is used.
struct DialogState {
  static void Describe(ClassTable& table);
  Ref<TabSetController> TabSet;
  int TabSetInitialTab = 0;
  std::vector<Ref<SceneObject>> ActiveSceneObjects, InactiveSceneObjects;

  void ApplyState() const;
};

/// Base of all dialogs, and itself the one for plain questions and notices. It stands on the top object of
/// its template. `DialogManager` opens, hides and closes it; what fills it or waits in it runs there, since a
/// hidden dialog is switched off: `DialogManager::GetInstance()->StartTask(dialog->coFill())`.
class Dialog : public Component {
 public:
  static void Describe(ClassTable& table);

  // Its parts. What the template doesn't set is found by name; none where there is none.
  /// "AlphaMask": darkens what lies behind.
  Ref<Renderer> alphaMaskSprite;
  /// "Body" or "Scalar/Body": grows when the dialog opens, and holds the other parts.
  Ref<SceneObject> bodyTransform;
  /// "Title" and "Message".
  Ref<RichText> titleText, messageText;
  /// "OKButton", "CancelButton", "CloseButton", "BackButton". Those that have no target object call the
  /// functions below.
  Ref<ScalingButton> okButton, cancelButton, closeButton, backButton;

  std::vector<DialogState> DialogStates;
  /// Holds as soon as a bundle's dialog exists.
  int InitialDialogState = 0;
  void SetDialogState(int index);
  void SetDialogState() { SetDialogState(InitialDialogState); }

  // How it behaves
  DialogTagEnum DialogTag = DialogTagEnum::None;
  bool isOkButtonDismissing = true;
  /// Off, the back key does nothing.
  bool closeButtonAvailable = true;
  /// Puts all of it on the topmost layer of the interface.
  bool useUILayer = false;
  /// Puts all of it on the layer of the dialogs, whatever the template says.
  bool useMask = false;
  bool shouldPauseGame = true;
  /// The game goes on while it opens and when it closes.
  bool shouldModifyTime = true;
  bool shouldAnimateIn = true, shouldAnimateOut = true;
  bool shouldShowAlphaMask = true, shouldHideAlphaMask = true;

  // What its opener puts into it
  void BuildDialog(const PromptDialog& prompt);
  using Parameters = std::map<std::string, std::string>;
  void SetTitle(bool useKeys, const std::string& titleOrKey);
  void SetMessage(bool useKeys, const std::string& messageOrKey, const Parameters& parameters = {});
  std::string GetMessage() const;
  void SetOkText(bool useKeys, const std::string& textOrKey);
  void SetCancelText(bool useKeys, const std::string& textOrKey);

  /// The first counts once, however often OK is pressed. The third runs whenever the dialog is there to be
  /// used: when it has opened, and when the one that hid it has closed.
  Callback<Ref<Dialog>> okCallback, cancelCallback, readyCallback;
  /// When it has closed, in whatever way.
  Callback<> dismissedCallback;

  /// For a subclass that brings another dialog back when it has closed.
  Ref<Dialog> restartDialog;

  /// Beside what the close button does already; also before the dialog has woken.
  void SetOnCloseButtonPressedEvent(std::function<void(Ref<BaseButton>)> handler);
  /// The close button does nothing any more, not even close.
  void ClearAllCloseButtonPressedEvents();

  // What the player does
  virtual void OnOk();
  virtual void OnBack();
  /// Closes all dialogs.
  virtual void OnCancel();
  /// The same; forced, also while nothing can be pressed.
  virtual void OnClose(bool force);
  /// The key is the cross, if there is one. Answers whether it was meant for this dialog.
  virtual bool OnAndroidBackButtonPressed();
  virtual void AutoDismissDialog() { OnOk(); }

  // For its manager
  /// Shows it: the first time it opens, later it is just there again.
  void OnActivated(bool animateIn);
  /// It closes for good.
  virtual void OnDeactivated(bool animateOut);

  void Awake() override;
  void Start() override;
  void OnDestroy() override;

 protected:
  static constexpr float SCALE_SECONDS = CommonConfig::DIALOG_SCALE_INTERVAL;

  /// The one that has it.
  virtual Ref<DialogManager> GetManager() const;
  virtual void RaiseOpened();

  /// Begins `coAnimateIn`, or begins it anew.
  void AnimateIn() { ReplaceTask(opening, coAnimateIn()); }
  /// Ends with `OnAnimateInComplete`.
  virtual FrameTask coAnimateIn();
  virtual void OnAnimateInComplete();
  /// Ends with `OnAnimateOutComplete`.
  virtual FrameTask coAnimateOut();
  virtual void OnAnimateOutComplete();

  /// When the back button has closed it.
  Callback<Ref<Dialog>> backCallback;

  void SetLayerForDialogItems(Ref<SceneObject> object);
  /// Every dialog does when it opens; one that leaves the page to the player takes it back.
  void CoverPage(bool covers);
  /// It has begun to open and isn't closing.
  bool IsOpen() const { return stage == Stage::Open; }

 private:
  enum class Stage { New, Open, Closing };

  Stage stage = Stage::New;
  TaskHandle opening;
  std::function<void(Ref<BaseButton>)> storedCloseDelegate;
  bool okButtonTapped = false;
  /// From its opening until it closes, also while it is hidden.
  RayLimit touchLimit;
  CountedLock pageCover;
  /// Nothing is pressed while it closes.
  CountedLock inputLock;
  /// It may show something through the camera above all dialogs.
  CountedLock upperCamera;
};

/// Until its last callbacks have run, so that whoever waits opens the next one after everybody has heard of
/// it. None has closed already.
FrameTask UntilClosed(Ref<Dialog> dialog);

}  // namespace Velmora
