#pragma once
#include "game/framework/Manager.h"
#include "game/journeys/JourneyManager.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {

/// Makes the controllers of jackpots and journeys before the server's first answer, so that they hear it.
/// Everybody asks those themselves.
class MetaControllers : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<MetaControllers> GetInstance() { return Manager::GetInstance<MetaControllers>(); }
  bool ControllersInitialized() const { return hasControllers; }

  void Start() override {
    Manager::Start();
    hasControllers = true;
    BlackjackProgressiveController::GetInstance();
    JourneyController::GetInstance();
  }

 private:
  bool hasControllers = false;
};

}  // namespace Velmora
