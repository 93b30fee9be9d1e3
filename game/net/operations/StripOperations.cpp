/*
 * Builds the server calls for strip challenges, strip friends, collectibles and progressive
 * jackpots. Except for GetStripFriends, the methods only describe a request and return it as a
 * ServerCall for the caller to run. GetStripFriends awaits its call itself and keeps the list,
 * with the server time of its arrival, in GameServer for later callers. ProgressiveGetState also
 * attaches a step that hands the jackpots to EventManager.
 */
#include "engine/device/DeviceFacts.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/time/ServerTime.h"
#include "game/net/GameServer.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Collectibles.h"
#include "game/net/models/games/Jackpots.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {
namespace {

// Keeps whole ids out of the log: the remainder by 1000 leaves at most three digits, so 123456789
// is written as ...789 and 123456007 as ...7.
void LogShortenedIds(const std::vector<StripFriend>& friends) {
  std::string ids = "Strip friend Facebook ID: ";
  for (const StripFriend& one : friends) ids += "..." + std::to_string(one.facebookId % 1000) + "\n";
  KQLog::LogWithFilter(KQLog::LogFilter::AUTHENTICATION, ids);
}

}  // namespace

ServerCall<Challenges::State> GameServer::Strip_GetState(bool allowRecovery) const {
  return challenges.Get({"strip", NameOf(GameType::Blackjack)})
      .With(allowRecovery ? Recovery::Refresh : Recovery::None)
      .MustTell({"ActiveChallengeId", "Challenges"});
}

ServerCall<Challenge> GameServer::Strip_ActivateChallenge(int newChallengeId) const {
  return challenges
      .Post({"activechallenge", NameOf(GameType::Blackjack)},
            ToJson(Challenges::ActivateRequest{newChallengeId}))
      .MustTell({"ChallengeId"});
}

ServerCall<std::vector<StripFriend>> GameServer::Strip_GetStripFriends() const {
  return friends.Get({"strip"}).With(Handles::Answers);
}

// Null stands for a missing Facebook login as well as for a failed call; an empty list is a real
// answer.
Task<std::shared_ptr<const std::vector<StripFriend>>> GameServer::GetStripFriends() {
  if (!The<SessionPorts>().isLoggedInToFacebook()) co_return nullptr;
  const auto now = [] { return The<ServerTime>().GetServerTime(); };
  if (stripFriendList && now() <= lastStripFriendServerCallTimestamp) co_return stripFriendList;

  const ServerAnswer<std::vector<StripFriend>> answer = co_await Strip_GetStripFriends();
  if (!answer) {
    KQLog::LogError("[Strip_GetStripFriends]: Server Call failed for getting Strip Friends");
    KQLog::LogError("[SocialManager] - Error, request for StripFriends from Server failed...");
    co_return nullptr;
  }
  // Only a successful answer gets this far, so a failed call leaves the earlier list and its time
  // untouched.
  stripFriendList = answer;
  lastStripFriendServerCallTimestamp = now();
  if (The<DeviceFacts>().isDebugBuild) LogShortenedIds(*answer);
  co_return stripFriendList;
}

ServerCall<PlayerCollectiblesResponse> GameServer::CollectiblesByRoom(std::string_view gameName,
                                                                      std::string_view roomId) const {
  // Lower case makes Room1 and room1 ask for the same path.
  return collectibles.Get({ToLower(gameName), ToLower(roomId)}).MustTell({"Stats"});
}

ServerCall<PlayerCollectiblesResponse> GameServer::AcknowledgeCollectibleAward(
    std::string_view collectibleId) const {
  // The id is itself the body, not a field of an object.
  return collectibles.Post({"acknowledgeaward"}, collectibleId);
}

ServerCall<JackpotInfo> GameServer::ProgressiveGetState(std::string_view gameId) const {
  Transaction request = progressives.Get({"State"}).With(Handles::Answers).MustTell({"GameJackpots"});
  // An empty id leaves the parameter out altogether instead of sending it without a value.
  if (!gameId.empty()) request.Query("gameId", gameId);
  return ServerCall<JackpotInfo>(request).Note(
      [](const auto& jackpots) { EventManager::OnJackpotsUpdate(jackpots, true); });
}

}  // namespace Velmora
