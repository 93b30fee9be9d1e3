#pragma once
#include <cstddef>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/tasks/Answer.h"

namespace Velmora {

/// Headers in their order; names are compared without regard to case.
class HttpHeaders {
 public:
  using Header = std::pair<std::string, std::string>;

  HttpHeaders() = default;
  HttpHeaders(std::initializer_list<Header> headers) : headers(headers) {}

  /// None when absent; the first, if there are several.
  const std::string* Find(std::string_view name) const;
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  /// Replaces what is there under that name.
  void Set(std::string_view name, std::string_view value);
  void Add(std::string_view name, std::string_view value) { headers.emplace_back(name, value); }
  void Remove(std::string_view name);

  auto begin() const { return headers.begin(); }
  auto end() const { return headers.end(); }

 private:
  std::vector<Header> headers;
};

/// A body is sent whole with its length, as "application/x-www-form-urlencoded" unless a header says
/// otherwise.
struct HttpRequest {
  std::string method = "GET";
  std::string url;  // https; http to this machine only
  HttpHeaders headers;
  std::string body;
  /// For the whole exchange; 0: as long as something arrives every now and then.
  float timeLimitSeconds = 0;
  std::size_t sizeLimit = 64 << 20;
};

enum class HttpOutcome {
  Success,
  ConnectionError,  ///< no answer, or only a part of one
  ProtocolError,    ///< the server answered with an error status, 400 or above
};

/// Tests as true on success.
struct HttpAnswer {
  HttpOutcome outcome = HttpOutcome::ConnectionError;
  int status = 0;     ///< 0 when none arrived
  std::string error;  ///< empty on success
  HttpHeaders headers;
  std::string body;  ///< what arrived, after a connection error too

  explicit operator bool() const { return outcome == HttpOutcome::Success; }
};

using HttpDone = std::function<void(HttpAnswer)>;

/// One exchange with a server, under way or over. Letting go of it changes nothing.
class HttpCall {
 public:
  bool IsRunning() const { return state && state->running; }
  /// From 0 to 1, by the length that the server announced; stays 0 when it did not.
  float Progress() const { return state ? state->progress : 0; }
  /// The server gets the whole request all the same, but nobody is told of the answer.
  void Forget();
  /// Ends the exchange where it is; nobody is told.
  void Cancel();

  /// What a client and its callers share of a call.
  struct State {
    bool running = true;
    bool cancelled = false;
    float progress = 0;
    HttpDone done;
    /// The call is over. What `done` throws is logged.
    void Tell(HttpAnswer answer);
  };
  HttpCall() = default;
  explicit HttpCall(std::shared_ptr<State> state) : state(std::move(state)) {}

 private:
  std::shared_ptr<State> state;
};

/// https, or http to this very machine. Anything else is not requested.
bool MayRequest(std::string_view url);

enum class Reachability { None, Carrier, Local };

/// Sends requests side by side and tells of their answers on the main thread.
class HttpClient {
 public:
  virtual ~HttpClient() = default;

  /// `done` is called once, in a later Poll, or dropped when the call is cancelled or forgotten.
  virtual HttpCall Send(HttpRequest request, HttpDone done) = 0;
  /// For frame tasks: `const HttpAnswer page = co_await The<HttpClient>().Fetch({.url = address});`
  Answer<HttpAnswer> Fetch(HttpRequest request);
  /// Once a frame.
  virtual void Poll() = 0;
  /// By which network this device can reach others.
  virtual Reachability Reach() const = 0;
};

}  // namespace Velmora
