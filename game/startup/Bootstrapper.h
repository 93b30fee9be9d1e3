#pragma once
#include <memory>

#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

class AppStartController;
class InjectionBinder;
class SocialLoginAuthenicator;

/// The first steps of a run, up to the connection with the server; AppStartController goes on from there.
class Bootstrapper : public Owner {
 public:
  explicit Bootstrapper(const InjectionBinder& services);
  void Bootstrap() { StartTask(coBootstrap()); }

 private:
  FrameTask coBootstrap();
  FrameTask coGetIPAddress();

  const std::shared_ptr<AppStartController> appStartController;
  const std::shared_ptr<SocialLoginAuthenicator> socialLogin;
};

}  // namespace Velmora
