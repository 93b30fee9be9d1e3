#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/analytics/TrackingIds.h"

namespace Velmora {

/// Values of parameters, as the analysts want them written.
struct AnalyticsConfig {
  /// From where the store was opened last: `The<AnalyticsConfig>().LastStoreViewSource`.
  std::string LastStoreViewSource = "Home_Card";

  /// In whole milliseconds.
  static std::string GetAnalyticsTime(float seconds);
  /// The seconds since the game was installed; "0" when the device doesn't tell.
  static std::string GetInstallDate();
  /// "7" of "MobileBlackjackItem_7"; those of other games count from 1000.
  static std::string GetCollectibleIDFromString(std::string_view fullId);
  /// None for a game whose unlock isn't tracked.
  static std::optional<TrackingBlackjack> GetBlackJackTrackingEventForGameUnlock(std::string_view gameName);
};

}  // namespace Velmora
