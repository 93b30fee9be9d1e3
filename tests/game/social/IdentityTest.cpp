/*
 * Checks how a stored identity is read, protected, used and dropped, and how friends and gifts are
 * handled, by calling the managers directly instead of tapping through the game. Each test builds
 * a small world whose "AuthData" text is the identity kept from an earlier run, then puts in
 * doubles for Facebook or Apple where it needs them. The managers are reached through that world,
 * so the record and the doubles have to be there before the first GetInstance. Tables turn each
 * outcome into a short text and compare that.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/Encoding.h"
#include "engine/value/json/Json.h"
#include "engine/web/HttpClient.h"
#include "game/net/models/Store.h"
#include "game/social/AuthManager.h"
#include "game/social/CredentialsManager.h"
#include "game/social/SocialNetworkAuthenticationProvider.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/apple/SignInWithAppleiOSWrapper.h"
#include "game/social/facebook/FBAppRequestController.h"
#include "game/social/facebook/FacebookManager.h"
#include "tests/support/ScriptedFacebook.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

/// A World with this record among its settings; a table has one for each row.
struct Phone : TestWorld {
  // Writes the record at construction, before a manager can have read it.
  explicit Phone(std::string_view authData = "") { The<KeyValueStore>().SetText("AuthData", authData); }
  // GoogleTest leaves this pure virtual. The empty body lets a test create a Phone as a local
  // variable, a fresh one for each row.
  void TestBody() override {}
  using TestWorld::Frames;
  using TestWorld::log;
};

// Gives the answers a test has put into its fields. Both calls answer before they return, so the
// outcome can be checked right after the request.
struct PlugIn : SignInWithAppleiOSWrapper {
  using SignInWithAppleiOSWrapper::PlugInLogin;
  PlugInLogin login;
  int state = 1;
  void AskForLogin(std::function<void(PlugInLogin)> answer) override { answer(login); }
  void AskForState(const std::string&, std::function<void(int)> answer) override { answer(state); }
};

// Walks the chain of providers that a session would try and writes down the headers of each. An
// SDK log-in without a stored record counts for nothing, and a stored Facebook id must match the
// user of the SDK: 7 does, 8 doesn't.
TEST(IdentityTest, ASessionBeginsOnlyUnderTheStoredIdentity) {
  const struct {
    const char* stored;
    bool isSdkLoggedIn;
    const char* headers;
  } CASES[] = {
      {"", false, "a guest"},
      {"{broken", false, "a guest"},
      {"", true, "a guest"},
      {R"({"Facebook": {"UserId": 7}})", true, "Authorization: Facebook secret"},
      {R"({"Facebook": {"UserId": 7}})", false, "signs in again"},
      {R"({"Facebook": {"UserId": 8}})", true, "signs in again"},
      {R"({"Facebook": {"UserId": 7}, "Apple": {"Jwt": "j"}})", true, "Authorization: Facebook secret"},
      {R"({"Facebook": {"UserId": 7}, "apple": {"jwt": "j"}})", false, "Authorization: Apple j"},
      {R"({"Apple": {"Jwt": "j", "FallbackToken": "f"}})", false, "AFToken: f"},
      {R"({"Apple": {"UserId": "a"}})", false, "signs in again"},
      {R"({"Apple": {"Jwt": "j"}, "IsLinking": true})", false,
       "Authorization: Basic, Authorization: Apple j"},
  };
  // Some rows decide between two identities. With Facebook and Apple both stored, Facebook goes
  // first while its SDK is logged in, otherwise Apple does. A fallback token is sent in place of
  // the Jwt. While linking, the device's own password is tried before the new identity, because
  // the link may not have been made.
  for (const auto& [stored, isSdkLoggedIn, expected] : CASES) {
    Phone phone(stored);
    // The guest's password exists in every row, so its header appears just where the chain asks
    // for it.
    DeviceAuthenticationProvider::SaveCredentials("password");
    if (isSdkLoggedIn) ScriptedFacebook::Provide();
    std::string tried;
    for (auto provider = SocialNetworkAuthenticationProvider::CreateRegistered(); provider;
         provider = provider->otherwise) {
      // A provider without credentials must add no headers either: they would be appended to this
      // text and the row would fail.
      if (!provider->HasCredentials()) tried = "signs in again";
      HttpHeaders headers;
      provider->AddHeaders(headers);
      // The value after "Basic" is cut off, so the table needn't repeat the encoded password.
      for (const auto& [name, value] : headers)
        tried += (tried.empty() ? "" : ", ") + name + ": " + (value.starts_with("Basic") ? "Basic" : value);
    }
    EXPECT_EQ(tried.empty() ? "a guest" : tried, expected) << stored;
  }
}

TEST(IdentityTest, WhatAnEarlierVersionKeptInTheClearMovesToTheProtectedStore) {
  Phone phone(
      R"({"Apple": {"UserId": "a", "Jwt": "j", "FallbackToken": "f", "FirstName": "Ida", "Email": "i@x"}})");
  // Getting the manager is what moves the record. Afterwards the plain text has the user id and
  // nulls where the tokens, name and e-mail stood.
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  EXPECT_EQ(The<KeyValueStore>().GetText("AuthData"),
            R"({"Version":1,"Apple":{"UserId":"a","Jwt":null,"FallbackToken":null,"FirstName":null,)"
            R"("LastName":null,"Email":null},"Facebook":null,"IsLinking":false})");
  // Load puts the two stores together again: "j", "f", "Ida" and "i@x" make "jfIdai@x".
  const AppleLoginInfo read = AuthStore::Load().apple.value();
  EXPECT_EQ(read.jwt + read.fallbackToken + read.firstName + read.email, "jfIdai@x");
  auth->Forget();
  // Forgetting has to reach the protected store as well, not just the plain record.
  EXPECT_EQ(The<ProtectedStore>().Get("apple_fallback_token"), "");
}

TEST(IdentityTest, OnlyApplesOwnWordEndsItsTokens) {
  // States 0 and 2 drop the stored Apple login; 1 and an unknown 9 keep it, so an unclear answer
  // costs the player nothing.
  for (const auto [state, stays] : {std::pair(0, false), {1, true}, {2, false}, {9, true}}) {
    Phone phone(R"({"Apple": {"UserId": "a", "Jwt": "j"}})");
    // The cast is valid because the object handed over in the same line is a PlugIn.
    static_cast<PlugIn&>(World::Get().Provide<ISignInWithApple>(std::make_unique<PlugIn>())).state = state;
    const Ref<AuthManager> auth = AuthManager::GetInstance();
    auth->StartTask(auth->ValidateApple());
    phone.Frames(2);
    EXPECT_EQ(auth->GetApple().has_value(), stays) << state;
    // Losing the tokens is not a log-out: the player still counts as an Apple user in all four
    // rows and so isn't taken for a guest.
    EXPECT_TRUE(auth->IsAppleLoggedIn());
  }
}

TEST(IdentityTest, ApplesAnswersBecomeTheLogInsEvents) {
  Phone phone(R"({"Facebook": {"UserId": 7}})");
  auto& plugIn = static_cast<PlugIn&>(World::Get().Provide<ISignInWithApple>(std::make_unique<PlugIn>()));
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  const Ref<SignInWithAppleManager> apple = SignInWithAppleManager::GetInstance();
  std::string told;
  struct Listener : Owner {};
  apple->OnLogin.Subscribe(The<Listener>(), [&] { told = "Hello " + apple->currentAppleUser->firstName; });
  apple->OnLoginCancelled.Subscribe(The<Listener>(), [&] { told = "Cancelled"; });
  apple->OnLoginFailed.Subscribe(The<Listener>(), [&](const std::string& error) { told = error; });
  // Only the middle part is real, base64url text of a JSON object. The e-mail is read from there,
  // so the parts around it can be mere letters.
  const std::string token = "h." + ToBase64Url(R"({"email": "ida@x"})") + ".s";
  // The order matters. The fifth row stores Ida under "a", the sixth logs in "b" without a name,
  // and the last logs in "a" without one and must still be greeted as Ida. The sixth also shows
  // that a token that can't be read doesn't stop a log-in.
  const std::pair<PlugIn::PlugInLogin, const char*> CASES[] = {
      {{1001, "closed"}, "Cancelled"},
      {{5, "no"}, "Error Code: [5] Error Message: no"},
      {{0, "", {"", "a"}}, "Id token missing"},
      {{0, "", {token, ""}}, "User Id missing"},
      {{0, "", {token, "a", "Ida"}}, "Hello Ida"},
      {{0, "", {"no token", "b"}}, "Hello "},
      {{0, "", {token, "a"}}, "Hello Ida"},
  };
  for (const auto& [login, expected] : CASES) {
    plugIn.login = login;
    apple->Login();
    EXPECT_EQ(told, expected);
    // Storing after each success is what lets a later row find a name again.
    if (told.starts_with("Hello")) auth->StoreLoginInfo(SocialService::Apple);
  }
  EXPECT_EQ(auth->GetApple()->email, "ida@x");
  // The record began with a Facebook identity; storing the Apple one has replaced it.
  EXPECT_FALSE(AuthStore::Load().facebook);
}

// The base manager takes both calls without effect, so code that holds it needs no special case.
TEST(IdentityTest, TheLogInOfNoServiceLogsNobodyIn) {
  Phone phone;
  const Ref<CredentialsManager> none = CredentialsManager::GetInstance();
  none->Login();
  none->FinishLogin();
  EXPECT_FALSE(none->IsLoggedIn() || AuthManager::GetInstance()->IsAnyAuthLoggedIn());
}

TEST(FriendsTest, TheyAreSortedAndFoundByTheBeginningOfAnyOfTheirNames) {
  Phone phone;
  FriendController friends;
  const Json list =
      Json::Parse(R"({"data": [{"id": "3", "name": "Zoë Jo-Ann"}, {"id": "1", "name": "Ann Lee"},
                                             {"id": "2", "name": "ann marie"}]})");
  friends.ParseFacebookFriends(list);
  EXPECT_EQ(friends.SortedFacebookFriends().back().userId, 3);
  // Case is ignored in the order: "Ann Lee" comes before "ann marie" because L comes before m.
  EXPECT_TRUE(*friends.GetFacebookFriend(1) < *friends.GetFacebookFriend(2));
  EXPECT_THAT(friends.GetFacebookFriend(1)->Text(), testing::StartsWith("\"UID\":1\n\"Name\":Ann Lee\n"));
  const TernaryTreeSearch<std::int64_t>& search = friends.FriendSearch();
  // Friend 3 is found through the second half of "Jo-Ann", as a hyphen parts names like a space.
  EXPECT_THAT(search.PrefixSearch("an"), ElementsAre(1, 2, 3));
  // The match keeps the letters as typed and adds the rest of the key, so "AN" and "Ann" give
  // "ANn".
  EXPECT_THAT(search.GetPrefixMatches("AN"), ElementsAre("ANn"));
  // Three friends share "Ann", which is one key with three values.
  EXPECT_THAT(search.Keys(), ElementsAre("Ann", "Jo", "Lee", "marie", "Zoë"));
  EXPECT_THAT(search["LEE"], ElementsAre(1));
  // Contains accepts the beginning of a key, while the brackets want the whole key: "mar" is found
  // through "marie" but has no values of its own. The empty text is answered with false and logs
  // the one error checked next.
  EXPECT_TRUE(search.Contains("mar") && search["mar"].empty() && !search.Contains("") &&
              !search.Contains("max"));
  EXPECT_THAT(phone.log, ElementsAre(testing::HasSubstr("Can't search for a null or empty string!")));
  EXPECT_THROW(friends.ParseFacebookFriends(Json::Parse(R"({"data": [{"id": 1}, {"id": 1}]})")), JsonError);
}

TEST(FriendsTest, OfTheirGiftsSixRecentOnesStayOneOfEach) {
  Phone phone;
  ScriptedFacebook& sdk = ScriptedFacebook::Provide();
  phone.Frames(1);
  Json waiting = Json::List();
  // The data field is JSON written as text inside the outer JSON, so it has to be parsed a second
  // time.
  const auto add = [&](std::string id, int from, int daysAgo, const char* type = "Gift") {
    waiting.Add(Json::Object(
        {{"id", id},
         {"from", Json::Object({{"id", from}})},
         {"created_time", (UtcNow() - TimeSpan::FromDays(daysAgo)).Text("yyyy-MM-dd'T'HH:mm:ss'+0000'")},
         {"data", Json::Object({{"RequestType", type}}).Write()}}));
  };
  // Each of these goes a different way. This one shares its sender with gift 1 and is dropped as a
  // double, the next is 31 days old, and the help request is no gift and is left alone. Of the
  // seven numbered gifts the last exceeds the six that stay.
  add("again\"", 1, 8);
  add("old", 9, 31);
  add("help", 9, 9, "Help");
  for (int from = 1; from <= 7; ++from) add(std::to_string(from), from, from == 1 ? 9 : 2);
  sdk.answers["me/apprequests"] = Json::Object({{"data", waiting}}).Write();
  auto& gifts = The<FBAppRequestController>();
  gifts.StartTask(gifts.RetrieveFBAppRequests());
  phone.Frames(2);
  std::string kept, deleted;
  for (const FBAppRequest& gift : gifts.giftRequests) kept += gift.requestId;
  // The deletions travel as one batch in the last request. The quote in the first id must come out
  // as %22, or it would spoil the relative address.
  const Json batch = Json::Parse(sdk.asked.back().form["batch"]);
  for (const Json& entry : batch.Items())
    deleted += fmt::format("{} {};", entry["method"].Text(), entry["relative_url"].Text());
  EXPECT_EQ(kept, "123456");
  EXPECT_EQ(deleted, "DELETE old;DELETE again%22;DELETE 7;");
  EXPECT_EQ(gifts.PruneGiftRequests(-1), 0u);
  EXPECT_EQ(gifts.PruneGiftRequests(1), 4u);

  // Relies on the pruning above having left at least one gift, as at throws on an empty list.
  FBAppRequest& first = gifts.giftRequests.at(0);
  // A type may come as a number, here 1 for Help. The broken text after it must leave that value
  // standing.
  first.UpdateRequestDataObject(R"({"RequestType": 1})");
  first.UpdateRequestDataObject("{broken");
  EXPECT_EQ(first.requestData.requestType, FBAppRequestType::Help);

  gifts.SendGiftEventCallback({"token", 500}, 3);
  EXPECT_EQ(sdk.sent.at(0).message, "Ida sent you 500 chips!");
}

TEST(IdentityTest, TheSocialNetworkKnowsTheGameByItsEnvironment) {
  for (const std::string label : {"prod", "stage"}) {
    Phone phone;
    ScriptedFacebook& sdk = ScriptedFacebook::Provide();
    // Only "prod" fits the environment of the test. It stands second, so index 1 is chosen; with
    // "stage" nothing fits, the selection stays at 0 and one error is logged.
    sdk.appLabels = {"qa", label};
    FacebookManager::GetInstance();
    EXPECT_EQ(sdk.selectedApp, label == "prod" ? 1u : 0u);
    // The condition serves as a count: true means exactly once, false not at all.
    EXPECT_THAT(phone.log,
                testing::Contains(testing::HasSubstr("Unable to set facebook app")).Times(label != "prod"));
  }
}

}  // namespace
}  // namespace Velmora
