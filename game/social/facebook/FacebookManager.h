#pragma once
#include <functional>
#include <map>
#include <optional>

#include "engine/tasks/FrameTask.h"
#include "game/social/SocialLogin.h"
#include "game/social/facebook/FriendController.h"

namespace Velmora {

/// The game's one door to Facebook: the log-in, and who the player and other people are. Whether the player
/// counts as logged in to the game is for `AuthManager` to say.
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

  /// False also when Facebook has refused to tell who he is.
  bool IsLoggedIn() const;
  /// Empty and 0 while nobody is logged in.
  std::string AccessToken() const;
  std::int64_t UserId() const;
  /// It comes a moment after the log-in.
  const std::optional<FacebookUserInfo>& CurrentUser() const { return facebookUserInfo; }
  /// Until he and his friends are known, or the log-in has failed over it.
  FrameTask UntilUserIsRead();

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
  void GetInfoAndFriends();
  FrameTask coReadUser();
  FrameTask coReadFriends();
  /// Whatever goes wrong here fails the log-in.
  Task<bool> coRead(std::string path, std::function<void(const Json&)> parse);
  void Fail(const std::string& error);

  std::optional<FacebookUserInfo> facebookUserInfo;
  TaskHandle readingUser, readingFriends;
  bool isSdkReady = false;
  bool loginFailed = false;
};

}  // namespace Velmora
