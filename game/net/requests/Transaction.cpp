/*
 * Builds what a request says: its escaped values, its headers, its query and the form in which it
 * travels. The conversions of RequestBuilder return changed copies, so a Transaction keeps its
 * real method and can be sent again, while Query changes the transaction itself.
 */
#include "game/net/requests/Transaction.h"

#include "engine/value/Encoding.h"
#include "engine/value/Text.h"

namespace Velmora {
namespace {

// Indexed by the enum's value, so the order must be that of HttpMethod.
constexpr const char* METHOD_NAMES[] = {"DELETE", "GET", "PUT", "POST"};

}  // namespace

UrlValue::UrlValue(std::string_view text) : escaped(EscapeUrl(text)) {}
UrlValue::UrlValue(float number) : escaped(NumberText(number)) {}

std::string_view NameOf(HttpMethod method) { return METHOD_NAMES[int(method)]; }

HttpHeaders SupplementedBy(HttpHeaders headers, const HttpHeaders& others) {
  for (const auto& [name, value] : others) {
    // A header that is already there wins over the one from others.
    if (!headers.Has(name)) headers.Add(name, value);
  }
  return headers;
}

// The order of these three matters: each of the later ones is built from the one before it.
const HttpHeaders RequestBuilder::EmptyBodyHeaders{{"Accept-Type", "application/json"}};
const HttpHeaders RequestBuilder::JsonTypeHeaders =
    SupplementedBy({{"Content-Type", "application/json"}}, EmptyBodyHeaders);
const HttpHeaders RequestBuilder::NoCacheJsonTypeHeaders =
    SupplementedBy(JsonTypeHeaders, {{"Cache-Control", "no-cache"}});

RequestBuilder RequestBuilder::ToOverloadedPost(bool convertGet) const {
  if (method == HttpMethod::Post || (method == HttpMethod::Get && !convertGet)) return *this;
  RequestBuilder post = *this;
  post.method = HttpMethod::Post;
  // A PUT travels as a POST with "X-HTTP-Method-Override: PUT".
  post.headers.Set("X-HTTP-Method-Override", NameOf(method));
  return post;
}

RequestBuilder RequestBuilder::ToUniWebCompliant() const {
  RequestBuilder filled = *this;
  if (method == HttpMethod::Post && postData.empty()) filled.postData = " ";
  return filled;
}

std::string_view RequestBuilder::UriWithoutQuery() const {
  // The result is a view, usually into uri, so it must not outlive this object or a change of uri.
  return loggedUri.empty() ? std::string_view(uri).substr(0, uri.find('?')) : loggedUri;
}

Transaction& Transaction::Query(std::string_view name, const UrlValue& value) {
  // "State" becomes "State?gameId=5", and the next pair is joined with "&". Only the value is
  // escaped, not the name.
  request.uri += request.uri.find('?') == std::string::npos ? '?' : '&';
  request.uri.append(name).append("=").append(value.escaped);
  return *this;
}

}  // namespace Velmora
