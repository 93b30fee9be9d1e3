// Facebook and Apple identities, and how one of them gets an account.
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

// Paid once to a player, however many identities he links.
constexpr int FIRST_LINK_CHIPS = 2500;
// The numbers that the game sends: 0 links an identity that is still free, 1 also takes over one
// that has an account.
enum Strategy { MIGRATE_NONE, MIGRATE_ALL };

// An identity is one of these and the user's id. Apple's is also the token by which the game names it.
constexpr std::string_view FACEBOOK = "facebook-", APPLE = "apple-";

/// They have played before, under both their identities.
const struct {
  // Without the service, so that one id serves for both identities.
  std::string id;
  Newcomer player;
} REGULARS[] = {
    {"102", {.level = 20, .chips = 250'000, .loyalty = 80'000}},
    {"103", {.level = 1}},
};

struct Links {
  static constexpr const char* NAME = "Links";
  // Set by the first link that pays.
  bool wasPaid = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, wasPaid); }
};

// All tokens end up here, so one that yields no id is refused in this single place.
std::string Identity(std::string_view service, std::string_view id) {
  if (id.empty()) throw Refusal(UNAUTHORIZED, "That is nobody's token");
  return std::string(service).append(id);
}

// Empty both when the beginning is missing and when nothing follows it. The result points into
// `text`, which must outlive it.
std::string_view After(std::string_view beginning, std::string_view text) {
  return text.starts_with(beginning) ? text.substr(beginning.size()) : "";
}

// "test-102" becomes "facebook-102".
std::string ByFacebookToken(std::string_view token) { return Identity(FACEBOOK, After("test-", token)); }
// The token is already the identity, "apple-102". Taking it apart and joining it again refuses any
// text without that beginning.
std::string ByFallbackToken(std::string_view token) { return Identity(APPLE, After(APPLE, token)); }
// A JWT is pieces joined by dots, and the second one holds the claims as Base64. With too few
// pieces, or Base64 that can't be read, empty text is parsed instead.
std::string ByAppleJwt(std::string_view token) {
  const std::vector<std::string_view> pieces = Velmora::Split(token, ".");
  const Json claims = Json::ParseOrNone(pieces.size() < 2 ? "" : FromBase64(pieces[1]).value_or(""));
  return Identity(APPLE, claims["sub"].Text());
}

/// When they are first asked for, since a welcome takes a call.
void AdmitRegulars(const Call& asking) {
  Accounts& accounts = asking.casino.accounts;
  for (const auto& [id, newcomer] : REGULARS) {
    // The Facebook identity stands for both. Once it has an owner the regular is left alone, so
    // this can run before every request that needs it.
    if (accounts.OwnedBy(Identity(FACEBOOK, id))) continue;
    // A call of its own for each regular, so that the welcome fills a new player and not the one
    // who is asking.
    Call call{asking.casino, asking.request, asking.address, asking.now};
    call.casino.Welcome(call, newcomer);
    const std::string account = accounts.Register("regular-" + id, call.player).id;
    // Both identities lead to the same account.
    for (const std::string_view service : {FACEBOOK, APPLE}) accounts.GiveTo(Identity(service, id), account);
  }
}

// Empty for a caller who names no identity; a token that is there but unreadable is refused. The
// fallback header goes before `Authorization`, which can carry only one of the two services.
std::string IdentityOfCaller(const Call& call) {
  const std::string authorization = call.Header("Authorization"), fallback = call.Header("AFToken");
  // Both views point into `authorization`, so that string has to stay alive beside them.
  const std::string_view token = After("Facebook ", authorization), jwt = After("Apple ", authorization);
  if (token.empty() && jwt.empty() && fallback.empty()) return "";
  AdmitRegulars(call);
  if (!fallback.empty()) return ByFallbackToken(fallback);
  return token.empty() ? ByAppleJwt(jwt) : ByFacebookToken(token);
}

Json Progress(const Player& player) {
  return Json::Object({{"Level", player.level},
                       {"Balances", Json::Object({{"Credits", ToJson(player.credits)},
                                                  {"Loyalty", ToJson(player.loyalty)}})}});
}

