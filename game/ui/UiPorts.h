#pragma once
#include <functional>

namespace Velmora {

/// What widgets need of the platform, which lies above the widgets and puts itself here:
/// `The<UiPorts>()`.
struct UiPorts {
  std::function<void()> openSupport = [] {};
};

}  // namespace Velmora
