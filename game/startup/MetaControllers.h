#pragma once
#include <functional>

#include "game/framework/Manager.h"

namespace Velmora {

class BlackjackProgressiveController;
class JourneyController;

/// How the controllers that MetaControllers holds are made; none until their features put their functions
/// here.
struct MetaControllerMakers {
  std::function<Ref<BlackjackProgressiveController>(Ref<SceneObject> parent)> makeProgressive = [](auto&&) {
    return nullptr;
  };
  std::function<Ref<JourneyController>()> makeJourney = [] { return nullptr; };
};

/// Holds the game's one jackpot controller and the controller that chooses the strip's map.
class MetaControllers : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<MetaControllers> GetInstance() { return Manager::GetInstance<MetaControllers>(); }

  void Start() override;
  bool ControllersInitialized() const { return controllersInitialized; }
  // None until the scene has started.
  Ref<Velmora::BlackjackProgressiveController> BlackjackProgressiveController() const { return progressive; }
  Ref<Velmora::JourneyController> JourneyController() const { return journey; }

 private:
  bool controllersInitialized = false;
  Ref<Velmora::BlackjackProgressiveController> progressive;
  Ref<Velmora::JourneyController> journey;
};

}  // namespace Velmora
