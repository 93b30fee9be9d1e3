#include <chrono>
#include <gmock/gmock.h>

#include "engine/value/Encoding.h"
#include "engine/web/CurlHttp.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/models/BlackjackTables.h"
#include "game/net/models/StartUpInfo.h"
#include "tests/game/net/NetworkTest.h"
#include "tests/support/TemporaryFolder.h"
#include "testserver/TestServer.h"

namespace Velmora {
namespace {

/// The keys of `told` that come to nothing when the game reads it.
void FindUnread(const Json& told, const Json& read, const std::string& place, std::set<std::string>& unread) {
  for (std::size_t i = 0; told.Is(Json::Kind::List) && i < told.Size(); ++i)
    FindUnread(told[i], read[i], place, unread);
  for (const auto [key, value] : told.Members()) FindUnread(value, read[key], std::string(key), unread);
  if (told.Text() != read.Text()) unread.insert(place);
}

TEST(GameAndServerTest, TheGameReadsEveryWordOfTheServer) {
  ServerSide::GameApi server({});
  std::string authorization;
  const auto ask = [&](const char* method, const char* path, const char* body = "") {
    return server.Do({method, path, authorization, body, "http://127.0.0.1"}).body;
  };
  std::set<std::string> unread;
  const Json device = ask("POST", "users/device", R"({"DeviceId": "one"})");
  authorization = "Basic " + ToBase64("device-one:" + std::string(device["Password"].Text()));
  const Json start = ask("GET", "startup");
  FindUnread(start, ToJson(As<StartUpInfo>(start)), "", unread);

  authorization = "Token " + std::string(start["AccessToken"].Text());
  server.DealNext("8S 9H 8D TD 3C TH 2C KS 5C");
  ask("POST", "singledeckblackjack/1/Deal", R"({"Wagers": [0, 500]})");
  for (const char* move : {"Split", "Stand", "Stand"}) {
    const Json table = ask("POST", ("singledeckblackjack/1/" + std::string(move)).c_str());
    FindUnread(table, ToJson(As<SingleDeckGameState>(table)), "", unread);
  }
  // The first is read by a setter, the others are not used.
  EXPECT_THAT(unread, testing::ElementsAre("FacebookAuthMode", "IsAnonymous", "LoyaltyAwarded"));
}

/// A game whose requests go over the real network.
struct GameOnTheNetwork : NetworkTest {
  GameOnTheNetwork() {
    server.Start();
    network->SetRootUrl(server.Address() + "/");
    network->SetClientVersion("1.0.0.1");
    http.answer = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
      const auto [answer, isNew] = answers.try_emplace(request.url);
      if (isNew) curl.Send(request, [&kept = answer->second](HttpAnswer given) { kept = std::move(given); });
      curl.Wait(0.01f);
      curl.Poll();
      return answer->second ? answers.extract(answer).mapped() : std::nullopt;
    };
  }

  bool Until(const std::function<bool()>& done) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!done() && std::chrono::steady_clock::now() < end) Frames();
    return done();
  }
  std::shared_ptr<StartUpInfo> Connect() {
    std::shared_ptr<StartUpInfo> info;
    network->Connect({player, [&](std::shared_ptr<StartUpInfo> given) { info = std::move(given); }},
                     ConnectionType::Initial);
    Until([&] { return info != nullptr; });
    return info;
  }

  TemporaryFolder folder;
  TestServer server{folder.path};
  std::map<std::string, std::optional<HttpAnswer>> answers;  // to what is under way
  CurlHttp curl;
};

TEST_F(GameOnTheNetwork, RegistersOnceAndFindsItsAccountAgain) {
  const auto first = Connect(), second = Connect();
  ASSERT_TRUE(first && second);
  EXPECT_EQ(first->accountId, second->accountId);
  EXPECT_EQ(Diary(), "");

  std::optional<Decimal> credits;
  RadezidarIdeDodAvazadIreror::GetInstance()->GetBalances().Then(
      &player, [&](const Balances& balances) { credits = balances.credits; }, [] {});
  EXPECT_TRUE(Until([&] { return credits.has_value(); }));
  EXPECT_EQ(credits, 5000);
}

}  // namespace
}  // namespace Velmora
