/*
 * Plays short scenes of opening, hiding and closing dialogs and compares the order of their
 * callbacks, the dialog left in front, and whether the page, the input and the clock are free
 * again. Dialogs form a stack in which the front one shows and those below are hidden until it
 * goes. A dialog says "ready" each time it comes to stand in front and "gone" when it is closed.
 * Later tests cover the buttons, requests that load from asset bundles, and the layout of prompts.
 */
#include "engine/tasks/Answer.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "tests/game/dialogs/DialogTest.h"

namespace Velmora {
namespace {

using enum DialogTagEnum;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using DialogManagerTest = DialogTest;

// A dialog covered in the frame it was opened in never says "ready" until it is uncovered. Hidden
// dialogs go at once while the visible one first has to leave the screen, so dismissing A, B and C
// tells "B gone, A gone, C gone". Destroying an object directly skips its "gone", yet the dialog
// below still comes back.
TEST_F(DialogManagerTest, HidesTheDialogsBelowAndBringsThemBack) {
  const struct {
    const char* name;
    std::function<void()> play;
    const char *told, *active;
  } cases[] = {
      {"one", [&] { Open("A"); }, "A ready", "A"},
      {"one on another", [&] { Open("A"), Settle(), Open("B"); }, "A ready, B ready", "B"},
      {"both in one frame", [&] { Open("A"), Open("B"); }, "B ready", "B"},
      {"the upper one is dismissed",
       [&] { Open("A"), Settle(), Open("B"), Settle(), dialogs->DismissDialog(); },
       "A ready, B ready, B gone, A ready", "A"},
      {"the lower one has never been seen", [&] { Open("A"), Open("B"), Settle(), dialogs->DismissDialog(); },
       "B ready, B gone, A ready", "A"},
      {"the last one is dismissed", [&] { Open("A"), Settle(), dialogs->DismissDialog(); }, "A ready, A gone",
       ""},
      {"opened and dismissed at once", [&] { Open("A"), dialogs->DismissDialog(); }, "A gone", ""},
      {"dismissed without any", [&] { dialogs->DismissDialog(); }, "", ""},
      {"all are dismissed", [&] { Open("A"), Open("B"), Open("C"), Settle(), dialogs->DismissAllDialogs(); },
       "C ready, B gone, A gone, C gone", ""},
      {"one that must be answered stays", [&] { Open("A", UserConfirm), Settle(), dialogs->DismissDialog(); },
       "A ready", "A"},
      {"but not when all are dismissed",
       [&] { Open("A", UserConfirm), Settle(), dialogs->DismissAllDialogs(); }, "A ready, A gone", ""},
      {"by tag",
       [&] {
         // B lies between the two tagged dialogs and hasn't been seen yet. It becomes ready after
         // both have gone.
         Open("A", FacebookLogin), Open("B"), Open("C", FacebookLogin), Settle();
         dialogs->DismissDialogsWithTag(FacebookLogin);
       },
       "C ready, A gone, C gone, B ready", "B"},
      {"by a tag that none has", [&] { Open("A"), dialogs->DismissDialogsWithTag(FacebookLogin); }, "A ready",
       "A"},
      {"a hidden one closes",
       [&] {
         // Taking a hidden dialog out doesn't disturb the one in front, which doesn't say "ready"
         // a second time.
         const Ref<Dialog> lower = Open("A");
         Open("B"), Settle(), dialogs->RemoveDialogFromList(lower);
       },
       "B ready, A gone", "B"},
      {"one that has gone opens the next",
       [&] {
         Open("A"), Settle();
         // This replaces the callback that would tell "B gone". C opens from inside it and takes
         // the front, so A isn't shown in between.
         Open("B")->dismissedCallback = [&] { Open("C"); };
         Settle(), dialogs->DismissDialog();
       },
       "A ready, B ready, C ready", "C"},
      {"one is destroyed without being closed",
       [&] { Open("A"), Open("B"), Settle(), Destroy(dialogs->ActiveDialog()->Object()); },
       "B ready, A ready", "A"},
      {"a hidden one comes to the front",
       [&] {
         const Ref<Dialog> lower = Open("A");
         // B is hidden by this but not closed: it tells no "gone", while A is ready a second time.
         Settle(), Open("B"), Settle(), dialogs->BringToFront(lower);
       },
       "A ready, B ready, A ready", "A"},
      {"one comes back that wasn't listed any more",
       [&] {
         const Ref<Dialog> dialog = Open("A");
         dialog->shouldAnimateOut = false;
         Settle(), dialogs->ReActivateDialog(dialog);
       },
       "A ready", "A"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    test.play();
    Settle();
    EXPECT_EQ(Told(), test.told);
    const Ref<Dialog> active = dialogs->ActiveDialog();
    EXPECT_EQ(TitleOf(active), test.active);
    // An open dialog must cover the page, and the page must be in reach as soon as there is none.
    EXPECT_EQ(IsPageInReach(), !active);
    EXPECT_TRUE(IsInputEnabled());
    if (active) EXPECT_TRUE(active->Object()->IsActiveInScene());

    // Clears the stack for the next row, and checks on the way that each scene can be undone
    // without leaving an object, a pause or a covered page.
    dialogs->DismissAllDialogs();
    Settle();
    EXPECT_FALSE(The<Scene>().Find("Body")) << "Something stayed";
    EXPECT_TRUE(IsPageInReach());
    EXPECT_FALSE(IsPaused());
    // Throws away the "gone" lines of the cleaning up.
    told.clear();
  }
  // No scene may log anything, not even dismissing when nothing is open.
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(DialogManagerTest, PausesTheGameButOpensAndClosesInRealTime) {
  const auto tell = [this](const char* what) {
    return [this, what](const Ref<Dialog>&) { told.push_back(what); };
  };
  EventManager::DialogOpened.Subscribe(*camera.operator->(), tell("opened"));
  EventManager::DialogClosed.Subscribe(*camera.operator->(), tell("closed"));
  const Ref<Dialog> dialog = Open("A");
  const Ref<SceneObject> body = dialog->bodyTransform;
  EXPECT_EQ(body->LocalScale().x, 0) << "Nobody sees it before it opens";
  world.clock.scale = 0;
  Seconds(0.2);
  // IsPaused reads the same clock scale that was set to 0 above, so it has been set back while the
  // dialog opens. The pause begins when the dialog stands.
  EXPECT_FALSE(IsPaused());
  // At 0.2 seconds the body is still growing, and 0.3 seconds later it has its full size.
  EXPECT_NE(body->LocalScale().x, 1);
  EXPECT_FALSE(IsInputEnabled()) << "It takes presses when it stands";
  Seconds(0.3);
  EXPECT_EQ(body->LocalScale().x, 1);
  EXPECT_TRUE(IsPaused());

  TapOn(dialog->okButton);
  EXPECT_FALSE(IsInputEnabled());
  EXPECT_FALSE(IsPaused());
  // The dialog is already closing after the tap. Neither call may run a handler, so a single "A
  // ok" and no "A cancel" is expected.
  dialog->OnOk();
  dialog->OnCancel();
  Settle();
  // The events enclose the dialog's own callbacks: "opened" comes before "ready" and "closed"
  // after "gone".
  EXPECT_EQ(Told(), "opened, A ready, A ok, A gone, closed");
}

// The lock turns input off, an open dialog turns it on in spite of the lock, and the lock holds
// again when the dialog has gone. Input comes back for good with Release.
TEST_F(DialogManagerTest, ADialogCanBeAnsweredWhileThePagesAreLocked) {
  PageLock pages;
  EXPECT_FALSE(IsInputEnabled());
  const Ref<Dialog> dialog = Open("A");
  Settle();
  EXPECT_TRUE(IsInputEnabled());
  TapOn(dialog->okButton);
  Settle();
  EXPECT_FALSE(dialog);
  EXPECT_FALSE(IsInputEnabled());
  pages.Release();
  EXPECT_TRUE(IsInputEnabled());
}

// Ok closes the front dialog and uncovers A. Cancel and the close button take the whole stack
// down, and the hidden A goes even before B's cancel handler is called.
TEST_F(DialogManagerTest, ButtonsCloseTheirOwnDialogOrAll) {
  const struct {
    Ref<ScalingButton> Dialog::* button;
    const char *told, *active;
  } cases[] = {
      {&Dialog::okButton, "B ok, B gone, A ready", "A"},
      {&Dialog::cancelButton, "A gone, B cancel, B gone", ""},
      {&Dialog::closeButton, "A gone, B cancel, B gone", ""},
  };
  for (const auto& test : cases) {
    Open("A"), Open("B"), Settle();
    Told();
    // A pointer to a member needs a plain pointer on its left, so the reference is unwrapped
    // first.
    TapOn(dialogs->ActiveDialog().operator->()->*test.button);
    Settle();
    EXPECT_EQ(Told(), test.told);
    EXPECT_EQ(TitleOf(dialogs->ActiveDialog()), test.active);
    dialogs->DismissAllDialogs();
    Settle();
    Told();
  }
}

// The depth of a button must not matter, whether it lies nearer than the dialog or far behind it.
TEST_F(DialogManagerTest, KeepsTouchesFromWhatLiesBehindItOnTheScreen) {
  for (const float z : {-10.f, 0.f, 400.f}) {
    const auto button = NewWidget<ScalingButton>({900, 700, z});
    int presses = 0;
    button->ButtonPressedEvent.Subscribe(*camera.operator->(), [&] { ++presses; });
    Frames();
    // This tap has to count, as it proves that the button can be reached at this depth. The same
    // tap over the dialog must leave the count at 1.
    Tap({900, 700});
    Open("A");
    Settle();
    Tap({900, 700});
    EXPECT_EQ(presses, 1) << z;
    dialogs->DismissAllDialogs();
    Settle();
    // The next round puts its button in the same place, where this one could take the touch.
    Destroy(button->Object());
  }
}

TEST_F(DialogManagerTest, OkLeavesAloneWhatItsHandlerHasOpened) {
  const Ref<Dialog> dialog = Open("A");
  // Replaces the handler that would tell "A ok". B is in front when the handler returns, so Ok has
  // to close its own dialog and not the front one.
  dialog->okCallback = [this](const auto&) { Open("B"); };
  Settle();
  TapOn(dialog->okButton);
  Settle();
  EXPECT_EQ(Told(), "A ready, A gone, B ready");
}

// Three requests: one that loads, one whose prefab is missing from a bundle that exists, and one
// whose bundle doesn't exist.
TEST_F(DialogManagerTest, EveryRequestEndsInADialogOrInItsFailure) {
  dialogs->ShowDialogInAssetBundle("main", "prefabs/Dialogs/GDPRDialog",
                                   [this](const Ref<Dialog>&) { told.emplace_back("loaded"); });
  dialogs->ShowDialogInAssetBundle("main", "prefabs/Dialogs/Nowhere",
                                   [this](const Ref<Dialog>&) { told.emplace_back("no"); },
                                   {.failed = [this] { told.emplace_back("failed"); }});
  Answer<Ref<Dialog>> opened;
  dialogs->ShowDialogInAssetBundle("nowhere", "prefabs/Dialogs/GDPRDialog", opened.Callback());
  Settle();
  // The first two may end in either order. The third is still waiting here.
  EXPECT_THAT(told, testing::UnorderedElementsAre("loaded", "failed"));
  // A bundle that can't be found is given up after this time. The request then ends without a
  // dialog, so the answer is over but has no outcome.
  Seconds(AssetBundleManager::DEFAULT_BUNDLE_LOAD_TIMEOUT);
  EXPECT_TRUE(opened.IsOver());
  EXPECT_FALSE(opened.Outcome());
  EXPECT_THAT(log,
              testing::Contains(HasSubstr("Prefab for dialog at path[prefabs/Dialogs/Nowhere] not found")));
}

TEST_F(DialogManagerTest, AQueuedRequestGivesTheOpenDialogAMomentOnly) {
  Open("A");
  Settle();
  // A queued request waits a little for the dialog in front: after 0.05 seconds A is still there,
  // after 0.15 it has been covered.
  dialogs->ShowDialogInAssetBundle("main", "prefabs/Dialogs/GDPRDialog", {}, {.queued = true});
  Seconds(0.05);
  EXPECT_EQ(TitleOf(dialogs->ActiveDialog()), "A");
  Seconds(0.1);
  EXPECT_NE(TitleOf(dialogs->ActiveDialog()), "A") << "Its time passes while the game is paused";
}

TEST_F(DialogManagerTest, PromptsShowWhatTheyWereGivenAndHaveRoomForIt) {
  PromptDialog prompt = Prompt("NETWORK DELAY");
  prompt.okText = "Wait";
  prompt.cancelText = "Restart everything now";
  prompt.hideCloseButton = true;
  for (const int lines : {1, 5, 12}) {
    // Makes 30 characters for each wanted line, then turns every tenth into a space so that the
    // text can wrap. For 5 lines that is 150 characters, or 15 words of nine letters.
    prompt.message = std::string(std::size_t(lines) * 30, 'm');
    for (std::size_t at = 9; at < prompt.message.size(); at += 10) prompt.message[at] = ' ';
    const Ref<Dialog> dialog = dialogs->ShowDialog(prompt);
    Settle();
    EXPECT_EQ(dialog->okButton->Object()->Find<RichText>("Text")->text, "Wait");
    EXPECT_EQ(dialog->GetMessage(), prompt.message);
    EXPECT_FALSE(dialog->closeButton->Object()->IsActive());
    const Bounds panel = dialog->bodyTransform->Find<Renderer>("Panel")->WorldBounds();
    // The panel grows with its text, but not beyond this height.
    EXPECT_LE(panel.size.y, 1200);
    for (const Ref<Renderer>& part : dialog->bodyTransform->AllBelow<Renderer>()) {
      const std::string& name = part->Object()->name;
      // These two may stick out of the panel; the other parts must lie within it.
      if (name == "Ribbon" || name == "Title") continue;
      const Bounds box = part->WorldBounds();
      EXPECT_TRUE(box.Min().x >= panel.Min().x && box.Max().x <= panel.Max().x &&
                  box.Min().y >= panel.Min().y && box.Max().y <= panel.Max().y)
          << name << " with " << lines << " lines";
    }
    // True means that the key was taken, so it goes no further although the dialog stays open.
    EXPECT_TRUE(dialog->OnAndroidBackButtonPressed());
    EXPECT_TRUE(dialogs->IsDialogVisible()) << "Without a close button the back key does nothing";
    dialogs->DismissAllDialogs();
    Settle();
  }
}

}  // namespace
}  // namespace Velmora
