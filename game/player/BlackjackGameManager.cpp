/*
 * Keeps the player's game and room and answers what is open to him. The answers come from three
 * sources: the server's current unlocks held by `PlayerProgressManager`, fixed levels in
 * `BlackJackConfig` compared with the current level, and the `unlockables` table taken from the
 * start-up answer. A new feature has to pick the same source for "unlocked now" and "unlocked at
 * this level" if the two are to agree.
 */
#include "game/player/BlackjackGameManager.h"

#include "engine/value/Format.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"

namespace Velmora {
namespace {

// Relies on `unlocks` never being null. An update replaces the whole object, so the reference is
// for immediate use and must not be kept.
const Unlocks& Unlocked() { return *PlayerProgressManager::GetInstance()->unlocks; }
bool HasReached(int level) { return PlayerProgressManager::GetInstance()->currentLevel >= level; }

}  // namespace

void BlackjackGameManager::Awake() {
  Manager::Awake();
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    // An answer without unlockables leaves the earlier table in force.
    if (info->unlockables) unlockables = *info->unlockables;
  });
}

bool BlackjackGameManager::SetCurrentRoomByName(std::string_view name, std::string_view gameId) {
  const std::string room = ToLower(name);
  const std::optional<int> position = The<RoomInformation>().GetRoomId(gameId, room);
  if (!position) {
    KQLog::LogError(Format("Unable to find room[{0}] in RoomInformation for game id:{1}", room, gameId));
    return false;
  }
  // Id and name change together, and only after the lookup has succeeded. `gameId` serves the
  // lookup alone: `gameID` has to be set by the caller.
  roomId = std::to_string(*position);
  roomName = room;
  return true;
}

std::string BlackjackGameManager::GetGameName() const {
  const bool isTable = BlackJackConfig::GetGameTypeForGameName(gameID) == BlackJackConfig::GameType::Table;
  return isTable ? GetLocationForAnalytics() : ToLower(gameID);
}

// Lowers the room as well, since the initial "Corvel" has a capital, unlike the names that
// `SetCurrentRoomByName` stores.
std::string BlackjackGameManager::GetLocationForAnalytics() const { return ToLower(gameID + "_" + roomName); }

bool BlackjackGameManager::IsStripUnlocked() const { return Unlocked().strip; }
bool BlackjackGameManager::IsSeatRightUnlocked() const { return Unlocked().seatRight; }
bool BlackjackGameManager::IsSeatLeftUnlocked() const { return Unlocked().SeatLeft(); }
bool BlackjackGameManager::IsBoldPlayUnlocked() const { return Unlocked().boldPlay; }
bool BlackjackGameManager::IsAutoBetUnlocked() const {
  // The configuration switch overrules the server: while it is off, auto bet stays locked here and
  // `IsAutoBetUnlockedAtLevel` names no level for it.
  return BlackJackConfig::AutoBetEnabled && Unlocked().autoRebet;
}
bool BlackjackGameManager::AreCollectiblesUnlocked() const { return Unlocked().collectibles; }
bool BlackjackGameManager::IsBet2xUnlocked() const { return HasReached(BlackJackConfig::Bet2xUnlockLevel); }
bool BlackjackGameManager::IsBetMaxUnlocked() const { return HasReached(BlackJackConfig::BetMaxUnlockLevel); }
bool BlackjackGameManager::IsClearBetsUnlocked() const {
  return HasReached(BlackJackConfig::ClearBetUnlockLevel);
}

bool BlackjackGameManager::IsAutoBetUnlockedAtLevel(int level) const {
  return BlackJackConfig::AutoBetEnabled && level == unlockables.autoRebet;
}

bool BlackjackGameManager::IsBetMaxUnlockedAtLevel(int level) const {
  return level == BlackJackConfig::BetMaxUnlockLevel;
}

const Unlockables::Unlockable<int>& BlackjackGameManager::GetAutoSpinUnlocks() {
  // Built at the first call and kept for the rest of the run, so callers may hold the reference.
  // The two lists belong together entry by entry and must stay equally long.
  static const Unlockables::Unlockable<int> AUTO_SPINS{{0, 0, 0, 0, 0}, {10, 25, 50, 100, 200}};
  return AUTO_SPINS;
}

}  // namespace Velmora
