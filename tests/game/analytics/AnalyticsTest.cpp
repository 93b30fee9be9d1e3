/*
 * Tests how analytics records are built, queued and sent, with a scripted stream service standing
 * in for the real one. The fixture sets the pool and stream names and creates the managers. A test
 * then queues records, starts the session or calls SendRecords, lets frames or seconds pass, and
 * reads what reached the scripted service. Within a put, newer records stand before older ones,
 * which is why the expected strings run backwards.
 */
#include <gmock/gmock.h>

#include "engine/storage/KeyValueStore.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/RecordStreamManager.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/ConfigManager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

struct ScriptedStreams : RecordService {
  std::vector<std::vector<std::string>> puts;
  std::string partitionKey;
  /// None: the answer never comes.
  std::optional<Outcome> outcome = Outcome();
  // Keeps the callback of a put that got no answer. Nothing here calls it, so such a put stays
  // open for the rest of the test.
  std::function<void(Outcome)> unanswered;
  TimeSpan correction;

  void Put(const Stream&, const std::vector<std::string>& records, const std::string& key,
           std::function<void(Outcome)> answer) override {
    puts.push_back(records);
    partitionKey = key;
    // With an outcome set, the caller hears the answer before Put returns.
    outcome ? answer(*outcome) : void(unanswered = answer);
  }
  void CorrectClock(TimeSpan by) override { correction = by; }
};

struct AnalyticsTest : TestWorld {
  // Declared before records, because members are initialised in this order and the scripted
  // service has to be in the world when the manager is first asked for.
  ScriptedStreams& streams =
      static_cast<ScriptedStreams&>(world.Provide<RecordService>(std::make_unique<ScriptedStreams>()));
  RecordStreamManager& records = world.The<RecordStreamManager>();

  AnalyticsTest() {
    ServiceSettings& services = world.Provide(std::make_unique<PlayerConfigModel>()).services;
    services.identityPoolId = "nowhere-1:pool";
    services.recordStreamId = "records";
    UniversalAnalyticsManager::GetInstance();
    Frames();
  }

  void Send(std::initializer_list<int> numbers) {
    for (const int number : numbers) records.Send(Json::Object({{"n", number}}));
  }
  /// The numbers in each put since the last call: "21 3".
  std::string Puts(double seconds = 0.1) {
    // Time passes first, so the result covers these seconds and anything left from before. The
    // exchange below empties the list for the next call.
    Seconds(seconds);
    std::string told;
    for (const auto& put : std::exchange(streams.puts, {})) {
      if (!told.empty()) told += ' ';
      for (const std::string& record : put) told += Json::Parse(record)["n"].Text();
    }
    return told;
  }
};

TEST_F(AnalyticsTest, ARecordIsOneLineInAFixedOrderAndWaitsForTheSession) {
  records.AddStaticParameter("app", "qdk");
  records.AddDynamicParameter("CP", [] { return Json::Number("12.50"); });
  // A provider that throws costs the record only this one field, and the log tells why. A null
  // value, as for SC, is still written, as an empty string.
  records.AddDynamicParameter("broken", []() -> Json { throw std::runtime_error("no player"); });
  records.AddDynamicParameter("SC", [] { return Json(); });
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ApplicationFocus,
                                      {{"v", "a\n\"b\""}, {"data", "secret"}, {"st2", "own"}});
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LevelUp5);
  // Only pieces with exactly one colon become fields: a:1/2 and d:4 do, b has none and c:2:3 has
  // two.
  UniversalAnalyticsManager::LogEventWithText(TrackingCommon::Sale, "a:1/2;b;c:2:3;d:4");
  Seconds(60);
  EXPECT_THAT(streams.puts, ElementsAre());

  EventManager::AppStart.Dispatch({});
  Frames(3);
  EXPECT_THAT(
      streams.puts,
      ElementsAre(ElementsAre(
          R"({"name":"Sale","type":"None","a":"1\/2","d":"4","CP":12.50,"SC":"","app":"qdk"})",
          R"({"name":"focus","type":"Navigation","st2":"own","st1":"Navigation","v":"a\n\"b\"","CP":12.50,"SC":"","app":"qdk"})")));
  EXPECT_THAT(log, Contains(HasSubstr("dynamic parameter for broken: no player")));
  // A caller's key may be neither empty nor the name of a dynamic parameter.
  EXPECT_THROW(UniversalAnalyticsManager::LogEvent(TrackingSlots::BetMax, {{"CP", "1"}}),
               std::invalid_argument);
  EXPECT_THROW(UniversalAnalyticsManager::LogEvent(TrackingSlots::BetMax, {{"", "1"}}),
               std::invalid_argument);
  EXPECT_THAT([this] { records.AddStaticParameter("CP", 1); },
              testing::ThrowsMessage<std::invalid_argument>(
                  "The key CP has already been added as a dynamic parameter."));
}

