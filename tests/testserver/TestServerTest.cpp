#include <fstream>
#include <gtest/gtest.h>
#include <httplib.h>

#include "engine/storage/DataFolder.h"
#include "engine/value/DateTime.h"
#include "engine/value/Encoding.h"
#include "engine/value/JsonType.h"
#include "tests/support/TemporaryFolder.h"
#include "testserver/TestServer.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

/// Calls the server with bare requests, as the game sends them.
class Device {
 public:
  explicit Device(const TestServer& server, std::string name = "one")
      : name(std::move(name)), client("127.0.0.1", server.Port()) {}

  struct Answer {
    int status;  // 0: there was none
    Json body;
  };
  Answer Call(const char* method, const std::string& path, const std::string& body = " ") {
    const httplib::Headers headers{{"X-HTTP-Method-Override", method}, {"Authorization", authorization}};
    const auto result = client.Post("/" + path, headers, body, "application/json");
    return result ? Answer{result->status, Json::ParseOrNone(result->body)} : Answer{};
  }
  Answer Get(const std::string& path) { return Call("GET", path); }
  Answer Post(const std::string& path, const std::string& body = " ") { return Call("POST", path, body); }

  void Register() {
    password = Post("users/device", Json::Object({{"DeviceId", name}}).Write()).body["Password"].Text();
  }
  Answer StartUp() {
    authorization = "Basic " + ToBase64("device-" + name + ":" + password);
    const Answer answer = Get("startup");
    if (answer.status == 200) authorization = "Token " + std::string(answer.body["AccessToken"].Text());
    return answer;
  }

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
  settings.newcomer.level = 60;
  return settings;
}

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

std::string Results(const Json& answer) {
  constexpr const char* NAMES[] = {"InProgress", "InsurancePending", "Waiting", "Busted", "Lose", "Push",
                                   "Win",        "Blackjack"};
  std::string results;
  for (const Json& seat : answer["State"]["Seats"].Items()) {
    for (const Json& hand : seat["Hands"].Items()) {
      results += (results.empty() ? "" : " ") + std::string(NAMES[As<int>(hand["HandResult"])]);
    }
  }
  return results;
}

TEST_F(TestServerTest, ItPlaysBlackjackByTheRules) {
  const struct {
    const char *cards, *moves, *results;  // the cards of the player and the dealer in turn, then those drawn
    int won;                              // with a bet of 100
  } ROUNDS[] = {
      {"AS 9H KS 8D", "", "Blackjack", 150},
      {"AS TH KS AD", "", "Push", 0},
      {"TS TH 9S AD", "", "Lose", -100},
      {"TS AH 9S 7D", "Insure Stand", "Win", 50},
      {"TS AH 9S 7D", "Decline Stand", "Win", 100},
      {"TS AH 9S KD", "Insure", "Lose", 0},
      {"TS AH 9S KD", "Decline", "Lose", -100},
      {"AS AH KS 7D", "Insure", "Blackjack", 100},  // even money
      {"AS AH KS KD", "Insure", "Push", 100},
      {"AS AH KS 7D", "Decline", "Blackjack", 150},
      {"TS 9H 6S 8D KC", "Hit", "Busted", -100},
      {"TS 9H 6S 8D 5C", "Hit", "Win", 100},  // 21 ends the hand by itself
      {"TS 6H 7S AD", "Stand", "Push", 0},    // the dealer stands on a soft 17
      {"6S 6H 5S TD TC 9C", "DoubleDown", "Win", 200},
      {"8S 6H 8D TD 3C TH 2C KS 5C", "Split DoubleDown Hit Stand", "Push Lose", -100},
      {"AS 6H AD TD 5C 9C KC", "Split", "Win Win", 200},           // aces get one card each
      {"TS 6H KD TD AC 9C 5H", "Split Stand", "Push Lose", -100},  // no blackjack after a split
  };
  for (const auto& round : ROUNDS) {
    SCOPED_TRACE(std::string(round.cards) + ": " + round.moves);
    const Decimal before = Credits();
    server.DealNext(round.cards);
    Json answer = device->Post(TABLE + "Deal", DEAL).body;
    Decimal told;
    const auto count = [&] {
      for (const Json& delta : answer["Common"]["Balances"]["Deltas"].Items()) {
        if (delta["CurrencyType"].Text() == "1") told += As<Decimal>(delta["Amount"]);
      }
    };
    count();
    std::istringstream moves(round.moves);
    for (std::string move; moves >> move; count()) {
      const bool isInsurance = move == "Insure" || move == "Decline";
      answer = isInsurance
                   ? device
                         ->Post(TABLE + "Insurance", move == "Insure" ? R"({"InsuranceAccepted": [true]})"
                                                                      : R"({"InsuranceAccepted": [false]})")
                         .body
                   : device->Post(TABLE + move).body;
    }
    EXPECT_EQ(answer["AllowedMoves"].Text(), "1") << "the round isn't over";
    EXPECT_EQ(Results(answer), round.results);
    EXPECT_EQ(told, round.won);
    EXPECT_EQ(Credits(), before + round.won);
    EXPECT_EQ(device->Post(TABLE + "AcknowledgeSwingResolution").status, 200);
    EXPECT_EQ(device->Get(TABLE + "Recovery").body["State"]["DealerHand"]["Cards"].Size(), 0u);
  }
}

