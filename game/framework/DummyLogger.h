#pragma once
#include <exception>
#include <string>

#include "game/framework/KQLog.h"

namespace Velmora {

/// The names under which library code asks the context for its logger.
struct LoggerName {
  static constexpr std::string_view DEFAULT = "DEFAULT";
  static constexpr std::string_view UTILS = "UTILS";
  static constexpr std::string_view COUPON = "COUPON";
  static constexpr std::string_view ANALYTICS = "ANALYTICS";
  static constexpr std::string_view ORVANE = "ORVANE";
};

/// What library code logs through. Its name is older than it: all that it is told goes to KQLog, though not
/// to its listeners.
class DummyLogger {
 public:
  using Place = KQLog::Place;

  void Debug(std::string_view message, Place place = Place::current()) const {
    KQLog::Log(message, false, place);
  }
  void Info(std::string_view message, Place place = Place::current()) const {
    KQLog::Log(message, false, place);
  }
  void Trace(std::string_view message, Place place = Place::current()) const { Debug(message, place); }
  void Warn(std::string_view message, Place place = Place::current()) const {
    KQLog::LogWarning(message, false, place);
  }
  void Error(std::string_view message, Place place = Place::current()) const {
    KQLog::LogError(message, false, place);
  }
  void Error(const std::exception& error, std::string_view message, Place place = Place::current()) const {
    Error(std::string(message) + "\nException: " + error.what(), place);
  }
  void Fatal(std::string_view message, Place place = Place::current()) const { Error(message, place); }
};

}  // namespace Velmora
