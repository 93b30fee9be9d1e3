#pragma once
#include <map>
#include <optional>
#include <vector>

#include "game/social/facebook/FacebookUserInfo.h"
#include "game/social/facebook/TernaryTreeSearch.h"

namespace Velmora {

/// The player's friends who play, too, and other people whom the game has looked up.
class FriendController {
 public:
  /// The answer to "/me/friends" takes the place of the last. Throws `JsonError`.
  void ParseFacebookFriends(const Json& answer);
  void ClearControllerData() { friends.clear(); }
  /// By name.
  const std::vector<FacebookUserInfo>& SortedFacebookFriends() const { return friends; }
  bool AreFriendsReady() const { return facebookFriendsReady; }
  /// Their ids by every word of their names; each reading of the list adds them again.
  const TernaryTreeSearch<std::int64_t>& FriendSearch() const { return friendTreeSearch; }

  std::optional<FacebookUserInfo> GetFacebookFriend(std::int64_t id) const;
  std::optional<FacebookUserInfo> GetFacebookUser(std::int64_t id) const;
  void AddFacebookUser(const FacebookUserInfo& user) { facebookUsers.emplace(user.userId, user); }

 private:
  std::vector<FacebookUserInfo> friends;
  std::map<std::int64_t, FacebookUserInfo> facebookUsers;
  TernaryTreeSearch<std::int64_t> friendTreeSearch;
  bool facebookFriendsReady = false;
};

}  // namespace Velmora
