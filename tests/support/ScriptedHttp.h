#pragma once
#include "engine/web/HttpClient.h"

namespace Velmora {

/// A network without a wire: a test says what each request gets. `answer` is asked at every Poll for each
/// call under way, in the order of sending; while it says none, the call waits.
class ScriptedHttp : public HttpClient {
 public:
  std::function<std::optional<HttpAnswer>(const HttpRequest&)> answer;
  std::vector<HttpRequest> sent;
  /// When there is one, requests really go out over it and nothing is scripted.
  std::unique_ptr<HttpClient> wire;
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
    if (wire) return wire->Send(std::move(request), std::move(done));
    auto state = std::make_shared<HttpCall::State>();
    state->done = std::move(done);
    calls.emplace_back(std::move(request), state);
    return HttpCall(state);
  }

  void Poll() override {
    if (wire) return wire->Poll();
    auto waiting = std::exchange(calls, {});
    for (auto& call : waiting) {
      const auto& [request, state] = call;
      if (!state->running) continue;
      auto given = answer ? answer(request) : std::nullopt;
      if (given) {
        state->Tell(std::move(*given));
      } else {
        calls.push_back(std::move(call));
      }
    }
  }

  Reachability Reach() const override { return reach; }

 private:
  std::vector<std::pair<HttpRequest, std::shared_ptr<HttpCall::State>>> calls;
};

}  // namespace Velmora
