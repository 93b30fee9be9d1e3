/*
 * Checks what each server operation sends and who hears of its failure, with scripted answers in
 * place of a network. A test sets the answers and the session ports, starts calls, lets frames
 * pass, and then compares the requests sent and the diary of what the callbacks and ports noted.
 * The first tests deal with addresses and bodies, the later ones with recovery: refreshing the
 * session, asking for the present state, and then repeating the move or giving up. Answers and
 * ports must be in place before the call that needs them, and time moves on by Frames.
 */
#include "tests/game/net/operations/OperationsTest.h"

#include "engine/device/DeviceFacts.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/time/ServerTime.h"
#include "game/net/models/Account.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Rewards.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/Slots.h"
#include "game/net/models/games/VideoPoker.h"
#include "game/net/operations/AccountControllers.h"
#include "game/net/operations/VideoPokerController.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {
namespace {

// Each expected text is the method, the address and the body, if there is one; requests that
// follow one another are joined by a comma. A reward purchase therefore shows two: it first reads
// what has been bought already, which a later repeat can be compared with.
TEST_F(OperationsTest, EachOperationHasItsRequest) {
  using enum MigrationStrategy;
  const VideoPokerController videoPoker("videopoker");
  // Some rows show how values are derived. A slash or question mark in a coupon is escaped, so
  // "a/b?c" stays one path segment. A deal whose last argument is 2 sends its wagers as given, but
  // with 0 the wagers 100 and 50 go out as 0 and 100. The first number of a spin's "CLP" is the
  // product of the other two: 40 * 25 = 1000 and 30 * 10 = 300.
  const std::pair<ServerCallBase, const char*> cases[] = {
      {server->GetBalances(), "GET balances"},
      {server->AcceptTermsOfService(), "POST termsofservice/accept"},
      {server->Coupon_Redeem("a/b?c"), "POST coupon/a%2Fb%3Fc/analytics"},

      {server->SingleDeckBlackjack_Deal("3", {100, 50}, {5, 0}, 2),
       R"(POST singledeckblackjack/3/Deal {"Wagers":[100,50],"SideBets":[5,0]})"},
      {server->SingleDeckBlackjack_Deal("3", {100, 50}, {5, 0}, 0),
       R"(POST singledeckblackjack/3/Deal {"Wagers":[0,100],"SideBets":[0,5]})"},
      {server->SingleDeckBlackjack_Hit("a/b"), "POST singledeckblackjack/a%2Fb/Hit"},
      {server->SingleDeckBlackjack_Insurance("3", {true, false}),
       R"(POST singledeckblackjack/3/Insurance {"InsuranceAccepted":[true,false]})"},
      {server->GetProgressiveController().Hit("3"), "POST progressiveblackjack/3/Hit"},

      {server->Game_GetMetaData("Rizazed", true), "GET rizazedslots/state"},
      {server->Slots_Spin("Rizazed", 25), R"(POST rizazedslots/spin {"SO":[],"CLP":[1000,40,25],"FSRT":[]})"},
      {server->Slots_Spin("Rurezozu", 10),
       R"(POST rurezozuslots/spin {"SO":[],"CLP":[300,30,10],"FSRT":[]})"},
      {server->Slots_FreeSpin("Rizazed", 25, 3, {}),
       R"(POST rizazedslots/spin {"SO":[2],"CLP":[25],"FSRT":[3]})"},
      {server->Slots_FreeSpin("Rurezozu", 50, 3, {10, 5}),
       R"(POST rurezozuslots/spin {"SO":[2],"CLP":[50],"FSRT":[3,10,5]})"},
      {server->Rurezozu_Hilo_Advance(true), R"(POST rurezozuslots/hiloadvance {"high":true})"},
      {server->Rurezozu_Hilo_Acknowledge_Gameover(50),
       R"(POST rurezozuslots/hiloackgameover {"KnownMoneyWon":50})"},
      {server->Rurezozu_MatchBonus_PickA(4), R"(POST rurezozuslots/pickgamepicka {"Index":4})"},
      {server->Rurezozu_MatchBonus_PickB(9), R"(POST rurezozuslots/pickgamepickb {"Index":9})"},

      {server->VideoBonus_Collect(), "POST bonus/video"},
      {server->RatingBonus_Collect(), "POST bonus/rating"},
      {server->LoyaltyTimer_Claim(), "POST loyaltytimer/claimloyaltyversion2"},
      {server->HourlyBonusWheel_Spin(), "POST hourlybonuswheel/spin"},
      {server->HourlyBonusWheel_Claim(), "POST hourlybonuswheel/claim"},
      {server->DailyBonus_Collect(), "POST dailybonus/collect"},
      {server->DailyBonus_UpgradeLevelBonus(), "POST dailybonus/upgrade"},
      {server->DailyBonus_GetFinalResult(), "POST dailybonus/finalresult"},
      {server->FreeChips(), "POST lowfundflow/grant"},
      {server->Game_PlayBonusGame("SingleDeck", "3"), "POST bonusgames/play/SingleDeck/3"},
      {server->Game_RecoverBonusGame("SingleDeck", "3"), "POST bonusgames/recover/SingleDeck/3"},
      {server->Game_ClaimBonusGame("SingleDeck", "3"), "POST bonusgames/acknowledgebonuspayout/SingleDeck/3"},

      {server->Strip_GetState(true), "GET challenges/strip/Blackjack"},
      {server->Strip_ActivateChallenge(7),
       R"(POST challenges/activechallenge/Blackjack {"NewChallengeId":7})"},
      {server->Strip_GetStripFriends(), "GET friends/strip"},
      {server->CollectiblesByRoom("SingleDeck", "Room1"), "GET collectibles/singledeck/room1"},
      {server->AcknowledgeCollectibleAward("card 5"), R"(POST collectibles/acknowledgeaward "card 5")"},
      {server->ProgressiveGetState(""), "GET slotsprogressives/State"},
      {server->ProgressiveGetState("a&b"), "GET slotsprogressives/State?gameId=a%26b"},

      {server->Rewards_GetAvailable({}), "GET rewards/available"},
      {server->Rewards_GetAvailable(Vector2(12.5f, -34.2f)), "GET rewards/available?lat=12.5&lon=-34.2"},
      {server->Rewards_GetPropertyData(Vector2(1, 2)), "GET rewards/properties?lat=1&lon=2"},
      {server->Rewards_GetDetailsForReward(42), "GET rewards/available/42"},
      {server->Rewards_GetPurchasedRewards(), "GET rewards/purchased"},
      {server->Rewards_GetRewardPartnerRestrictions(), "GET rewards/restrictions"},
      {server->Rewards_PurchaseReward({"a@b.c", "Ada", "L", 42}),
       "GET rewards/purchased, POST rewards/purchase "
       R"({"Email":"a@b.c","FirstName":"Ada","LastName":"L","RewardId":42})"},
      {server->Rewards_PurchaseRewardWithAddress({.address = "Main Street 1", .rewardId = 42}),
       "GET rewards/purchased, POST rewards/addresspurchase "
       R"({"Email":"","FirstName":"","LastName":"","Address":"Main Street 1","Address2":"","City":"",)"
       R"("State":"","Country":"","Phone":"","Zip":"","RewardId":42})"},
      {server->Rewards_CancelReward(12), "DELETE rewards/purchased/12"},
      {server->IAP_GetPurchasableProducts(), "GET purchase/bundles"},
      {server->IAP_ValidatePurchaseReceipt(StoreType::GooglePlay, Json::Object({{"Data", "x"}})),
       R"(POST purchase/google {"Data":"x"})"},

      {videoPoker.Deal(2.5_dec, 1, 5), "POST videopoker/Deal?wager=2.5&betLine=1&handcount=5"},
      {videoPoker.Draw({0, 3}), "POST videopoker/Draw?discards=0&discards=3"},
      {videoPoker.Draw({}), "POST videopoker/Draw?discards="},
      {videoPoker.GetPayTable(), "GET videopoker/PayTable"},
      {videoPoker.GetRecoveryState(), "GET videopoker"},
      {videoPoker.AcknowledgeSwingResolution(), "DELETE videopoker"},

      {UsersController("users").PutFacebookUser("fb"), R"(PUT users/facebook "fb")"},
      {UsersController("users").PutAppleUser("ap"), R"(PUT users/apple "ap")"},
      {LogoutController("logout").Logout(), "POST logout"},
      {AssetManifestController("https://play.example/api/manifest").GetManifest(), "GET manifest"},
      {server->LinkAccount_AssociateFacebook("fb", MigrateAll),
       R"(POST credentials/facebook {"FacebookAccessToken":"fb","EmailAddress":null,"Password":null,"MigrationStrategy":1})"},
      {server->LinkAccount_AssociateApple("ap", "Ada", "L", MigrateNone),
       R"(POST credentials/apple {"PreviewAppleToken":"ap","MigrationStrategy":0,"FirstName":"Ada","LastName":"L"})"},
  };
  // An empty list also says that no reward has been bought yet, so the purchases get past their
  // first request and on to the POST.
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("[]"); };
  for (const auto& [call, expected] : cases) {
    // A copy is changed, as the cases are const. Sending it through ServerCall<> lets one loop
    // serve operations whose answers have different types.
    Transaction request = call.Request();
    request.noted = {};
    ServerCall<>(request).Send();
    // One frame would not do for every case: a purchase sends its POST after the answer to its GET
    // has come.
    Frames(4);
    EXPECT_EQ(Requests(), expected);
  }
}

