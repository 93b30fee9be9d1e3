/*
 * Collects what KQLog writes to the sink and what it broadcasts to subscribers in two lists, and
 * compares them. A line normally consists of its kind, a line break, the text and the place that
 * wrote it. Announcer and the two free functions log from places whose names are harder to get
 * right: a member, a coroutine, a lambda and a function with an awkward return type.
 */
#include <gmock/gmock.h>

#include "engine/tasks/FrameTask.h"
#include "game/framework/DummyLogger.h"
#include "game/framework/KQLog.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::StartsWith;

struct KQLogTest : TestWorld {
  std::vector<std::string> written, heard;

  KQLogTest() {
    // Indexed by the number of the LogKind, so the order has to match the enumerators: 0 is a
    // line, 1 a warning, 2 an error.
    constexpr const char* MARKS[] = {"line", "warning", "error"};
    The<LogSink>().write = [this](LogKind kind, std::string_view text) {
      written.push_back(MARKS[int(kind)] + std::string(text));
    };
  }
  void Listen(TaskHost& listener) {
    KQLog::Broadcaster.Subscribe(listener, [this](std::string_view level, std::string_view message) {
      heard.push_back(std::string(level) + std::string(message));
    });
  }
};

class Announcer : public Component {
 public:
  void Speak() { KQLog::LogWarning(this, "hello"); }
  // Logs only after the coroutine has been suspended and resumed; the line must still name
  // coSpeak().
  FrameTask coSpeak() {
    co_await NextFrame();
    KQLog::Log("later");
  }
};

void SpeakFromAnUnnamedNamespace() {
  // The line is expected to name the function around the lambda, not the lambda itself.
  const auto speak = [] { KQLog::LogError("here"); };
  speak();
}

// In the full signature the "(" of void(int) comes before the function's name, so taking whatever
// stands before the first "(" would give the wrong name.
std::function<void(int)> SpeakFromAFunctionWithParenthesesInItsType() {
  KQLog::Log("there");
  return nullptr;
}

TEST_F(KQLogTest, EveryLineNamesTheFunctionFileAndLineThatWroteIt) {
  const Ref<Announcer> speaker = NewObject("Radio")->Add<Announcer>();
  speaker->Speak();
  speaker->StartTask(speaker->coSpeak());
  Frames();
  SpeakFromAnUnnamedNamespace();
  SpeakFromAFunctionWithParenthesesInItsType();
  EXPECT_THAT(
      written,
      ElementsAre(
          MatchesRegex("warning\n.*Announcer\\[Radio\\]: hello \\[Speak\\(\\) at KQLogTest.cpp:[0-9]+\\]"),
          MatchesRegex("line\nlater \\[coSpeak\\(\\) at KQLogTest.cpp:[0-9]+\\]"),
          MatchesRegex("error\nhere \\[SpeakFromAnUnnamedNamespace\\(\\) at .*"),
          MatchesRegex("line\nthere \\[SpeakFromAFunctionWithParenthesesInItsType\\(\\) at .*")));
}

TEST_F(KQLogTest, ALineOfACategoryIsWrittenAndHeardOnlyWhileItsFilterIsOn) {
  const Ref<Announcer> listener = NewObject("Listener")->Add<Announcer>();
  Listen(*listener.operator->());
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "x");
  EXPECT_THAT(written, IsEmpty());
  EXPECT_THAT(heard, IsEmpty());

  KQLog::ActivateFilter(KQLog::LogFilter::VIDEOADS);
  // A filter is on or off and isn't counted: after two activations a single DeactivateFilter
  // silences it.
  KQLog::ActivateFilter(KQLog::LogFilter::VIDEOADS);
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "x");
  EXPECT_THAT(written, ElementsAre(StartsWith("line\n[VIDEOADS] x [")));
  // Listeners get the level CUSTOM for such a line, while the sink gets it as an ordinary line.
  EXPECT_THAT(heard, ElementsAre(StartsWith("CUSTOM\n[VIDEOADS] x [")));

  KQLog::DeactivateFilter(KQLog::LogFilter::VIDEOADS);
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "x");
  EXPECT_EQ(written.size(), 1u);
}

TEST_F(KQLogTest, ListenersHearWhatIsBroadcast) {
  const Ref<Announcer> listener = NewObject("Listener")->Add<Announcer>();
  Listen(*listener.operator->());
  // The false keeps this line from the listeners, though it is written. The three lines of
  // DummyLogger aren't heard either, which leaves "ERRORplain" as all that heard holds.
  KQLog::Log("quiet", false);
  DummyLogger().Error(std::runtime_error("no network"), "Exception caught trying to start:");
  DummyLogger().Trace("step");
  DummyLogger().Fatal("end");
  // Written without the leading line break and without the place at the end, hence the bare
  // "errorplain".
  KQLog::LogErrorWithoutStackTrace("plain");
  EXPECT_THAT(written,
              ElementsAre(StartsWith("line\nquiet ["),
                          StartsWith("error\nException caught trying to start:\nException: no network ["),
                          StartsWith("line\nstep ["), StartsWith("error\nend ["), "errorplain"));
  EXPECT_THAT(heard, ElementsAre("ERRORplain"));
}

TEST_F(KQLogTest, NamesAComponentThatIsGone) {
  const Ref<Announcer> speaker = NewObject("Radio")->Add<Announcer>();
  // The Ref outlives its component. Log must notice that and write a fixed text where class and
  // object name would stand.
  Destroy(speaker->Object());
  KQLog::Log(speaker, "who?");
  EXPECT_THAT(written, ElementsAre(StartsWith("line\n[! Already Destroyed MonoBehavior !]: who? [")));
}

}  // namespace
}  // namespace Velmora
