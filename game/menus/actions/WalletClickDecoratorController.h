#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// Makes a tap on its card open the wallet of rewards.
class WalletClickDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }

  void DecoratorActivated() override { isListening = true; }
  void DecoratorDeactivated() override { isListening = false; }

 private:
  void Build() override;
  void HandleClick();

  bool isListening = false;
};

}  // namespace Velmora