// The expected column holds either a base path or the text of the exception. A name that is found
// though it should not be still fails the test, because its path differs from the message.
TEST_F(OperationsTest, AGameIsFoundByItsNameInAnyLetterCase) {
  const std::pair<const char*, const char*> cases[] = {
      {"singledeck", "singledeckblackjack"},
      {"DrelmJack", "drelmjackblackjack"},
      {"RIZAZED", "rizazedslots"},
      {"", "Game name () may not be empty and must match CommonConfig.GAME_*."},
      {"Bingo", "Game name (Bingo) must match CommonConfig.GAME_*."},
  };
  for (const auto& [name, expected] : cases) {
    try {
      EXPECT_EQ(server->Games().Find(name).BasePath(), expected);
    } catch (const std::invalid_argument& error) {
      EXPECT_STREQ(error.what(), expected);
    }
  }
}

// The macro pastes the name of a table into the names of nine methods, so a kind of table that
// lacks one of them does not even compile.
TEST_F(OperationsTest, EachKindOfTableHasAllMoves) {
#define MOVES_OF(Table)                                \
  {                                                    \
      server->Table##_GetState("3"),                   \
      server->Table##_GetRecoveryState("3"),           \
      server->Table##_Deal("3", {1}, {0}, 1),          \
      server->Table##_Hit("3"),                        \
      server->Table##_Stand("3"),                      \
      server->Table##_DoubleDown("3"),                 \
      server->Table##_Split("3"),                      \
      server->Table##_Insurance("3", {true}),          \
      server->Table##_AcknowledgeSwingResolution("3"), \
  }
  const std::pair<const char*, std::vector<ServerCallBase>> tables[] = {
      {"singledeckblackjack", MOVES_OF(SingleDeckBlackjack)},
      {"freebetblackjack", MOVES_OF(FreeBetBlackjack)},
      {"drelmjackblackjack", MOVES_OF(DrelmJackBlackjack)},
  };
  for (const auto& [path, moves] : tables) {
    std::string uris;
    for (const ServerCallBase& move : moves) {
      const std::string& uri = move.Request().request.uri;
      EXPECT_TRUE(uri.starts_with(path + std::string("/3/"))) << uri;
      // Taking the text from the last slash on keeps the slash: "singledeckblackjack/3/Hit" adds
      // "/Hit". The joined string thus checks the order in MOVES_OF too, so a move added there
      // needs its place in the expected text.
      uris += uri.substr(uri.rfind('/'));
    }
    EXPECT_EQ(uris, "/State/Recovery/Deal/Hit/Stand/DoubleDown/Split/Insurance/AcknowledgeSwingResolution");
  }
}

