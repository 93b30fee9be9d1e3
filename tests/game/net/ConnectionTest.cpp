/*
 * Checks how a session begins, is renewed and ends, mostly by the exact order of the requests.
 * ConnectionTest answers them from SmallServer through a scripted HTTP layer; LiveServerTest runs
 * the same client against a live server. A connection asks for the index, registers the device if
 * no password is kept, starts up with Basic credentials, and from then on sends the token it was
 * given. What the player is told, such as "restored" or "fatal", gathers in a diary to which tests
 * add their own entries.
 */
#include <chrono>
#include <gmock/gmock.h>
#include <httplib.h>
#include <thread>

#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/Encoding.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/net/models/Account.h"
#include "game/net/models/Balances.h"
#include "game/net/models/Challenges.h"
#include "tests/game/net/LiveServerTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* DEVICE = "device-00000000000000000000000000000001";

/// The beginning of the server: one account, whose password it changes when told to.
struct SmallServer {
  // Tests change these two in mid-session, so that what the client still holds is refused.
  std::string password = "first", token = "session";
  // The Index entry moves the index itself: the first connection asks for "index", later ones for
  // "index2".
  std::string index =
      R"({"Paths":{"Startup":"start","Users":"users","Heartbeat":"heartbeat","DeviceInfo":"device",)"
      R"("Index":"index2","Games":{"SingleDeckBlackjack":"games/single"}}})";
  std::vector<std::string> asked;

  // Notes the path and who asks, then answers. The index and the registration are open to
  // everyone, "start" takes only the device with its current password, and everything else only
  // the current token.
  HttpAnswer operator()(const std::string& path, const std::string& authorization) {
    asked.push_back(path + (authorization.empty() ? "" : " by " + authorization));
    const auto is = [&](const char* user) {
      return authorization == "Basic " + ToBase64(std::string(user) + ":" + password);
    };
    if (path.starts_with("index")) return Dated(ScriptedHttp::Success(index));
    if (path == "users/device") return ScriptedHttp::Success(R"({"Id":"1","Password":")" + password + "\"}");
    if (path == "start") return is(DEVICE) ? ScriptedHttp::Success(StartUp()) : ScriptedHttp::Status(401);
    return authorization == "Token " + token ? ScriptedHttp::Success("") : ScriptedHttp::Status(401);
  }

  std::string StartUp() const {
    // SendDeviceInfo is why "device" follows a start-up in the expected lists, and the interval is
    // the one the heartbeat test counts with.
    return R"({"SendDeviceInfo":true,"HeartbeatIntervalSeconds":60,)"
           R"("AssetRootUrl":"https://cdn.example/mobile/","AccessToken":")" +
           token + "\"}";
  }
  // The client takes the server's time from this header, as the first test checks.
  static HttpAnswer Dated(HttpAnswer answer) {
    answer.headers.Set("Date", "Wed, 21 Oct 2015 07:28:00 GMT");
    return answer;
  }
};

class ConnectionTest : public NetworkTest {
 protected:
  SmallServer server;
  std::shared_ptr<StartUpInfo> info;

  ConnectionTest() {
    network->SetClientVersion("1.0.0.1");
    // Calls the member server each time, so a password or token changed later counts from the next
    // request on. The common root is cut off to keep the noted paths short.
    http.answer = [this](const HttpRequest& request) {
      const std::string* authorization = request.headers.Find("Authorization");
      return server(request.url.substr(std::string("https://play.example/api/").size()),
                    authorization ? *authorization : "");
    };
  }

  /// What the server is asked from a connection on.
  std::vector<std::string> Connect() {
    // Both are emptied first, so the list covers this connection alone and info stays null if it
    // fails.
    server.asked.clear();
    info.reset();
    network->Connect({player, [this](std::shared_ptr<StartUpInfo> given) { info = std::move(given); }},
                     ConnectionType::Initial);
    Seconds(1);
    return server.asked;
  }
  std::string Basic(std::string_view password) const {
    return " by Basic " + ToBase64(DEVICE + (":" + std::string(password)));
  }
};

