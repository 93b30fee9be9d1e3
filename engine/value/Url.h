#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

/// An address taken apart. `EscapeUrl` (Encoding.h) makes texts fit to stand in one.
struct UrlParts {
  std::string scheme, host;  ///< in small letters
  int port = 0;              ///< that of the scheme, when none is written
  std::string path = "/";
  std::string query, fragment;  ///< without "?" and "#"

  /// None for what is no absolute address. Any scheme is allowed, such as that of the game's own links.
  static std::optional<UrlParts> Parse(std::string_view url);
  bool HasOriginOf(const UrlParts& other) const {
    return scheme == other.scheme && host == other.host && port == other.port;
  }
};

/// Where a reference leads that was found at the absolute address `base`; empty when it makes no address.
std::string ResolveUrl(std::string_view base, std::string_view reference);

}  // namespace Velmora
