/*
 * Wires up the application's services and sets the run going. When the view wakes it adds two
 * binding modules and starts the context. The modules' OnBind says which class serves which
 * request, as singletons; OnPostBind and OnLaunch then fetch two of these services to initialise
 * the platform service and begin the bootstrap.
 */
#include "game/startup/RootContextView.h"

#include "engine/scene/ClassTable.h"
#include "game/framework/DummyLogger.h"
#include "game/framework/config/AppConfig.h"
#include "game/platform/orvane/OrvaneCouponManager.h"
#include "game/platform/orvane/OrvaneLogger.h"
#include "game/platform/orvane/OrvaneManager.h"
#include "game/social/signin/SocialLoginAuthenicator.h"
#include "game/startup/AppStartController.h"
#include "game/startup/Bootstrapper.h"
#include "game/startup/ConfigLoader.h"
#include "game/startup/UserAgreements.h"

namespace Velmora {
namespace {

/// What the in-house libraries bring along.
class UtilsBindingModule : public ContextBindingModule {
  void OnBind() override {
    Bind<Utils::Config::ConfigManager>().To<Utils::Config::ConfigManager>().ToSingleton();
  }
};

class RootContextBindingModule : public ContextBindingModule {
  void OnBind() override {
    // One type is bound five times here, so the name is what tells these bindings apart.
    for (const std::string_view name : {LoggerName::DEFAULT, LoggerName::UTILS, LoggerName::COUPON,
                                        LoggerName::ANALYTICS, LoggerName::ORVANE}) {
      Bind<DummyLogger>().To<DummyLogger>().ToSingleton().ToName(name);
    }
    Bind<ConfigLoader>().To<ConfigLoader>().ToSingleton();
    Bind<UserAgreements>().To<UserAgreements>().ToSingleton();
    // Asked for by interface and name, unlike the services below, which are bound under their own
    // class.
    Bind<IQuorLogger>().To<OrvaneLogger>().ToSingleton().ToName(LoggerName::ORVANE);
    Bind<OrvaneCouponManager>().To<OrvaneCouponManager>().ToSingleton();
    Bind<OrvaneManager>().To<OrvaneManager>().ToSingleton();
    Bind<OrvaneAuthController>().To<OrvaneAuthController>().ToSingleton();
    Bind<AppStartController>().To<AppStartController>().ToSingleton();
    Bind<SocialLoginAuthenicator>().To<SocialLoginAuthenicator>().ToSingleton();
    Bind<Bootstrapper>().To<Bootstrapper>().ToSingleton();
  }
  void OnPostBind() override { GetInstance<OrvaneManager>()->Init(); }
  // Starts a task and returns at once; the remaining steps run in the Bootstrapper's own
  // coroutine.
  void OnLaunch() override { GetInstance<Bootstrapper>()->Bootstrap(); }
};

}  // namespace

void RootContextView::Describe(ClassTable& table) { ModularContextView::Describe(table); }

void RootContextView::Awake() {
  ModularContextView::Awake();
  AddBindingModule(std::make_unique<UtilsBindingModule>());
  AddBindingModule(std::make_unique<RootContextBindingModule>());
  // Comes last, because the context needs both modules' bindings when it starts.
  StartContext(true);
}

}  // namespace Velmora
