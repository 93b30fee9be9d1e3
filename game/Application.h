#pragma once
#include <string>

#include "engine/world/World.h"

namespace Velmora {

/// The game on this machine: a World on the real screen, sound, network and storage.
class Application {
 public:
  explicit Application(const std::string& launchLink);
  /// Plays until the window is closed, the system asks for the end, or the game quits.
  void Run();

 private:
  void ProvideServices();
  void LoadFirstScene();
  void HearSystem();
  /// As on a phone: no frame is played and nothing is heard, until the player is back.
  void SetInBackground(bool isNow);
  /// The seconds since the last call, but no more than so many. The others count as skipped.
  float TakeTime(float most);

  World world;
  double timeTaken = 0;  // in seconds since boot
  bool isInBackground = false;
};

}  // namespace Velmora
