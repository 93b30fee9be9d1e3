/*
 * Carries a dialog from its template to its destruction. Awake finds the parts and connects
 * buttons, BuildDialog fills in the texts, and OnActivated prepares the first frame. Start then
 * opens it, with or without animation, and ends in OnAnimateInComplete, which pauses the game and
 * reports it ready. Button functions ask the manager to dismiss; OnDeactivated then moves the
 * stage to Closing, and OnAnimateOutComplete destroys the object. The stage keeps a dialog from
 * opening twice or closing twice.
 */
#include "game/dialogs/Dialog.h"

#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/PromptLayout.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/framework/scene/TabSetController.h"
#include "game/framework/time/TimeManager.h"
#include "game/localization/DynamicTranslate.h"
#include "game/localization/Language.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

// Ties a child's name to the member that holds the button and to what a press does. The functions
// call virtual methods, so a subclass's override is what runs.
struct ButtonRow {
  std::string_view name;
  Ref<ScalingButton> Dialog::* button;
  void (*press)(Dialog& dialog);
};
constexpr ButtonRow BUTTONS[] = {
    {"OKButton", &Dialog::okButton, [](Dialog& dialog) { dialog.OnOk(); }},
    {"CancelButton", &Dialog::cancelButton, [](Dialog& dialog) { dialog.OnCancel(); }},
    {"CloseButton", &Dialog::closeButton, [](Dialog& dialog) { dialog.OnClose(false); }},
    {"BackButton", &Dialog::backButton, [](Dialog& dialog) { dialog.OnBack(); }},
};

template <class T>
void FindPart(Ref<T>& part, Ref<SceneObject> above, std::string_view name) {
  // A part that the template has set is kept, whatever the children are called.
  if (part) return;
  if (const auto object = SceneObjectUtils::GetChildSceneObjectByName(above, name)) part = object->Get<T>();
}

/// All dialogs and alerts that exist keep the camera on that draws above them.
struct UpperCamera {
  // The count doesn't switch the camera by itself: Update must follow every lock and release.
  LockCount users;
  void Update() const {
    const Ref<Camera> camera = CameraManager::GetInstance()->uiDialogCamera;
    if (camera) camera->Object()->SetActive(users.IsLocked());
  }
};

void SetText(Ref<RichText> text, bool useKeys, const std::string& textOrKey,
             const Dialog::Parameters& parameters = {}) {
  // An empty text leaves what the template says, so a prompt may fill in just some of the parts.
  if (!text || textOrKey.empty()) return;
  if (useKeys) {
    DynamicTranslate::Add(text->Object(), textOrKey, parameters);
  } else {
    Localizer::SetLocalizedText(text->Object(), textOrKey, parameters);
  }
}

void SetButtonText(Ref<ScalingButton> button, bool useKeys, const std::string& textOrKey) {
  if (button && !textOrKey.empty()) button->SetButtonText(useKeys ? Localized(textOrKey) : textOrKey);
}

bool IsInputEnabled() { return GuiWidgetManager::GetInstance()->IsInputEnabled(); }

}  // namespace

void DialogState::Describe(ClassTable& table) {
  table.Fields<&DialogState::TabSet, &DialogState::TabSetInitialTab, &DialogState::ActiveSceneObjects,
               &DialogState::InactiveSceneObjects>();
}

// Objects are switched on first and off second, so one that is in both lists ends up off.
void DialogState::ApplyState() const {
  if (TabSet) {
    TabSet->initialStartingTab = TabSetInitialTab;
    TabSet->ShowTabFrameByTabIndex(TabSetInitialTab);
  }
  for (const bool active : {true, false}) {
    for (const Ref<SceneObject>& object : active ? ActiveSceneObjects : InactiveSceneObjects) {
      SetActive(object, active);
    }
  }
}

