/*
 * Escapes, resolves and compares web addresses with libcurl's own parser. An `Address` holds one
 * parsed address; `valid` remembers whether the text it was made from could be read, and `Get`
 * gives an empty string if not. The functions at the end build on that instead of handling errors
 * themselves.
 */
#include "engine/web/Address.h"

#include <curl/curl.h>

namespace Velmora {
namespace {

// Read by the library that also sends, so that both see the same host.
class Address {
 public:
  explicit Address(const std::string& text) : url(curl_url()) { valid = Set(text); }

  bool Set(const std::string& text) {
    return curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) == CURLUE_OK;
  }

  std::string Get(CURLUPart part, unsigned flags = 0) const {
    char* text = nullptr;
    if (!valid || curl_url_get(url.get(), part, &text, flags) != CURLUE_OK) return {};
    std::string copy = text;
    curl_free(text);
    return copy;
  }

 private:
  struct Free {
    void operator()(CURLU* handle) const { curl_url_cleanup(handle); }
  };
  std::unique_ptr<CURLU, Free> url;
  bool valid;
};

std::string InSmallLetters(std::string text) {
  for (char& letter : text) {
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  }
  return text;
}

// Expects small letters. curl leaves the brackets around an IPv6 host, so they are compared too.
bool IsThisMachine(const std::string& host) {
  if (host == "localhost" || host == "[::1]") return true;
  // Whole numbers between dots only: "127.0.0.1.example.com" is somebody else's.
  return host.starts_with("127.") && host.find_first_not_of("0123456789.") == std::string::npos;
}

}  // namespace

std::string EscapeAddressPart(std::string_view text) {
  constexpr std::string_view HEX = "0123456789ABCDEF";
  constexpr std::string_view PLAIN = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
  std::string escaped;
  // Unsigned, or bytes from 128 up would give negative indexes into `HEX`. A slash is 2F and
  // becomes "%2F". The percent sign is escaped as well, so a second call would change the text
  // again.
  for (const unsigned char letter : text) {
    if (PLAIN.find(static_cast<char>(letter)) != std::string_view::npos) {
      escaped += static_cast<char>(letter);
    } else {
      escaped += {'%', HEX[letter >> 4], HEX[letter & 15]};
    }
  }
  return escaped;
}

std::string ResolveAddress(const std::string& base, const std::string& relative) {
  Address address(base);
  // curl resolves the new text against what the handle holds. `valid` still speaks of `base`, so a
  // bad base gives nothing even if `relative` is a whole address.
  if (!relative.empty() && !address.Set(relative)) return {};
  return address.Get(CURLUPART_URL);
}

std::string OriginOf(const std::string& text) {
  const Address address(text);
  const std::string host = address.Get(CURLUPART_HOST);
  if (host.empty()) return {};
  // With the default port filled in, an https address without a port and the same one with 443 get
  // the same origin.
  return InSmallLetters(address.Get(CURLUPART_SCHEME) + "://" + host + ":" +
                        address.Get(CURLUPART_PORT, CURLU_DEFAULT_PORT));
}

bool MayRequest(const std::string& text) {
  const Address address(text);
  const std::string scheme = InSmallLetters(address.Get(CURLUPART_SCHEME));
  const std::string host = InSmallLetters(address.Get(CURLUPART_HOST));
  return !host.empty() && (scheme == "https" || (scheme == "http" && IsThisMachine(host)));
}

}  // namespace Velmora
