#include "game/standins/StandIns.h"

#include "engine/world/World.h"
#include "game/framework/config/ConfigManager.h"
#include "game/standins/AdStandIn.h"
#include "game/standins/LocationStandIn.h"
#include "game/standins/RecordFile.h"
#include "game/standins/ServiceStandIns.h"
#include "game/standins/SocialStandIns.h"
#include "game/standins/StoreStandIn.h"

namespace Velmora {
namespace {

template <class Service, class StandIn>
void StandInFor() {
  if (!World::Get().Has<Service>()) World::Get().Provide<Service>(std::make_unique<StandIn>());
}

}  // namespace

void StandIns::Awake() {
  Component::Awake();
  if (ConfigManager::getConfigModel().enviroment != "LOCAL") return;
  StandInFor<LocationService, LocationStandIn>();
  StandInFor<PlatformStore, StoreStandIn>();
  StandInFor<RecordService, RecordFile>();
  StandInFor<AdMediation, AdStandIn>();
  StandInFor<CrashReports, ReportFile>();
  StandInFor<PushService, PushStandIn>();
  StandInFor<SupportDesk, SupportDeskStandIn>();
  StandInFor<FacebookSdk, FacebookStandIn>();
  StandInFor<ISignInWithApple, MockSignInWithApple>();
}

}  // namespace Velmora