TEST_F(ConnectionTest, TheDeviceIsRegisteredOnceAndAgainWhenItsPasswordIsRefused) {
  std::vector<DateTime> times;
  NetworkManager::OnGetServerTime.Subscribe(player, [&](DateTime time) { times.push_back(time); });
  EXPECT_THAT(Connect(),
              ElementsAre("index", "users/device", "start" + Basic("first"), "device by Token session"));
  ASSERT_TRUE(info);
  EXPECT_EQ(info->assetRootUrl, "https://cdn.example/");
  EXPECT_TRUE(network->IsConnected());
  EXPECT_EQ(network->SessionCount(), 1);
  EXPECT_EQ(network->GetEndpoint("SingleDeckBlackjack"), "games/single");
  EXPECT_THAT(times, ElementsAre(DateTime(2015, 10, 21, 7, 28)));
  EXPECT_EQ(*http.sent[0].headers.Find("X-Client-Version"), "1.0.0.1");
  EXPECT_EQ(*http.sent[0].headers.Find("X-Store-Type"), "GooglePlay");
  EXPECT_FALSE(http.sent[0].headers.Has("X-Device-Ad-ID"));

  // The password is kept from the first time, so the device isn't registered again.
  EXPECT_THAT(Connect(), ElementsAre("index2", "start" + Basic("first"), "device by Token session"));
  server.password = "second";
  // A refused password ends this attempt, but it is also dropped: the next connection registers
  // anew and gets the second one.
  EXPECT_THAT(Connect(), ElementsAre("index2", "start" + Basic("first")));
  EXPECT_FALSE(info);
  EXPECT_FALSE(network->IsConnected());
  EXPECT_EQ(Diary(), "fatal");
  EXPECT_THAT(Connect(),
              ElementsAre("index2", "users/device", "start" + Basic("second"), "device by Token session"));
  // Four connections were made, and the refused one doesn't count as a session.
  EXPECT_EQ(network->SessionCount(), 3);
}

TEST_F(ConnectionTest, APasswordAmongTheSettingsMovesToTheProtectedStore) {
  world.The<KeyValueStore>().SetText("user_password", "first");
  // A password found among the settings is as good as a registration, so "users/device" is missing
  // from the list.
  EXPECT_THAT(Connect(), ElementsAre("index", "start" + Basic("first"), "device by Token session"));
  EXPECT_FALSE(world.The<KeyValueStore>().Has("user_password"));
  EXPECT_EQ(world.The<ProtectedStore>().Get("user_password"), "first");
}

TEST_F(ConnectionTest, AnIndexWithoutPathsEndsInTheDialogThatRestarts) {
  // No paths, empty paths, paths without a start-up, and a list where an object belongs.
  for (const char* index : {"{}", R"({"Paths":{}})", R"({"Paths":{"Users":"users"}})", "[]"}) {
    server.index = index;
    Connect();
    EXPECT_THAT(Diary(), testing::EndsWith("fatal")) << index;
  }
}

TEST_F(ConnectionTest, ANewAccountIsOfferedWithoutForgettingTheOldOne) {
  Connect();
  http.answer = [this](const HttpRequest& request) {
    if (!request.url.ends_with("start")) return ScriptedHttp::Success(server.index);
    // Unlike the bare 401 of the first test, this one carries a flag in its body, and the kept
    // password must survive it.
    HttpAnswer refusal = ScriptedHttp::Status(401, R"({"ShouldCreateNewAccount":true})");
    refusal.headers.Set("Content-Type", "application/json");
    return refusal;
  };
  Connect();
  EXPECT_EQ(Diary(), "new account");
  EXPECT_EQ(world.The<ProtectedStore>().Get("user_password"), "first");
}

TEST_F(ConnectionTest, AConnectionBeginsAnewWhileARetryIsOffered) {
  NetworkManager::OnNetworkError.Subscribe(player, [this] { diary.emplace_back("offered"); });
  const auto online = std::exchange(http.answer, [](const HttpRequest&) { return ScriptedHttp::NoAnswer(); });
  Connect();
  EXPECT_EQ(Diary(), "offered");
  http.answer = online;
  // The offered retry is left untouched; a new connection must not depend on it.
  Connect();
  EXPECT_TRUE(info);
}

TEST_F(ConnectionTest, WhoAsksBeforeThereIsASessionWaitsForIt) {
  // The time arrives with the answer to the index, before any token exists, so this request has to
  // wait for the start-up.
  NetworkManager::OnGetServerTime.Subscribe(player, [this] { ServerCall<>(area.Get()).Send(); });
  EXPECT_THAT(Connect(), ElementsAre("index", "users/device", "start" + Basic("first"),
                                     "area by Token session", "device by Token session"));
}

TEST_F(ConnectionTest, WhatWaitsBehindTheStartUpAnswerTravelsWithItsToken) {
  Connect();
  server.asked.clear();
  // A token from Connect is still at hand, yet the request sent right behind the start-up must
  // wait for its answer.
  network->StartUp({});
  ServerCall<>(area.Get()).Send();
  Seconds(1);
  EXPECT_THAT(server.asked,
              ElementsAre("start" + Basic("first"), "area by Token session", "device by Token session"));
}

