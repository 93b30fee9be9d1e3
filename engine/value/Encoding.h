#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

std::string ToBase64(std::string_view bytes);
/// Takes the usual and the address alphabet, white space, and a missing end of "="; none for anything else.
std::optional<std::string> FromBase64(std::string_view text);
/// With "-" and "_", and without "=" at the end.
std::string ToBase64Url(std::string_view bytes);

/// One piece of an address's path or one value of its query. No text can leave its place, not even "..".
std::string EscapeUrl(std::string_view text);

/// Unpacks a zlib stream; none when it is damaged or longer than `limit`.
std::optional<std::string> Inflate(std::string_view packed, std::size_t limit);
std::string Deflate(std::string_view bytes);

}  // namespace Velmora
