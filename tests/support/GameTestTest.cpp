/*
 * Tests the test support itself: what a finger reaches, how answers are delayed or lost, what the
 * device keeps, and which logged messages fail a test. Steps that ought to fail run inside
 * ComplaintOf, which catches their failure so that its message can be checked. The others play the
 * game in the ordinary way.
 */
#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "engine/motion/Animator.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/world/Log.h"
#include "game/framework/time/ServerTime.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/BaseButton.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using testing::HasSubstr;

struct PlayingTest : GameTest {
  /// What a step that must fail has to say.
  std::string ComplaintOf(const std::function<void()>& step) {
    // The reporter takes failures away from the running test for as long as it lives. Await also
    // throws to leave a step, so that is caught here, and the first failure's message is the
    // answer.
    testing::TestPartResultArray results;
    const testing::ScopedFakeTestPartResultReporter reporter(&results);
    try {
      step();
    } catch (const testing::AssertionException&) {
    }
    return results.size() ? results.GetTestPartResult(0).message() : "none";
  }
};

TEST_F(PlayingTest, TermsAreAcceptedOnceAndTheDeviceKeepsItsAccount) {
  Launch({.hasTermsToAccept = true});
  Find("GDPRDialog");
  Seconds(1);
  Picture("terms");
  Tap("GDPRDialog/OKButton");
  UntilGone("GDPRDialog");
  // The dialog's going doesn't prove that the request went out, so this is awaited before the game
  // is closed.
  Until([&] { return Sent("termsofservice/accept").size() == 1; });
  The<KeyValueStore>().SetText("left", "behind");

  Restart();
  EXPECT_TRUE(Has("HomeView"));
  Seconds(3);
  Picture("first-page");
  EXPECT_FALSE(Has("GDPRDialog"));
  EXPECT_EQ(The<KeyValueStore>().GetText("left"), "behind");
  // The record of requests outlasts the restart, so one request over both runs means that the
  // second run did not register the device again.
  EXPECT_EQ(Sent("users/device").size(), 1);
}

TEST_F(PlayingTest, AFingerReachesOnlyWhatAPlayerCouldTap) {
  Launch({.hasTermsToAccept = true});
  const Ref<BaseButton> button = Find<BaseButton>("GDPRDialog/OKButton");
  Until([&] { return CanTap("OKButton"); });
  Seconds(1);
  // The covered tap below has to wait in vain; this way it gives up after one second instead of
  // 30.
  patienceSeconds = 1;
  {
    const InputLock lock;
    EXPECT_FALSE(CanTap("OKButton"));
  }
  button->SetButtonEnabled(false);
  EXPECT_FALSE(CanTap("OKButton"));
  button->SetButtonEnabled(true);

  // The lid has the button's parent and layer and lies 20 units before it, so that it alone is
  // what stops the finger.
  const Ref<SceneObject> cover = NewObject("Lid", button->Object()->Parent());
  cover->layer = button->Object()->layer;
  cover->SetWorldPosition(button->Object()->WorldPosition() - Vector3(0, 0, 20));
  cover->Add<BoxCollider>()->size = {500, 500, 1};
  EXPECT_THAT(ComplaintOf([&] { Tap("OKButton"); }),
              testing::AllOf(HasSubstr("is covered by"), HasSubstr("/Lid"), HasSubstr("Waiting tasks")));
  Destroy(cover);
  button->Object()->SetWorldX(9000);
  EXPECT_FALSE(CanTap("OKButton"));
  EXPECT_THAT(Sent("termsofservice/accept"), testing::IsEmpty());
}

TEST_F(PlayingTest, AnswersAreLateOrLostOnTheGamesOwnClock) {
  Start();
  const auto fetch = [&](float limitSeconds) {
    std::optional<HttpAnswer> arrived;
    const double sentAt = World::Get().clock.realTime;
    The<HttpClient>().Send({.url = server.Address() + "/terms", .timeLimitSeconds = limitSeconds},
                           [&](HttpAnswer answer) { arrived = std::move(answer); });
    Until([&] { return arrived.has_value(); });
    return fmt::format("{} after {:.0f} s", arrived->status, World::Get().clock.realTime - sentAt);
  };
  // Only the first two fetches are delayed. The first bears 8 seconds under its limit of 10, the
  // second is cut off at 5, and the third is answered normally. Rounding to whole seconds hides
  // the network's own 0.05.
  server.Fail({.path = "terms", .delaySeconds = 8, .times = 2});
  EXPECT_EQ(fetch(10), "200 after 8 s");
  EXPECT_EQ(fetch(5), "0 after 5 s");
  EXPECT_EQ(fetch(5), "200 after 0 s");
  isOffline = true;
  EXPECT_EQ(fetch(5), "0 after 0 s");
}

TEST_F(PlayingTest, GameAndServerAgreeOnTheTimeAfterThePlayerWasAway) {
  Start({.chips = 1234});
  const DateTime before = The<ServerTime>().GetServerTime();
  Leave(600);
  Seconds(5);
  EXPECT_NEAR((The<ServerTime>().GetServerTime() - before).TotalSeconds(), 605, 1.5);
  EXPECT_NEAR((UtcNow() - before).TotalSeconds(), 605, 1.5);
  EXPECT_EQ(server.Chips(), 1234);
}

TEST_F(PlayingTest, AFingerDragsASliderAndKeysFillAField) {
  Start();
  const Ref<SceneObject> field =
      Copy(The<TemplateLibrary>().Template("ui/Textfield"), {.position = Vector3(0, 400, -300)});
  Copy(The<TemplateLibrary>().Template("ui/Slider"), {.position = Vector3(0, -200, -300)});
  Tap(field);
  // The backspace removes the "b", so "Ans" and "a" remain.
  Type("Ansb\ba\n");
  EXPECT_THAT(TextOf(field->name), HasSubstr("Ansa"));

  const Ref<SceneObject> content = Find("Slider/ui");
  const Vector2 from = PointOf(content);
  Drag("Slider/collider", {-150, 0});
  EXPECT_LT(PointOf(content).x, from.x - 20);
}

TEST_F(PlayingTest, OnlyTheErrorsThatATestExpectsPass) {
  Launch();
  ExpectError("known");
  LogError("A known fault");
  LogError("A surprise");
  EXPECT_THAT(ComplaintOf([&] { TearDown(); }), HasSubstr("A surprise"));
  // TearDown runs again after the test's body, and by then the surprise has to be expected as
  // well.
  ExpectError("surprise");
}

TEST_F(PlayingTest, AWarningAboutContentFailsATestAndNoOtherDoes) {
  Start();
  LogWarning("It is getting late");
  Find<Animator>()->Play("Unheard of");
  // The complaint is about the animation, not the late hour: an ordinary warning passes, while one
  // about content counts like an error and is expected like one below.
  EXPECT_THAT(ComplaintOf([&] { TearDown(); }), HasSubstr("has no animation state"));
  ExpectError("Unheard of");
}

}  // namespace
}  // namespace Velmora