// The diary shows who deals with a failure: "failed" comes from the caller's own handler, with the
// status if there is one, while "refresh" and "fatal" show that the session is concerned as well.
TEST_F(OperationsTest, EachOperationLeavesItsFailuresToTheRightHands) {
  // The content type matters as much as the status: the same 500 may be the caller's matter when
  // it comes as JSON with a reason, and the session's when it does not.
  const auto refusal = [](int status, const char* type = "text/html", const char* body = "{}") {
    HttpAnswer answer = ScriptedHttp::Status(status, body);
    answer.headers.Set("Content-Type", type);
    return answer;
  };
  const char* const JSON = "application/json";
  // A refused receipt, or one without an answer, is left to the caller; a 401 also refreshes the
  // session.
  const ServerCallBase receipt = server->IAP_ValidatePurchaseReceipt(StoreType::Apple, Json::Object());
  // A refused reward stays with the caller at 400, or at 500 if the JSON holds a "DisplayMessage".
  // A 500 with just a general "Message" refreshes the session, as do 401 and 502.
  const ServerCallBase reward = server->Rewards_PurchaseReward({});
  const struct {
    ServerCallBase call;
    HttpAnswer response;
    const char* expected;
  } cases[] = {
      {server->SingleDeckBlackjack_Hit("1"), refusal(500), "failed 500, refresh"},
      {server->Slots_Spin("Rizazed", 1), refusal(500), "failed 500, refresh"},
      {server->Game_GetMetaData("Rizazed", false), refusal(500), "failed 500, fatal"},
      {server->Game_GetMetaData("rizazed", true), refusal(500), "failed"},
      {server->Slots_Spin("", 1), refusal(500), "failed"},
      {server->SingleDeckBlackjack_Deal("1", {}, {}, 0), refusal(500), "failed"},
      {server->Game_PlayBonusGame("FreeBet", "1"), refusal(500), "failed 500, refresh"},
      {server->LoyaltyTimer_Claim(), refusal(403), "failed 403"},
      {server->GetBalances(), refusal(500), "failed 500"},
      {server->IAP_GetPurchasableProducts(), refusal(500), "failed 500"},
      {server->ProgressiveGetState(""), refusal(500), "failed 500"},
      {server->Strip_GetStripFriends(), refusal(500), "failed 500"},
      {server->Strip_ActivateChallenge(1), refusal(403), "failed 403, fatal"},
      {receipt, refusal(500), "failed 500"},
      {receipt, refusal(401), "failed 401, refresh"},
      {receipt, ScriptedHttp::NoAnswer(), "failed"},
      {reward, refusal(400), "failed 400"},
      {reward, refusal(500, JSON, R"({"DisplayMessage":"Sold out"})"), "failed 500"},
      {reward, refusal(500, JSON, R"({"Message":"An error has occurred."})"), "failed 500, refresh"},
      {reward, refusal(401), "failed 401, refresh"},
      {reward, refusal(502), "failed 502, refresh"},
  };
  world.The<CurrentMachine>().metaData = std::make_shared<RizazedGameModels::MetaData>();
  // Unlike the ports of the retry tests further down, this one does not give back true, so the
  // cases end with the refresh and no move is repeated.
  world.The<SessionPorts>().appRefresh = [this]() -> Task<bool> {
    diary.emplace_back("refresh");
    return Task<bool>();
  };
  for (const auto& [call, response, expected] : cases) {
    // The list of bought rewards is answered well, so that the failure under test meets the
    // purchase itself and not the request before it. The lambda refers to this round's response
    // and has to be set anew in each round.
    http.answer = [&](const HttpRequest& request) {
      return request.url.ends_with("purchased") ? ScriptedHttp::Success("[]") : response;
    };
    ServerCall<>(call.Request())
        .Then(
            &player, [] {},
            [this](const ServerFailure& why) {
              // A failure need not have a status: without an answer, or with a game name that is
              // empty, there is no number to note.
              diary.push_back(why.errorCode ? "failed " + std::to_string(*why.errorCode) : "failed");
            });
    Frames(8);
    EXPECT_EQ(Diary(), expected) << call.Request().request.uri;
    // A refresh or a fatal failure must not reach into the next case, so each one starts with a
    // reset network and a fresh provider for the session.
    network->Reset();
    network->SetAuthenticationProvider(std::make_shared<TokenAuthenticationProvider>("session"));
  }
}

