/*
 * Checks how a sequence plays its terms one by one: when the next one starts, what happens to
 * events tied to terms, and what it survives. The terms write to the story of the fixture, where
 * "walk1" is a first step and "walk-" the end, so each expected string is also a timeline.
 */
#include <gmock/gmock.h>

#include "game/choreography/Sequence.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using SequenceTest = ChoreographyTest;

TEST_F(SequenceTest, PlaysItsTermsOneAfterAnotherAlsoThoseThatComeLater) {
  const auto sequence = choreography->AddSequence(actor->coTell("walk", 2));
  sequence->AppendTermViaAction([this] { story("look"); });
  EXPECT_EQ(Play(), "walk1 walk2");
  sequence->AppendTerm(actor->coTell("return", 1));
  EXPECT_EQ(Play(), "walk-") << "An action waits a frame";
  EXPECT_EQ(Play(), "look return1");
  EXPECT_FALSE(sequence->IsSequenceFinished());
  EXPECT_EQ(Play(), "return-");
  EXPECT_TRUE(sequence->IsSequenceFinished());
}

TEST_F(SequenceTest, WaitsInRealTimeWhileTheGameIsPaused) {
  // Stops game time, so that the waits can end by real time alone. They add up to 0.5 seconds:
  // nothing is told after 0.45, and all of it by 0.55.
  world.clock.scale = 0;
  const auto sequence = std::make_shared<Sequence>();
  sequence->AppendWaitTime(0);
  sequence->AppendWaitTime(0.5f);
  sequence->AppendTerm(actor->coTell("then", 1));
  choreography->AddSequence(sequence);
  Seconds(0.45);
  EXPECT_EQ(story.Told(), "");
  Seconds(0.1);
  EXPECT_EQ(story.Told(), "then1 then-");
}

TEST_F(SequenceTest, GoesOnAfterATermThatFailsOrWhoseOwnerHasGone) {
  struct Failing {
    static FrameTask coFail() {
      throw std::runtime_error("no chips left");
      // Is not reached, but makes the function a coroutine, so that the exception arises within
      // the task and not in the call that appends it.
      co_return;
    }
  };
  Owned<Actor> page = MakeOwned<Actor>(story);
  const auto sequence = choreography->AddSequence(actor->coTell("wait", 1));
  sequence->AppendTerm(Failing::coFail());
  sequence->AppendTerm(page->coTell("page", 1));
  sequence->AppendTerm(actor->coTell("end", 1));
  // The owner goes while its term is still queued. "page1" must not be told, and "end" must still
  // have its turn.
  page.reset();
  EXPECT_EQ(Play(3), "wait1 wait- end1 end-");
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("no chips left")));
}

TEST_F(SequenceTest, KeepsEventsOnlyAsLongAsTheirTermAndOnlyOnce) {
  const auto events = std::make_shared<EventTermContainer>([this] { story("on"); }, [this] { story("off"); });
  EXPECT_FALSE(events->UnRegisterEvent()) << "Nothing to end yet";
  const auto sequence = choreography->AddSequence(actor->coTell("a", 1), {.events = events});
  // Both terms share one container. Its "on" and "off" are told around the first, and the second
  // plays without them.
  sequence->AppendTerm(actor->coTell("b", 1), events);
  EXPECT_EQ(Play(5), "on a1 a- off b1 b-");
}

TEST_F(SequenceTest, AsksForATermsAmountWhenItsTurnComes) {
  std::int64_t won = 5;
  const auto sequence = choreography->AddSequence(actor->coTell("deal", 1));
  sequence->AppendTerm([this](std::int64_t chips) { return actor->coTell(std::to_string(chips) + "x", 1); },
                       [&won] { return won; });
  // Changed after the term was appended but before its turn. An amount read too early would give
  // "5x1".
  won = 70;
  EXPECT_EQ(Play(3), "deal1 deal- 70x1 70x-");
}

}  // namespace
}  // namespace Velmora
