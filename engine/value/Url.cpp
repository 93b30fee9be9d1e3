/*
 * Takes addresses apart and resolves references by means of libcurl's URL parser. Both public
 * functions load an address into a handle first and then read parts back as copies, so no memory
 * owned by curl reaches the caller.
 */
#include "engine/value/Url.h"

#include <curl/curl.h>
#include <memory>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

using Handle = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

Handle Open(std::string_view url) {
  Handle handle(curl_url(), curl_url_cleanup);
  // On a fresh handle there is nothing to resolve against, so the address must be absolute. A
  // refusal empties the handle, which the callers test for.
  if (handle && curl_url_set(handle.get(), CURLUPART_URL, std::string(url).c_str(),
                             CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
    handle.reset();
  return handle;
}

std::string Get(const Handle& handle, CURLUPart part, unsigned flags = 0) {
  char* text = nullptr;
  // A part that the address lacks, such as a query, becomes an empty text.
  if (curl_url_get(handle.get(), part, &text, flags) != CURLUE_OK) return "";
  std::string copy = text;
  curl_free(text);
  return copy;
}

}  // namespace

std::optional<UrlParts> UrlParts::Parse(std::string_view url) {
  const Handle handle = Open(url);
  if (!handle) return std::nullopt;
  // With this flag an https address without a written port gives 443; a scheme that curl has no
  // default for ends up as 0 below.
  const std::string port = Get(handle, CURLUPART_PORT, CURLU_DEFAULT_PORT);
  return UrlParts{.scheme = ToLower(Get(handle, CURLUPART_SCHEME)),
                  .host = ToLower(Get(handle, CURLUPART_HOST)),
                  .port = port.empty() ? 0 : std::stoi(port),
                  .path = Get(handle, CURLUPART_PATH),
                  .query = Get(handle, CURLUPART_QUERY),
                  .fragment = Get(handle, CURLUPART_FRAGMENT)};
}

std::string ResolveUrl(std::string_view base, std::string_view reference) {
  const Handle handle = Open(base);
  // Setting a whole URL on a filled handle makes curl resolve it against the old one: `b` found at
  // the path /x/a leads to /x/b.
  if (!handle || curl_url_set(handle.get(), CURLUPART_URL, std::string(reference).c_str(),
                              CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
    return "";
  return Get(handle, CURLUPART_URL);
}

}  // namespace Velmora
