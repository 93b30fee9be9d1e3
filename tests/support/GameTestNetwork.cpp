/*
 * Stands in for the network by asking the test's server directly and holding each answer back
 * until it is due on the test's clock. Send gets the reply at once, records the exchange and
 * queues a call; Poll later hands over what is due. Both read the device's seconds, which advance
 * only as the test plays.
 */
#include "engine/value/Url.h"
#include "tests/support/GameTestDevice.h"

namespace Velmora {
namespace {

constexpr double ANSWER_SECONDS = 0.05;

}  // namespace

/// Calls the server in place of a socket, so that every answer comes in the same frame in every run.
class GameTest::Network : public HttpClient {
 public:
  explicit Network(GameTest& test) : test(test) {}

  HttpCall Send(HttpRequest request, HttpDone done) override {
    if (test.beforeRequest) test.beforeRequest(request);
    TestServer::Reply reply{{.error = "There is no connection"}};
    // The slash keeps an address that merely begins alike from matching, such as port 8080 for
    // port 80. A request that fails here is still recorded and answered with the error.
    if (!test.isOffline && request.url.starts_with(test.server.Address() + "/"))
      test.device->frameTimes.PlayElsewhere([&] { reply = test.server.Answer(request); });
    // A delay of 8 seconds under a limit of 5 becomes an error after 5 seconds. A limit of 0 means
    // none.
    if (request.timeLimitSeconds > 0 && reply.delaySeconds > request.timeLimitSeconds)
      reply = {{.error = "The time is up"}, request.timeLimitSeconds};

    const HttpAnswer& answer = reply.answer;
    test.device->exchanges.push_back({UrlParts::Parse(request.url).value_or(UrlParts()).path, request.body,
                                      answer ? "OK" : answer.error + " " + answer.body});
    const auto state = std::make_shared<HttpCall::State>();
    state->done = std::move(done);
    const bool isFile = request.method == "GET";
    test.device->frameTimes.isDownloading |= isFile;
    const double now = test.device->seconds;
    calls.push_back({now, now + ANSWER_SECONDS + reply.delaySeconds, state, std::move(reply.answer), isFile,
                     reply.isSlow});
    return HttpCall(state);
  }

  void Poll() override {
    // The list is taken out first, because an answer's receiver may send a new request, which then
    // goes into the fresh list without disturbing this loop.
    for (Call& call : std::exchange(calls, {})) {
      if (!call.state->running) continue;
      const double now = test.device->seconds;
      if (call.dueSeconds > now) {
        // Sent at second 10 and due at 14, a slow call tells 0.25 at second 11.
        if (call.isSlow)
          call.state->progress = float((now - call.sentSeconds) / (call.dueSeconds - call.sentSeconds));
        calls.push_back(std::move(call));
      } else {
        test.device->frameTimes.isDownloading |= call.isFile;
        call.state->Tell(std::move(call.answer));
      }
    }
  }

  Reachability Reach() const override { return test.isOffline ? Reachability::None : Reachability::Local; }

 private:
  struct Call {
    double sentSeconds, dueSeconds;
    std::shared_ptr<HttpCall::State> state;
    HttpAnswer answer;
    bool isFile, isSlow;
  };
  GameTest& test;
  std::vector<Call> calls;
};

std::unique_ptr<HttpClient> GameTest::MakeNetwork() { return std::make_unique<Network>(*this); }

}  // namespace Velmora
