#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/device/NativeRuntime.h"

namespace Velmora {

/// A phone's runtime with the platform service's library in it, as far as the game can tell: it answers calls
/// by name, notes them, and calls back from a thread of its own.
class OrvaneLibrary : public NativeRuntime {
 public:
  /// Puts one into the World.
  static OrvaneLibrary& Install();

  bool Exists() const override { return true; }
  NativeRef Class(std::string_view name) override;
  NativeRef New(std::string_view className, const NativeValues& arguments) override;
  /// Its methods are known as "name.method".
  NativeRef Object(std::string name);

  /// By "customer.getLevelJSON", "isInitialized". Other methods answer nothing.
  std::map<std::string, NativeValue> answers;
  /// Since it was last asked: `game.levelUp(12L) auth.logoutJSON(JSONLogoutCallback)`.
  std::string Calls() { return std::exchange(calls, {}); }

  /// On the listener that was last handed to `call`; of several, that at `place`.
  NativeValue CallBack(const std::string& call, std::string_view method, const NativeValues& arguments = {},
                       std::size_t place = 0);
  /// Makes it known that it is activated, as it does for a game that listens.
  void Activate();
  void Send(std::string_view message, const std::string& json);

 private:
  NativeValue Called(const std::string& call, const NativeValues& arguments);

  std::string calls;
  std::map<std::string, std::vector<NativeRef>> listeners;
};

}  // namespace Velmora
