/*
 * Sifts a published text with SoundPartOf and hands its mistakes to the running game's log.
 */
#include "game/framework/published/PublishedFile.h"

#include "game/framework/KQLog.h"

namespace Velmora {

Json ReadPublished(std::string_view name, std::string_view text) {
  return SoundPartOf(name, text, [](const std::string& mistake) { KQLog::LogErrorOnce(mistake); });
}

}  // namespace Velmora
