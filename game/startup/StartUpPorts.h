#pragma once
#include <functional>
#include <string>

namespace Velmora {

struct StartUpInfo;

/// What start-up asks of features that may be missing. Whoever has one puts its function here.
struct StartUpPorts {
  std::function<void(const StartUpInfo&)> initCrashReports = [](auto&&...) {};
  std::function<void()> logInToCrashReports = [] {};
};

}  // namespace Velmora
