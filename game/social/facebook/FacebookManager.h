#pragma once
#include <functional>
#include <map>
#include <optional>

#include "engine/tasks/FrameTask.h"
#include "game/social/SocialLogin.h"
#include "game/social/facebook/FriendController.h"

namespace Velmora {

/// The game's one door to Facebook: the log-in, and who the player and other people are. Whether the player
/// is signed in to the game is for `AuthManager` to say.
class FacebookManager : public SocialLogin {
 public:
  static Ref<FacebookManager> GetInstance() { return Manager::GetInstance<FacebookManager>(); }

  Event<> OnInitialized;
  Event<FacebookUserInfo> OnFacebookUserDataSet;
  /// For the analysts; set by whoever offers a log-in, Apple's too.
  std::string lastFacebookConnectSource, lastFacebookConnectLocation;

  void Initialize() override;
  /// Before that, a log-in of an earlier run isn't known.
  bool IsSdkReady() const { return isSdkReady; }

  void Login() override;
  void Logout() override;
  void DropUser() override;

  /// Somebody has logged in on this device, so that Facebook can be asked.
  bool IsLoggedIn() const;
  /// Empty and 0 while nobody is logged in.
  std::string AccessToken() const;
  std::int64_t UserId() const;
  /// None also when Facebook doesn't tell.
  const std::optional<FacebookUserInfo>& CurrentUser() const { return facebookUserInfo; }

  /// "Guest" when Facebook doesn't tell.
  Task<std::optional<FacebookUserInfo>> GetFacebookUser(std::int64_t fbId);
  using Fields = std::map<std::string, std::string>;
  /// Those fields of each, in one request. None without ids, without a log-in, and when it fails.
  Task<std::optional<std::vector<Fields>>> GetFacebookFriends(std::vector<std::string> ids,
                                                              std::vector<std::string> fields);
  FriendController friendController;

 private:
  FrameTask coStartSdk();
  FrameTask coLogin();
  /// Who he is and who his friends are. Answers what has gone wrong, if anything has.
  Task<std::optional<std::string>> coReadPlayer();
  Task<std::optional<std::string>> coRead(std::string path, std::string what,
                                          std::function<void(const Json&)> parse);
  void Fail(const std::string& error);

  std::optional<FacebookUserInfo> facebookUserInfo;
  TaskHandle asking;
  bool isSdkReady = false;
};

}  // namespace Velmora
