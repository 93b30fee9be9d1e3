/*
 * Runs the test server on a local port and calls it over HTTP, where the other tests look at the
 * rules of the tables. Device plays the part of the game: Register fetches a password, StartUp
 * trades it for a session token, and later calls send that token. The tests cover refusals,
 * accounts and sessions, a restart from the kept data, failures made on request, and the files it
 * serves. Failures are set up with Fail before the call that they are to meet.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <httplib.h>

#include "engine/storage/DataFolder.h"
#include "engine/value/DateTime.h"
#include "engine/value/Encoding.h"
#include "engine/value/json/JsonType.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/testserver/CasinoTest.h"
#include "testserver/TestServer.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

/// Calls the server with bare requests, as the game sends them.
class Device {
 public:
  explicit Device(const TestServer& server, std::string name = "one")
      : name(std::move(name)), client("127.0.0.1", server.Port()) {}

  // The body has no value if the answer was not readable JSON.
  struct Answer {
    int status;  // 0: there was none
    Json body;
  };
  // Every call travels as a POST and names its real method in a header. The authorization is
  // whatever the last StartUp left behind.
  Answer Call(const char* method, const std::string& path, const std::string& body = " ") {
    const httplib::Headers headers{{"X-HTTP-Method-Override", method}, {"Authorization", authorization}};
    const auto result = client.Post("/" + path, headers, body, "application/json");
    return result ? Answer{result->status, Json::ParseOrNone(result->body)} : Answer{};
  }
  Answer Get(const std::string& path) { return Call("GET", path); }
  Answer Post(const std::string& path, const std::string& body = " ") { return Call("POST", path, body); }

  // The server chooses the password. Registering the same name again replaces it but keeps the
  // account.
  void Register() {
    password = Post("users/device", Json::Object({{"DeviceId", name}}).Write()).body["Password"].Text();
  }
  // Signs in with name and password, then switches to the token if that succeeded. After a refusal
  // the password header stays, so later calls are not part of any session.
  Answer StartUp() {
    authorization = "Basic " + ToBase64("device-" + name + ":" + password);
    const Answer answer = Get("startup");
    if (answer.status == 200) authorization = "Token " + std::string(answer.body["AccessToken"].Text());
    return answer;
  }

  // Open to the tests, which put in a wrong password or carry a session over to another device.
  std::string name, password, authorization;

 private:
  httplib::Client client;
};

constexpr const char* DEAL = R"({"Wagers": [0, 100, 0], "SideBets": [0, 0, 0]})";
const std::string TABLE = "singledeckblackjack/1/";

/// One who has seen all levels, so that only the cards change his chips.
ServerSide::Settings ForOldHands() {
  ServerSide::Settings settings;
  settings.newcomer.chips = 10'000;
  settings.newcomer.level = 30;
  return settings;
}

// The device reads the port when it is made, so it is created only after the server has started,
// hence the optional. The folder is declared before the server so that it outlives it.
struct TestServerTest : testing::Test {
  TestServerTest() {
    server.Start();
    device.emplace(server);
    device->Register();
    device->StartUp();
  }
  Decimal Credits() { return As<Decimal>(device->Get("balances").body["Credits"]); }

  TemporaryFolder folder;
  TestServer server{folder.path, ForOldHands()};
  std::optional<Device> device;
};

TEST_F(TestServerTest, ItRefusesWhatTheRulesForbidAndTakesNothing) {
  const struct {
    const char *action, *body;
    int status;
  } CASES[] = {
      {"Hit", " ", 409},
      {"Deal", " ", 400},
      {"Deal", R"({"Wagers": [0, 0, 0]})", 400},
      {"Deal", R"({"Wagers": [0, 5]})", 400},
      {"Deal", R"({"Wagers": [0, -100]})", 400},
      {"Deal", R"({"Wagers": [0, 501]})", 400},
      {"Deal", R"({"Wagers": [0, 10.5]})", 400},
      {"Deal", R"({"Wagers": ["many"]})", 400},
      {"Deal", R"({"Wagers": [10, 10, 10, 10]})", 400},
      {"Deal", R"({"Wagers": [0, 10], "SideBets": [0, 5]})", 400},
      {"Dance", " ", 404},
  };
  for (const auto& [action, body, status] : CASES) {
    EXPECT_EQ(device->Post(TABLE + action, body).status, status) << action << body;
  }
  EXPECT_EQ(device->Post("singledeckblackjack/4/Deal", DEAL).status, 404);
  EXPECT_EQ(Credits(), 10'000);

  // With TS 6S against an open 9H there is no pair to split and no ace to insure against, and the
  // round is still on, so all four actions come at the wrong time.
  server.DealNext("TS 9H 6S 8D");
  device->Post(TABLE + "Deal", DEAL);
  for (const char* action : {"Deal", "Split", "Insurance", "AcknowledgeSwingResolution"}) {
    EXPECT_EQ(device->Post(TABLE + action, DEAL).status, 409) << action;
  }
  // Only the first deal took its 100.
  EXPECT_EQ(Credits(), 9'900);
}

TEST(TestServerAccountsTest, NobodyPlaysWithoutTheRightPasswordOrSession) {
  const TemporaryFolder folder;
  TestServer server(folder.path);
  server.Start();
  Device device(server);
  EXPECT_EQ(device.Get("balances").status, 401);
  // A device that was never registered is told to create an account.
  const Json unknown = device.StartUp().body;
  EXPECT_EQ(unknown["ShouldCreateNewAccount"].Text(), "true");

  device.Register();
  const std::string password = std::exchange(device.password, "wrong");
  const auto refused = device.StartUp();
  EXPECT_EQ(refused.status, 401);
  // A known device with a wrong password must not be told so, or it would give up its account for
  // a new one.
  EXPECT_FALSE(refused.body["ShouldCreateNewAccount"].HasValue());
  device.password = password;
  const std::string account(device.StartUp().body["AccountId"].Text());
  EXPECT_EQ(device.Get("balances").status, 200);
  EXPECT_EQ(device.Get("startup").status, 401) << "the session's token stands for no password";

  // The same account on a second device: the first one is told so.
  Device second(server);
  second.password = password;
  second.StartUp();
  EXPECT_EQ(device.Get("heartbeat").body["SessionAcquiredElsewhere"].Text(), "true");
  EXPECT_EQ(second.Get("heartbeat").status, 200);

  // A device that has lost its password keeps its account.
  device.Register();
  EXPECT_NE(device.password, password);
  EXPECT_EQ(device.StartUp().body["AccountId"].Text(), account);
  // The new password has replaced the one that this device still uses.
  EXPECT_EQ(second.StartUp().status, 401);
}

TEST(TestServerAccountsTest, ANewPlayerAcceptsTheTermsOnceAndGrowsWithPlay) {
  const TemporaryFolder folder;
  TestServer server(folder.path, {.newcomer = {.hasTermsToAccept = true, .levelsUp = true}});
  server.Start();
  Device device(server);
  device.Register();
  const Json first = device.StartUp().body;
  EXPECT_TRUE(first["PendingTermsOfService"]["TermsOfServiceUrl"].HasValue());
  EXPECT_EQ(first["AssetRootUrl"].Text(), server.Address() + "/content/");
  EXPECT_EQ(device.Post("termsofservice/accept").status, 200);
  EXPECT_FALSE(device.StartUp().body["PendingTermsOfService"].HasValue());

  EXPECT_EQ(device.Post(TABLE + "Deal", R"({"Wagers": [100, 100]})").status, 409)
      << "the right seat is locked";
  // One point short of level 2, which begins at 250.
  server.WithPlayer([](auto& player) { player.experience = ServerSide::ExperienceAt(2) - 1; });
  server.DealNext("TS 9H 9S 8D");
  // A single bet of 500 fills the fishbowl, as five of 100 would.
  device.Post(TABLE + "Deal", R"({"Wagers": [0, 500]})");
  const Json won = device.Post(TABLE + "Stand").body["Common"];
  EXPECT_EQ(won["LoyaltyAccumulator"]["FishbowlRolledOver"].Text(), "true");
  // Winning does not change the experience yet; the 100 points come with the acknowledgement.
  EXPECT_EQ(won["Balances"]["Experience"].Text(), "249");
  const Json level = device.Post(TABLE + "AcknowledgeSwingResolution").body["Common"];
  EXPECT_EQ(level["LevelUpEvent"]["Level"].Text(), "2");
  EXPECT_EQ(level["Balances"]["Experience"].Text(), "349");
  // The 5000 chips from the start, 500 won and 200 for reaching level 2.
  EXPECT_EQ(As<Decimal>(level["Balances"]["Credits"]), 5000 + 500 + 200);

  // As kept from when the second level took less.
  server.WithPlayer([](auto& player) { player.experience = 100; });
  // The player stays at level 2, so his points are raised to the least which that level needs.
  EXPECT_EQ(device.StartUp().body["Common"]["Balances"]["Experience"].Text(), "250");
}

TEST(TestServerAccountsTest, ARestartInTheMiddleOfARoundLosesNothing) {
  const TemporaryFolder folder;
  ServerSide::Settings settings = ForOldHands();
  settings.data = folder / "players.db";
  std::string password, authorization;
  Json before;
  {
    // The inner block ends the first server before the second one opens the same data.
    TestServer server(folder.path, settings);
    server.Start();
    Device device(server);
    device.Register();
    device.StartUp();
    // The second server is not given these cards again: TH, 2C, KS and 5C must come from the kept
    // round. They make 21 and 20 against the dealer's 21, so only the second hand's 100 are lost.
    server.DealNext("8S 6H 8D TD 3C TH 2C KS 5C");
    device.Post(TABLE + "Deal", DEAL);
    before = device.Post(TABLE + "Split").body;
    password = device.password;
    authorization = device.authorization;
  }
  TestServer server(folder.path, settings);
  server.Start();
  Device device(server);
  device.authorization = authorization;  // the session goes on, too
  EXPECT_EQ(device.Get(TABLE + "Recovery").body.Write(), before.Write());
  for (const char* move : {"DoubleDown", "Hit"}) device.Post(TABLE + move);
  EXPECT_EQ(Results(device.Post(TABLE + "Stand").body), "Push Lose");
  EXPECT_EQ(device.Get("balances").body["Credits"].Text(), "9900");
  device.password = password;
  EXPECT_EQ(device.StartUp().status, 200);
  // The file is searched for the password as plain text.
  const std::string kept = ReadFile(settings.data, 1 << 20).value();
  EXPECT_EQ(kept.find(password), kept.npos) << "the password stands in the file";
}

TEST_F(TestServerTest, ItFailsAsATestWishesAndOnlyOnce) {
  // The player can hit 2S 3S up to 14 with 4C and 5C, so every hit below is allowed by the rules.
  server.DealNext("2S 9H 3S 8D 4C 5C");
  server.Fail({.path = "Deal", .noAnswer = true});
  // This call goes to another path, so it does not use up the failure meant for the deal.
  EXPECT_EQ(Credits(), 10'000);
  EXPECT_EQ(device->Post(TABLE + "Deal", DEAL).status, 0);
  EXPECT_EQ(Credits(), 9'900) << "it did act";
  const Json state = device->Get(TABLE + "Recovery").body;
  EXPECT_EQ(state["Common"]["Balances"]["Deltas"][0]["Amount"].Text(), "-100") << "the lost news come again";

  const auto cards = [&] {
    return device->Get(TABLE + "State").body["State"]["Seats"][1]["Hands"][0]["Cards"].Size();
  };
  // A refusal comes before the server acts: no card is drawn, and 4C is still next.
  for (const int status : {401, 403, 500}) {
    server.Fail({.path = "Hit", .refusal = status});
    EXPECT_EQ(device->Post(TABLE + "Hit").status, status);
  }
  EXPECT_EQ(cards(), 2u);
  // Setting the status instead changes only the answer: the card is drawn all the same.
  server.Fail({.path = "Hit", .status = 500});
  EXPECT_EQ(device->Post(TABLE + "Hit").status, 500);
  EXPECT_EQ(cards(), 3u);
  // Without a path the failure meets whichever call comes next. The broken text cannot be read,
  // yet the hit counted.
  server.Fail({.body = "{\"State\": "});
  EXPECT_FALSE(device->Post(TABLE + "Hit").body.HasValue());
  EXPECT_EQ(cards(), 4u);

  server.Fail({.delaySeconds = 0.05f});
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(device->Get("heartbeat").status, 200);
  EXPECT_GE(std::chrono::steady_clock::now() - start, 50ms);
}

TEST_F(TestServerTest, ALostRequestChangesNothingHoweverOftenItIsLost) {
  server.Fail({.path = "Deal", .noRequest = true, .times = 2});
  server.DealNext("2S 9H 3S 8D");
  // The first two deals never take effect, so the third is not refused as a second deal and the
  // bet is taken once.
  for (const int status : {0, 0, 200}) EXPECT_EQ(device->Post(TABLE + "Deal", DEAL).status, status);
  EXPECT_EQ(Credits(), 9'900);
}

TEST(TestServerFilesTest, TheRemoteConfigurationLearnsTheServersAddressAndTomorrow) {
  const TemporaryFolder folder;
  const std::string text = R"(["{{server}}/seen", "{{tomorrow}}", "{{server}}"])";
  for (const char* file : {"liteconfig/1/MenuConfig.json", "other.json"})
    DataFolder(folder.path).Write(file, text);
  // The day after 28 February 2026 is 1 March, so the date has to roll over into the next month.
  TestServer server(folder.path,
                    {.now = [] { return DateTime(2026, 2, 28, 9, 30, 0, DateTime::Zone::Utc); }});
  const std::string address = server.Address();
  // Answer is called directly, without starting the server. The query after the file's name is
  // ignored.
  EXPECT_EQ(server.Answer({.url = address + "/content/liteconfig/1/MenuConfig.json?fresh=1"}).answer.body,
            fmt::format(R"(["{0}/seen", "2026-03-01T09:30:00Z", "{0}"])", address));
  // Only the configuration has its placeholders filled in; any other file goes out as it is.
  EXPECT_EQ(server.Answer({.url = address + "/content/other.json"}).answer.body, text);
}

TEST(TestServerFilesTest, ItServesTheContentFolderAndNothingBesideIt) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder / "packed/assetbundles");
  // Each stream is a temporary, so its file is written and closed before the next line.
  std::ofstream(folder / "packed/assetbundles/main") << "bundle";
  std::ofstream(folder / "packed/Beach 1.jpg") << "photo";
  std::ofstream(folder / "secret") << "secret";
  TestServer server(folder / "packed");
  server.Start();

  httplib::Client client("127.0.0.1", server.Port());
  const auto file = client.Get("/content/assetbundles/main");
  EXPECT_EQ(file->body, "bundle");
  // Files must carry a Date header that DateTime can read.
  EXPECT_TRUE(DateTime::Parse(file->get_header_value("Date")));
  EXPECT_EQ(client.Get("/content/Beach%201.jpg")->body, "photo");
  // Paths are decoded exactly once: %2e%2e becomes two dots and must not leave the folder, while
  // %252e stays the text %2e, which names no file. A zero byte, a lone percent sign and an
  // absolute path find nothing either.
  for (const char* path :
       {"/content/nothing", "/content/../secret", "/content/%2e%2e/secret", "/content/..%2Fsecret",
        "/content/%252e%252e/secret", "/content/%2Fetc/hostname", "/content/assetbundles/main%00",
        "/content/assetbundles/main%", "/content/Beach%25201.jpg", "/secret", "/"}) {
    EXPECT_EQ(client.Get(path)->status, 404) << path;
  }
  TestServer second(folder.path);
  // The first server still holds the port, so the second has to fail loudly instead of sharing it.
  EXPECT_THROW(second.Start(server.Port()), std::runtime_error);
}

}  // namespace
}  // namespace Velmora
