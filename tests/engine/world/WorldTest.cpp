/*
 * Checks how a world keeps its services, in which order a frame runs its parts, and how log lines
 * reach a listener. The tests note what happens in a list and compare it with the expected order.
 * The<T>() looks in the innermost living world and makes the service on first use, so the scope of
 * each World decides which objects a test meets.
 */
#include <gmock/gmock.h>

#include "engine/world/World.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// Shared by the tests of this namespace, so those that read it clear it first.
std::vector<std::string> happened;

template <int number>
struct Service {
  ~Service() {
    // What was there before it still is.
    happened.push_back(std::to_string(number) +
                       (World::Get().Has<Service<number - 1>>() ? " after another" : ""));
  }
};

TEST(World, ServicesBelongToOneWorldAndEndInTheOppositeOrder) {
  happened.clear();
  World outer;
  Service<1>& first = The<Service<1>>();
  {
    World inner;
    EXPECT_NE(&The<Service<1>>(), &first);
    The<Service<3>>();
    The<Service<2>>();
    EXPECT_THROW(inner.Provide(std::make_unique<Service<2>>()), std::logic_error);
    // The refused Service<2> has already been destroyed and has noted its own end.
    happened.clear();
  }
  // They were made in the order 1, 3, 2. So 2 ends first and still finds 1, 3 finds no 2 any more,
  // and 1 looks for a 0 that never was.
  EXPECT_THAT(happened, ElementsAre("2 after another", "3", "1"));
  EXPECT_EQ(&The<Service<1>>(), &first);
}

TEST(World, AFrameGoesThroughItsPartsEvenIfOneFails) {
  happened.clear();
  World world;
  const LoggedLines logged;
  const auto note = [](const char* what) { return [=] { happened.push_back(what); }; };
  world.At(Phase::LateUpdate, note("late"));
  world.At(Phase::Tasks, note("tasks"));
  world.At(Phase::Update, [] { throw std::runtime_error("no power"); });
  world.At(Phase::Update, note("update"));
  world.At(Phase::Input, [&] {
    happened.push_back("input");
    // The size is 1 only on the first run, so one part is added, and it must still get its turn in
    // this frame.
    if (happened.size() == 1) world.At(Phase::Input, note("more input"));
  });
  world.At(Phase::Ending, note("ending"));
  world.clock.scale = 0.5f;
  world.Frame(2);
  EXPECT_THAT(happened, ElementsAre("input", "more input", "update", "tasks", "late"));
  EXPECT_THAT(logged, ElementsAre("A part of the frame broke off: no power"));
  EXPECT_EQ(world.clock.gameTime, 1);
  EXPECT_EQ(world.clock.realTime, 2);
}

TEST(World, AListenerHearsAllLinesButItsOwn) {
  World world;
  std::vector<std::string> written;
  int exceptions = 0;
  The<LogSink>().write = [&](LogKind, std::string_view text) { written.emplace_back(text); };
  The<LogSink>().listener = [&](LogKind kind, std::string_view text) {
    exceptions += kind == LogKind::Exception;
    // This line goes to write but not back to the listener, or it would call itself without end.
    LogLine("heard " + std::string(text));
  };
  LogWarning("rain");
  world.At(Phase::Update, [] { throw std::runtime_error("no power"); });
  world.Frame(1);
  EXPECT_THAT(written, ElementsAre("heard rain", "rain", "heard A part of the frame broke off: no power",
                                   "A part of the frame broke off: no power"));
  EXPECT_EQ(exceptions, 1);
}

}  // namespace
}  // namespace Velmora
