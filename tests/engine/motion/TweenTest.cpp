/*
 * Checks tweens, which carry a property of an object or component to a target over time, alone, in
 * chains, side by side and awaited by tasks. The fixture has a card below a table and a counter
 * that Then callbacks raise, so a test sees both where a value went and whether the end was
 * reported. Frames come from Play, or from the world directly where their lengths matter. Much of
 * it is about endings: a tween can arrive, be stopped, be replaced or lose its target, and the
 * callback runs when it arrives.
 */
#include <gtest/gtest.h>

#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

struct Lamp : Component {
  float brightness = 0;
  Color color{1, 0, 0, 1};
  int writes = 0;
  float Angle() const { return angle; }
  void SetAngle(float newAngle) { angle = newAngle, ++writes; }
  float angle = 10;
};

struct TweenTest : testing::Test {
  World world;
  Scene& scene = The<Scene>();
  Ref<SceneObject> parent = NewObject("Table"), card = NewObject("Card", parent);
  int calls = 0;
  std::function<void()> call = [this] { ++calls; };

  // The margin of half a step keeps the number of frames right for other steps too: Play(0.3f)
  // runs three frames of 0.1.
  void Play(float seconds, float step = 0.1f) {
    for (float played = 0; played < seconds - step / 2; played += step) world.Frame(step);
  }
};

TEST_F(TweenTest, EndsExactlyOnItsTargetWhenItsTimeHasPassed) {
  const Tween tween = MoveTo(card, {0.1f, 0.7f, -3}, 0.3f, Ease::BackOut).Then(call);
  Play(0.2f);
  EXPECT_GT(card->LocalPosition().x, 0.1f);  // it swings over
  EXPECT_TRUE(tween.IsRunning() && calls == 0);
  Play(0.1f);
  // The comparison is exact on purpose: the last step has to set the target itself and not a sum
  // with rounding left in it.
  EXPECT_EQ(card->LocalPosition(), Vector3(0.1f, 0.7f, -3));
  EXPECT_TRUE(tween.IsComplete() && calls == 1);
}

TEST_F(TweenTest, MovesEachPropertyToWhereItBelongs) {
  // With the table at 100 and a scale of 2, places in the world differ from local ones, so mixing
  // them up would show.
  parent->SetLocalPosition({100, 0});
  parent->SetLocalScale(2);
  card->SetLocalPosition({1, 1});
  card->SetLocalAngles({0, 0, 90});
  const Ref<Lamp> lamp = card->Add<Lamp>();
  struct Case {
    const char* what;
    std::function<void()> start;
    std::function<Vector3()> read;
    Vector3 halfway, end;
  };
  const auto position = [this] { return card->LocalPosition(); };
  // The name hides the fixture's world inside this test; Play still steps the fixture's own.
  const auto world = [this] { return card->WorldPosition(); };
  const auto scale = [this] { return card->LocalScale(); };
  const auto angles = [this] { return card->LocalAngles(); };
  // Packs three values of the lamp into one vector, so a case also shows that the other two stay
  // as they were.
  const auto lit = [lamp] { return Vector3(lamp->brightness, lamp->color.g, lamp->angle); };
  const Ease even = Ease::Linear;
  // The cases run in this order and go on from where the one before ended. The move in the world,
  // for example, starts from the local (6, 10), which is (100 + 2 * 6, 2 * 10) = (112, 20), and is
  // half way at (56, 10). Turns go by the numbers and not the shorter way round: from 90 to -180
  // the middle is -45. Along the path the middle point pulls the curve without being touched, so
  // its height of 20 gives 10.
  const Case cases[] = {
      {"move", [&] { MoveTo(card, {3, 5}, 1, even); }, position, {2, 3}, {3, 5}},
      {"move by", [&] { MoveBy(card, {3, 5}, 1, even); }, position, {4.5f, 7.5f}, {6, 10}},
      {"move in the world", [&] { MoveWorldTo(card, {0, 0}, 1, even); }, world, {56, 10}, {0, 0}},
      {"move by in the world", [&] { MoveWorldBy(card, {0, 8}, 1, even); }, world, {0, 4}, {0, 8}},
      {"scale", [&] { ScaleTo(card, 3, 1, even); }, scale, {2, 2, 2}, {3, 3, 3}},
      {"scale by", [&] { ScaleBy(card, {1, -1}, 1, even); }, scale, {3.5f, 2.5f, 3}, {4, 2, 3}},
      {"turn", [&] { TurnTo(card, {0, 0, -180}, 1, even); }, angles, {0, 0, -45}, {0, 0, -180}},
      {"turn by a full turn and a half",
       [&] { TurnBy(card, {0, 0, 540}, 1, even); },
       angles,
       {0, 0, 90},
       {0, 0, 360}},
      {"a little turn",
       [&] {
         // Starting just below zero shows that -8 isn't taken for 352, from where the middle would
         // be 181.
         card->SetLocalAngles({0, 0, -8});
         TurnTo(card, {0, 0, 10}, 1, even);
       },
       angles,
       {0, 0, 1},
       {0, 0, 10}},
      {"a little turn in the world",
       [&] {
         card->SetWorldAngles({0, 0, -8});
         TurnWorldTo(card, {0, 0, 10}, 1, even);
       },
       angles,
       {0, 0, 1},
       {0, 0, 10}},
      {"a field", [&] { TweenTo(lamp, &Lamp::brightness, 4, 1, even); }, lit, {2, 0, 10}, {4, 0, 10}},
      {"a part of a field",
       [&] { TweenTo(lamp, [](Lamp& l) -> float& { return l.color.g; }, 1, 1, even); },
       lit,
       {4, 0.5f, 10},
       {4, 1, 10}},
      {"through functions",
       [&] { TweenTo(lamp, &Lamp::Angle, &Lamp::SetAngle, 370, 1, even); },
       lit,
       {4, 1, 190},
       {4, 1, 370}},
      {"along a path",
       [&] { MoveAlong(card, {{0, 0}, {10, 20}, {20, 0}}, 1, even); },
       position,
       {10, 10},
       {20, 0}},
  };
  for (const Case& one : cases) {
    one.start();
    Play(0.5f);
    EXPECT_NEAR((one.read() - one.halfway).Length(), 0, 0.01f)
        << one.what << ": " << one.read().x << " " << one.read().y << " " << one.read().z;
    Play(0.5f);
    EXPECT_NEAR((one.read() - one.end).Length(), 0, 1e-3f)
        << one.what << ": " << one.read().x << " " << one.read().y << " " << one.read().z;
  }
}