TEST_F(AnalyticsTest, ABatchThatFailsFourTimesStaysBehindNewerRecordsWhileTheStreamRests) {
  streams.outcome->error = "offline";
  Send({1, 2});
  records.SendRecords(1);
  // The same batch of two, put four times within 0.1 seconds.
  EXPECT_EQ(Puts(), "21 21 21 21");
  Send({3});
  streams.outcome->error.clear();
  // After the fourth failure the stream rests, though a put would succeed by now. Within the next
  // five seconds all three records go out together.
  EXPECT_EQ(Puts(29), "");
  EXPECT_EQ(Puts(5), "321");
}

TEST_F(AnalyticsTest, OnlyWhatTheStreamRefusedIsSentAgain) {
  // The index counts within the put: in 321, position 1 is record 2, so only 2 comes back later,
  // behind the new 4.
  streams.outcome->failed = {1};
  Send({1, 2, 3});
  records.SendRecords(1);
  EXPECT_EQ(Puts(), "321");
  streams.outcome->failed.clear();
  Send({4});
  EXPECT_EQ(Puts(5), "42");
}

TEST_F(AnalyticsTest, ARunThatEndsDuringAPutLosesNothing) {
  streams.outcome.reset();
  Send({1, 2});
  records.SendRecords(1);
  EXPECT_EQ(Puts(5), "21");
  Send({3});

  streams.outcome.emplace();
  // Initializing again plays the next run. The unanswered put had not removed 1 and 2 from the
  // queue, so they go out once more.
  records.Initialize("nowhere-1:pool", "", "records");
  EXPECT_EQ(Puts(5), "321");
}

TEST_F(AnalyticsTest, AQueueThatGrewOfflineDrainsInPutsThatTheStreamTakes) {
  for (int i = 0; i < 1100; ++i) Send({i});
  records.Send(Json::Object({{"long", std::string(MessageQueue::CAPACITY, 'x')}}));
  EXPECT_THAT(log, Contains(HasSubstr("Exceeded storage space")));
  records.SendRecords(30);
  Frames(5);
  EXPECT_THAT(streams.puts, ElementsAre(testing::SizeIs(500), testing::SizeIs(500), testing::SizeIs(100)));
  // Record 0 closes the first put, so the queue is drained from its oldest end.
  EXPECT_EQ(streams.puts[0].back(), R"({"n":0})");
}

TEST_F(AnalyticsTest, AFullQueueRefusesRecordsEvenWhileItsStreamIsOff) {
  records.Initialize("nowhere-1:pool", "delivery", "records");
  // Written straight into the store, this leaves no room for even the smallest record. The refused
  // record must not turn up in the other queue either.
  world.The<KeyValueStore>().SetText("Velmora.Firehose.RecordQueue",
                                     std::string(MessageQueue::CAPACITY, 'x'));
  Send({1});
  EXPECT_THAT(log, Contains(HasSubstr("Exceeded storage space")));
  EXPECT_EQ(world.The<KeyValueStore>().GetText("Velmora.KinesisStream.RecordQueue"), "");
}

TEST_F(AnalyticsTest, CredentialsThatHaveExpiredAtOnceCorrectTheClock) {
  streams.outcome->error =
      "The retrieved credentials have already expired: Now = 1/1/2026 12:00:00, Credentials expiration = "
      "1/1/2026 11:25:00 (while asking the pool)";
  Send({1});
  records.SendRecords(30);
  Frames(3);
  // From 12:00 back to 11:25 is -35 minutes, and the correction lies a further 60 below that.
  EXPECT_NEAR(streams.correction.TotalMinutes(), -95, 0.01);
}

TEST_F(AnalyticsTest, CollectiblesAreToldByNumber) {
  // Any prefix but the first adds 1000 to the number at the end, so 12 gives 1012. Without a
  // number it is 1000 alone.
  const std::pair<const char*, const char*> cases[] = {
      {"MobileBlackjackItem_7", "7"}, {"Other_set_12", "1012"}, {"Two_words", "1000"}, {"", "1000"}};
  for (const auto& [id, number] : cases)
    EXPECT_EQ(AnalyticsConfig::GetCollectibleIDFromString(id), number) << id;
}

TEST_F(AnalyticsTest, APlayersRecordsAreKeptTogetherByHisSupportCode) {
  records.AddDynamicParameter(RecordStreamManager::SUPPORT_CODE, [] { return Json("K7Q2"); });
  Send({1});
  records.SendRecords(30);
  EXPECT_EQ(Puts(), "1");
  EXPECT_EQ(streams.partitionKey, "K7Q2");
}

}  // namespace
}  // namespace Velmora