// This index has paths, but none for balances. No frame passes between the call and the checks, so
// the failure must be reported at once, while Then is still running.
TEST_F(OperationsTest, AreasThatTheServerDoesNotHaveFailWithoutARequest) {
  Index without;
  without.paths.Set("Games", Json::Object());
  server->InitializeDynamicEndpointControllers(without);
  server->GetBalances().Then(&player, [] {}, [this] { diary.emplace_back("failed"); });
  EXPECT_EQ(Diary(), "failed");
  EXPECT_EQ(Requests(), "");
}

// The counterpart of the test above: an index with no paths at all leaves the addresses as they
// were, instead of taking every area away.
TEST_F(OperationsTest, AnIndexWithoutPathsChangesNothing) {
  server->InitializeDynamicEndpointControllers(Index());
  EXPECT_EQ(server->GetBalances().Request().request.uri, "balances");
}

// A 400 that comes as JSON is handed to the caller as Refused. The same status as HTML, or a 401
// even with JSON, is not an explanation of the coupon and ends as Abandoned.
TEST_F(OperationsTest, OnlyCouponsThatTheServerExplainsAreTheCallersMatter) {
  const auto redeem = [this](int status, const char* type) {
    // Captured by value, because http.answer keeps this lambda after redeem has returned.
    http.answer = [=](const HttpRequest&) {
      HttpAnswer answer = ScriptedHttp::Status(status, R"({"CouponExpired":true})");
      answer.headers.Set("Content-Type", type);
      return answer;
    };
    return Ask(server->Coupon_Redeem("x")).WhyNot().reason;
  };
  using enum ServerFailure::Reason;
  world.The<SessionPorts>().appRefresh = [] { return Task<bool>(); };
  EXPECT_EQ(redeem(400, "application/json"), Refused);
  EXPECT_EQ(redeem(401, "application/json"), Abandoned);
  EXPECT_EQ(redeem(400, "text/html"), Abandoned);
}

