/*
 * Checks how the network manager queues, sends, repeats, recovers and gives up requests when the
 * server is a script. A test sets http.answer, makes its calls and plays frames, in which requests
 * leave one at a time and answers are read. The diary then holds the manager's events, the
 * announcements of scores and the callers' own entries in the order in which they happened. A
 * score is announced before its caller's callback runs, so "announced 7, done 7" is a plain
 * success.
 */
#include <ranges>

#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {
namespace {

const HttpAnswer GOOD = ScriptedHttp::Success(R"({"Points":7})");

HttpAnswer Refusal(int status, std::string json = "") {
  HttpAnswer answer = ScriptedHttp::Status(status, std::move(json));
  if (!answer.body.empty()) answer.headers.Set("Content-Type", "application/json");
  return answer;
}
HttpAnswer With(HttpAnswer answer, std::string_view header, std::string_view value) {
  answer.headers.Set(header, value);
  return answer;
}

Task<bool> coSay(bool answer) { co_return answer; }

// Plays each case alone on the same manager and compares the whole diary, so an event too many
// fails as surely as one that is missing.
TEST_F(NetworkTest, EachFailureTakesItsRoad) {
  struct Case {
    const char* name;
    // The last one repeats: a single Refusal(500) refuses every attempt, while {Refusal(500),
    // GOOD} lets the second succeed.
    std::vector<HttpAnswer> responses;
    Transaction request;
    const char* expected;
    // Queues a second request behind the first. The manager then doesn't start the recovery that
    // the first one asked for.
    bool hasOthersWaiting = false;
  };
  Transaction plain = area.Get().With(Recovery::None).WithoutAuthentication();
  // Applies the changes one after the other to a copy, so plain stays the same for all cases.
  const auto with = [plain](auto... changes) {
    Transaction request = plain;
    (request.With(changes), ...);
    return request;
  };
  const char* const DONE = "announced 7, done 7";
  // Valid JSON that doesn't fit the model: points is a number in Score and a text here.
  const HttpAnswer UNREADABLE = ScriptedHttp::Success(R"({"Points":"many"})");
  // The caller's "failed" stands before the event that the failure leads to, but "upgrade" and
  // "elsewhere" come without it. Upgrade wins if both flags are set, even over
  // Handles::Everything. In "recovered" the 500 gives "failed 500, refresh, restored" and the
  // second attempt brings the 7; in "recovered once only" the second 500 is fatal. An unreadable
  // success is likewise sent again once, without asking, whereas a missing answer offers a retry
  // each time.
  const Case cases[] = {
      {"success", {GOOD}, plain, DONE},
      {"play is over for this version",
       {Refusal(400, R"({"UpgradeRequired":true,"SessionAcquiredElsewhere":true})")},
       with(Handles::Everything),
       "upgrade"},
      {"plays elsewhere", {Refusal(400, R"({"sessionAcquiredElsewhere":true})")}, plain, "elsewhere"},
      {"the caller deals with it", {Refusal(500)}, with(Handles::Everything), "failed 500"},
      {"but not with this", {Refusal(401)}, with(Handles::AllButUnauthorized), "failed 401, fatal"},
      {"unless that is about the request",
       {Refusal(401)},
       with(Recovery::Refresh, Handles::AllButUnauthorized),
       "failed 401, refresh, restored, failed 401"},
      {"forbidden is final", {Refusal(403)}, with(Recovery::Refresh), "failed 403, fatal"},
      {"no answer: again",
       {ScriptedHttp::NoAnswer(), GOOD},
       plain,
       "failed, retry, restored, announced 7, done 7"},
      {"again and again",
       {ScriptedHttp::NoAnswer(), ScriptedHttp::NoAnswer(), GOOD},
       plain,
       "failed, retry, failed, retry, restored, announced 7, done 7"},
      {"refused when it is sent again",
       {ScriptedHttp::NoAnswer(), Refusal(403)},
       with(Handles::Answers),
       "failed, retry, restored, failed 403"},
      {"a success that is no JSON",
       {ScriptedHttp::Success("<html>", "text/html"), GOOD},
       plain,
       "failed, retry, restored, announced 7, done 7"},
      {"unreadable: as good as lost", {UNREADABLE, GOOD}, plain, "failed, restored, announced 7, done 7"},
      {"but not for ever", {UNREADABLE}, plain, "failed, restored, failed, fatal"},
      {"without what it must tell",
       {ScriptedHttp::Success("{}"), GOOD},
       Transaction(plain).MustTell({"points"}),
       "failed, restored, announced 7, done 7"},
      {"or nothing at all",
       {ScriptedHttp::Success("", "")},
       Transaction(plain).MustTell({"points"}).OrNothing(),
       "announced 0, done 0"},
      {"recovered",
       {Refusal(500), GOOD},
       with(Recovery::Refresh),
       "failed 500, refresh, restored, announced 7, done 7"},
      {"recovered once only",
       {Refusal(500)},
       with(Recovery::Refresh),
       "failed 500, refresh, restored, failed 500, fatal"},
      {"no recovery", {Refusal(500)}, plain, "failed 500, fatal"},
      {"others wait behind it", {Refusal(500), GOOD}, with(Recovery::Refresh), "failed 500, fatal", true},
      {"what the game sends by itself ends nothing",
       {Refusal(500), GOOD},
       with(Recovery::Refresh, Handles::Answers),
       "failed 500, announced 7",
       true},
      {"nor does it unreadable", {UNREADABLE}, with(Handles::Answers), "failed"},
      {"but it finds out that the session is over",
       {Refusal(401)},
       with(Handles::Answers),
       "failed 401, fatal"},
      {"and that the server can't be reached",
       {ScriptedHttp::NoAnswer(), GOOD},
       with(Handles::Answers),
       "failed, retry, restored, announced 7, done 7"},
      {"a status in the header",
       {With(ScriptedHttp::NoAnswer(), "status", "HTTP/1.1 409 Conflict")},
       plain,
       "failed 409, fatal"},
      {"an unknown one", {With(ScriptedHttp::NoAnswer(), "STATUS", "bad")}, plain, "failed 500, fatal"},
  };
  // A recovery that succeeds at once and leaves a trace, so the diary shows whether and when it
  // ran.
  world.The<SessionPorts>().appRefresh = [this] {
    diary.emplace_back("refresh");
    return coSay(true);
  };
  NetworkManager::OnNetworkError.Subscribe(player, [this](const Callback<>& retry) {
    diary.emplace_back("retry");
    retry();
  });
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    Answer(c.responses);
    ServerCall<Score>(c.request).Then(
        &player, [this](const Score& score) { diary.push_back("done " + std::to_string(score.points)); },
        [this](const ServerFailure& why) {
          // There is no error code if no answer came or a success couldn't be read; the entry is
          // then "failed" alone.
          diary.push_back(why.errorCode ? "failed " + std::to_string(*why.errorCode) : "failed");
        });
    if (c.hasOthersWaiting) GetScore().Send();
    Frames(8);
    EXPECT_EQ(Diary(), c.expected);
    // Forgets what the case left behind, such as a request still waiting, so that it can't write
    // into the next case's diary.
    network->Reset();
    Frames();
  }
}

