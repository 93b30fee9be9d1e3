/*
 * Compares versions as three numbers, from the first to the last, so "2.10.0" is newer than
 * "2.9.9" although it sorts before it as text. The forced upgrade uses a strict reader, so that a
 * malformed version can't lock players out; IsOlder uses a lenient one that takes what it can.
 */
#include "game/framework/text/VersionUtility.h"

#include <array>
#include <charconv>
#include <optional>

#include "engine/value/Text.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

using Version = std::array<std::uint32_t, 3>;

std::optional<Version> ParseVersion(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ".");
  Version version;
  if (parts.size() != version.size()) return {};
  for (std::size_t i = 0; i < version.size(); ++i) {
    const char* const end = parts[i].data() + parts[i].size();
    const auto [stop, error] = std::from_chars(parts[i].data(), end, version[i]);
    // from_chars stops at the first character that is no digit without reporting an error, so "9b"
    // is only caught by comparing stop with the end.
    if (error != std::errc() || stop != end) return {};
  }
  return version;
}

Version FirstNumbers(std::string_view text) {
  Version version{};
  const std::vector<std::string_view> parts = Split(text, ".");
  // from_chars leaves its target alone when it fails, so missing or unreadable numbers stay 0:
  // "2.9" equals "2.9.0".
  for (std::size_t i = 0; i < std::min(parts.size(), version.size()); ++i)
    std::from_chars(parts[i].data(), parts[i].data() + parts[i].size(), version[i]);
  return version;
}

}  // namespace

bool VersionUtility::IsOlder(std::string_view version, std::string_view other) {
  return FirstNumbers(version) < FirstNumbers(other);
}

bool VersionUtility::IsUpgradeRequired(std::string_view appVersion, std::string_view minVersion) {
  const std::optional<Version> installed = ParseVersion(appVersion);
  const std::optional<Version> oldest = ParseVersion(minVersion);
  if (!installed)
    KQLog::LogError("Invalid app version. Not forcing an upgrade.");
  else if (!oldest)
    KQLog::LogError("Invalid minimum client version. Not forcing an upgrade.");
  return installed && oldest && *installed < *oldest;
}

}  // namespace Velmora