// The identity is first previewed. If it has an account, nothing more is sent; if not, a POST ties
// it to the device's account, using the token that came with the preview ("p2") and not the one
// the caller passed in.
TEST_F(OperationsTest, ASocialIdentityGetsTheDevicesAccountOnlyIfItHasNone) {
  // The saved password is what lets the device sign in, which the check for "Basic " below sees on
  // each request.
  DeviceAuthenticationProvider::SaveCredentials("password");
  std::string prepared;
  world.The<SessionPorts>().prepAuthToUseApple = [&](const std::string& token) { prepared = token; };
  // The case with an account goes first, before any round has stored a credentialsResponse, which
  // is expected to be null there.
  for (const bool hasAccount : {true, false}) {
    // One body serves both the preview and the POST that may follow it.
    http.answer = [=](const HttpRequest& request) {
      EXPECT_TRUE(request.headers.Find("Authorization")->starts_with("Basic "));
      return ScriptedHttp::Success(hasAccount
                                       ? R"({"AnyAccountsAssociated":true,"PreviewAppleToken":"p1"})"
                                       : R"({"AnyAccountsAssociated":false,"PreviewAppleToken":"p2"})");
    };
    const auto outcome = server->StartTask(server->AssociateAppleAccount("j&wt", "Ada", "L"));
    Frames(5);
    EXPECT_EQ(outcome.Value(), hasAccount ? Association::HasAccount : Association::Made);
    EXPECT_EQ(server->credentialsPreview->anyAccountsAssociated, hasAccount);
    EXPECT_EQ(server->credentialsResponse != nullptr, !hasAccount);
    EXPECT_EQ(prepared, hasAccount ? "p1" : "p2");
    const std::string preview = "GET credentials/preview/apple?appleJWTToken=j%26wt";
    EXPECT_EQ(Requests(), hasAccount
                              ? preview
                              : preview + R"(, POST credentials/apple {"PreviewAppleToken":"p2",)"
                                          R"("MigrationStrategy":0,"FirstName":"Ada","LastName":"L"})");
  }
}