void Dialog::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Dialog::alphaMaskSprite, &Dialog::bodyTransform, &Dialog::titleText, &Dialog::messageText,
               &Dialog::okButton, &Dialog::cancelButton, &Dialog::closeButton, &Dialog::backButton,
               &Dialog::DialogStates, &Dialog::InitialDialogState, &Dialog::isOkButtonDismissing,
               &Dialog::closeButtonAvailable, &Dialog::useUILayer, &Dialog::useMask, &Dialog::shouldPauseGame,
               &Dialog::shouldModifyTime, &Dialog::shouldAnimateOut, &Dialog::shouldShowAlphaMask,
               &Dialog::shouldHideAlphaMask>();
  table.Operations<&Dialog::OnOk, &Dialog::OnBack, &Dialog::OnCancel, &Dialog::OnClose,
                   &Dialog::AutoDismissDialog>();
}

void Dialog::Awake() {
  Component::Awake();
  FindPart(alphaMaskSprite, Object(), "AlphaMask");
  // "Body" is tried first; "Scalar/Body" counts when there is none.
  for (const std::string_view name : {"Body", "Scalar/Body"}) {
    if (!bodyTransform) bodyTransform = SceneObjectUtils::GetChildSceneObjectByName(Object(), name);
  }
  if (bodyTransform) {
    FindPart(titleText, bodyTransform, "Title");
    FindPart(messageText, bodyTransform, "Message");
    for (const auto& [name, button, press] : BUTTONS) {
      // Buttons found here by name are connected below. One that the template has set is skipped,
      // and so is one with a target object of its own.
      if (this->*button) continue;
      FindPart(this->*button, bodyTransform, name);
      if (!(this->*button) || (this->*button)->targetObject) continue;
      (this->*button)->ButtonPressedEvent.Subscribe(*this, [this, press] { press(*this); });
    }
  }
  // The lock comes before the update, which reads the count to decide whether the camera is on.
  upperCamera = CountedLock(The<UpperCamera>().users);
  The<UpperCamera>().Update();
}

void Dialog::SetDialogState(int index) {
  // An index outside the list, or any index when the list is empty, changes nothing.
  if (index >= 0 && std::size_t(index) < DialogStates.size()) DialogStates[index].ApplyState();
}

// The order matters: the opener's callback runs when all texts and flags are set and may override
// them, and the layout is arranged last so that it fits the final content.
void Dialog::BuildDialog(const PromptDialog& prompt) {
  SetTitle(prompt.useKeys, prompt.title);
  SetMessage(prompt.useKeys, prompt.message, prompt.messageParameters);
  SetOkText(prompt.useKeys, prompt.okText);
  SetCancelText(prompt.useKeys, prompt.cancelText);
  isOkButtonDismissing = prompt.okDismisses;
  useUILayer = prompt.useUILayer;
  okCallback = prompt.ok;
  cancelCallback = prompt.cancel;
  // Without a close button the prompt's wish is ignored and closeButtonAvailable keeps its value.
  if (closeButton) {
    closeButtonAvailable = !prompt.hideCloseButton;
    closeButton->Object()->SetActive(closeButtonAvailable);
  }
  prompt.loaded(this);
  if (const auto layout = Object()->Get<PromptLayout>()) layout->Arrange();
}

void Dialog::SetOnCloseButtonPressedEvent(std::function<void(Ref<BaseButton>)> handler) {
  if (closeButton) {
    closeButton->ButtonPressedEvent.Subscribe(*this, std::move(handler));
  } else {
    // Before Awake the button may not be known yet, so the handler waits for Start. There is room
    // for one: a second call before then replaces the first.
    storedCloseDelegate = std::move(handler);
  }
}

void Dialog::ClearAllCloseButtonPressedEvents() {
  if (closeButton) closeButton->ClearButtonPressedEvent();
}

void Dialog::SetTitle(bool useKeys, const std::string& titleOrKey) {
  SetText(titleText, useKeys, titleOrKey);
}

void Dialog::SetMessage(bool useKeys, const std::string& messageOrKey, const Parameters& parameters) {
  SetText(messageText, useKeys, messageOrKey, parameters);
}

void Dialog::SetOkText(bool useKeys, const std::string& textOrKey) {
  SetButtonText(okButton, useKeys, textOrKey);
}

void Dialog::SetCancelText(bool useKeys, const std::string& textOrKey) {
  SetButtonText(cancelButton, useKeys, textOrKey);
}

std::string Dialog::GetMessage() const { return messageText ? messageText->text : ""; }

