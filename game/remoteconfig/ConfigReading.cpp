#include "game/remoteconfig/ConfigReading.h"

#include <fmt/format.h>

#include "game/framework/KQLog.h"

namespace Velmora {

void ReadEach(const Json& list, std::string_view what, const std::function<void(const Json&)>& read) {
  for (const Json& entry : list.Items()) {
    try {
      if (!entry.Is(Json::Kind::Object)) Unexpected(entry, "an object");
      read(entry);
    } catch (const JsonError& error) {
      KQLog::LogWarning(fmt::format("Dropped {}: {}", what, error.what()));
    }
  }
}

}  // namespace Velmora
