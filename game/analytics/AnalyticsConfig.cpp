/*
 * Writes times, install age and collectible ids as the text of analytics parameters, and finds the
 * tracking id of a game's unlock.
 */
#include "game/analytics/AnalyticsConfig.h"

#include <charconv>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/DateTime.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr std::pair<std::string_view, TrackingBlackjack> GAME_UNLOCKS[] = {
    {"Progressive", TrackingBlackjack::ProgressiveUnlock},
    {"FreeBet", TrackingBlackjack::FreeBetUnlock},
    {"DrelmJack", TrackingBlackjack::DrelmJackUnlock},
    {"Rizazed", TrackingBlackjack::RizazedUnlock},
};

// Takes a text only if all of it is one number: "7" gives 7, while "", "7a" and a number too large
// for the type give none.
template <class Number>
std::optional<Number> WholeNumber(std::string_view text) {
  Number number;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  return error == std::errc() && end == text.end() ? std::optional(number) : std::nullopt;
}

}  // namespace

std::string AnalyticsConfig::GetAnalyticsTime(float seconds) {
  return std::to_string(std::int64_t(seconds * 1000));
}

std::string AnalyticsConfig::GetInstallDate() {
  // Text that isn't a whole number counts as 0, and 0 or less is answered with "0" instead of a
  // huge age.
  const auto fileTime = WholeNumber<std::int64_t>(The<KeyValueStore>().GetText("InstallDate")).value_or(0);
  if (fileTime < 1) return "0";
  return std::to_string((UtcNow().FileTime() - fileTime) / TimeSpan::TICKS_PER_SECOND);
}

std::string AnalyticsConfig::GetCollectibleIDFromString(std::string_view fullId) {
  const std::int64_t base = fullId.substr(0, fullId.find('_')) == "MobileBlackjackItem" ? 0 : 1000;
  // The first piece that is a number counts, so "MobileBlackjackItem_7_2" gives "7" and
  // "OtherItem_7" gives "1007"; without one the bare base remains, "0" or "1000".
  for (const std::string_view piece : Split(fullId, "_")) {
    if (const auto number = WholeNumber<int>(piece)) return std::to_string(base + *number);
  }
  return std::to_string(base);
}

std::optional<TrackingBlackjack> AnalyticsConfig::GetBlackJackTrackingEventForGameUnlock(
    std::string_view gameName) {
  for (const auto& [name, id] : GAME_UNLOCKS) {
    if (name == gameName) return id;
  }
  return std::nullopt;
}

}  // namespace Velmora