TEST_F(TestServerTest, SeatsPlayFromTheRightAndTheSideBetPaysForAPair) {
  const std::string table = "singledeckblackjack/2/";
  server.DealNext("AS 9C 8H 6D KS 9D 5H TD");
  const Json dealt = device->Post(table + "Deal", R"({"Wagers": [10, 20, 30], "SideBets": [0, 5, 5]})").body;
  EXPECT_EQ(Results(dealt), "Blackjack InProgress Waiting");
  EXPECT_EQ(dealt["State"]["ActiveHandAddress"].Write(), R"({"HandId":0,"SeatId":1})");
  EXPECT_EQ(dealt["AllowedMoves"].Text(), "30");  // all but Deal and Insurance
  EXPECT_EQ(dealt["Jackpot"]["Payouts"].Write(),
            R"([{"Amount":80,"HandAddress":{"HandId":0,"SeatId":1},"IsJackpot":false}])");
  EXPECT_EQ(Credits(), 10'000 - 70 + 80 + 15);
  const Json stood = device->Post(table + "Stand").body;
  EXPECT_EQ(stood["State"]["ActiveHandAddress"].Write(), R"({"HandId":0,"SeatId":2})");
}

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
  EXPECT_EQ(device->Post("singledeckblackjack/20/Deal", DEAL).status, 404);
  EXPECT_EQ(Credits(), 10'000);

  server.DealNext("TS 9H 6S 8D");
  device->Post(TABLE + "Deal", DEAL);
  for (const char* action : {"Deal", "Split", "Insurance", "AcknowledgeSwingResolution"}) {
    EXPECT_EQ(device->Post(TABLE + action, DEAL).status, 409) << action;
  }
  EXPECT_EQ(Credits(), 9'900);
}

TEST(TestServerAccountsTest, NobodyPlaysWithoutTheRightPasswordOrSession) {
  const TemporaryFolder folder;
  TestServer server(folder.path);
  server.Start();
  Device device(server);
  EXPECT_EQ(device.Get("balances").status, 401);
  const Json unknown = device.StartUp().body;
  EXPECT_EQ(unknown["ShouldCreateNewAccount"].Text(), "true");

  device.Register();
  const std::string password = std::exchange(device.password, "wrong");
  const auto refused = device.StartUp();
  EXPECT_EQ(refused.status, 401);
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
  EXPECT_EQ(second.StartUp().status, 401);
}

TEST(TestServerAccountsTest, ANewPlayerAcceptsTheTermsOnceAndGrowsWithPlay) {
  const TemporaryFolder folder;
  TestServer server(folder.path, {.newcomer = {.hasTermsToAccept = true}});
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
  server.DealNext("TS 9H 9S 8D");
  device.Post(TABLE + "Deal", R"({"Wagers": [0, 500]})");
  const Json common = device.Post(TABLE + "Stand").body["Common"];
  EXPECT_EQ(common["LevelUpEvent"]["Level"].Text(), "2");
  EXPECT_EQ(common["Balances"]["Experience"].Text(), "500");
  EXPECT_EQ(As<Decimal>(common["Balances"]["Credits"]), 5000 + 500 + 200);
  EXPECT_EQ(common["LoyaltyAccumulator"]["FishbowlRolledOver"].Text(), "true");
}

TEST(TestServerAccountsTest, ARestartInTheMiddleOfARoundLosesNothing) {
  const TemporaryFolder folder;
  ServerSide::Settings settings = ForOldHands();
  settings.data = folder / "players.db";
  std::string password, authorization;
  Json before;
  {
    TestServer server(folder.path, settings);
    server.Start();
    Device device(server);
    device.Register();
    device.StartUp();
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
  const std::string kept = ReadFile(settings.data, 1 << 20).value();
  EXPECT_EQ(kept.find(password), kept.npos) << "the password stands in the file";
}

TEST_F(TestServerTest, ItFailsAsATestWishesAndOnlyOnce) {
  server.DealNext("2S 9H 3S 8D 4C 5C");
  server.Fail({.path = "Deal", .noAnswer = true});
  EXPECT_EQ(Credits(), 10'000);
  EXPECT_EQ(device->Post(TABLE + "Deal", DEAL).status, 0);
  EXPECT_EQ(Credits(), 9'900) << "it did act";
  const Json state = device->Get(TABLE + "Recovery").body;
  EXPECT_EQ(state["Common"]["Balances"]["Deltas"][0]["Amount"].Text(), "-100") << "the lost news come again";

  const auto cards = [&] {
    return device->Get(TABLE + "State").body["State"]["Seats"][1]["Hands"][0]["Cards"].Size();
  };
  for (const int status : {401, 403, 500}) {
    server.Fail({.path = "Hit", .refusal = status});
    EXPECT_EQ(device->Post(TABLE + "Hit").status, status);
  }
  EXPECT_EQ(cards(), 2u);
  server.Fail({.path = "Hit", .status = 500});
  EXPECT_EQ(device->Post(TABLE + "Hit").status, 500);
  EXPECT_EQ(cards(), 3u);
  server.Fail({.body = "{\"State\": "});
  EXPECT_FALSE(device->Post(TABLE + "Hit").body.HasValue());
  EXPECT_EQ(cards(), 4u);

  server.Fail({.delaySeconds = 0.05f});
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(device->Get("heartbeat").status, 200);
  EXPECT_GE(std::chrono::steady_clock::now() - start, 50ms);
}

TEST(TestServerFilesTest, ItServesTheContentFolderAndNothingBesideIt) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder / "packed/assetbundles");
  std::ofstream(folder / "packed/assetbundles/main") << "bundle";
  std::ofstream(folder / "secret") << "secret";
  TestServer server(folder / "packed");
  server.Start();

  httplib::Client client("127.0.0.1", server.Port());
  const auto file = client.Get("/content/assetbundles/main");
  EXPECT_EQ(file->body, "bundle");
  EXPECT_TRUE(DateTime::Parse(file->get_header_value("Date")));
  for (const char* path :
       {"/content/nothing", "/content/../secret", "/content/%2e%2e/secret", "/secret", "/"}) {
    EXPECT_EQ(client.Get(path)->status, 404) << path;
  }
  TestServer second(folder.path);
  EXPECT_THROW(second.Start(server.Port()), std::runtime_error);
}

}  // namespace
}  // namespace Velmora