TEST_F(OperationsTest, AFailedMoveAtATableIsSentAgainWithTheStripAsItIsNow) {
  int strips = 0;
  world.The<SessionPorts>().processNewStripState = [&](const auto& state) {
    // Adding up the ids shows how often the port was called: a single state gives 5, a second one
    // would make it 10.
    strips += state->activeChallengeId;
  };
  world.The<SessionPorts>().appRefresh = []() -> Task<bool> { co_return true; };
  // The counter moves on only for "hit", as && stops at other addresses. So the first hit fails,
  // and the strip's state and the second hit succeed. The one body suits both, with "Points" for
  // the score and the challenge fields for the strip.
  http.answer = [moves = 0](const HttpRequest& request) mutable {
    if (request.url.ends_with("hit") && moves++ == 0) return ScriptedHttp::Status(500);
    return ScriptedHttp::Success(R"({"ActiveChallengeId":5,"Challenges":[],"Points":7})");
  };
  ServerCall<Score>(area.Post({"hit"}).With(Recovery::Blackjack)).Then(&player, [this] {
    diary.emplace_back("hit");
  });
  Frames(10);
  EXPECT_EQ(Requests(), "POST area/hit, GET challenges/strip/Blackjack, POST area/hit");
  EXPECT_EQ(strips, 5);
  // The order counts: the session is restored and the score announced before the caller hears that
  // the hit went through.
  EXPECT_EQ(Diary(), "restored, announced 7, hit");
}

// After the refresh the machine's state is fetched and compared with the one known before the
// spin. The spin is repeated if they agree, and the failure is fatal if they do not, since the
// same request would then be played in another situation.
TEST_F(OperationsTest, AFailedSpinIsSentAgainOnlyAtTheSameMachine) {
  world.The<SessionPorts>().appRefresh = []() -> Task<bool> { co_return true; };
  const auto spin = [this](std::shared_ptr<GameModels::MetaData> before, const char* now, bool hasStrip) {
    // Set afresh for every case, so that what an earlier recovery left behind does not count as
    // the state before this spin.
    world.The<CurrentMachine>().metaData = std::move(before);
    world.The<SessionPorts>().hasStripState = [=] { return hasStrip; };
    http.answer = [=, spins = 0](const HttpRequest& request) mutable {
      if (request.url.ends_with("spin") && spins++ == 0) return ScriptedHttp::Status(500);
      // The state request gets the machine as it is now; the strip and the second spin share the
      // other body.
      return ScriptedHttp::Success(
          request.url.ends_with("state") ? now : R"({"ActiveChallengeId":5,"Challenges":[]})");
    };
    ServerCall<>(area.Post({"spin"}).With(Recovery::Slots)).Then(&player, [this] {
      diary.emplace_back("spun");
    });
    Frames(10);
    return Requests() + ": " + Diary();
  };
  const auto inBonusGame = std::make_shared<RurezozuGameModels::MetaData>();
  inBonusGame->gameToLaunch = "Rurezozu_HiLoBonus";
  const char* const SAME = R"({"ReelsBySymbolIndex":[],"GameToLaunch":"Rurezozu_HiLoBonus"})";
  const char* const REELS = R"({"ReelsBySymbolIndex":[]})";
  // With no machine known beforehand there is nothing to compare with, so not even the state is
  // asked for.
  EXPECT_EQ(spin(nullptr, "", true), "POST area/spin: fatal");
  EXPECT_EQ(spin(inBonusGame, SAME, true),
            "POST area/spin, GET rurezozuslots/state, POST area/spin: restored, spun");
  // The strip is fetched as well when the session has none, and this happens before the spin is
  // sent again.
  EXPECT_EQ(spin(inBonusGame, SAME, false),
            "POST area/spin, GET rurezozuslots/state, GET challenges/strip/Blackjack, POST area/spin: "
            "restored, spun");
  // Before the spin a bonus game was waiting to be launched and now there is none, so the spin is
  // not repeated.
  EXPECT_EQ(spin(inBonusGame, REELS, true), "POST area/spin, GET rurezozuslots/state: fatal");
  EXPECT_EQ(spin(std::make_shared<RizazedGameModels::MetaData>(), REELS, true),
            "POST area/spin, GET rizazedslots/state, POST area/spin: restored, spun");
}

