/*
 * Walks a configured list and turns a JsonError about one entry into a log line.
 */
#include "game/remoteconfig/ConfigReading.h"

#include "game/framework/KQLog.h"

namespace Velmora {

void ReadEach(const Json& list, const Complaint& complaint, const std::function<void(const Json&)>& read) {
  for (const Json& entry : list.Items()) {
    // Only JsonError is caught; another exception leaves the loop, and the remaining entries go
    // unread.
    try {
      if (!entry.Is(Json::Kind::Object)) Unexpected(entry, "an object");
      read(entry);
    } catch (const JsonError& error) {
      const std::string text = complaint.before + error.what() + complaint.after;
      complaint.isError ? KQLog::LogError(text) : KQLog::LogWarning(text);
    }
  }
}

}  // namespace Velmora
