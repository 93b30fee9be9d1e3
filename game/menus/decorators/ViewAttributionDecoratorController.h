#pragma once
#include <string>

#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// A configured address with this device's and player's ids in place of "<ADID>", "<SUPPORTCODE>" and the
/// like. It must not be logged.
std::string FillUrlPlaceholders(std::string url);

/// Tells an address, once, that its owner has been seen. A failure is made good at the next activation.
class ViewAttributionDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }
  void DecoratorActivated() override;

 private:
  void Build() override { SetState(DecoratorState::Ready); }
  FrameTask coTell(std::string url);

  TaskHandle telling;
  bool isComplete = false;
};

}  // namespace Velmora
