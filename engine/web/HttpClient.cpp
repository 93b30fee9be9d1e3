#include "engine/web/HttpClient.h"

#include <strings.h>

namespace Velmora {
namespace {

auto Named(std::string_view name) {
  return [name](const HttpHeaders::Header& header) {
    return header.first.size() == name.size() &&
           strncasecmp(header.first.data(), name.data(), name.size()) == 0;
  };
}

}  // namespace

const std::string* HttpHeaders::Find(std::string_view name) const {
  const auto found = std::ranges::find_if(headers, Named(name));
  return found == headers.end() ? nullptr : &found->second;
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
  const auto found = std::ranges::find_if(headers, Named(name));
  if (found == headers.end()) {
    Add(name, value);
  } else {
    found->second = value;
  }
}

void HttpHeaders::Remove(std::string_view name) { std::erase_if(headers, Named(name)); }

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

}  // namespace Velmora
