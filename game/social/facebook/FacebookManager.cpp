/*
 * Logs the player in and out through the Facebook SDK, and reads him, his friends and his
 * permissions from the Graph. Start-up has to succeed first: Login() refuses until isSdkReady is
 * set, then runs coLogin(), which awaits the SDK and after it coReadPlayer(). The start-up read
 * and the log-in share the handle `asking`, so DropUser() can stop whichever runs. Outcomes reach
 * the rest of the game as events, while read failures travel back as optional error texts.
 */
#include "game/social/facebook/FacebookManager.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/localization/Language.h"
#include "game/social/AuthManager.h"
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
  // Labels "Dev" and "Prod" with the environment "prod" give 1, the distance from the start.
  sdk.selectedApp = found - sdk.appLabels.begin();
}

/// Answers what is wrong with the answer; nothing when `parse` has taken it.
std::string Parse(const GraphAnswer& answer, const std::function<void(const Json&)>& parse) {
  // A failed answer has a text in `error`, so an empty return can stand for success alone.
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

void FacebookManager::Initialize() { StartTask(coStartSdk()); }

FrameTask FacebookManager::coStartSdk() {
  SelectAppOfEnvironment(The<FacebookSdk>());
  Answer<> ready;
  The<FacebookSdk>().Init(ready.Callback());
  isSdkReady = co_await ready;
  // OnInitialized isn't raised then, and Login() goes on refusing.
  if (!isSdkReady) co_return;
  // Should Facebook not answer, only his friends and his picture are missing.
  if (IsLoggedIn()) asking = StartTask(coReadPlayer());
  // The read above isn't awaited, so listeners can find CurrentUser() still empty.
  OnInitialized.Raise();
}

void FacebookManager::Login() {
  // Takes the place of a start-up read or an earlier log-in held in `asking`, so that two don't
  // fill facebookUserInfo at once.
  if (isSdkReady) return ReplaceTask(asking, coLogin());
  KQLog::LogError("Unable to login to Facebook SDK! Facebook SDK has not been initialized!");
  Fail(Localized("SOCIAL_FACEBOOK_NOT_READY"));
  OnLoginCancelled.Raise();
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
  // No result, an error and a cancel all end here. An error has raised OnLoginFailed before, so it
  // gives both events.
  if (hasFailed || !result || result->cancelled) co_return OnLoginCancelled.Raise();
  Trace("FBManager: OnSdkLoginSucceeded");
  const std::optional<std::string> error = co_await coReadPlayer();
  // Who comes back to his game needs nothing but his token.
  if (!error || AuthManager::GetInstance()->IsSamePerson(SocialService::Facebook)) co_return OnLogin.Raise();
  // Reached when the read failed and IsSamePerson() said no. A failed friend list is enough, as
  // coReadPlayer() returns that error too.
  Fail(*error);
  CancelLogin();
}

void FacebookManager::Fail(const std::string& error) {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::Facebook_LoginError, {{"st2", error}});
  OnLoginFailed.Raise(error);
}

void FacebookManager::Logout() {
  // Nothing has changed yet when Logout() returns. The task is kept out of `asking`, because
  // DropUser() stops that one and OnLogout has still to be raised.
  StartTask(After(NextFrame(), [this] {
    DropUser();
    UniversalAnalyticsManager::LogEvent(TrackingCommon::FacebookLogoutClick);
    Trace("FBManager: OnSdkLogout");
    OnLogout.Raise();
  }));
}

void FacebookManager::DropUser() {
  Trace("User logging out of Facebook.");
  // Stopped first: a late answer would otherwise fill facebookUserInfo again after the reset, and
  // coReadPlayer() uses its value without a check.
  asking.Stop();
  The<FacebookSdk>().LogOut();
  facebookUserInfo.reset();
}

bool FacebookManager::IsLoggedIn() const { return SdkToken().has_value(); }

std::string FacebookManager::AccessToken() const { return SdkToken().value_or(FacebookSdk::Token()).text; }

std::int64_t FacebookManager::UserId() const {
  return ParseLongWhole(SdkToken().value_or(FacebookSdk::Token()).userId).value_or(0);
}

// Asks one thing after the other. The friends are asked for even when the user's own read failed,
// but then his error is the one returned. A failed permissions read is logged by coRead() and
// doesn't count.
Task<std::optional<std::string>> FacebookManager::coReadPlayer() {
  const auto userError = co_await coRead(
      fmt::format("/me?fields={},installed", USER_FIELDS), "obtaining user info from Facebook SDK",
      [this](const Json& json) { facebookUserInfo = FacebookUserInfo::Read(json); });
  const auto friendsError =
      co_await coRead("/me/friends", "obtaining user info from Facebook SDK",
                      [this](const Json& json) { friendController.ParseFacebookFriends(json); });
  if (userError) co_return userError;
  // Read() leaves the permissions empty, so listeners get the user without them; the request below
  // fills them in.
  OnFacebookUserDataSet.Raise(*facebookUserInfo);
  co_await coRead("/me/permissions", "retrieving user permissions", [this](const Json& json) {
    facebookUserInfo->permissions = As<PermissionsComponent>(json);
  });
  co_return friendsError;
}

Task<std::optional<std::string>> FacebookManager::coRead(std::string path, std::string what,
                                                         std::function<void(const Json&)> parse) {
  const auto answer = co_await AskGraph({.path = std::move(path)});
  const std::string error = Parse(*answer, parse);
  if (error.empty()) co_return std::nullopt;
  KQLog::LogError(fmt::format("Error {}: error[{}]", what, error));
  co_return error;
}

Task<std::optional<FacebookUserInfo>> FacebookManager::GetFacebookUser(std::int64_t fbId) {
  if (auto known = friendController.GetFacebookUser(fbId)) co_return known;
  FacebookUserInfo user = FacebookUserInfo::Guest();
  if (fbId == 0 || !SdkToken()) {
    // The guest's id is 0, so he is kept under 0 and not under fbId: that fbId can still be asked
    // for after a log-in.
    friendController.AddFacebookUser(user);
    co_return user;
  }
  const auto answer = co_await AskGraph({.path = fmt::format("/{}?fields={}", fbId, USER_FIELDS)});
  // The error text isn't needed: when the request or its parsing fails, `user` is still the guest.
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
    // Each entry carries its own answer as JSON text in "body", which needs a second parse.
    const Json body = Json::ParseOrNone(entry["body"].Text());
    Fields& person = people.emplace_back();
    for (const auto [key, value] : body.Members()) {
      // Fields holds text only, so a number, a flag or a nested object such as a picture is left
      // out.
      if (value.Is(Json::Kind::Text)) person.emplace(key, value.Text());
    }
  }
  co_return people;
}

}  // namespace Velmora
