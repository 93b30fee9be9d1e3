/*
 * Shows alerts alone and above dialogs, and compares the lines that their callbacks leave in told.
 * Told() hands the lines over and empties the list, so each check sees what has happened since the
 * one before. Opening and closing take time, which is why Settle stands between an action and its
 * check. Alerts have a manager of their own, and replacing or closing one leaves the dialogs' list
 * as it was.
 */
#include "game/dialogs/AlertManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "tests/game/dialogs/DialogTest.h"

namespace Velmora {
namespace {

class AlertManagerTest : public DialogTest {
 protected:
  // A waiting alert has no prompt to report for it, so its end is the one thing it tells.
  Ref<WaitingAlert> Wait(bool isBlocking) {
    const auto alert =
        alerts->ShowAlert(The<TemplateLibrary>().Template("Prefabs/Alerts/WaitingAlert")).As<WaitingAlert>();
    alert->SetBlocking(isBlocking);
    alert->dismissedCallback = [this] { told.emplace_back("waiting gone"); };
    return alert;
  }
};

TEST_F(AlertManagerTest, ANewAlertTakesThePlaceOfTheOneBefore) {
  // The camera is merely an object at hand to subscribe with.
  EventManager::AlertOpened.Subscribe(*camera.operator->(), [this] { told.emplace_back("opened"); });
  EventManager::AlertClosed.Subscribe(*camera.operator->(), [this] { told.emplace_back("closed"); });
  Open("A");
  Settle();
  Wait(true);
  Settle();
  EXPECT_EQ(Told(), "A ready, opened");
  const Ref<Alert> alert = alerts->ShowAlert(Prompt("B"));
  alert->Object()->SetLocalZ(CommonConfig::ZPOS_ALERT);  // where its anchor is in the game
  Settle();
  // The new alert is announced before the old one closes. A listener therefore hears "closed" last
  // although an alert is still up.
  EXPECT_EQ(Told(), "opened, closed, waiting gone, B ready");
  EXPECT_EQ(TitleOf(dialogs->ActiveDialog()), "A") << "Dialogs have nothing to do with it";
  EXPECT_EQ(alerts->ActiveDialog(), alert);

  TapOn(alert->closeButton);
  Settle();
  EXPECT_EQ(Told(), "B cancel, closed, B gone");
  EXPECT_TRUE(dialogs->IsDialogVisible());
  // Dialog A is still there below the alert and goes on keeping touches from the page.
  EXPECT_FALSE(IsPageInReach());
}

// The key goes to the alert first and reaches the dialog when there is no alert. A blocking alert
// takes the key and does nothing with it, so the result is true and nothing is told. With nothing
// open the result is false.
TEST_F(AlertManagerTest, TheBackKeyGoesToTheAlertThenToTheDialog) {
  const struct {
    const char* name;
    std::function<void()> open;
    bool isTaken;
    const char* told;
  } cases[] = {
      {"nothing is open", [] {}, false, ""},
      {"a dialog", [&] { Open("dialog"); }, true, "dialog cancel, dialog gone"},
      {"an alert before it", [&] { Open("dialog"), alerts->ShowAlert(Prompt("alert")); }, true,
       "alert cancel, alert gone"},
      {"a blocking alert keeps it", [&] { Open("dialog"), Wait(true); }, true, ""},
      {"another waiting alert goes", [&] { Open("dialog"), Wait(false); }, true, "waiting gone"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    test.open();
    Settle();
    // Drops the "ready" lines of the opening, and whatever the cleaning up of the round before has
    // told.
    Told();
    EXPECT_EQ(DialogManager::HandleBackKey(), test.isTaken);
    Settle();
    EXPECT_EQ(Told(), test.told);
    // Some rows leave an alert, a dialog or both open, and the next row has to start with neither.
    alerts->DismissAlert();
    dialogs->DismissAllDialogs();
    Settle();
  }
}

TEST_F(AlertManagerTest, AWaitingAlertStopsTheGameOnlyWhileItBlocks) {
  const Ref<WaitingAlert> alert = Wait(false);
  Settle();
  const Ref<Renderer> mask = alert->alphaMaskSprite;
  EXPECT_FALSE(IsPaused());
  EXPECT_FALSE(mask->Object()->IsActive());
  alert->SetBlocking(true);
  // The mask follows SetBlocking at once, without a frame in between.
  EXPECT_TRUE(mask->Object()->IsActive());
  EXPECT_EQ(mask->color.a, 1);
  alert->SetBlocking(false);
  EXPECT_FALSE(mask->Object()->IsActive());

  const Vector3 before = alert->spinner->LocalAngles();
  // With the game's clock standing still the spinner must go on turning, so it can't take its
  // steps from game time.
  world.clock.scale = 0;
  Seconds(0.1);
  EXPECT_NE(alert->spinner->LocalAngles(), before);
}

// With one mark for the whole message the text stays as it is behind the mark. With a mark on each
// line the empty line gets none, and the gap grows from two line breaks to three.
TEST_F(AlertManagerTest, WarnsOnceOrOnEachLine) {
  const struct {
    bool eachLine;
    const char* message;
  } cases[] = {
      {false, "<sprite name=warn>One\n\nTwo"},
      {true, "<sprite name=warn>One\n\n\n<sprite name=warn>Two"},
  };
  for (const auto& test : cases) {
    PromptDialog prompt = Prompt("A");
    prompt.message = "One\n\nTwo";
    EXPECT_EQ(alerts->ShowAlert(prompt, test.eachLine)->GetMessage(), test.message);
  }
}

TEST_F(AlertManagerTest, CancelClosesAnAlertAlsoWhileInputIsOff) {
  const Ref<Alert> alert =
      alerts->ShowAlert({.title = "A", .cancel = [this](Ref<Dialog>) { told.emplace_back("cancel"); }});
  Settle();
  GuiWidgetManager::GetInstance()->EnableInput(false);
  alert->OnCancel();
  Settle();
  EXPECT_EQ(Told(), "cancel");
  // The reference turns false once the alert has been destroyed.
  EXPECT_FALSE(alert);
}

// Neither okDismisses = false nor the UserConfirm tag keeps an alert open. By the time the handler
// runs the alert no longer counts as visible, hence "closing".
TEST_F(AlertManagerTest, OkAlwaysClosesAnAlertAndThenTellsOnce) {
  const Ref<Alert> alert = alerts->ShowAlert(
      {.title = "A",
       .ok = [this](Ref<Dialog>) { told.emplace_back(alerts->IsAlertVisible() ? "still up" : "closing"); },
       .okDismisses = false,
       .tag = DialogTagEnum::UserConfirm});
  Settle();
  TapOn(alert->okButton);
  // Asks for a second close while the first is under way; the handler must not run again.
  alert->AutoDismissDialog();
  Settle();
  EXPECT_EQ(Told(), "closing");
  EXPECT_FALSE(alert);
}

}  // namespace
}  // namespace Velmora