TEST_F(ConnectionTest, WhatWaitsBehindARefusedTokenTravelsWithTheNext) {
  Connect();
  server.asked.clear();
  server.token = "next";
  for (const char* name : {"claim", "tap"}) {
    ServerCall<>(area.Post({name})).Then(&player, [this, name] { diary.emplace_back(name); });
  }
  Seconds(1);
  // The claim is refused with the old token and a start-up follows. The tap, waiting behind it,
  // goes first with the new token, and the claim is repeated last.
  EXPECT_THAT(server.asked,
              ElementsAre("area/claim by Token session", "start" + Basic("first"), "area/tap by Token next",
                          "device by Token next", "area/claim by Token next"));
  EXPECT_EQ(Diary(), "tap, restored, claim");
}

TEST_F(ConnectionTest, WhoWaitsToBeAskedAgainHearsAtOnceOfANewConnection) {
  Connect();
  server.token = "next";
  // No value means that the answer is still outstanding. The handler is copied into the new one
  // before it is replaced, so the other requests are answered as before.
  http.answer = [answer = http.answer](const HttpRequest& request) {
    const bool isSlow = request.url.ends_with("device") || request.url.ends_with("index2");
    return isSlow ? std::nullopt : answer(request);
  };
  const auto claim = Begin(ServerCall<>(area.Post({"claim"})));
  Seconds(1);
  EXPECT_TRUE(claim.IsRunning()) << "what the new session asks for goes first";
  // This connection hangs at its index, so the claim can't have been sent again; it is over
  // because it was told of the new beginning.
  Connect();
  EXPECT_TRUE(claim.IsOver());
}

TEST_F(ConnectionTest, NothingTravelsWithATokenThatAFailedStartUpMayHaveEnded) {
  Connect();
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Status(500); };
  network->StartUp({});
  Seconds(1);
  // Only what is sent from here on counts. The old token is still known, but the failed start-up
  // may have put another in its place on the server.
  http.sent.clear();
  ServerCall<>(area.Get()).Send();
  Seconds(1);
  EXPECT_TRUE(http.sent.empty());
}

TEST_F(ConnectionTest, AfterAResetRequestsWaitForTheNextSession) {
  Connect();
  network->StartUp({});
  network->Reset();
  http.sent.clear();
  ServerCall<>(area.Get()).Send();
  Seconds(1);
  EXPECT_TRUE(http.sent.empty());
}

TEST_F(ConnectionTest, AfterALongOutageAMoveCanStillBeRecovered) {
  Connect();
  Callback<> retry;
  NetworkManager::OnNetworkError.Subscribe(player, [&](const Callback<>& offered) { retry = offered; });
  int moves = 0;
  http.answer = [&, online = http.answer](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (!request.url.ends_with("move")) return online(request);
    // The first move gets no answer, the second a 500, and the third goes through. Each failure is
    // followed by one "restored" in the diary.
    return ++moves == 1 ? ScriptedHttp::NoAnswer() : moves == 2 ? ScriptedHttp::Status(500) : online(request);
  };
  ServerCall<>(area.Post({"move"})).Then(&player, [this] { diary.emplace_back("moved"); });
  Seconds(200);
  retry();
  Seconds(1);
  EXPECT_EQ(Diary(), "restored, restored, moved");
}

TEST_F(ConnectionTest, TheHeartbeatWaitsForQuiet) {
  int signs = 0;
  EventManager::HeartbeatSuccess.Subscribe(player, [&] { ++signs; });
  Connect();
  server.asked.clear();
  const ServerCall<> balances = area.Get();
  // The pauses of 50 seconds stay below the interval of 60, so 200 seconds pass without a
  // heartbeat.
  for (int i = 0; i < 4; ++i) {
    Seconds(50);
    balances.Send();
  }
  EXPECT_THAT(server.asked, testing::Each(HasSubstr("area")));
  server.asked.clear();
  // The game's time stands still from here on, and the heartbeat has to go on regardless.
  world.clock.scale = 0;
  Seconds(59);
  EXPECT_THAT(server.asked, testing::SizeIs(1));  // the last of the others
  signs = 0;
  // Together with the 59 seconds before, this reaches 180.5 seconds after the last request, so
  // heartbeats fall due at 60, 120 and 180.
  Seconds(121.5);
  EXPECT_THAT(server.asked, ElementsAre(HasSubstr("area"), "heartbeat by Token session",
                                        "heartbeat by Token session", "heartbeat by Token session"));
  EXPECT_EQ(signs, 3);

  http.answer = [this](const HttpRequest&) {
    return diary.emplace_back("refused"), ScriptedHttp::Status(401);
  };
  // Five intervals pass but only one heartbeat is noted: after a refusal they stop.
  Seconds(300);
  EXPECT_EQ(Diary(), "refused");
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success(""); };
  http.sent.clear();
  balances.Send();
  Seconds(62);
  // The request itself and one heartbeat 60 seconds later: a success sets them going again.
  EXPECT_EQ(http.sent.size(), 2u);
}

