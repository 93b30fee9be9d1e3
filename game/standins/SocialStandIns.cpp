#include "game/standins/SocialStandIns.h"

#include <fmt/format.h>

#include "engine/storage/ProtectedStore.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/value/json/Json.h"
#include "game/framework/config/ConfigManager.h"
#include "game/standins/StandInSheet.h"

namespace Velmora {
namespace {

struct Person {
  const char *id, *firstName, *lastName, *account;

  std::string Name() const { return fmt::format("{} {}", firstName, lastName); }
  std::string Email() const { return ToLower(firstName) + "@example.com"; }
};
constexpr Person PEOPLE[] = {
    {"101", "Mara", "Quill", "has no account at first"},
    {"102", "Odo", "Fenwick", "plays already, at level 20"},
    {"103", "Pia", "Lanner", "plays already, at level 1"},
};
/// Nobody signs in as one of these: they are the friends whom the test server has on the strip.
constexpr Person WALKERS[] = {{"201", "Ansa", "Veldt", ""},
                              {"202", "Corin", "Maddow", ""},
                              {"203", "Ilse", "Tarrow", ""},
                              {"204", "Juno", "Brask", ""}};
constexpr std::string_view REMEMBERED_USER = "standin_facebook_user";
constexpr const char* ERROR_TEXT = "Error: Error button pressed";

void AskWhoSignsIn(std::string_view service, const std::function<void(const Person&)>& chosen,
                   Callback<> cancelled, Callback<> failed) {
  std::string text = "Who signs in?\n";
  std::vector<StandInSheet::Choice> choices;
  for (const Person& person : PEOPLE) {
    text += fmt::format("\n{} {}.", person.Name(), person.account);
    choices.push_back({person.Name(), [chosen, &person] { chosen(person); }});
  }
  choices.push_back({"Cancel", std::move(cancelled)});
  choices.push_back({"Error", std::move(failed)});
  StandInSheet::Show(service, text, std::move(choices));
}

Json Describe(const Person& person) {
  const std::string portrait =
      ResolveUrl(ConfigManager::GetBaseUrl(), fmt::format("/content/portraits/{}.png", person.id));
  return Json::Object({{"id", person.id},
                       {"name", person.Name()},
                       {"email", person.Email()},
                       {"installed", true},
                       {"picture", Json::Object({{"data", Json::Object({{"url", portrait}})}})}});
}

Json GraphAnswer(std::string_view address, std::string_view userId) {
  std::string_view path = address.substr(0, address.find('?'));
  if (path.starts_with('/')) path.remove_prefix(1);
  if (path == "me/permissions")
    return Json::Parse(R"({"data": [{"permission": "email", "status": "granted"},
                                    {"permission": "public_profile", "status": "granted"}]})");
  for (const Person& walker : WALKERS) {
    if (walker.id == path) return Describe(walker);
  }
  Json friends = Json::List();
  for (const Person& person : PEOPLE) {
    if (person.id == (path == "me" ? userId : path)) return Describe(person);
    if (person.id != userId) friends.Add(Describe(person));
  }
  if (path == "me/friends") return Json::Object({{"data", std::move(friends)}});
  return Json::Parse(R"({"error": {"message": "There is no such thing"}})");
}

Json BatchAnswer(const Json& batch, std::string_view userId) {
  Json answers = Json::List();
  for (const Json& entry : batch.Items())
    answers.Add(Json::Object({{"body", GraphAnswer(entry["relative_url"].Text(), userId).Write()}}));
  return answers;
}

std::string UnsignedToken(const Person& person) {
  const Json claims = Json::Object({{"sub", person.id}, {"email", person.Email()}});
  return ToBase64Url(R"({"alg":"none"})") + "." + ToBase64Url(claims.Write()) + ".";
}

}  // namespace

void FacebookStandIn::Init(std::function<void()> ready) {
  answering->StartTask(After(NextFrame(), [this, ready] {
    isReady = true;
    ready();
  }));
}

std::optional<FacebookSdk::Token> FacebookStandIn::CurrentToken() const {
  const std::string id = The<ProtectedStore>().Get(REMEMBERED_USER);
  return isReady && !id.empty() ? std::optional(Token{"test-" + id, id}) : std::nullopt;
}

void FacebookStandIn::LogIn(const std::vector<std::string>&, Done done) {
  AskWhoSignsIn(
      "Facebook",
      [done](const Person& person) {
        The<ProtectedStore>().Set(REMEMBERED_USER, person.id);
        done({});
      },
      [done] { done({.cancelled = true}); }, [done] { done({.error = ERROR_TEXT}); });
}

void FacebookStandIn::LogOut() { The<ProtectedStore>().Delete(REMEMBERED_USER); }

void FacebookStandIn::Graph(const GraphRequest& request, Done done) {
  Result result;
  if (const auto token = CurrentToken(); !token) {
    result.error = "Nobody is logged in";
  } else if (const auto batch = request.form.find("batch"); batch != request.form.end()) {
    result.raw = BatchAnswer(Json::ParseOrNone(batch->second), token->userId).Write();
  } else {
    result.raw = GraphAnswer(request.path, token->userId).Write();
  }
  answering->StartTask(After(NextFrame(), [done, result] { done(result); }));
}

void MockSignInWithApple::Login(std::function<void(SignInWithAppleLoginResponse)> answer) {
  using enum SignInWithAppleLoginResponse::LoginResult;
  AskWhoSignsIn(
      "Sign in with Apple",
      [answer](const Person& person) {
        answer(
            {Success, {UnsignedToken(person), person.id, person.firstName, person.lastName, person.Email()}});
      },
      [answer] { answer({Cancelled}); }, [answer] { answer({Error, {}, ERROR_TEXT}); });
}

void MockSignInWithApple::GetCredentialsState(const std::string&,
                                              std::function<void(CredentialState)> answer) {
  answering->StartTask(After(NextFrame(), [answer] { answer(CredentialState::Authorized); }));
}

}  // namespace Velmora
