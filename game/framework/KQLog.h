#pragma once
#include <source_location>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/WorldEvent.h"

namespace Velmora {

/// The game's one logger. Every line names the function, file and line that wrote it; lines of a category are
/// written only while its filter is on.
class KQLog {
 public:
  NAMED_MEMBER_ENUM(LogType, LOG, WARN, ERROR, CUSTOM);
  NAMED_MEMBER_ENUM(LogFilter, ASSETBUNDLE, DAILYBONUS, PURCHASING, AUTHENTICATION, ANALYTICS, UI, PLAYER,
                    REWARDS, NETWORKING, COLLECTIBLES, VIEW, CONFIGURATION, VIDEOADS, SEQUENCE, SOUND,
                    NOTIFICATIONS, SERVER_RESPONSE, NOFILTER);
  using Place = std::source_location;

  static void Log(std::string_view message, bool broadcast = true, Place place = Place::current());
  static void Log(Ref<Component> component, std::string_view message, bool broadcast = true,
                  Place place = Place::current());
  static void LogWarning(std::string_view message, bool broadcast = true, Place place = Place::current());
  static void LogWarning(Ref<Component> component, std::string_view message, bool broadcast = true,
                         Place place = Place::current());
  static void LogError(std::string_view message, bool broadcast = true, Place place = Place::current());
  static void LogError(Ref<Component> component, std::string_view message, bool broadcast = true,
                       Place place = Place::current());
  static void LogWithFilter(LogFilter filter, std::string_view message, bool broadcast = true,
                            Place place = Place::current());
  /// What is met again and again, as the mistakes of others are, is said once in a run of the game.
  static void LogErrorOnce(std::string_view message, Place place = Place::current());
  /// The message alone, without the place that wrote it.
  static void LogErrorWithoutStackTrace(std::string_view message, bool broadcast = true);

  /// For a file that writes many lines of one category:
  /// `constexpr KQLog::Category Trace{KQLog::LogFilter::SOUND};` and then `Trace("...")`.
  struct Category {
    LogFilter filter;
    void operator()(std::string_view message, Place place = Place::current()) const {
      LogWithFilter(filter, message, true, place);
    }
  };

  static void ActivateFilter(LogFilter filter);
  static void DeactivateFilter(LogFilter filter);
  static void ClearFilters();
  static bool IsFilterActive(LogFilter filter);

  /// Hears the level's name and the finished text of every line that is broadcast.
  static inline const WorldEvent<std::string_view, std::string_view> Broadcaster;
};

}  // namespace Velmora