// Shows the caller's progress beside that of the account which owns the identity, if there is one,
// and changes neither.
Json Preview(Call& call, const std::string& identity) {
  AdmitRegulars(call);
  const std::optional<Account> own = call.casino.accounts.OwnedBy(identity);
  Json preview = Json::Object({{"AnyAccountsAssociated", own.has_value()},
                               {"CanAssociateAdditionalAccounts", true},
                               {"AnonymousProgress", Progress(call.player)}});
  if (own) {
    for (const char* key : {"Progress", "FacebookProgress"}) preview.Set(key, Progress(own->player));
  }
  // The game gets the Apple identity as a token and sends it back to link, where `ByFallbackToken`
  // reads it.
  if (identity.starts_with(APPLE)) preview.Set("PreviewAppleToken", identity);
  return preview;
}

// Ties the identity to the caller's account. Regulars are admitted first, so that theirs count as
// taken.
Json Link(Call& call, const std::string& identity) {
  AdmitRegulars(call);
  const int strategy = As<int>(call.body["MigrationStrategy"]);
  if (strategy != MIGRATE_NONE && strategy != MIGRATE_ALL)
    throw Refusal(BAD_REQUEST, "That can't be migrated");
  // Only without migration is a taken identity refused. With `MIGRATE_ALL` it passes to the
  // caller's account.
  if (strategy == MIGRATE_NONE && call.casino.accounts.OwnedBy(identity))
    throw Refusal(CONFLICT, "The identity has an account already");
  // The exchange runs only without migration, so `MIGRATE_ALL` neither pays nor uses up the gift.
  // It marks the gift as paid in the same step: the first such link brings 2500 chips, the next 0.
  const bool pays = strategy == MIGRATE_NONE && !std::exchange(call.player.State<Links>().wasPaid, true);
  if (pays) call.Pay(Currency::Credits, FIRST_LINK_CHIPS, "FacebookAssociation");
  call.casino.accounts.GiveTo(identity, call.account.id);
  return Json::Object({{"CreditsAwarded", pays ? FIRST_LINK_CHIPS : 0}, {"LoyaltyAwarded", 0}});
}

/// Without a choice and without a gift.
Json GiveAccount(Call& call, const std::string& identity) {
  // Has to come before the question of ownership, or a regular's identity would look free.
  AdmitRegulars(call);
  if (call.casino.accounts.OwnedBy(identity)) throw Refusal(CONFLICT, "The identity has an account already");
  call.casino.accounts.GiveTo(identity, call.account.id);
  return {};
}

// The service is read from the beginning of the identity; an empty one means an anonymous player.
void TellAuthentication(Call& call, Json& startUp) {
  const std::string identity = IdentityOfCaller(call);
  startUp.Set(
      "AuthenticationsActive",
      Json::Object({{"IsAnonymous", identity.empty()},
                    {"IsAppleAuthed", identity.starts_with(APPLE)},
                    {"FacebookAuthMode", identity.starts_with(FACEBOOK) ? "FullyAuthed" : "NotFBAuthed"}}));
}

}  // namespace

void AddSocial(Casino& casino) {
  // Lets the casino ask for the identity behind a call by the same rules that start-up tells it
  // by.
  casino.identityOfCaller = IdentityOfCaller;
  casino.startUp.Add(TellAuthentication);
  casino.Route("PUT", "users/facebook",
               [](Call& call) { return GiveAccount(call, ByFacebookToken(call.body.Text())); });
  casino.Route("PUT", "users/apple",
               [](Call& call) { return GiveAccount(call, ByAppleJwt(call.body.Text())); });
  // Adds a path below "credentials/", for devices and players alike. It takes a plain function
  // pointer, so the lambdas passed to it can't capture anything.
  const auto route = [&](const char* method, const std::string& path, Json (*answer)(Call&)) {
    casino.Route(method, "credentials/" + path, answer, Caller::DeviceOrPlayer);
  };
  route("GET", "preview/facebook",
        [](Call& call) { return Preview(call, ByFacebookToken(call.Query("facebookAccessToken"))); });
  route("GET", "preview/apple",
        [](Call& call) { return Preview(call, ByAppleJwt(call.Query("appleJWTToken"))); });
  route("POST", "facebook",
        [](Call& call) { return Link(call, ByFacebookToken(call.body["FacebookAccessToken"].Text())); });
  // Takes the token that the preview gave out, not the JWT that the preview itself was asked with.
  route("POST", "apple",
        [](Call& call) { return Link(call, ByFallbackToken(call.body["PreviewAppleToken"].Text())); });
}

}  // namespace Velmora::ServerSide
