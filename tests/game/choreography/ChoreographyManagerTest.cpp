/*
 * Drives the choreography queue frame by frame and reads back what its sequences told, in order.
 * Sequences are added with a priority, a tag or a tie to the page, and the manager plays one at a
 * time while a suppression level holds back those at or below it. Most tests use coTell, which
 * tells its name with a number each frame and a dash when it ends, so a single string shows order,
 * timing and interruption. Reading the story also empties it, so each check sees only what is new.
 */
#include <gmock/gmock.h>

#include "game/choreography/ChoreographyManager.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(ChoreographyTest, PlaysOneAtATimeTheHighestPriorityFirstAndEqualsInTheirOrder) {
  // Nothing plays yet, so this one begins at once and keeps its turn although higher priorities
  // follow. Priority only orders those that wait: must, then luck, then the two equal ones as they
  // were added.
  choreography->AddSequence(actor->coTell("first", 1));
  choreography->AddSequence(actor->coTell("low", 1), {.priority = PriorityConfig::LOWEST});
  choreography->AddSequence(actor->coTell("luck", 1), {.priority = PriorityConfig::LADY_LUCK_DIALOG});
  choreography->AddSequence(actor->coTell("late", 1), {.priority = PriorityConfig::LOWEST});
  choreography->AddSequence(actor->coTell("must", 1), {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  EXPECT_EQ(story.Told(), "first1") << "The first begins inside the call";
  EXPECT_EQ(Play(), "first- must1");
  EXPECT_EQ(Play(10), "must- luck1 luck- low1 low- late1 late-");
}

TEST_F(ChoreographyTest, HoldsBackWhatIsNotAboveTheLevel) {
  using Steps = std::function<void(SingleSequencer&)>;
  const struct {
    const char* what;
    Steps steps;
    // The highest priority that still may not play; -1 means that nothing is held back.
    int highestHeldBack;
  } cases[] = {
      {"a new one", [](auto&) {}, -1},
      {"a hand in play", [](auto& s) { s.SuppressChoreographyByPriority(8000); }, 8000},
      {"the level only rises",
       [](auto& s) {
         s.SuppressChoreographyByPriority(8000);
         s.SuppressChoreographyByPriority(5);
       },
       8000},
      {"no higher than all, so that a release finds it",
       [](auto& s) {
         // The level ends at 10001. Had 20000 been kept, the release would have brought it down to
         // 10000, by the rule of the next row.
         s.SuppressChoreographyByPriority(20000);
         s.ReleaseChoreographyByPriority(10001);
       },
       10001},
      {"a release down to a level frees that level",
       [](auto& s) {
         s.SuppressChoreographyByPriority();
         s.ReleaseChoreographyByPriority(600);
       },
       599},
      {"a release never holds back more",
       [](auto& s) {
         s.SuppressChoreographyByPriority(600);
         s.ReleaseChoreographyByPriority(8000);
       },
       600},
      {"all released",
       [](auto& s) {
         s.SuppressChoreographyByPriority();
         s.ReleaseChoreographyByPriority();
       },
       -1},
  };
  for (const auto& [what, steps, highestHeldBack] : cases) {
    // Tries both sides of the border: with a level of 600, priority 600 must wait and 601 must
    // play.
    for (const int priority : {highestHeldBack, highestHeldBack + 1}) {
      const Ref<SingleSequencer> sequencer = NewObject(what)->Add<SingleSequencer>();
      steps(*sequencer.operator->());
      // An empty sequence is finished as soon as it is played, so being finished directly after
      // the add means that it was let through.
      const auto sequence = std::make_shared<Sequence>();
      sequencer->AddSequence(sequence, priority);
      EXPECT_EQ(sequence->IsSequenceFinished(), priority > highestHeldBack) << what << ", " << priority;
    }
  }
}

TEST_F(ChoreographyTest, WaitsForTheFirstReleaseAndThenPlaysWhatWasHeldBack) {
  // The fixture's manager has to go first, so that GetInstance makes a new one, which starts with
  // everything held back.
  Destroy(choreography->Object());
  choreography = ChoreographyManager::GetInstance();
  choreography->AddDialogSequence("main", TERMS, nullptr, {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  choreography->AddDialogSequence({.title = "Coupon"});
  EXPECT_TRUE(choreography->IsChoreographySuppressed());
  EXPECT_EQ(Play(100), "");
  choreography->ReleaseChoreographyByPriority();
  EXPECT_EQ(Play(5), "Welcome!");
  EXPECT_FALSE(choreography->IsChoreographySuppressed());
}

TEST_F(ChoreographyTest, ADialogKeepsItsTurnUntilItHasGoneItself) {
  choreography->AddDialogSequence("main", TERMS, [this](const Ref<Dialog>&) { story("ready"); });
  choreography->AddDialogSequence({.title = "Sorry"});
  choreography->AddSequence(actor->coTell("next", 1));
  // A second root object that comes and goes must not be taken for the dialog; its destruction
  // ends no turn.
  NewObject("Other");
  EXPECT_EQ(Play(10), "ready Welcome!");
  Destroy(The<Scene>().Root("Other"));
  EXPECT_EQ(Play(10), "");
  Close();
  EXPECT_EQ(Play(), "") << "It is there until the frame ends";
  EXPECT_EQ(Play(10), "Sorry");
  Close();
  EXPECT_EQ(Play(10), "next1 next-");
}

TEST_F(ChoreographyTest, ADialogThatCantBeHadIsLoggedAndTheNextPlays) {
  choreography->AddDialogSequence("main", "Missing", [this](const Ref<Dialog>&) { story("ready"); });
  choreography->AddSequence(actor->coTell("next", 1));
  // "ready" is absent here, since the callback is not called for a dialog that did not open, and
  // the queue moves on by itself.
  EXPECT_EQ(Play(5), "next1 next-");
  EXPECT_THAT(log, testing::Contains(HasSubstr("The dialog Missing of the bundle main did not open")));
}

TEST_F(ChoreographyTest, APageChangeDropsAndStopsWhatBelongsToThePage) {
  // The first action runs when the sequence starts and the second when it ends, also when a page
  // change cuts it short, as "tour- off" shows below.
  const auto events = std::make_shared<EventTermContainer>([this] { story("on"); }, [this] { story("off"); });
  choreography->AddSequence(actor->coTell("tour", 100), {.events = events});
  choreography->AddSequence(actor->coTell("hint", 1));
  // Only this one outlives a page change; "hint" is dropped while still waiting.
  choreography->AddSequence(actor->coTell("gift", 3), {.viewIndependent = true});
  EXPECT_EQ(Play(), "on tour1 tour2");
  EventManager::OnTransitionToStrip();
  EXPECT_EQ(story.Told(), "tour- off");
  EXPECT_EQ(Play(10), "") << "What stays waits for the next addition or release";
  // The addition sets the queue going again, and "gift" was there first, so it begins inside this
  // call while "new" waits and is lost at the next page change.
  choreography->AddSequence(actor->coTell("new", 1));
  EXPECT_EQ(story.Told(), "gift1");
  EventManager::OnTransitionToGame("SingleDeck", {}, ViewTransitionType::GAME, false);
  EXPECT_EQ(Play(10), "gift2 gift3 gift-") << "It goes on; the new one is dropped";
}

TEST_F(ChoreographyTest, ASequenceMayLeaveThePageItself) {
  const auto leaving = choreography->AddSequenceViaAction([this] {
    // The page change stops the very sequence that is running this action. The queue is free from
    // then on, so "menu1" is told inside the add below, before "left". The action still runs to
    // its end, but the term appended afterwards is not played.
    EventManager::OnTransitionToMenu("Games", false);
    choreography->AddSequence(actor->coTell("menu", 2));
    story("left");
  });
  leaving->AppendTerm(actor->coTell("never", 1));
  EXPECT_EQ(Play(10), "menu1 left menu2 menu-");
  EXPECT_FALSE(choreography->IsTherePendingChoreography());
}

TEST_F(ChoreographyTest, HoldsEverythingBackAroundATaskHoweverItEnds) {
  struct Failing {
    static FrameTask coFail() {
      co_await NextFrame();
      throw std::runtime_error("broken");
    }
  };
  // The task ends in four ways: as a plain coroutine, as a task already started, by an exception
  // after one frame, and by a page change while it would still have many frames to go.
  const std::function<void()> endings[] = {
      [this] { choreography->SuppressAllUntilCoroutineFinishes(actor->coTell("task", 1)); },
      [this] { choreography->SuppressAllUntilCoroutineFinishes(actor->StartTask(actor->coTell("task", 1))); },
      [this] { choreography->SuppressAllUntilCoroutineFinishes(Failing::coFail()); },
      [this] {
        choreography->AddSequence(actor->coTell("tour", 100), {.priority = PriorityConfig::LEVEL_UP_DIALOG});
        choreography->SuppressAllUntilCoroutineFinishes(actor->coTell("task", 100));
        EventManager::OnTransitionToHome();
      },
  };
  for (const auto& begin : endings) {
    // A level of 8000 stands before the task, and it must stand again afterwards. That is why 8000
    // is still held back below while 8001 plays at once.
    choreography->SuppressChoreographyByPriority(8000);
    begin();
    Frames(3);
    const auto low = choreography->AddSequence(std::make_shared<Sequence>(), 8000);
    const auto high = choreography->AddSequence(std::make_shared<Sequence>(), 8001);
    EXPECT_FALSE(low->IsSequenceFinished());
    EXPECT_TRUE(high->IsSequenceFinished());
    // Clears the level and lets the waiting sequence play, so that the next round starts without
    // leftovers.
    choreography->ReleaseChoreographyByPriority();
  }

  // With true, the end of the task releases everything instead of restoring a level, and until
  // then even the highest priority has to wait.
  choreography->SuppressAllUntilCoroutineFinishes(actor->coTell("task", 2), true);
  const auto held = choreography->AddSequence(std::make_shared<Sequence>(), PriorityConfig::HIGHEST);
  Frames();
  EXPECT_FALSE(held->IsSequenceFinished());
  Frames(2);
  EXPECT_TRUE(held->IsSequenceFinished()) << "All is released when the task is done";
}

TEST_F(ChoreographyTest, TellsWhenNothingPlaysOrIsFreeToPlay) {
  choreography->SuppressChoreographyByPriority(8000);
  choreography->AddSequence(actor->coTell("level", 30), {.priority = PriorityConfig::LEVEL_UP_DIALOG});
  choreography->AddSequence(actor->coTell("rate", 30), {.priority = 8001});
  choreography->AddSequence(actor->coTell("coupon", 30));
  const TaskHandle drained = choreography->WaitForPendingChoreography();
  // The two sequences above the level take 30 frames each, 60 together, so one frame before that
  // the wait must still be running. The coupon does not prolong it, because it cannot play at this
  // level.
  Frames(59);
  EXPECT_TRUE(drained.IsRunning());
  EXPECT_TRUE(choreography->IsTherePendingChoreography());
  Frames(5);
  EXPECT_TRUE(drained.HasFinished());
  EXPECT_FALSE(choreography->IsTherePendingChoreography(false)) << "The coupon is held back";
}

TEST_F(ChoreographyTest, FindsAndRemovesByTagAndPriority) {
  // Begins at once and so is no longer waiting when the others come.
  const auto playing = choreography->AddSequence(actor->coTell("tour", 100), {.tag = "tour"});
  const auto older = choreography->AddSequence(actor->coTell("a", 1), {.priority = 1, .tag = "tour"});
  const auto newer = choreography->AddSequence(actor->coTell("b", 1), {.priority = 1, .tag = "tour"});
  const auto high = choreography->AddSequence(actor->coTell("c", 1), {.priority = 3, .tag = "tour"});
  const auto other = choreography->AddSequence(actor->coTell("d", 1), {.priority = 1});
  // The playing sequence comes first, then the waiting ones from high to low. Among equals the
  // later addition is listed first, although the earlier one would play first.
  EXPECT_THAT(choreography->GetSequencesByTag("tour"), ElementsAre(playing, high, newer, older));
  EXPECT_TRUE(choreography->RemoveSequence(other));
  EXPECT_FALSE(choreography->RemoveSequence(other));
  // Takes the two tagged sequences of priority 1; the untagged one is already gone.
  EXPECT_EQ(choreography->RemoveSequencesByPriority(1), 2);
  // Counts only the waiting sequence of priority 3. The one that is playing has the same tag but
  // is left alone.
  EXPECT_EQ(choreography->RemoveSequencesByTag("tour"), 1);
  EXPECT_THAT(choreography->GetSequencesByTag("tour"), ElementsAre(playing));
}

TEST_F(ChoreographyTest, QueuesWhatRespondsToATriggerLocation) {
  choreography->AddTriggerLocationEventResponder({"PostHand", "LowFundsDialog"}, [this] { story("offer"); });
  // This responder is bound to the actor and falls silent once the actor is gone, while the
  // unbound one above goes on answering.
  choreography->AddTriggerLocationEventResponder({"LowFundsDialog"}, {*actor, [this] { story("gift"); }});
  // Locations are matched letter by letter, so this spelling queues nothing.
  choreography->HandleTriggerLocation("lowfundsdialog");
  EXPECT_EQ(Play(5), "");
  choreography->HandleTriggerLocation("LowFundsDialog");
  EXPECT_EQ(Play(5), "offer gift");
  actor.reset();
  choreography->HandleTriggerLocation("LowFundsDialog");
  EXPECT_EQ(Play(5), "offer");
}

}  // namespace
}  // namespace Velmora