// The first purchase gets no answer in either case. The list of bought rewards then decides: if
// transaction 5 has joined transaction 4, it is taken as the result and nothing is sent again; if
// the list still holds just 4, the purchase is repeated.
TEST_F(OperationsTest, ARewardIsNeverBoughtTwice) {
  const auto buy = [this](const char* firstAnswer) {
    int bought = 0;
    // The lambda has its own copy of bought, which lasts from one request to the next because it
    // is mutable; the variable outside stays 0. Its posts is likewise not the one counted below.
    http.answer = [=, posts = 0](const HttpRequest& request) mutable {
      if (request.url.ends_with("purchased")) {
        return ScriptedHttp::Success(bought ? R"([{"TransactionId":5,"Name":"Show"},{"TransactionId":4}])"
                                            : R"([{"TransactionId":4}])");
      }
      if (posts++ > 0) return ScriptedHttp::Success(R"({"TransactionId":5,"Name":"Show"})");
      // Comparing with a std::string compares the text; two char pointers would be compared by
      // address.
      bought = firstAnswer == std::string("is lost");
      return ScriptedHttp::NoAnswer();
    };
    const ServerAnswer<PurchasedReward> reward = Ask(server->Rewards_PurchaseReward({}));
    EXPECT_TRUE(reward && reward->name == "Show") << firstAnswer;
    int posts = 0;
    // The exchange empties the list, so that the next buy counts from zero. An address ending in
    // "purchased" does not end in "purchase", so the looks at the list are not counted.
    for (const HttpRequest& request : std::exchange(http.sent, {}))
      posts += request.url.ends_with("purchase");
    return posts;
  };
  EXPECT_EQ(buy("is lost"), 1);
  EXPECT_EQ(buy("never came there"), 2);
}

// The play request gets no answer, but the table's recovery state tells of a bonus game with a
// wager of 50, and the answer is made from that. Two requests in all mean that the game was not
// begun a second time.
TEST_F(OperationsTest, ABonusGameWhoseBeginningIsLostIsFoundAtItsTable) {
  http.answer = [](const HttpRequest& request) {
    return request.url.ends_with("singledeckblackjack/3/Recovery")
               ? ScriptedHttp::Success(
                     R"({"State":{},"Common":{"BonusRecoveryState":{"BonusGamePlayed":2,"Wager":50}}})")
               : ScriptedHttp::NoAnswer();
  };
  const ServerAnswer<BonusGamePlayResponse> game = Ask(server->Game_PlayBonusGame("SingleDeck", "3"));
  ASSERT_TRUE(game);
  EXPECT_EQ(game->wager, 50);
  EXPECT_EQ(http.sent.size(), 2u);
}