Ref<DialogManager> Dialog::GetManager() const { return DialogManager::GetInstance(); }

void Dialog::OnActivated(bool animateIn) {
  // Both locks are held while the dialog is hidden too, and OnDeactivated gives them back.
  touchLimit = RayLimit(DEPTH_OF_DIALOGS);
  CoverPage(true);
  // A dialog that was hidden has opened before: it skips the animation, pauses the game again and
  // reports ready once more.
  if (stage == Stage::Open) return OnAnimateInComplete();
  // It begins with the next frame, but is seen in this one.
  shouldAnimateIn = animateIn;
  // Start has yet to run, so without this the body would be seen at full size for a frame before
  // it grows.
  if (bodyTransform) bodyTransform->SetLocalScale(animateIn ? 0 : 1);
  if (alphaMaskSprite && animateIn) alphaMaskSprite->color.a = 0;
}

void Dialog::CoverPage(bool covers) { pageCover = covers ? CountedLock(PageCover()) : CountedLock(); }

void Dialog::Start() {
  Component::Start();
  // The handler is taken out of the store before it is passed on. If there is still no close
  // button, it goes back in.
  if (storedCloseDelegate) SetOnCloseButtonPressedEvent(std::exchange(storedCloseDelegate, {}));
  // The dialog may have been closed before its first frame; opening it now would undo that.
  if (stage == Stage::Closing) return;
  stage = Stage::Open;
  // The mask keeps its template alpha just when it is wanted and nothing is animated. Otherwise it
  // starts clear, to be faded in or to stay invisible.
  if (alphaMaskSprite && !(shouldShowAlphaMask && !shouldAnimateIn)) alphaMaskSprite->color.a = 0;
  if (shouldAnimateIn) {
    if (bodyTransform) bodyTransform->SetLocalScale(0);
    AnimateIn();
  } else {
    // This path skips coAnimateIn and with it the opened event and the sound, so the layers are
    // set here.
    SetLayerForDialogItems(Object());
    OnAnimateInComplete();
  }
}

FrameTask Dialog::coAnimateIn() {
  InputLock untilItStands;
  PlayMainSound(SoundList::SFX_ui_coin_rollover, 0.5f);
  SetLayerForDialogItems(Object());
  RaiseOpened();
  // Time runs during the opening, even if an earlier dialog had paused it; OnAnimateInComplete
  // pauses it afterwards.
  if (shouldModifyTime) TimeManager::PauseGameTime(false);
  if (alphaMaskSprite && shouldShowAlphaMask) {
    // The fade isn't awaited, so it runs beside the scaling, which takes equally long.
    FadeTo(alphaMaskSprite, 1, SCALE_SECONDS, Ease::Linear).OnRealTime();
  }
  if (bodyTransform) co_await ScaleTo(bodyTransform, 1, SCALE_SECONDS, Ease::BackOut).OnRealTime();
  // Input has to be free before the ready callback runs, since that may already expect the dialog
  // to be usable.
  untilItStands.Release();
  OnAnimateInComplete();
}

void Dialog::RaiseOpened() { EventManager::OnDialogOpened(this); }

void Dialog::OnAnimateInComplete() {
  GuiWidgetManager::GetInstance()->EnableInput(true);
  if (shouldPauseGame) {
    TimeManager::PauseGameTime(true);
    // The dialog's own object must go on moving in the game that it has just paused.
    Object()->onRealTime = true;
  }
  readyCallback(this);
}

// A second call returns at once, so dismissedCallback can't run twice through here. Touches and
// the page behind are freed immediately, while the input lock lasts until the animation is over.
void Dialog::OnDeactivated(bool animateOut) {
  if (stage == Stage::Closing) return;
  stage = Stage::Closing;
  touchLimit.Release();
  pageCover.Release();
  inputLock = InputLock();
  // An opening still under way would otherwise go on scaling the body up while the closing scales
  // it down.
  opening.Stop();
  if (animateOut && shouldAnimateOut) {
    // The manager runs the task, because a hidden dialog is switched off and its own tasks
    // couldn't finish the closing.
    GetManager()->StartTask(coAnimateOut());
  } else {
    OnAnimateOutComplete();
  }
}