TEST_F(TweenTest, TheLaterOfOnePropertyReplacesTheEarlier) {
  const Tween first = MoveTo(card, {100, 0}, 1, Ease::Linear).Then(call);
  const Tween second = MoveBy(card, {0, 10}, 0.5f);  // made in the same frame: starts where the card stood
  const Tween scale = ScaleTo(card, 2, 0.5f);
  Play(0.1f);
  // A replaced tween is neither running nor complete, and its callback isn't called. The scale is
  // another property and runs on.
  EXPECT_FALSE(first.IsRunning() || first.IsComplete());
  EXPECT_TRUE(second.IsRunning() && scale.IsRunning());
  Play(1);
  EXPECT_EQ(card->LocalPosition(), Vector3(0, 10));
  EXPECT_EQ(calls, 0);
  // A chain under way loses its later steps too, and a world position is a position.
  InSequence({MoveTo(card, {1, 0}, 0.2f), MoveTo(card, {2, 0}, 0.2f), ScaleTo(card, 5, 0.2f)});
  Play(0.1f);
  MoveWorldTo(card, {7, 7}, 0.2f);
  Play(1);
  // The table stands unscaled at the origin here, so the place in the world and the local one are
  // the same.
  EXPECT_EQ(card->LocalPosition(), Vector3(7, 7));
  // The chain lost its moves but not its last step, which scales and still plays.
  EXPECT_EQ(card->LocalScale(), Vector3(5, 5, 5));
}

TEST_F(TweenTest, StandsStillWithTheGameUnlessItRunsOnRealTime) {
  world.clock.scale = 0;
  const Tween game = MoveTo(card, {5, 0}, 0.2f), real = ScaleTo(card, 2, 0.2f).OnRealTime();
  Play(0.5f);
  EXPECT_TRUE(game.IsRunning() && real.IsComplete());
  EXPECT_EQ(card->LocalPosition(), Vector3());
}

TEST_F(TweenTest, CanBeSteppedByHand) {
  // Pause holds the tween back from the frames, while Advance still moves it: 0.1 of 0.4 seconds
  // is a quarter of 10.
  const Tween tween = MoveTo(card, {10, 0}, 0.4f, Ease::Linear).Then(call).Pause();
  Play(1);
  EXPECT_EQ(card->LocalPosition(), Vector3());
  tween.Advance(0.1f);
  EXPECT_FLOAT_EQ(card->LocalPosition().x, 2.5f);
  EXPECT_FLOAT_EQ(tween.Elapsed(), 0.1f);
  EXPECT_FLOAT_EQ(tween.Duration(), 0.4f);
  tween.Complete();
  EXPECT_EQ(card->LocalPosition(), Vector3(10, 0));
  EXPECT_TRUE(tween.IsComplete() && calls == 1);
  // A tween that is over stays over, so its callback doesn't run a second time.
  tween.Advance(1);
  EXPECT_EQ(calls, 1);

  const Tween stopped = MoveTo(card, {0, 0}, 0.4f, Ease::Linear).Then(call);
  Play(0.2f);
  stopped.Stop();
  Play(1);
  // Stop leaves the card where it is, half way from 10 to 0, and without a callback.
  EXPECT_FLOAT_EQ(card->LocalPosition().x, 5);
  EXPECT_EQ(calls, 1);
}