TEST_F(NetworkTest, EveryRequestLeavesAsAPost) {
  struct Case {
    Transaction request;
    const char *url, *body, *override;
  };
  // The real method travels in a header, which a true POST doesn't have, and a request without
  // content has a blank as its body. Path parts are escaped one by one: "a b" and 5 become
  // a%20b/5, and the slash in "../users" becomes %2F, so the part can't climb out of its area.
  const Case cases[] = {
      {area.Get({"a b", 5}).Query("name", "x&y").Query("at", 12.5f), "area/a%20b/5?name=x%26y&at=12.5", " ",
       "GET"},
      {area.Get({"../users"}), "area/..%2Fusers", " ", "GET"},
      {area.Post({"deal"}), "area/deal", " ", nullptr},
      {area.Post({"deal"}, Json::Object({{"Wager", 5}})), "area/deal", R"({"Wager":5})", nullptr},
      {area.Put({}, "token"), "area", R"("token")", "PUT"},
      {area.Delete({"purchased", 7}), "area/purchased/7", " ", "DELETE"},
  };
  Answer({GOOD});
  for (Transaction request : cases | std::views::transform(&Case::request)) {
    ServerCall<>(request.WithoutAuthentication()).Send();
  }
  Frames(20);
  // Stops here if the number is wrong, because the loop pairs requests and cases by index.
  ASSERT_EQ(http.sent.size(), std::size(cases));
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    const HttpRequest& sent = http.sent[i];
    EXPECT_EQ(sent.method, "POST");
    EXPECT_EQ(sent.url, std::string("https://play.example/api/") + cases[i].url);
    EXPECT_EQ(sent.body, cases[i].body);
    const std::string* override = sent.headers.Find("X-HTTP-Method-Override");
    EXPECT_STREQ(override ? override->c_str() : nullptr, cases[i].override);
    EXPECT_EQ(*sent.headers.Find("Accept-Type"), "application/json");
  }
}

