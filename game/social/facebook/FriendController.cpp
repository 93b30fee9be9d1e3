/*
 * Keeps the friends of the latest answer in name order and indexes the words of their names, so
 * that a search finds them by first name or surname alike. Lookups by id walk the list, and
 * GetFacebookUser() tries the separately kept users before it.
 */
#include "game/social/facebook/FriendController.h"

#include <algorithm>
#include <cctype>

#include "engine/value/json/Json.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

/// Whatever isn't ASCII counts as a letter.
bool SeparatesWords(unsigned char byte) { return byte < 0x80 && byte != '_' && !std::isalnum(byte); }

}  // namespace

void FriendController::ParseFacebookFriends(const Json& answer) {
  ClearControllerData();
  if (!answer["data"].HasValue()) return KQLog::LogError("No Facebook friend data");
  for (const Json& entry : answer["data"].Items()) {
    FacebookUserInfo user = FacebookUserInfo::Read(entry);
    // GetFacebookFriend() sees those added so far, so the second of two equal ids throws.
    if (GetFacebookFriend(user.userId)) throw JsonError(entry.Line(), "a friend is listed twice");
    friends.push_back(std::move(user));
  }
  std::ranges::sort(friends, [](auto& a, auto& b) { return CompareNames(a.name, b.name) < 0; });
  for (const FacebookUserInfo& user : friends) {
    std::string words = user.name;
    // "Anna-Lena O'Neil" gives the words Anna, Lena, O and Neil, while "Zoë" stays whole.
    std::ranges::replace_if(words, SeparatesWords, ' ');
    for (const std::string_view word : Split(words, " ")) {
      // Two separators in a row can leave an empty piece, for which Add() would log an error.
      if (!word.empty()) friendTreeSearch.Add(word, user.userId);
    }
  }
  facebookFriendsReady = true;
}

std::optional<FacebookUserInfo> FriendController::GetFacebookFriend(std::int64_t id) const {
  const auto found = std::ranges::find(friends, id, &FacebookUserInfo::userId);
  return found == friends.end() ? std::nullopt : std::optional(*found);
}

std::optional<FacebookUserInfo> FriendController::GetFacebookUser(std::int64_t id) const {
  const auto found = facebookUsers.find(id);
  return found == facebookUsers.end() ? GetFacebookFriend(id) : found->second;
}

}  // namespace Velmora