TEST_F(TweenTest, ChainsPlayOneStepAfterAnother) {
  // Steps end between frames, and the next goes on from there.
  const Tween chain =
      InSequence({MoveTo(card, {0, 10}, 0.3f, Ease::Linear).Then(call),
                  MoveTo(card, {0, -20}, 0.1f, Ease::Linear), MoveBy(card, {0, 20}, 0.1f, Ease::Linear)})
          .After(0.5f)
          .Then(call);
  // The delay of 0.5 counts as part of the duration: 0.5 + 0.3 + 0.1 + 0.1.
  EXPECT_FLOAT_EQ(chain.Duration(), 1);
  const struct {
    float time, y;
    int calls;
  } cases[] = {{0.5f, 0, 0}, {0.65f, 5, 0}, {0.85f, -5, 1}, {0.95f, -10, 1}, {1, 0, 2}};
  float now = 0;
  for (const auto& [time, y, callsSoFar] : cases) {
    world.Frame(time - now);
    now = time;
    EXPECT_NEAR(card->LocalPosition().y, y, 1e-3f) << time;
    EXPECT_EQ(calls, callsSoFar) << time;
  }
  EXPECT_TRUE(chain.IsComplete());
}

struct Dealer : Component {
  std::string diary;
  FrameTask coDeal(Ref<SceneObject> card) {
    const bool came = co_await MoveTo(card, {10, 0}, 0.3f);
    // The await gives false when the target is gone; came is tested first, so that a destroyed
    // card isn't touched.
    diary += came && card->LocalPosition().x == 10 ? "there " : "lost ";
  }
  FrameTask coWaitAsLong(Ref<SceneObject> card, float seconds) {
    const Tween tween = MoveTo(card, {10, 0}, seconds);
    // The tween and the wait start in the same frame with the same length, so the diary tells
    // whether the tween was done by the time the wait ended.
    co_await GameSeconds(seconds);
    diary += tween.IsComplete() ? "finished " : "late ";
  }
};

TEST_F(TweenTest, CanBeAwaited) {
  const Ref<Dealer> dealer = parent->Add<Dealer>();
  dealer->StartTask(dealer->coDeal(card));
  Play(0.2f);
  EXPECT_EQ(dealer->diary, "");
  Play(0.1f);
  EXPECT_EQ(dealer->diary, "there ");
  // The card already stands at 10, so this round is about the await alone: it has to end when the
  // card is destroyed and not hang.
  dealer->StartTask(dealer->coDeal(card));
  Play(0.1f);
  Destroy(card);
  Play(0.1f);
  EXPECT_EQ(dealer->diary, "there lost ");
}

TEST_F(TweenTest, AWaitAsLongAsATweenFindsItFinished) {
  const Ref<Dealer> dealer = parent->Add<Dealer>();
  std::string wanted;
  for (const float seconds : {0.1f, 0.2f, 0.25f, 0.3f, 0.4f, 0.7f, 1.0f}) {
    // The steps include lengths that don't fit the time, such as 0.25 in frames of 0.02, and sums
    // that rounding could push to either side of the end.
    for (const float step : {1 / 60.0f, 0.01f, 0.02f}) {
      dealer->StartTask(dealer->coWaitAsLong(card, seconds));
      Play(seconds + 0.1f, step);
      wanted += "finished ";
    }
  }
  EXPECT_EQ(dealer->diary, wanted);
}

TEST_F(TweenTest, EndsQuietlyWithItsTarget) {
  const Ref<Lamp> lamp = card->Add<Lamp>();
  const Tween both = Together({MoveTo(card, {5, 0}, 0.2f), ScaleTo(parent, 2, 0.4f)}).Then(call);
  const Tween light = TweenTo(lamp, &Lamp::brightness, 1, 1).Then(call), byHand = ScaleTo(card, 0, 1).Pause();
  Play(0.1f);
  Destroy(card);
  // Losing the target ends a tween at once, without waiting for a frame, and also when it is
  // paused.
  EXPECT_FALSE(light.IsRunning() || byHand.IsRunning());
  byHand.Advance(0.5f);
  Play(0.1f);
  EXPECT_EQ(calls, 0);
  // The card's half is gone, but the table's half runs on and its end completes the whole.
  EXPECT_TRUE(both.IsRunning());
  Play(1);
  EXPECT_EQ(calls, 1);  // the parent got there
  // An empty target gives a tween that isn't running, and it can still be chained like another.
  EXPECT_FALSE(MoveTo({}, {1, 1}, 1).Then(call).OnRealTime().IsRunning());
}

TEST_F(TweenTest, WhatItSetsOffMayChangeTheScene) {
  const LoggedLines log;
  // Destroying the table takes the card with it while the tweens of this frame are ending, so the
  // card's scale doesn't report. The one call comes from the tween started in here.
  MoveTo(card, {1, 0}, 0.1f).Then([this] {
    Destroy(parent);
    ScaleTo(NewObject("Next"), 3, 0.1f).Then(call);
  });
  ScaleTo(card, 2, 0.1f).Then(call);
  // What a callback throws is logged and doesn't keep the other tweens from going on.
  MoveTo(NewObject("Other"), {1, 0}, 0.1f).Then([] { throw std::runtime_error("expected in this test"); });
  Play(0.3f);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(log.size(), 1u);
}

}  // namespace
}  // namespace Velmora
