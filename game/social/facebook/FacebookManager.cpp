#include "game/social/facebook/FacebookManager.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/social/facebook/Graph.h"

namespace Velmora {
namespace {

const std::vector<std::string> LOGIN_PERMISSIONS = {"email", "public_profile"};
constexpr std::string_view USER_FIELDS = "id,name,email,picture.type(large)";

constexpr KQLog::Category Trace{KQLog::LogFilter::AUTHENTICATION};

std::optional<FacebookSdk::Token> SdkToken() { return The<FacebookSdk>().CurrentToken(); }

void SelectAppOfEnvironment(FacebookSdk& sdk) {
  if (sdk.appLabels.empty()) return;
  const auto found = std::ranges::find_if(sdk.appLabels, [](const std::string& label) {
    return EqualIgnoringCase(label, ConfigManager::getConfigModel().enviroment);
  });
  if (found == sdk.appLabels.end())
    return KQLog::LogError(
        "Unable to set facebook app index for prod. Check for missing prod configuration.");
  sdk.selectedApp = found - sdk.appLabels.begin();
}

/// Answers what is wrong with the answer; nothing when `parse` has taken it.
std::string Parse(const GraphAnswer& answer, const std::function<void(const Json&)>& parse) {
  if (!answer) return answer.error;
  try {
    parse(answer.json);
    return "";
  } catch (const JsonError& error) {
    KQLog::LogError(
        fmt::format("Parsing Error: Error parsing user info from Facebook SDK: {}", error.what()));
    return "Parsing Error";
  }
}

}  // namespace

void FacebookManager::Initialize() {
  OnLoginFinished.Subscribe(*this, [this] { loginFailed = false; });
  StartTask(coStartSdk());
}

FrameTask FacebookManager::coStartSdk() {
  SelectAppOfEnvironment(The<FacebookSdk>());
  Answer<> ready;
  The<FacebookSdk>().Init(ready.Callback());
  isSdkReady = co_await ready;
  if (IsLoggedIn()) {
    GetInfoAndFriends();
    co_await readingFriends;
  }
  if (isSdkReady) OnInitialized.Raise();
}

void FacebookManager::Login() {
  if (!isSdkReady)
    return KQLog::LogError("Unable to login to Facebook SDK! Facebook SDK has not been initialized!");
  StartTask(coLogin());
}

FrameTask FacebookManager::coLogin() {
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::FacebookLoginClick,
      {{"st2", lastFacebookConnectSource}, {"st3", lastFacebookConnectLocation}});
  Trace(fmt::format("Logging in to Facebook SDK with permissions[{}]", Join(LOGIN_PERMISSIONS, ",")));
  Trace("FBManager: OnLoginStart");
  OnLoginStart.Raise();
  Answer<std::optional<FacebookSdk::Result>> coming;
  The<FacebookSdk>().LogIn(LOGIN_PERMISSIONS, coming.Callback());
  const std::optional<FacebookSdk::Result> result = co_await coming;
  const bool hasFailed = result && !result->error.empty();
  if (hasFailed) {
    KQLog::LogError("Error in SDK auth response: " + result->error);
    Fail(result->error);
  }
  if (hasFailed || !result || result->cancelled) co_return OnLoginCancelled.Raise();
  Trace("FBManager: OnSdkLoginSucceeded");
  loginFailed = false;
  GetInfoAndFriends();
  OnLogin.Raise();
}

void FacebookManager::Fail(const std::string& error) {
  loginFailed = true;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::Facebook_LoginError, {{"st2", error}});
  OnLoginFailed.Raise(error);
}

void FacebookManager::Logout() {
  StartTask(After(NextFrame(), [this] {
    DropUser();
    loginFailed = false;
    UniversalAnalyticsManager::LogEvent(TrackingCommon::FacebookLogoutClick);
    Trace("FBManager: OnSdkLogout");
    OnLogout.Raise();
  }));
}

void FacebookManager::DropUser() {
  Trace("User logging out of Facebook.");
  readingUser.Stop();
  readingFriends.Stop();
  The<FacebookSdk>().LogOut();
  facebookUserInfo.reset();
}

bool FacebookManager::IsLoggedIn() const { return !loginFailed && SdkToken(); }

std::string FacebookManager::AccessToken() const { return IsLoggedIn() ? SdkToken()->text : ""; }

std::int64_t FacebookManager::UserId() const {
  return ParseLongWhole(SdkToken().value_or(FacebookSdk::Token()).userId).value_or(0);
}

void FacebookManager::GetInfoAndFriends() {
  ReplaceTask(readingUser, coReadUser());
  ReplaceTask(readingFriends, coReadFriends());
}

FrameTask FacebookManager::UntilUserIsRead() { return WhenAll({readingUser, readingFriends}); }

FrameTask FacebookManager::coReadUser() {
  const bool isRead =
      co_await coRead(fmt::format("/me?fields={},installed", USER_FIELDS),
                      [this](const Json& json) { facebookUserInfo = FacebookUserInfo::Read(json); });
  if (!isRead) co_return;
  OnFacebookUserDataSet.Raise(*facebookUserInfo);
  const auto granted = co_await AskGraph({.path = "/me/permissions"});
  const std::string error = Parse(
      *granted, [this](const Json& json) { facebookUserInfo->permissions = As<PermissionsComponent>(json); });
  if (!error.empty()) KQLog::LogError(fmt::format("Error retrieving user permissions: error[{}]", error));
}

FrameTask FacebookManager::coReadFriends() {
  co_await coRead("/me/friends", [this](const Json& json) { friendController.ParseFacebookFriends(json); });
}

Task<bool> FacebookManager::coRead(std::string path, std::function<void(const Json&)> parse) {
  const auto answer = co_await AskGraph({.path = std::move(path)});
  const std::string error = Parse(*answer, parse);
  if (error.empty()) co_return true;
  KQLog::LogError(fmt::format("Error obtaining user info from Facebook SDK: error[{}]", error));
  // Both questions fail when Facebook is out of reach; the player is told once.
  if (!loginFailed) Fail(error);
  co_return false;
}

Task<std::optional<FacebookUserInfo>> FacebookManager::GetFacebookUser(std::int64_t fbId) {
  if (auto known = friendController.GetFacebookUser(fbId)) co_return known;
  FacebookUserInfo user = FacebookUserInfo::Guest();
  if (fbId == 0 || !SdkToken()) {
    friendController.AddFacebookUser(user);
    co_return user;
  }
  const auto answer = co_await AskGraph({.path = fmt::format("/{}?fields={}", fbId, USER_FIELDS)});
  Parse(*answer, [&](const Json& json) { user = FacebookUserInfo::Read(json); });
  co_return user;
}

Task<std::optional<std::vector<FacebookManager::Fields>>> FacebookManager::GetFacebookFriends(
    std::vector<std::string> ids, std::vector<std::string> fields) {
  if (ids.empty() || !SdkToken()) co_return std::nullopt;
  const auto answer =
      co_await AskGraph({.method = "POST", .path = "/", .form = {{"batch", GraphBatch("GET", ids, fields)}}});
  if (!*answer) co_return std::nullopt;
  std::vector<Fields> people;
  for (const Json& entry : answer->json.Items()) {
    const Json body = Json::ParseOrNone(entry["body"].Text());
    Fields& person = people.emplace_back();
    for (const auto [key, value] : body.Members()) {
      if (value.Is(Json::Kind::Text)) person.emplace(key, value.Text());
    }
  }
  co_return people;
}

}  // namespace Velmora
