/*
 * Lets components do random things to each other from inside their own callbacks, and checks that
 * the scene survives it in order. Each Imp calls Act whenever the engine calls it; Act picks one
 * of the DEEDS, which may destroy, move, copy or stop anything, and so lead to further calls of
 * Act. What they share lies in the World's Toys. Aftermath runs this from a seed, so that a
 * failure can be repeated, and then calms the imps. The test checks the state of those left,
 * empties the scene and expects that no imp, coroutine or task remains.
 */
#include <gmock/gmock.h>

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/Tasks.h"
#include "engine/value/Random.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::AnyOf;
using testing::HasSubstr;

class Imp;

/// What the imps of a World play with.
struct Toys {
  Random random{1};
  std::vector<Ref<Imp>> imps;
  std::vector<TaskHandle> tasks;
  std::vector<Tween> tweens;
  Event<> bell;
  Callback<> callback;
  std::string heard;
  Answer<> answer;
  // Shared by all animators; Aftermath fills it in before the first imp exists.
  std::shared_ptr<AnimationMachine> machine = std::make_shared<AnimationMachine>();
  /// Deeds inside deeds.
  int depth = 0;
  // Once set, Act returns at once, so the engine can settle what is still under way.
  bool isCalm = false;
  /// Calls of their task that haven't ended.
  int playing = 0;

  template <class T>
  T Any(const std::vector<T>& all) {
    // An empty list gives an empty handle, so stopping or awaiting one of those is tried as well.
    return all.empty() ? T() : all[std::size_t(random.Whole(int(all.size())))];
  }
  Ref<Imp> AnyImp() {
    // The list keeps imps that were destroyed, and their references have turned false by now.
    std::erase_if(imps, [](const auto& imp) { return !imp; });
    return Any(imps);
  }
};

/// Does anything whatever, whenever it is called: also to those who are in the middle of something.
class Imp : public Component {
 public:
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    // Lets the animation "Rings" call Act by its name.
    table.Operations<&Imp::Act>();
  }
  Imp() { ++alive; }
  ~Imp() override { --alive; }
  // Counts across all Worlds, so it has to be back at 0 before the next seed begins.
  static inline int alive = 0;
  int updates = 0;
  TaskHandle own;

  // Enters itself in the list first, so that even its first deed can fall on itself.
  void Awake() override { The<Toys>().imps.push_back(this), Act(); }
  void OnEnable() override { Act(); }
  void Start() override { Act(); }
  void Update() override { ++updates, Act(); }
  void LateUpdate() override { Act(); }
  void OnDisable() override { Act(); }
  void OnDestroy() override { Act(); }
  void OnChildrenChanged() override { Act(); }

  // There is no value behind it: the tween needs something to read and set, and each setting is
  // one more call of Act.
  float Mood() const { return 0; }
  void SetMood(float) { Act(); }

  void Act();
  FrameTask coPlay(int rounds);
};

