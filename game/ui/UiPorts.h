#pragma once
#include <functional>

namespace Velmora {

/// What widgets need of sound, effects and the platform. These lie above the widgets and put themselves here:
/// `The<UiPorts>()`.
struct UiPorts {
  std::function<bool()> soundEffectsEnabled = [] { return true; };
  /// A sparkle under the finger.
  std::function<void()> createTapEffect = [] {};
  /// A number that was counting up has arrived.
  std::function<void()> stopChipCountSound = [] {};
  std::function<void()> openSupport = [] {};
};

}  // namespace Velmora
