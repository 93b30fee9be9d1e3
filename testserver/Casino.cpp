/*
 * Takes a request from its route to its answer. Do finds the first route that fits, logs the
 * caller in as that route demands, runs the area's function, and saves the player only if nothing
 * was thrown. A Refusal or a JsonError becomes an answer with an error status instead.
 */
#include "testserver/Casino.h"

#include "engine/value/Encoding.h"
#include "engine/value/Text.h"

namespace Velmora::ServerSide {

/// Calls every `Add...` of areas/; written by the build.
void AddAreas(Casino& casino);

namespace {

bool Matches(std::string_view route, std::string_view path, std::map<std::string, std::string>& parameters) {
  const std::vector<std::string_view> wanted = Velmora::Split(route, "/"), given = Velmora::Split(path, "/");
  if (wanted.size() != given.size()) return false;
  // A route tried before may have failed halfway and left its parameters behind.
  parameters.clear();
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    if (wanted[i].starts_with('{')) {
      // The path is split before it is decoded, so an escaped slash stays inside its piece. For
      // "{room}" and "7", the parameter "room" becomes "7".
      parameters[std::string(wanted[i].substr(1, wanted[i].size() - 2))] = Unescaped(given[i]);
    } else if (wanted[i] != given[i]) {
      return false;
    }
  }
  return true;
}

}  // namespace

// The accounts and the random numbers are made from the settings member, which is declared before
// them; the argument has been moved from by then. The areas come last, when all they enter
// themselves into exists.
Casino::Casino(Settings given) : settings(std::move(given)), accounts(settings.data), random(settings.seed) {
  AddAreas(*this);
}

void Casino::Route(std::string method, std::string path, std::function<Json(Call&)> answer, Caller caller) {
  routes.push_back({std::move(method), std::move(path), std::move(answer), caller});
}

void Casino::Welcome(Call& call, const Newcomer& newcomer) const {
  // The balances are set first, so that the listeners find them and may change them.
  call.player.credits = newcomer.chips;
  call.player.loyalty = newcomer.loyalty;
  welcome.Tell(call, newcomer);
}

Casino::Answer Casino::Do(const HttpRequest& request, std::string_view path, std::string address) {
  try {
    Call call{*this, request, std::move(address), settings.now(), Json::ParseOrNone(request.body)};
    const std::string* realMethod = request.headers.Find("X-HTTP-Method-Override");
    // Trying a route also fills the call's parameters, and the search stops at the first that
    // fits.
    const auto route = std::ranges::find_if(routes, [&](const Entry& route) {
      return route.method == (realMethod ? *realMethod : request.method) &&
             Matches(route.path, path, call.parameters);
    });
    if (route == routes.end()) throw Refusal(NOT_FOUND, "There is nothing here");
    LogInCaller(route->caller, call);
    Json answer = route->answer(call);
    // A route for anybody loads no account, so there is none to save.
    if (route->caller != Caller::Anybody) {
      accounts.Save(call.account);
      lastCaller = call.account.id;
    }
    return {.body = std::move(answer)};
  } catch (const Refusal& refusal) {
    Json body = Json::Object({{"Message", refusal.message}});
    if (refusal.flag) body.Set(refusal.flag, true);
    if (refusal.isForThePlayer) body.Set("DisplayMessage", refusal.message);
    return {refusal.status, std::move(body)};
  } catch (const JsonError& error) {
    return {BAD_REQUEST, Json::Object({{"Message", error.what()}})};
  }
}

void Casino::LogInCaller(Caller caller, Call& call) {
  if (caller == Caller::Anybody) return;
  constexpr std::string_view BASIC = "Basic ", TOKEN = "Token ", DEVICE = "device-";
  const std::string authorization = call.Header("Authorization");
  const std::string_view given = authorization;
  LogIn result = LogIn::WrongSecret;
  if (caller != Caller::Device && given.starts_with(TOKEN)) {
    result = accounts.ByToken(given.substr(TOKEN.size()), call.account);
  } else if (caller != Caller::Player && given.starts_with(BASIC)) {
    const std::string name = FromBase64(given.substr(BASIC.size())).value_or("");
    // Splits at the last colon, since a device's id may have colons itself, but the passwords of
    // Register have none. "device-a:b:secret" gives the device "a:b".
    const std::size_t colon = name.rfind(':');
    if (colon != name.npos && name.starts_with(DEVICE)) {
      const std::string_view device = std::string_view(name).substr(0, colon).substr(DEVICE.size());
      result = accounts.ByPassword(device, std::string_view(name).substr(colon + 1), call.account);
    }
  } else if (caller == Caller::Device) {
    // Reached when a device route gets no Basic authorization. An area must have set
    // identityOfCaller by then, since calling an empty function throws.
    if (std::optional<Account> own = accounts.OwnedBy(identityOfCaller(call))) {
      call.account = std::move(*own);
      result = LogIn::Accepted;
    }
  }
  if (result == LogIn::Accepted) return;
  if (result == LogIn::PlayedElsewhere)
    throw Refusal(UNAUTHORIZED, "The session has ended", "SessionAcquiredElsewhere");
  // Only a device is told to create an account; a player's token without one gets the plain
  // refusal below.
  if (result == LogIn::UnknownAccount && caller == Caller::Device)
    throw Refusal(UNAUTHORIZED, "There is no such account", "ShouldCreateNewAccount");
  throw Refusal(UNAUTHORIZED, "Log in first");
}

}  // namespace Velmora::ServerSide
