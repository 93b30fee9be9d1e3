/*
 * Feeds configuration texts to the debug manager and checks two results: which log filters are on,
 * and which log lines wait in the key-value store for a stream. Begin adds a manager, Configure
 * gives it a configuration, and Queued reads the waiting lines back. The filters are static state
 * of KQLog, so they outlast a manager, and a test that starts a second one has to clear them
 * itself.
 */
#include <gmock/gmock.h>

#include "engine/value/json/Json.h"
#include "game/analytics/RecordStreamManager.h"
#include "game/debug/DebugManager.h"
#include "game/events/EventManager.h"
#include "game/framework/published/PublishedFile.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using enum KQLog::LogFilter;

struct DebugManagerTest : TestWorld {
  std::string& player = PlayerProgressManager::GetInstance()->accountSupportCode;
  Ref<DebugManager> manager;

  DebugManagerTest() {
    The<RecordStreamManager>().Initialize("nowhere-1:pool", "delivery", "records");
    Begin();
  }
  /// The log's lines that wait for a stream, the oldest first.
  static std::vector<std::string> Queued(const std::string& stream) {
    std::istringstream queue(The<KeyValueStore>().GetText("Velmora." + stream + ".RecordQueue"));
    std::vector<std::string> lines;
    for (std::string line; std::getline(queue, line);) {
      const Json record = Json::Parse(line);
      // Each line goes in at the front, which turns the stored order round: the store holds the
      // newest record first.
      lines.insert(lines.begin(), fmt::format("{} {}", record["LE"].Text(), record["MSG"].Text()));
    }
    return lines;
  }
  // The frames let the manager start before a test uses it. The test of a second run calls this
  // again after destroying the first manager.
  void Begin() {
    manager = managers->Add<DebugManager>();
    Frames();
  }
  void Configure(std::string_view text) {
    EventManager::OnConfigurationReset();
    manager->processConfigData(ReadPublished("DebugConfig", text));
  }
};

// Filter names match in either case and an unknown name does no harm. A player's own code must
// match exactly, so "abc-123" misses "ABC-123", while the word for everybody works as "AllClients"
// and as "allclients". An entry without a code doesn't match a player whose code is empty.
TEST_F(DebugManagerTest, TheConfigurationSwitchesFiltersForGroupsOfPlayers) {
  const struct {
    const char* groups;
    const char* player;
    bool isOn;
  } CASES[] = {
      {R"([{"SupportCode": "AllClients", "DebugFilters": ["networking", "Nonsense"]}])", "ABC-123", true},
      {R"([{"SupportCode": "ABC-123", "DebugFilters": ["NETWORKING"]}])", "ABC-123", true},
      {R"([{"SupportCode": "abc-123", "DebugFilters": ["NETWORKING"]}])", "ABC-123", false},
      {R"([{"DebugFilters": ["NETWORKING"]}])", "", false},
      {R"(["wrong", {"SupportCode": "allclients", "DebugFilters": ["NETWORKING"]}])", "", true},
      {R"("allclients")", "", false},
  };
  for (const auto& [groups, code, isOn] : CASES) {
    player = code;
    Configure(std::string(R"({"DebugClients": )") + groups + "}");
    EXPECT_EQ(KQLog::IsFilterActive(NETWORKING), isOn) << groups;
    // An empty list takes the filter away again, so that a row expecting true can't lend it to a
    // later row expecting false.
    Configure(R"({"DebugClients": []})");
  }
  // The last three rows leave one line each, in their order. The wrong entry in the fifth row is
  // passed over and the entry after it still counts.
  EXPECT_THAT(log, ElementsAre(HasSubstr("SupportCode: is missing"), HasSubstr("expected an object"),
                               HasSubstr("expected a list")));
}

TEST_F(DebugManagerTest, ACheatHoldsAgainstTheConfiguration) {
  constexpr std::string_view ALL =
      R"({"DebugClients": [{"SupportCode": "allclients", "DebugFilters": ["UI"]}]})";
  manager->ToggleDebugFilter(UI, true);
  Configure(ALL);
  EventManager::OnFacebookLoginChange(true);
  // The cheat keeps the filter on through the login change, which at the end of this test takes
  // away one that came from the configuration alone.
  EXPECT_TRUE(manager->IsDebugFilterActive(UI));
  manager->ToggleDebugFilter(UI, false);
  Configure(ALL);
  // Without the cheat the filter is still on, because the configuration asks for it too.
  EXPECT_TRUE(KQLog::IsFilterActive(UI));
  EventManager::OnFacebookLoginChange(false);
  EXPECT_FALSE(KQLog::IsFilterActive(UI));
}

TEST_F(DebugManagerTest, TheNextRunStartsWithTheSameFilters) {
  Configure(R"({"DebugClients": [{"SupportCode": "allclients", "DebugFilters": ["UI"]}]})");
  manager->ToggleDebugFilter(SOUND, true);
  The<Scene>().PauseApplication(true);
  Destroy(manager);
  // Wiping the static filters by hand means that whatever is on after Begin was stored by the
  // first run. VIEW was never switched on and shows that not everything comes back.
  KQLog::ClearFilters();
  Begin();
  EXPECT_TRUE(KQLog::IsFilterActive(UI));
  EXPECT_TRUE(KQLog::IsFilterActive(SOUND));
  EXPECT_FALSE(KQLog::IsFilterActive(VIEW));
}

TEST_F(DebugManagerTest, TheLogGoesToAnalyticsButNotWhatTellsOfAPerson) {
  // Logged before the configuration enables the delivery, so it must not turn up in the queue.
  KQLog::LogErrorWithoutStackTrace("before");
  Configure(R"({"DebugClients": [], "TolvaEnable": true})");
  KQLog::LogErrorWithoutStackTrace("a\nb");
  KQLog::Log(manager, "c");
  // One line for each kind of detail that is held back: network addresses in both notations, a
  // mail address, a long number, an identifier and a link.
  for (const char* line :
       {"Device IP: 10.0.0.7", "Device IP: fe80::1", "mail to (a@b.example)", "account=12345678",
        "id 0f8fad5b-d9cb-469f-a165-70867728950e", "from https://cdn.example/x"}) {
    KQLog::LogErrorWithoutStackTrace(line);
  }
  // The line break inside "a\nb" is dropped. A line logged with an object carries its type and its
  // name in front.
  EXPECT_THAT(Queued("KinesisStream"),
              ElementsAre("ERROR ab", StartsWith("LOG Velmora::DebugManager[Managers]: c [")));
}

// "KinesisStream" gets records when its switch is "yes", and in the test above even without a
// switch, but the text "False" stops it. "Firehose" gets nothing until its switch is true, so "a"
// and "b" end up in different queues.
TEST_F(DebugManagerTest, TheConfigurationSaysWhichStreamsGetRecords) {
  Configure(R"({"DebugClients": [], "TolvaEnable": true, "KinesisStreamDeliveryEnabled": "yes"})");
  KQLog::LogErrorWithoutStackTrace("a");
  Configure(
      R"({"DebugClients": [], "TolvaEnable": true, "KinesisStreamDeliveryEnabled": "False", "FireHoseDeliveryEnabled": true})");
  KQLog::LogErrorWithoutStackTrace("b");
  EXPECT_THAT(Queued("KinesisStream"), ElementsAre("ERROR a"));
  EXPECT_THAT(Queued("Firehose"), ElementsAre("ERROR b"));
}

}  // namespace
}  // namespace Velmora
