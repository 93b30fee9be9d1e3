#include <gtest/gtest.h>

#include "game/choreography/LaunchDialog.h"
#include "game/startup/MetaControllers.h"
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

TEST_F(FirstSceneComponentsTest, MetaControllersComeIntoBeingWithTheFirstFrame) {
  The<MetaControllerMakers>().makeProgressive = [](const Ref<SceneObject>& parent) {
    return Ref<BlackjackProgressiveController>(nullptr, NewObject("Jackpots", parent)->life);
  };
  const auto controllers = MetaControllers::GetInstance();
  EXPECT_FALSE(controllers->BlackjackProgressiveController());
  Frames();
  EXPECT_TRUE(controllers->BlackjackProgressiveController());
  EXPECT_FALSE(controllers->JourneyController());
  EXPECT_TRUE(controllers->Object()->Find("Jackpots"));
}

}  // namespace
}  // namespace Velmora
