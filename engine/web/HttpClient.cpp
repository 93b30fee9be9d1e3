/*
 * Decides which addresses may be requested, looks up and changes headers, and ends calls. Client
 * and callers share a call's state, which ends once: whichever of Tell and Cancel clears `running`
 * first leaves the other nothing to do. Forget takes only the callback away, so the exchange goes
 * on and Tell then calls nobody.
 */
#include "engine/web/HttpClient.h"

#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

auto Named(std::string_view name) {
  return [name](const HttpHeaders::Header& header) { return EqualIgnoringCase(header.first, name); };
}

bool IsThisMachine(std::string_view host) {
  if (host == "localhost" || host == "[::1]") return true;
  // Whole numbers between dots only: "127.0.0.1.example.com" is somebody else's.
  return host.starts_with("127.") && host.find_first_not_of("0123456789.") == std::string_view::npos;
}

}  // namespace

bool MayRequest(std::string_view url) {
  const auto parts = UrlParts::Parse(url);
  return parts && !parts->host.empty() &&
         (parts->scheme == "https" || (parts->scheme == "http" && IsThisMachine(parts->host)));
}

const std::string* HttpHeaders::Find(std::string_view name) const {
  const auto found = std::ranges::find_if(headers, Named(name));
  return found == headers.end() ? nullptr : &found->second;
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
  const auto found = std::ranges::find_if(headers, Named(name));
  if (found == headers.end()) {
    Add(name, value);
  } else {
    // The header keeps its place and the spelling of its name; only the value changes.
    found->second = value;
  }
}

void HttpHeaders::Remove(std::string_view name) { std::erase_if(headers, Named(name)); }

void HttpCall::State::Tell(HttpAnswer answer) {
  if (!running) return;
  running = false;
  progress = 1;
  // Moved out before it is called: what the callback holds is let go when Tell returns, and a
  // Cancel from inside it finds the call already over.
  const HttpDone told = std::exchange(done, nullptr);
  try {
    if (told) told(std::move(answer));
  } catch (...) {
    LogCaught("Taking an answer from the network");
  }
}

void HttpCall::Forget() {
  // Whoever waits on what the callback holds may act at once, so the call is in order before it goes.
  if (state) const HttpDone dropped = std::exchange(state->done, nullptr);
}

void HttpCall::Cancel() {
  if (!state || !state->running) return;
  state->cancelled = true;
  state->running = false;
  Forget();
}

Answer<HttpAnswer> HttpClient::Fetch(HttpRequest request) {
  Answer<HttpAnswer> answer;
  // The returned HttpCall is dropped here, which doesn't end the exchange.
  Send(std::move(request), answer.Callback());
  return answer;
}

}  // namespace Velmora
