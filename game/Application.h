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

  World world;
};

}  // namespace Velmora