FrameTask Dialog::coAnimateOut() {
  if (shouldModifyTime) TimeManager::PauseGameTime(false);
  // The next one may open already, before it.
  if (bodyTransform) bodyTransform->SetLocalZ(bodyTransform->LocalPosition().z + 1);
  if (alphaMaskSprite && shouldHideAlphaMask) {
    FadeTo(alphaMaskSprite, 0, SCALE_SECONDS, Ease::Linear).OnRealTime();
    // With a body the scaling below gives the fade its time. Without one, this wait keeps the
    // object from being destroyed in the middle of the fade.
    if (!bodyTransform) co_await RealSeconds(SCALE_SECONDS);
  }
  if (bodyTransform) co_await ScaleTo(bodyTransform, 0, SCALE_SECONDS, Ease::BackIn).OnRealTime();
  OnAnimateOutComplete();
}

// Input and game time are restored before dismissedCallback, which comes last so that it can open
// the next dialog on a clean state.
void Dialog::OnAnimateOutComplete() {
  inputLock.Release();
  GuiWidgetManager::GetInstance()->EnableInput(true);
  if (shouldModifyTime) TimeManager::PauseGameTime(false);
  Destroy(Object());
  dismissedCallback();
}

// This also covers a dialog that is destroyed without being closed first: the manager forgets it,
// and the camera above goes off if no other dialog holds it.
void Dialog::OnDestroy() {
  upperCamera.Release();
  The<UpperCamera>().Update();
  GetManager()->Forget(this);
  EventManager::OnDialogClosed(this);
  Component::OnDestroy();
}

// useUILayer wins over useMask and moves the whole tree at once. With neither, the template's
// layers stay. Under useMask, objects on the mask or main layer keep theirs, but their children
// are still visited.
void Dialog::SetLayerForDialogItems(Ref<SceneObject> object) {
  if (useUILayer) return object->SetLayerBelow(CommonConfig::LAYER_INDEX_TOPUI);
  if (!useMask) return;
  if (object->layer != CommonConfig::LAYER_INDEX_DIALOG_MASK &&
      object->layer != CommonConfig::LAYER_INDEX_MAIN)
    object->layer = CommonConfig::LAYER_INDEX_DIALOG;
  for (const Ref<SceneObject>& child : object->Children()) SetLayerForDialogItems(child);
}

void Dialog::OnOk() {
  if (!IsInputEnabled()) return;
  // The flag is set with the first press, so a double tap can't run the callback twice. A dialog
  // that OK doesn't dismiss therefore stays up with its callback used.
  if (!std::exchange(okButtonTapped, true)) okCallback(this);
  if (isOkButtonDismissing) GetManager()->DismissDialog(this);
}

void Dialog::OnBack() {
  if (!IsInputEnabled()) return;
  // Dismissal goes before the callback, so a dialog that the callback opens comes after it. Unlike
  // OnCancel, this closes just the one dialog.
  GetManager()->DismissDialog(this);
  backCallback(this);
}

void Dialog::OnCancel() {
  if (!IsInputEnabled()) return;
  // All dialogs go before the callback runs; the other way round, one opened by the callback would
  // be closed with them.
  GetManager()->DismissAllDialogs();
  cancelCallback(this);
}

void Dialog::OnClose(bool force) {
  if (!force && !IsInputEnabled()) return;
  PlayMainSound(SoundList::SFX_message_click_vanish_generic, 0.5f);
  GetManager()->DismissAllDialogs();
  cancelCallback(this);
}

bool Dialog::OnAndroidBackButtonPressed() {
  if (!closeButtonAvailable || !IsInputEnabled()) return true;
  const bool hasCross = closeButton && closeButton->Object()->IsActiveInScene();
  // Pressing a visible cross also runs handlers added to it, which calling OnCancel directly would
  // miss.
  hasCross ? closeButton->Press() : OnCancel();
  return true;
}

FrameTask UntilClosed(Ref<Dialog> dialog) {
  // The task watches the life of the object rather than the reference, so it can still ask after
  // the dialog has been destroyed.
  return Until([life = dialog.Life()] { return !Lives::IsUsable(life); });
}

}  // namespace Velmora
