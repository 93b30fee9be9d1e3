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

  void Start() override {
    Manager::Start();
    BlackjackProgressiveController::GetInstance();
    JourneyController::GetInstance();
  }
};

}  // namespace Velmora
