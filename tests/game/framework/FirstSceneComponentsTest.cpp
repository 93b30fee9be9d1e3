#include <gtest/gtest.h>

#include "game/choreography/LaunchDialog.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using FirstSceneComponentsTest = ChoreographyTest;

TEST_F(FirstSceneComponentsTest, ADialogIsLaunchedByTheObjectThatAsksForIt) {
  const auto launcher = NewObject("Launcher")->Add<LaunchDialog>();
  launcher->launchOnEnable = true;
  launcher->SetEnabled(false);
  launcher->SetEnabled(true);
  EXPECT_EQ(Play(), "");
  launcher->dialogPath = TERMS;
  launcher->SetEnabled(false);
  launcher->SetEnabled(true);
  EXPECT_EQ(Play(5), "Welcome!");
}

}  // namespace
}  // namespace Velmora