// One body holds the fields of all three operations, and each picks its own. The chips are
// announced before the caller's "done", and the other two calls are sent without a callback, so
// their events do not depend on one.
TEST_F(OperationsTest, TheHubTellsWhatBonusesAndJackpotsHaveBrought) {
  EventManager::BalancesUpdate.Subscribe(player, [this](const std::shared_ptr<const Balances>& balances) {
    diary.push_back("chips " + balances->credits.Text());
  });
  EventManager::LoyaltyTimerClaim.Subscribe(player, [this] { diary.emplace_back("points"); });
  EventManager::JackpotsUpdate.Subscribe(player, [this](const auto&, bool shouldClearWinEvents) {
    diary.emplace_back(shouldClearWinEvents ? "jackpots anew" : "jackpots");
  });
  Answer({ScriptedHttp::Success(R"({"Balances":{"Credits":500},"ClaimSuccess":true,"GameJackpots":[]})")});
  server->FreeChips().Then(&player, [this] { diary.emplace_back("done"); });
  server->LoyaltyTimer_Claim().Send();
  server->ProgressiveGetState("").Send();
  Frames(8);
  EXPECT_EQ(Diary(), "chips 500, done, points, jackpots anew");
}

TEST_F(OperationsTest, FriendsOnTheStripAreAskedForOnceAtATime) {
  Answer({ScriptedHttp::Success(R"([{"FacebookId":7},{"FacebookId":9}])")});
  world.The<ServerTime>().SetServerTime(DateTime(2026, 1, 1));
  const auto ask = [this] { return player.StartTask(server->GetStripFriends()); };
  // Without a Facebook login the task is over at once, with no value and no request.
  const auto stranger = ask();
  EXPECT_TRUE(stranger.IsOver() && !stranger.Value());
  world.The<SessionPorts>().isLoggedInToFacebook = [] { return true; };
  const auto first = ask();
  Frames(3);
  const auto later = ask();
  while (!later.IsOver()) Frames();
  // No frame passes between the end of the last ask and this one, so it has to be served from the
  // list just received. That is why three asks after the login make two requests.
  const auto atOnce = ask();
  EXPECT_EQ(first.Value()->at(1).facebookId, 9);
  EXPECT_TRUE(atOnce.IsOver() && atOnce.Value() == later.Value());
  EXPECT_EQ(http.sent.size(), 2u);

  Answer({ScriptedHttp::Status(403)});
  // The frame lets the kept list go out of use; if it still served, the next ask would have a
  // value and the 403 would go unseen.
  Frames();
  const auto failed = ask();
  Frames(3);
  EXPECT_TRUE(failed.IsOver() && !failed.Value());
  // Friends are not worth disturbing the game for: the failure gives an empty value, with no
  // refresh and nothing fatal in the diary.
  EXPECT_EQ(Diary(), "");
}

TEST_F(OperationsTest, FriendsIdsAreLoggedOnlyInADebugBuildAndShortened) {
  Answer({ScriptedHttp::Success(R"([{"FacebookId":7654321}])")});
  world.The<SessionPorts>().isLoggedInToFacebook = [] { return true; };
  KQLog::ActivateFilter(KQLog::LogFilter::AUTHENTICATION);
  for (const bool isDebugBuild : {false, true}) {
    std::string lines;
    world.The<LogSink>().write = [&](LogKind, std::string_view line) { lines += line; };
    world.The<DeviceFacts>().isDebugBuild = isDebugBuild;
    // Adding the bool gives 1 January in the first round and 2 January in the second, so the
    // rounds lie a day apart.
    world.The<ServerTime>().SetServerTime(DateTime(2026, 1, 1 + isDebugBuild));
    player.StartTask(server->GetStripFriends());
    Frames(3);
    // The sink refers to lines, which ends with this round, so it is replaced before anything can
    // write to it later.
    world.The<LogSink>().write = [](LogKind, std::string_view) {};
    // Just the last three digits of 7654321 may appear, and those in a debug build alone; the
    // whole number must be missing in both.
    EXPECT_EQ(Contains(lines, "Strip friend Facebook ID: ...321"), isDebugBuild);
    EXPECT_FALSE(Contains(lines, "7654321"));
  }
}

}  // namespace
}  // namespace Velmora
