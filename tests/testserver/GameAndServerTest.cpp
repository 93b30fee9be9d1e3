#include <gmock/gmock.h>

#include "engine/value/Encoding.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/models/games/BlackjackTables.h"
#include "tests/game/net/LiveServerTest.h"
#include "testserver/GameApi.h"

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

TEST_F(LiveServerTest, ADeviceRegistersOnceAndFindsItsAccountAgain) {
  ASSERT_TRUE(Connect());
  const std::string account = info->accountId;
  ASSERT_TRUE(Connect());
  EXPECT_EQ(info->accountId, account);
  EXPECT_EQ(Diary(), "");
  EXPECT_EQ(Ask(GameServer::GetInstance()->GetBalances())->credits, 5000);
}

}  // namespace
}  // namespace Velmora
