/*
 * Checks the operations built on the network manager: which request each one sends, and what is
 * asked of the server before a failed move or spin goes out again. The fixture gives the facade an
 * index of areas, sets an authentication provider and retries lost connections at once. A test
 * scripts http.answer, starts an operation, plays frames and compares Requests(), the sent
 * requests as text, and Diary(). Both empty what they read, so one test can go through several
 * cases.
 */
#include "engine/value/Text.h"
#include "game/net/AuthenticationProvider.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Account.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Index.h"
#include "game/net/models/Slots.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {
namespace {

/// The facade with an index in which each area's path is its name in small letters.
class OperationsTest : public NetworkTest {
 protected:
  Ref<GameServer> server = GameServer::GetInstance();

  OperationsTest() {
    Index index;
    for (const char* area : {"Balances", "Challenges", "Coupon", "Credentials", "TermsOfService"}) {
      index.paths.Set(area, ToLower(area));
    }
    // The games stand in a table of their own under Games; RurezozuSlots gets the path
    // rurezozuslots, which the spin test expects.
    for (const char* game : {"RizazedSlots", "RurezozuSlots"})
      index.paths.Slot("Games").Set(game, ToLower(game));
    server->InitializeDynamicEndpointControllers(index);
    network->SetAuthenticationProvider(std::make_shared<TokenAuthenticationProvider>("session"));
    NetworkManager::OnNetworkError.Subscribe(player, [](const Callback<>& retry) { retry(); });
  }

  /// The requests since the last call: "POST coupon/x/analytics", with the body if there is one.
  std::string Requests() {
    std::string text;
    for (const HttpRequest& request : std::exchange(http.sent, {})) {
      // Every request is sent as a POST, so the method that counts is in this header, and without
      // it the request really is a POST.
      const std::string* override = request.headers.Find("X-HTTP-Method-Override");
      text += (text.empty() ? "" : ", ") + (override ? *override : std::string("POST")) + " " +
              request.url.substr(std::string("https://play.example/api/").size());
      // A single blank is what a request without content carries.
      if (request.body != " ") text += " " + request.body;
    }
    return text;
  }
};

TEST_F(OperationsTest, EachOperationHasItsRequest) {
  using enum MigrationStrategy;
  // The common base lets calls with different answers share one table. Escaping is part of the
  // check: the coupon "a/b?c" must stay one path part, a%2Fb%3Fc.
  const std::pair<ServerCallBase, const char*> cases[] = {
      {server->GetBalances(), "GET balances"},
      {server->AcceptTermsOfService(), "POST termsofservice/accept"},
      {server->Coupon_Redeem("a/b?c"), "POST coupon/a%2Fb%3Fc/analytics"},
      {server->Strip_GetState(true), "GET challenges/strip/Blackjack"},
      {server->LinkAccount_AssociateFacebook("fb", MigrateAll),
       R"(POST credentials/facebook {"FacebookAccessToken":"fb","EmailAddress":null,"Password":null,"MigrationStrategy":1})"},
      {server->LinkAccount_AssociateApple("ap", "Ada", "L", MigrateNone),
       R"(POST credentials/apple {"PreviewAppleToken":"ap","MigrationStrategy":0,"FirstName":"Ada","LastName":"L"})"},
  };
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("{}"); };
  for (const auto& [call, expected] : cases) {
    // Only the request is taken over, not the operation's own answer type, so "{}" will do as the
    // answer to all of them.
    ServerCall<>(call.Request()).Send();
    Frames(2);
    EXPECT_EQ(Requests(), expected);
  }
}

TEST_F(OperationsTest, AreasThatTheServerDoesNotHaveFailWithoutARequest) {
  Index without;
  // The index needs some path, even an empty table, because one without paths would leave the
  // controllers of the fixture in place.
  without.paths.Set("Games", Json::Object());
  server->InitializeDynamicEndpointControllers(without);
  server->GetBalances().Then(&player, [] {}, [this] { diary.emplace_back("failed"); });
  // No frame has been played: the failure comes at once, and without a fatal event.
  EXPECT_EQ(Diary(), "failed");
  EXPECT_EQ(Requests(), "");
}

TEST_F(OperationsTest, AnIndexWithoutPathsChangesNothing) {
  server->InitializeDynamicEndpointControllers(Index());
  // Still the path that the fixture's index gave.
  EXPECT_EQ(server->GetBalances().Request().request.uri, "balances");
}

TEST_F(OperationsTest, OnlyCouponsThatTheServerExplainsAreTheCallersMatter) {
  const auto redeem = [this](int status, const char* type) {
    http.answer = [=](const HttpRequest&) {
      // The body is the same each time, so only the status and the content type decide.
      HttpAnswer answer = ScriptedHttp::Status(status, R"({"CouponExpired":true})");
      answer.headers.Set("Content-Type", type);
      return answer;
    };
    server->Coupon_Redeem("x").Then(
        &player, [] {},
        [this](const ServerFailure& failure) {
          const auto why = As<CouponRedemptionErrorResponse>(Json::ParseOrNone(failure.json));
          diary.emplace_back(why.couponExpired ? "expired" : "?");
        });
    Frames(3);
    return Diary();
  };
  // With this empty task as the refresh, a refusal that isn't handed to the caller leaves nothing
  // in the diary, which tells it from "expired".
  world.The<SessionPorts>().appRefresh = [] { return Task<bool>(); };
  EXPECT_EQ(redeem(400, "application/json"), "expired");
  EXPECT_EQ(redeem(401, "application/json"), "");
  EXPECT_EQ(redeem(400, "text/html"), "");
}