// Keeps the imps from multiplying without end. It is asked before the deed, so a copy that brings
// several at once may go past it.
constexpr std::size_t MOST_IMPS = 30;
using Deed = void (*)(Toys&, Imp& self, Ref<Imp> other);
// Act makes sure that the other imp and its object are there when a deed begins, but a deed can
// end either of them.
const Deed DEEDS[] = {
    // Objects
    [](Toys& toys, Imp&, Ref<Imp> other) { other->Object()->SetActive(toys.random.Chance(0.7f)); },
    [](Toys& toys, Imp&, Ref<Imp> other) { other->SetEnabled(toys.random.Chance(0.7f)); },
    [](Toys&, Imp&, Ref<Imp> other) { Destroy(other->Object()); },
    [](Toys&, Imp&, Ref<Imp> other) { Destroy(other); },
    [](Toys&, Imp& self, Ref<Imp> other) {
      // An object can't go below itself or its own descendants, so the deed is dropped if self
      // stands anywhere above the other.
      for (Ref<SceneObject> above = other->Object(); above; above = above->Parent())
        if (above == self.Object()) return;
      self.Object()->SetParent(other->Object());
    },
    [](Toys&, Imp& self, Ref<Imp>) { self.Object()->SetParent({}); },
    [](Toys& toys, Imp& self, Ref<Imp> other) {
      if (toys.imps.size() < MOST_IMPS) Copy(other, {.parent = self.Object()});
    },
    [](Toys& toys, Imp&, Ref<Imp> other) {
      if (toys.imps.size() < MOST_IMPS) NewObject("Imp", other->Object())->Add<Imp>();
    },
    [](Toys& toys, Imp&, Ref<Imp> other) {
      // Changes the whole scene, so it happens only one time in twenty when drawn.
      if (toys.random.Chance(0.05f)) The<Scene>().Load(other->Object());
    },
    // Tasks
    [](Toys& toys, Imp& self, Ref<Imp> other) { toys.tasks.push_back(self.StartTask(other->coPlay(3))); },
    [](Toys&, Imp& self, Ref<Imp> other) { self.ReplaceTask(other->own, self.coPlay(3)); },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.Any(toys.tasks).Stop(); },
    [](Toys&, Imp&, Ref<Imp> other) { other->StopAllTasks(); },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.answer.Callback()(); },
    // Events
    [](Toys& toys, Imp&, Ref<Imp> other) { toys.bell.Subscribe(*other.operator->(), &Imp::Act); },
    [](Toys& toys, Imp&, Ref<Imp> other) { toys.bell.Unsubscribe(*other.operator->(), &Imp::Act); },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.bell.Raise(); },
    [](Toys& toys, Imp&, Ref<Imp> other) {
      // Act may replace this very callback while it runs. The text is read only afterwards, and is
      // too long for a string's inner buffer in the usual libraries, so a callback freed too early
      // would show.
      toys.callback = {*other.operator->(),
                       [&toys, other, text = std::string(40, 'x')] { other->Act(), toys.heard = text; }};
    },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.callback(); },
    // Tweens
    [](Toys& toys, Imp&, Ref<Imp> other) {
      // The other may be gone by the time that the tween ends.
      toys.tweens.push_back(MoveTo(other->Object(), {1, 0, 0}, 0.03f).Then([other] {
        if (other) other->Act();
      }));
    },
    [](Toys& toys, Imp&, Ref<Imp> other) {
      // The first part may be a tween that is already running, has ended, or is empty.
      toys.tweens.push_back(
          InSequence({toys.Any(toys.tweens), TweenTo(other, &Imp::Mood, &Imp::SetMood, 1, 0.03f)}));
    },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.Any(toys.tweens).Stop(); },
    [](Toys& toys, Imp&, Ref<Imp>) { toys.Any(toys.tweens).Complete(); },
    // Animators
    [](Toys& toys, Imp&, Ref<Imp> other) {
      const Ref<Animator> animator = other->Object()->GetOrAdd<Animator>();
      animator->machine = toys.machine;
      animator->Play(toys.random.Chance(0.5f) ? "Blinks" : "Rings");
    },
};

void Imp::Act() {
  Toys& toys = The<Toys>();
  constexpr int DEEPEST = 6;
  // The limit on depth ends chains of deeds that call each other, and the chance of 0.3 lets many
  // end sooner.
  if (toys.isCalm || toys.depth == DEEPEST || toys.random.Chance(0.3f)) return;
  ++toys.depth;
  const Ref<Imp> other = toys.random.Chance(0.4f) ? this : toys.AnyImp();
  if (other && other->Object()) DEEDS[toys.random.Whole(int(std::size(DEEDS)))](toys, *this, other);
  // The deed may have destroyed this imp, so from here on only the toys are touched, through the
  // local reference.
  --toys.depth;
}