TEST_F(NetworkTest, NothingIsSentThatHasNoPathOrWouldLeaveTheServer) {
  Answer({GOOD});
  // Returns the diary of one request made through the given controller. The caller hears of the
  // failure first, then the fatal event follows.
  const auto fail = [this](const ApiController& wrong) {
    ServerCall<Score>(wrong.Get({"score"}).WithoutAuthentication())
        .Then(&player, [] {}, [this] { diary.emplace_back("failed"); });
    Frames(2);
    return Diary();
  };
  // In turn: no path, a full address of another host, and an address that names a host without a
  // scheme.
  EXPECT_EQ(fail(ApiController()), "failed, fatal");
  EXPECT_EQ(fail(ApiController("https://elsewhere.example/area")), "failed, fatal");
  EXPECT_EQ(fail(ApiController("//elsewhere.example/area")), "failed, fatal");
  // Comes last because it changes the root for all later requests: with plain http even the good
  // area is refused.
  network->SetRootUrl("http://play.example/api/");
  EXPECT_EQ(fail(area), "failed, fatal");
  EXPECT_TRUE(http.sent.empty());
}

TEST_F(NetworkTest, RequestsWaitWhileARetryIsOffered) {
  Callback<> retry;
  NetworkManager::OnNetworkError.Subscribe(player, [&](const Callback<>& offered) { retry = offered; });
  bool isOnline = false;
  http.answer = [&](const HttpRequest&) { return isOnline ? GOOD : ScriptedHttp::NoAnswer(); };
  for (const char* name : {"first", "second"}) {
    ServerCall<>(area.Post({name}).WithoutAuthentication()).Then(&player, [this, name] {
      diary.emplace_back(name);
    });
  }
  Frames(5);
  // The second request must wait as long as the first has no answer.
  EXPECT_EQ(http.sent.size(), 1u);
  // A copy, because the next failure overwrites retry with a new offer.
  const Callback<> firstOffer = retry;
  firstOffer();
  Frames(5);
  // The second sending is the first request again, not the one that waits.
  EXPECT_EQ(http.sent.size(), 2u);
  isOnline = true;
  firstOffer();  // a dialog that stays open keeps the first
  Frames(5);
  EXPECT_EQ(Diary(), "restored, first, second");
}

TEST_F(NetworkTest, AHandledFailureLetsTheNextRequestGo) {
  Answer({Refusal(500), GOOD});
  ServerCall<>(area.Get().WithoutAuthentication().With(Handles::Everything)).Send();
  GetScore().Then(&player, [this] { diary.emplace_back("done"); });
  Frames(5);
  // The first request takes the 500 without a trace: no fatal event, and the queue moves on to the
  // score.
  EXPECT_EQ(Diary(), "announced 7, done");
}

TEST_F(NetworkTest, NoRequestSlipsOutBetweenAnAnswerAndItsReading) {
  Answer({GOOD});
  GetScore().Send();
  // Brings the answer in without playing a frame, so the manager hasn't read it yet. A request
  // made in this gap has to queue, which is why only one has been sent.
  http.Poll();
  GetScore().Send();
  EXPECT_EQ(http.sent.size(), 1u);
  Frames(5);
  EXPECT_EQ(Diary(), "announced 7, announced 7");
}

TEST_F(NetworkTest, AResetForgetsWhatWasSentAndNotWhatComesAfter) {
  const auto ask = [this](const char* name) {
    GetScore().Then(
        &player, [this, name] { diary.emplace_back(name); }, [this] { diary.emplace_back("failed"); });
  };
  ask("under way");
  ask("waiting");
  // The lambda captures nothing and takes the call as a parameter, which the coroutine keeps;
  // captures would be lost with the temporary lambda. A coroutine that waits must be told
  // Abandoned, or it would never go on.
  const TaskResult<bool> awaiting = network->StartTask([](ServerCall<Score> call) -> Task<bool> {
    const ServerAnswer<Score> answer = co_await call;
    co_return !answer && answer.WhyNot().reason == ServerFailure::Reason::Abandoned;
  }(GetScore()));
  Frames();
  network->Reset();
  ask("new");
  Answer({GOOD});
  Frames(5);
  // The two earlier calls with callbacks hear nothing after the reset, not even "failed".
  EXPECT_EQ(Diary(), "announced 7, new");
  EXPECT_TRUE(awaiting.Value());
  // These are "under way" and "new"; what waited between them never left.
  EXPECT_EQ(http.sent.size(), 2u);
}

TEST_F(NetworkTest, ACancelledRequestHasNoAnswerAndLetsTheNextOneGo) {
  Answer({GOOD});
  const auto cancelled = Begin(GetScore());
  network->CancelActiveRequest();
  const auto next = Begin(GetScore());
  Frames(5);
  // A cancelled call ends with an empty answer and raises no event, neither retry nor fatal.
  EXPECT_FALSE(cancelled.Value());
  EXPECT_TRUE(next.Value());
  EXPECT_EQ(Diary(), "announced 7");
}

// A recovery that lasts until the test ends it.
Task<bool> coUntil(Velmora::Answer<> end) { co_return co_await end; }