TEST_F(LiveServerTest, ASessionBeginsAndLives) {
  int signs = 0;
  EventManager::HeartbeatSuccess.Subscribe(player, [&] { ++signs; });
  ASSERT_TRUE(Connect());
  EXPECT_TRUE(network->IsConnected());
  EXPECT_TRUE(PlayUntil([&] { return signs == 2; }));
  const auto gameServer = GameServer::GetInstance();
  const ServerAnswer<Balances> balances = Ask(gameServer->GetBalances());
  ASSERT_TRUE(balances);
  EXPECT_GT(balances->credits, 0);
  EXPECT_TRUE(Ask(gameServer->AcceptTermsOfService()));
  EXPECT_TRUE(Ask(gameServer->Strip_GetState(false)));
  EXPECT_EQ(Diary(), "");
}

TEST_F(LiveServerTest, AnAccountIsGivenToIdentitiesAndItsSessionEndsWithALogout) {
  ASSERT_TRUE(Connect());
  const UsersController users("users");
  EXPECT_TRUE(Ask(users.PutFacebookUser("test-7")));
  EXPECT_TRUE(Ask(users.PutAppleUser("j." + ToBase64(R"({"sub":"7"})") + ".t")));
  // The identity is already taken by the call above, which the server reports as a conflict.
  EXPECT_EQ(Ask(users.PutFacebookUser("test-7")).WhyNot().errorCode, 409);
  const LogoutController logout("logout");
  EXPECT_TRUE(Ask(logout.Logout()));
  // The first logout has ended the token, so the second is refused.
  EXPECT_EQ(Ask(logout.Logout()).WhyNot().errorCode, 401);
}

TEST_F(LiveServerTest, ASessionKeepsItsSecretsWhateverIsLogged) {
  std::string lines;
  world.The<LogSink>().write = [&](LogKind, std::string_view line) { lines += line; };
  // Turns on every filter, so that as much as possible reaches the log before it is searched.
  for (int filter = 0; filter <= int(KQLog::LogFilter::NOFILTER); ++filter)
    KQLog::ActivateFilter(KQLog::LogFilter(filter));
  ASSERT_TRUE(Connect());
  const auto gameServer = GameServer::GetInstance();
  gameServer->StartTask(gameServer->AssociateAppleAccount("j.w.t", "Ada", "Lovelace"));
  ASSERT_TRUE(PlayUntil([&] { return lines.find("credentials/preview/apple") != lines.npos; }));
  ASSERT_TRUE(PlayUntil([this] { return !diary.empty(); }));
  // Proves that the start-up answer was logged at all; without it the searches below could pass on
  // an empty log.
  EXPECT_THAT(lines, HasSubstr(R"("AccessToken":"***")"));
  EXPECT_THAT(lines, testing::Not(HasSubstr(R"("Jackpots")")));
  const std::string password = world.The<ProtectedStore>().Get("user_password");
  // The password is looked for in its Basic form as well, since a plain search wouldn't find it in
  // Base64.
  for (const std::string& secret : {info->accessToken, password, ToBase64(DEVICE + (":" + password)),
                                    std::string("j.w.t"), std::string("Lovelace")})
    EXPECT_THAT(lines, testing::Not(HasSubstr(secret)));
}

TEST_F(LiveServerTest, ASessionBeginsWhateverAnswerIsLost) {
  for (const char* path : {"index", "device", "startup"}) server.Fail({.path = path, .noAnswer = true});
  EXPECT_TRUE(Connect());
  // One pair for each of the three lost answers. Reading the diary empties it, which the wait
  // below relies on.
  EXPECT_EQ(Diary(), "retry, restored, retry, restored, retry, restored");
  server.Fail({.path = "startup", .refusal = 401});
  network->Connect({}, ConnectionType::Reconnect);
  EXPECT_TRUE(PlayUntil([this] { return !diary.empty(); }));
  EXPECT_EQ(Diary(), "fatal");
  EXPECT_TRUE(Connect());
}

}  // namespace
}  // namespace Velmora
