// How a device finds the server, becomes a player, and begins a session.
#include "engine/value/Text.h"
#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"
#include "testserver/areas/account/Terms.h"

namespace Velmora::ServerSide {
namespace {

/// The areas with their paths; those without routes answer "not found".
constexpr const char* AREAS[] = {
    "Startup",        "Users",      "Heartbeat",    "DeviceInfo",
    "Credentials",    "Index",      "Balances",     "Bonus",
    "BonusGames",     "Challenges", "Collectibles", "Coupon",
    "DailyBonus",     "Friends",    "Purchase",     "HourlyBonusWheel",
    "LoyaltyTimer",   "Rewards",    "LowFundFlow",  "SlotsProgressives",
    "TermsOfService",
};
// These go under "Games" in the index, apart from the areas.
constexpr const char* GAMES[] = {
    "RizazedSlots",       "RurezozuSlots",       "FreeBetBlackjack", "ProgressiveBlackjack",
    "DrelmJackBlackjack", "SingleDeckBlackjack", "VideoPoker"};

// Each path is its name in small letters, such as "LoyaltyTimer" to "loyaltytimer". Routes must be
// added under that spelling for the game to find them.
Json Index(Call&) {
  Json paths = Json::Object(), games = Json::Object();
  for (const char* area : AREAS) paths.Set(area, ToLower(area));
  for (const char* game : GAMES) games.Set(game, ToLower(game));
  paths.Set("Games", std::move(games));
  return Json::Object({{"Paths", std::move(paths)}});
}

// Makes a new player and an account for him. The welcome has to come before `Register`, which is
// handed the player that the welcome has filled. An empty device id is refused before either.
Json RegisterDevice(Call& call) {
  const std::string_view device = call.body["DeviceId"].Text();
  if (device.empty()) throw Refusal(BAD_REQUEST, "The device has no id");
  call.casino.Welcome(call, call.casino.settings.newcomer);
  const auto [id, password] = call.casino.accounts.Register(device, call.player);
  return Json::Object({{"Id", id}, {"Password", password}});
}

// Begins a session and gathers what the game needs to start. Owed experience is paid before the
// answer is built, so that the balances and the level told there include it. The level itself
// isn't raised here.
Json StartUp(Call& call) {
  // That of a swing whose end he never saw, since the game was killed.
  PayExperience(call, "BlackjackGamePlay");
  // His level may have been reached when levels took less.
  call.player.experience = std::max<Decimal>(call.player.experience, ExperienceAt(call.player.level));
  const std::string &id = call.account.id, &address = call.address;
  Json answer = Json::Object({
      {"AccessToken", call.casino.accounts.BeginSession(id)},
      {"HeartbeatIntervalSeconds", call.casino.settings.heartbeatSeconds},
      {"SendDeviceInfo", true},
      {"AccountId", id},
      {"AccountSupportCode", id},
      {"SessionId", std::to_string(call.now.UnixMilliseconds())},
      {"AssetManifestUrl", address + "/content/AssetManifest-Android.json"},
      {"AssetRootUrl", address + "/content/"},
      {"Common", call.Common()},
      {"Promos", Json::List({Json::Object({{"Id", "sample"}, {"Group", "A"}})})},
      {"EconomyVersions", Json::Object({{"InventoryVersion", 1}})},
      {"OrvaneToken", ""},
  });
  // The key is there only while the terms wait to be accepted.
  if (call.player.State<Terms>().arePending) {
    answer.Set("PendingTermsOfService", Json::Object({{"TermsOfServiceUrl", address + "/terms"},
                                                      {"PrivacyPolicyUrl", address + "/privacy"}}));
  }
  // The other areas add their parts to the same answer, after the common ones are set.
  call.casino.startUp.Tell(call, answer);
  return answer;
}

// Ends the session of the account that calls, and answers with nothing.
Json LogOut(Call& call) {
  call.casino.accounts.EndSession(call.account.id);
  return {};
}

// The next start-up then leaves the pending terms out.
Json AcceptTerms(Call& call) {
  call.player.State<Terms>().arePending = false;
  return {};
}

// For calls that the game makes and that change nothing here: the heartbeat, and the device info,
// whose body isn't read.
Json Nothing(Call&) { return {}; }

}  // namespace

void AddSession(Casino& casino) {
  // Whether the terms are pending is decided once, when the player is welcomed.
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<Terms>().arePending = newcomer.hasTermsToAccept;
  });
  // A device has no account yet when it asks for the index or registers, so these two are open to
  // anybody. Start-up is for a device, as it is what hands out the access token. The routes
  // without a caller use the default of `Route`.
  casino.Route("GET", "index", Index, Caller::Anybody);
  casino.Route("POST", "users/device", RegisterDevice, Caller::Anybody);
  casino.Route("GET", "startup", StartUp, Caller::Device);
  casino.Route("POST", "logout", LogOut);
  casino.Route("GET", "heartbeat", Nothing);
  casino.Route("PUT", "deviceinfo", Nothing);
  casino.Route("GET", "balances", &Call::Balances);
  casino.Route("POST", "termsofservice/accept", AcceptTerms);
}

}  // namespace Velmora::ServerSide
