#pragma once
#include "engine/web/CurlHttp.h"

namespace Velmora {

/// A network in a test's hands: it says what each request gets. `answer` is asked at every Poll for each call
/// under way, in the order of sending; while it says none, the call waits.
class ScriptedHttp : public HttpClient {
 public:
  std::function<std::optional<HttpAnswer>(const HttpRequest&)> answer;
  std::vector<HttpRequest> sent;
  /// When there is one, what `answer` says nothing to really goes out, except what `isHeld`. A frame then
  /// lasts until something has happened on the wire.
  std::unique_ptr<CurlHttp> wire;
  std::function<bool(const HttpRequest&)> isHeld;
  Reachability reach = Reachability::Local;

  static HttpAnswer Success(std::string body, std::string type = "application/json") {
    return {HttpOutcome::Success, 200, "", {{"Content-Type", std::move(type)}}, std::move(body)};
  }
  static HttpAnswer Status(int status, std::string body = "") {
    return {HttpOutcome::ProtocolError, status, "status " + std::to_string(status), {}, std::move(body)};
  }
  static HttpAnswer NoAnswer() { return {.error = "no connection"}; }

  HttpCall Send(HttpRequest request, HttpDone done) override {
    sent.push_back(request);
    auto state = std::make_shared<HttpCall::State>();
    state->done = std::move(done);
    calls.emplace_back(std::move(request), state);
    return HttpCall(state);
  }

  void Poll() override {
    auto waiting = std::exchange(calls, {});
    for (auto& call : waiting) {
      const auto& [request, state] = call;
      if (!state->running) continue;
      auto given = answer ? answer(request) : std::nullopt;
      if (given) {
        state->Tell(std::move(*given));
      } else if (wire && !(isHeld && isHeld(request))) {
        ++onWire;
        wire->Send(request, [this, state](HttpAnswer arrived) {
          --onWire;
          state->Tell(std::move(arrived));
        });
      } else {
        calls.push_back(std::move(call));
      }
    }
    if (!onWire) return;
    wire->Wait(0.01f);
    wire->Poll();
  }

  Reachability Reach() const override { return reach; }

 private:
  int onWire = 0;
  std::vector<std::pair<HttpRequest, std::shared_ptr<HttpCall::State>>> calls;
};

}  // namespace Velmora
