#pragma once
#include <any>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/value/Random.h"
#include "testserver/Call.h"
#include "testserver/Settings.h"

namespace Velmora::ServerSide {

/// Where areas have their say, in the order of their files' names.
template <class... Values>
class Hook {
 public:
  void Add(std::function<void(Call&, Values...)> listener) { listeners.push_back(std::move(listener)); }
  void Tell(Call& call, Values... values) const {
    for (const auto& listener : listeners) listener(call, values...);
  }

 private:
  std::vector<std::function<void(Call&, Values...)>> listeners;
};

/// What a test has rigged to come next, once.
template <class T>
std::optional<T> TakeNext(std::deque<T>& rigged) {
  if (rigged.empty()) return std::nullopt;
  T next = std::move(rigged.front());
  rigged.pop_front();
  return next;
}

/// Who may call: anybody, the device with its password or a social identity, or the player with the session's
/// token.
enum class Caller { Anybody, Device, Player, DeviceOrPlayer };

/// What the game asks of its server, without the network around it; one request at a time. It knows no game:
/// each file `areas/.../Name.cpp` has a function `void AddName(Casino&)`, which the build finds, and which
/// enters the area's routes and hooks here.
class Casino {
 public:
  explicit Casino(Settings settings);

  struct Answer {
    int status = 200;
    Json body;  ///< none: nothing but the status
  };
  /// `path` is the request's below the root of the operations.
  Answer Do(const HttpRequest& request, std::string_view path, std::string address);
  const std::string& LastCaller() const { return lastCaller; }

  /// `Route("POST", "bonusgames/play/{game}/{room}", Play)`. What it changes of the player is kept.
  void Route(std::string method, std::string path, std::function<Json(Call&)> answer,
             Caller caller = Caller::Player);

  /// Makes the call's player a new one, and tells `welcome`.
  void Welcome(Call& call, const Newcomer& newcomer) const;
  /// The social identity that a request's headers name; empty when they name none.
  std::function<std::string(const Call&)> identityOfCaller;

  /// A device registers for the first time.
  Hook<const Newcomer&> welcome;
  /// Each area adds its share to the answer, or to the block.
  Hook<Json&> startUp, common;
  /// Before the round's experience is earned, which may be changed; and the time to offer a bonus game.
  Hook<Round&> roundEnds;
  Hook<const Round&> roundEnded;

  /// What an area has once in the server, made at the first call: its own hooks, its rigging.
  template <class T>
  T& The() {
    std::any& held = things[typeid(T)];
    return held.has_value() ? std::any_cast<T&>(held) : held.emplace<T>();
  }

  Settings settings;
  Accounts accounts;
  Random random;

 private:
  struct Entry {
    std::string method, path;
    std::function<Json(Call&)> answer;
    Caller caller;
  };
  void LogInCaller(Caller caller, Call& call);

  std::vector<Entry> routes;
  std::map<std::type_index, std::any> things;
  std::string lastCaller;
};

}  // namespace Velmora::ServerSide
