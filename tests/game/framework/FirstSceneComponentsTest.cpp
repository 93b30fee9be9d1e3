/*
 * Launches the terms dialog from a component on a scene object, once by enabling the component and
 * once by sending its object a message with a state. Frames are played after each request, and the
 * story then shows whether the dialog has opened.
 */
#include <gtest/gtest.h>

#include "engine/scene/Message.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/LaunchDialog.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using FirstSceneComponentsTest = ChoreographyTest;

TEST_F(FirstSceneComponentsTest, ADialogIsLaunchedByTheObjectThatAsksForIt) {
  const auto launcher = NewObject("Launcher")->Add<LaunchDialog>();
  launcher->launchOnEnable = true;
  // The launch hangs on the change from disabled to enabled, so the component is switched off
  // first. Without a dialogPath the change launches nothing.
  launcher->SetEnabled(false);
  launcher->SetEnabled(true);
  EXPECT_EQ(Play(), "");
  launcher->dialogPath = TERMS;
  launcher->SetEnabled(false);
  launcher->SetEnabled(true);
  EXPECT_EQ(Play(5), "Welcome!");
}

TEST_F(FirstSceneComponentsTest, AButtonLaunchesADialogInOneOfItsStates) {
  const auto terms = AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", TERMS);
  // States count from 0: state 1 hides the title, while state 2 lies past the end of the list and
  // leaves it visible.
  terms->Get<Dialog>()->DialogStates = {{}, {.InactiveSceneObjects = {terms->Find("Body/Title")}}};
  const auto launcher = NewObject("Launcher")->Add<LaunchDialog>();
  launcher->dialogPath = TERMS;
  for (const int state : {1, 2}) {
    Send(launcher->Object(), "AddDialogToChoreographyQueueInState", state);
    EXPECT_EQ(Play(5), "Welcome!");
    EXPECT_EQ(DialogManager::GetInstance()->ActiveDialog()->titleText->Object()->IsActive(), state != 1);
    Close();
  }
}

}  // namespace
}  // namespace Velmora
