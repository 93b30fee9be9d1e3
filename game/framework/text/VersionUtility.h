#pragma once
#include <string_view>

namespace Velmora {

/// Compares versions of the game.
struct VersionUtility {
  /// Whether the installed version, such as "2.9.9", is older than the oldest that the server takes. Never
  /// when one of them is no version.
  static bool IsUpgradeRequired(std::string_view appVersion, std::string_view minVersion);
  /// By their first three numbers, of which some may be missing; a build behind them doesn't count.
  static bool IsOlder(std::string_view version, std::string_view other);
};

}  // namespace Velmora