FrameTask Imp::coPlay(int rounds) {
  // Lives in the coroutine's frame, so its destructor runs when the task ends and also when it is
  // dropped halfway. It even acts then, in the midst of the stopping.
  struct Call {
    Imp& imp;
    Toys& toys = The<Toys>();
    explicit Call(Imp& imp) : imp(imp) { ++toys.playing; }
    ~Call() { --toys.playing, imp.Act(); }
  } const call{*this};
  for (int i = 0; i < rounds; ++i) {
    Act();
    const Ref<Imp> other = call.toys.AnyImp();
    // Seven numbers have a case of their own; the other two of the nine wait for the next frame.
    switch (call.toys.random.Whole(9)) {
      case 0:
        co_await GameSeconds(0.03f);
        break;
      case 1:
        co_await EndOfFrame();
        break;
      case 2:
        co_await FixedStep();
        break;
      case 3:
        // The task drawn may be the one that is running, which the log then tells; the test allows
        // that line.
        co_await call.toys.Any(call.toys.tasks);
        break;
      case 4:
        co_await call.toys.Any(call.toys.tweens);
        break;
      case 5:
        co_await call.toys.answer;
        break;
      case 6:
        if (other) co_await other->coPlay(2);
        // Two rounds with one chance in nine each make 2/9 of a further call on average, so the
        // nesting dies out.
        break;
      default:
        co_await NextFrame();
    }
  }
}

/// A World in which five imps have had their way for twenty frames, and now keep still.
struct Aftermath {
  // Comes first, since the toys and the scene below are taken from it, and so it is also the last
  // to go.
  World world;
  LoggedLines log;
  Toys& toys = The<Toys>();
  Scene& scene = The<Scene>();

  explicit Aftermath(int seed) {
    toys.random = Random(std::uint64_t(seed));
    toys.machine->waits = true;
    // "Rings" loops and calls Act in each round, while "Blinks" switches its own object off after
    // 0.04 seconds.
    toys.machine->states = {
        {.name = "Rings", .seconds = 0.05f, .loop = true, .events = {{.time = 0.02f, .operation = "Act"}}},
        {.name = "Blinks",
         .tracks = {
             {.value = "active", .keys = {{.time = 0, .value = {1}}, {.time = 0.04f, .value = {0}}}}}}};
    // An imp acts as soon as it is added, so the seed and the machine must be ready before.
    for (int i = 0; i < 5; ++i) NewObject("Imp")->Add<Imp>();
    Play(20);
    toys.isCalm = true;
    Play(2);
  }
  void Play(int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(1.f / FRAMES_PER_SECOND);
  }
  // Goes through the scene and not through the toys' list, so it finds what really stands there,
  // also what is switched off.
  std::vector<Ref<Imp>> Imps() const {
    std::vector<Ref<Imp>> imps;
    for (const Ref<SceneObject>& root : scene.Roots())
      std::ranges::copy(root->AllBelow<Imp>(Inactive::Include), std::back_inserter(imps));
    return imps;
  }
};

TEST(LifetimeTest, WhateverIsDoneWithinACallbackTheSceneIsInOrderAfterwardsAndNothingStaysBehind) {
  constexpr int SEEDS = 300;
  // Stops at the first seed that fails, and the trace names it.
  for (int seed = 0; seed < SEEDS && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Aftermath after(seed);
    const std::vector<Ref<Imp>> imps = after.Imps();
    for (const Ref<Imp>& imp : imps) imp->updates = 0;
    after.Play(1);
    for (const Ref<Imp>& imp : imps) {
      const Ref<SceneObject> object = imp->Object(), parent = object->Parent();
      EXPECT_EQ(object->IsActiveInScene(), object->IsActive() && (!parent || parent->IsActiveInScene()));
      EXPECT_EQ(imp->IsActive(), imp->IsEnabled() && object->IsActiveInScene());
      // After exactly one frame an active imp has had one update, and any other none.
      EXPECT_EQ(imp->updates, imp->IsActive());
    }
    // Empties the scene; the frame after it lets the destruction be carried out before the
    // counting.
    after.scene.Load({});
    after.Play(1);
    EXPECT_EQ(Imp::alive, 0);
    // Not 0 if a coroutine's frame was never destroyed, even if the list of tasks has forgotten
    // it.
    EXPECT_EQ(after.toys.playing, 0);
    EXPECT_EQ(The<Tasks>().Count(), 0u);
    // Only these two messages are a normal result of such play; any other line fails.
    for (const std::string& line : after.log)
      EXPECT_THAT(line, AnyOf(HasSubstr("its host is switched off"), HasSubstr("waits for its own end")));
  }
}

}  // namespace
}  // namespace Velmora
