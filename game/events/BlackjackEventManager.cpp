/*
 * Tells analytics of an unlocked game before the hub's listeners; a name that analytics doesn't
 * know is logged as an error, yet still raised.
 */
#include "game/events/BlackjackEventManager.h"

#include "game/framework/KQLog.h"

namespace Velmora {

void BlackjackEventManager::OnGameUnlocked(const std::string& gameName) {
  if (!The<UnlockTracking>().logGame(gameName))
    KQLog::LogError("Game Unlocked Event seen for unknown game for BI to Track - " + gameName);
  GameUnlocked.Raise(gameName);
}

}  // namespace Velmora
