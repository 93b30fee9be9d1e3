#include "game/net/requests/Transaction.h"

#include "engine/value/Encoding.h"
#include "engine/value/Text.h"

namespace Velmora {
namespace {

constexpr const char* METHOD_NAMES[] = {"DELETE", "GET", "PUT", "POST"};

}  // namespace

UrlValue::UrlValue(std::string_view text) : escaped(EscapeUrl(text)) {}
UrlValue::UrlValue(float number) : escaped(NumberText(number)) {}

std::string_view NameOf(HttpMethod method) { return METHOD_NAMES[int(method)]; }

HttpRequest RequestBuilder::ToPost(std::string url) const {
  HttpRequest post{.method = "POST", .url = std::move(url), .headers = headers, .body = postData};
  if (method != HttpMethod::Post) post.headers.Set("X-HTTP-Method-Override", NameOf(method));
  if (post.body.empty()) post.body = " ";
  return post;
}

std::string_view RequestBuilder::UriWithoutQuery() const {
  return loggedUri.empty() ? std::string_view(uri).substr(0, uri.find('?')) : loggedUri;
}

Transaction& Transaction::Query(std::string_view name, const UrlValue& value) {
  request.uri += request.uri.find('?') == std::string::npos ? '?' : '&';
  request.uri.append(name).append("=").append(value.escaped);
  return *this;
}

}  // namespace Velmora
