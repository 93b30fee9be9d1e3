/*
 * Notes which machine or table the player picked, in the game manager and in the key-value store,
 * and opens it. The Choose methods store the pick without leaving the current view; OpenMachine
 * and OpenRoom choose first and then call Open, so the game's id and room are set before the
 * transition is announced.
 */
#include "game/menus/GameLaunch.h"

#include "engine/storage/KeyValueStore.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/RoomInformation.h"

namespace Velmora {
namespace {

constexpr int FIRST_ROOM = 1;

std::string PlayedKey(const std::string& game) { return "Played_" + game; }

void Open(const std::string& game, const std::string& place) {
  // Lower case is for the tracking alone; the transition gets the name as it was given.
  UniversalAnalyticsManager::LogEvent(TrackingCommon::GameCardClick,
                                      {{"st2", ToLower(game)}, {"st3", ToLower(place)}});
  EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
}

}  // namespace

void GameLaunch::ChooseMachine(const std::string& game) {
  BlackjackGameManager::GetInstance()->gameID = game;
  The<KeyValueStore>().SetText(LAST_MACHINE_KEY, game);
  The<KeyValueStore>().SetInteger(PlayedKey(game), 1);
}

void GameLaunch::OpenMachine(const std::string& game) {
  ChooseMachine(game);
  Open(game, "slots");
}

bool GameLaunch::ChooseRoom(const std::string& game, const std::string& room) {
  // The room has to be accepted before anything is stored, so a refused one leaves the last table,
  // the last room and the played mark as they were.
  if (!BlackjackGameManager::GetInstance()->SetCurrentRoomByName(room, game)) return false;
  BlackjackGameManager::GetInstance()->gameID = game;
  The<KeyValueStore>().SetText(LAST_TABLE_KEY, game);
  The<KeyValueStore>().SetInteger(PlayedKey(game), 1);
  The<KeyValueStore>().SetText(LAST_ROOM_KEY, room);
  return true;
}

bool GameLaunch::OpenRoom(const std::string& game, const std::string& room) {
  if (!ChooseRoom(game, room)) return false;
  Open(game, room);
  return true;
}

void GameLaunch::Choose(const std::string& game) {
  if (BlackJackConfig::GetGameTypeForGameName(game) != BlackJackConfig::GameType::Table)
    return ChooseMachine(game);
  const std::string here = BlackjackGameManager::GetInstance()->roomName;
  const bool isOpen = CollectibleManager::GetInstance()->IsRoomUnlocked(game, here);
  // A table opens in the room the player is in, if that is unlocked for this game, and otherwise
  // in its first room.
  ChooseRoom(game, isOpen ? here : The<RoomInformation>().GetRoomNameFromId(game, FIRST_ROOM));
}

bool GameLaunch::HasPlayed(const std::string& game) {
  // Choosing a game already sets this mark, whether or not it was opened afterwards.
  return The<KeyValueStore>().GetInteger(PlayedKey(game)) != 0;
}

void GameLaunch::PlaySpinSound() { PlayMainSound(SoundList::SFX_card_spin_forward, 0.5f); }

}  // namespace Velmora