TEST_F(OperationsTest, ASocialIdentityGetsTheDevicesAccountOnlyIfItHasNone) {
  // The requests below must carry the Basic authorization of the device, although the fixture has
  // set a token provider.
  DeviceAuthenticationProvider::SaveCredentials("password");
  std::string prepared;
  world.The<SessionPorts>().prepAuthToUseApple = [&](const std::string& token) { prepared = token; };
  for (const bool hasAccount : {true, false}) {
    http.answer = [=](const HttpRequest& request) {
      EXPECT_TRUE(request.headers.Find("Authorization")->starts_with("Basic "));
      // One answer serves both requests of the second round: as a preview it names no associated
      // account, and as the reply to the association it brings the credits.
      return ScriptedHttp::Success(hasAccount ? R"({"AnyAccountsAssociated":true,"PreviewAppleToken":"p1"})"
                                              : R"({"PreviewAppleToken":"p2","CreditsAwarded":500})");
    };
    const TaskResult<bool> done = server->StartTask(server->AssociateAppleAccount("j&wt", "Ada", "L"));
    Frames(5);
    EXPECT_TRUE(done.Value());
    EXPECT_EQ(server->credentialsPreview->anyAccountsAssociated, hasAccount);
    EXPECT_EQ(server->credentialsResponse != nullptr, !hasAccount);
    // The token comes from the preview's answer and is passed on in both rounds, whether or not an
    // association follows.
    EXPECT_EQ(prepared, hasAccount ? "p1" : "p2");
    const std::string preview = "GET credentials/preview/apple?appleJWTToken=j%26wt";
    // If the identity already has an account, it ends with the preview. Otherwise the association
    // follows with the preview's token p2, not with the one that the caller gave.
    EXPECT_EQ(Requests(), hasAccount
                              ? preview
                              : preview + R"(, POST credentials/apple {"PreviewAppleToken":"p2",)"
                                          R"("MigrationStrategy":0,"FirstName":"Ada","LastName":"L"})");
  }
}

TEST_F(OperationsTest, AFailedMoveAtATableIsSentAgainWithTheStripAsItIsNow) {
  int strips = 0;
  world.The<SessionPorts>().processNewStripState = [&](const auto& state) {
    strips += state->activeChallengeId;
  };
  world.The<SessionPorts>().appRefresh = []() -> Task<bool> { co_return true; };
  // Only the first hit is refused. The success fits the strip and the score alike, since each
  // model takes the fields it knows.
  http.answer = [moves = 0](const HttpRequest& request) mutable {
    if (request.url.ends_with("hit") && moves++ == 0) return ScriptedHttp::Status(500);
    return ScriptedHttp::Success(R"({"ActiveChallengeId":5,"Points":7})");
  };
  ServerCall<Score>(area.Post({"hit"}).With(Recovery::Blackjack)).Then(&player, [this] {
    diary.emplace_back("hit");
  });
  Frames(10);
  // The strip is fetched between the two attempts, so the move goes out again on top of the
  // present state.
  EXPECT_EQ(Requests(), "POST area/hit, GET challenges/strip/Blackjack, POST area/hit");
  // A sum of ids, so 5 also means that the strip was processed just once; twice would make 10.
  EXPECT_EQ(strips, 5);
  EXPECT_EQ(Diary(), "restored, announced 7, hit");
}

TEST_F(OperationsTest, AFailedSpinIsSentAgainOnlyAtTheSameMachine) {
  world.The<SessionPorts>().appRefresh = []() -> Task<bool> { co_return true; };
  // Fails one spin: before is the machine as the game knows it, and now is what the server says of
  // its state when the recovery asks.
  const auto spin = [this](std::shared_ptr<GameModels::MetaData> before, const char* now, bool hasStrip) {
    world.The<CurrentMachine>().metaData = std::move(before);
    world.The<SessionPorts>().hasStripState = [=] { return hasStrip; };
    http.answer = [=, spins = 0](const HttpRequest& request) mutable {
      // Only the first spin fails, so a fatal end comes from the recovery and not from a second
      // refusal.
      if (request.url.ends_with("spin") && spins++ == 0) return ScriptedHttp::Status(500);
      return ScriptedHttp::Success(request.url.ends_with("state") ? now : "{}");
    };
    ServerCall<>(area.Post({"spin"}).With(Recovery::Slots)).Then(&player, [this] {
      diary.emplace_back("spun");
    });
    Frames(10);
    return Requests() + ": " + Diary();
  };
  const auto inBonusGame = std::make_shared<RurezozuGameModels::MetaData>();
  inBonusGame->gameToLaunch = "Rurezozu_HiLoBonus";
  const char* const SAME = R"({"GameToLaunch":"Rurezozu_HiLoBonus"})";
  // Without a machine there is nothing to compare with, so the recovery gives up before it asks
  // for a state.
  EXPECT_EQ(spin(nullptr, "", true), "POST area/spin: fatal");
  EXPECT_EQ(spin(inBonusGame, SAME, true),
            "POST area/spin, GET rurezozuslots/state, POST area/spin: restored, spun");
  // If the game has no strip either, that is fetched too before the spin is repeated.
  EXPECT_EQ(spin(inBonusGame, SAME, false),
            "POST area/spin, GET rurezozuslots/state, GET challenges/strip/Blackjack, POST area/spin: "
            "restored, spun");
  // The game is in the bonus and the server names no game to launch: the spin would hit another
  // game, so it isn't repeated.
  EXPECT_EQ(spin(inBonusGame, "{}", true), "POST area/spin, GET rurezozuslots/state: fatal");
  // Here neither side names a game to launch, which counts as the same machine. The type of the
  // metadata decides whose state is asked for.
  EXPECT_EQ(spin(std::make_shared<RizazedGameModels::MetaData>(), "{}", true),
            "POST area/spin, GET rizazedslots/state, POST area/spin: restored, spun");
}

}  // namespace
}  // namespace Velmora
