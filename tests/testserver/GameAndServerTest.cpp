/*
 * Holds the game's models and the test server against each other. One test turns each answer into
 * the game's type and back to JSON, then lists the keys whose values got lost on the way. The
 * other connects the game twice and expects the same account.
 */
#include <gmock/gmock.h>

#include "game/net/GameServer.h"
#include "game/net/models/games/BlackjackTables.h"
#include "tests/game/net/LiveServerTest.h"
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

/// The keys of `told` that come to nothing when the game reads it.
void FindUnread(const Json& told, const Json& read, const std::string& place, std::set<std::string>& unread) {
  // List items keep the key of their list, while members pass on their own: in {"A": {"B": 1}} a
  // lost 1 is reported as "B", without its path.
  for (std::size_t i = 0; told.Is(Json::Kind::List) && i < told.Size(); ++i)
    FindUnread(told[i], read[i], place, unread);
  for (const auto [key, value] : told.Members()) FindUnread(value, read[key], std::string(key), unread);
  const bool isName = told.Is(Json::Kind::Text) && read.Is(Json::Kind::Number);  // of an enumeration's value
  // Numbers are compared by value, so 5 and 5.0 are the same although their texts differ.
  const bool isSameNumber =
      told.Is(Json::Kind::Number) && read.Is(Json::Kind::Number) && As<Decimal>(told) == As<Decimal>(read);
  if (told.Text() != read.Text() && !isName && !isSameNumber) unread.insert(place);
}

TEST_F(CasinoTest, TheGameReadsEveryWordOfTheServer) {
  std::set<std::string> unread;
  const Json start = Enter({.level = 9, .hasTermsToAccept = true});
  FindUnread(start, ToJson(As<StartUpInfo>(start)), "", unread);
  for (const char* table : {"singledeckblackjack/2/", "drelmjackblackjack/1/", "progressiveblackjack/1/"}) {
    // The side bet goes by the table's first letter: 10 for "s", 50 for "p", none for "d".
    const int sideBet = table[0] == 's' ? 10 : table[0] == 'p' ? 50 : 0;
    // The two eights allow the split, and each hand then needs its own Stand.
    for (const Json& answer : Play(table, "8S 9H 8D TD 3C 4H 2C 5S 5C 6C", "Split Stand Stand", sideBet))
      FindUnread(answer, ToJson(As<BlackjackGameState>(answer)), "", unread);
  }
  // These are read by setters, or not used.
  EXPECT_THAT(unread, testing::UnorderedElementsAre("ActionId", "FacebookAppScopedId", "LoyaltyAwarded",
                                                    "ProgressComplete"));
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