TEST_F(NetworkTest, ARestartDuringARecoveryForgetsTheCall) {
  // Written in full because plain Answer is the fixture's method here.
  Velmora::Answer<> refreshed;
  const Callback<> finish = refreshed.Callback();
  world.The<SessionPorts>().appRefresh = [=] { return coUntil(refreshed); };
  Answer({Refusal(500), GOOD});
  ServerCall<>(area.Post({"move"}).WithoutAuthentication()).Then(&player, [this] {
    diary.emplace_back("moved");
  });
  Frames(3);
  // The reset falls into the middle of the recovery. When that ends afterwards, it must not send
  // the move again: the server would answer it with GOOD, and "moved" would show.
  network->Reset();
  finish();
  Frames(5);
  EXPECT_EQ(Diary(), "");
  EXPECT_EQ(http.sent.size(), 1u);
}

TEST_F(NetworkTest, WhatSpendsSomethingIsSentAgainOnlyIfTheServerHasNotActed) {
  NetworkManager::OnNetworkError.Subscribe(player, [](const Callback<>& retry) { retry(); });
  int points = 1;
  std::vector<std::string> lost;
  http.answer = [&](const HttpRequest& request) {
    const std::string path = request.url.substr(request.url.rfind('/') + 1);
    diary.push_back(path);
    if (path == "spend" && !lost.empty()) {
      // Here the server has done its work and only the answer is lost. The list is used up from
      // its end, so {"after acting", "before acting"} loses the first attempt before acting.
      if (lost.back() == "after acting") ++points;
      lost.pop_back();
      return ScriptedHttp::NoAnswer();
    }
    if (path == "spend") ++points;
    return ScriptedHttp::Success(R"({"Points":)" + std::to_string(points) + "}");
  };
  const auto spend = [&](std::vector<std::string> howOften) {
    lost = std::move(howOften);
    const int before = points;
    ServerCall<Score> call = area.Post({"spend"}).WithoutAuthentication();
    // Asked before the call is sent again. A score that has changed shows that the server acted
    // and becomes the call's answer; nullptr means it did not, and the call goes out once more.
    call.AskFirst<Score>(GetScore(), [before](const std::shared_ptr<Score>& now) {
      return now->points != before ? now : nullptr;
    });
    call.Then(&player, [&](const Score& score) { diary.push_back("done " + std::to_string(score.points)); });
    Frames(20);
    return Diary();
  };
  EXPECT_EQ(spend({}), "spend, announced 2, done 2");
  EXPECT_EQ(spend({"after acting"}), "spend, score, restored, announced 3, done 3");
  EXPECT_EQ(spend({"before acting"}), "spend, score, spend, restored, announced 4, done 4");
  // With 4 points before, the first attempt is lost unspent and the score is still 4, so it is
  // sent again. The second makes it 5 and is lost too; the score of 5 now ends the call. Scores
  // that are only asked for on the way aren't announced.
  EXPECT_EQ(spend({"after acting", "before acting"}),
            "spend, score, spend, score, restored, announced 5, done 5");
}

TEST_F(NetworkTest, NoSecretReachesALog) {
  std::string lines;
  world.The<LogSink>().write = [&](LogKind, std::string_view line) { lines += line; };
  const char* body =
      R"({"AccessToken":"s3cret","Points":7,"Friends":[{"FriendName":"s3cret","Level":42,"email":"s3cret"}]})";
  // A list where the model has a number, so that the report of an unreadable answer is searched as
  // well.
  const char* misplaced = R"({"Points":[{"AccessToken":"s3cret","Level":42}]})";
  // The filter stays on once activated, so the round without bodies has to come first.
  for (const bool showsBodies : {false, true}) {
    if (showsBodies) KQLog::ActivateFilter(KQLog::LogFilter::SERVER_RESPONSE);
    for (const HttpAnswer& response :
         {ScriptedHttp::Success(body), ScriptedHttp::Success(misplaced), Refusal(500, body)}) {
      lines.clear();
      Answer({response});
      ServerCall<Score>(
          area.Get({"preview"}).Query("token", "s3cret").With(Recovery::None).WithoutAuthentication())
          .Send();
      Frames(3);
      // Proves that something was logged, without which the next check would mean nothing.
      EXPECT_NE(lines.find("area/preview"), std::string::npos);
      EXPECT_EQ(lines.find("s3cret"), std::string::npos) << lines;
      // The level is an ordinary value next to the hidden ones: with the filter on it must show,
      // so the body is logged with its secrets left out and not dropped as a whole.
      EXPECT_EQ(lines.find("\"Level\":42") != std::string::npos, showsBodies) << lines;
    }
  }
}

}  // namespace
}  // namespace Velmora
