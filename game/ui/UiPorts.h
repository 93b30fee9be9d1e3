#pragma once
#include <functional>

namespace Velmora {

/// What widgets need of effects and the platform. These lie above the widgets and put themselves here:
/// `The<UiPorts>()`.
struct UiPorts {
  /// A sparkle under the finger.
  std::function<void()> createTapEffect = [] {};
  std::function<void()> openSupport = [] {};
};

}  // namespace Velmora
