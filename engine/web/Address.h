#pragma once
#include <string>
#include <string_view>

namespace Velmora {

/// One piece of a path, or a value of a query: what has a meaning in addresses is escaped.
std::string EscapeAddressPart(std::string_view text);

/// A relative address seen from an absolute one, by the rules of the web: "/x" replaces the whole path.
/// Empty when `base` is no address.
std::string ResolveAddress(const std::string& base, const std::string& relative);

/// "https://host:port" in small letters; two addresses with the same one belong to the same server.
/// Empty when it is no address.
std::string OriginOf(const std::string& address);

/// https, or http to this machine.
bool MayRequest(const std::string& address);

}  // namespace Velmora
