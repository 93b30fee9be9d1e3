#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// A ribbon on a card: a jackpot, a text, or a button back to the game that was last opened from a card.
class SnipeDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table);
  void HandleLastPlayPressed();

 private:
  void Build() override;
  FrameTask coLoad();
  void SetUpLastPlay();
  /// Of the kind that the decorator names. Empty when there is none, or when it isn't open to this player: it
  /// may have been another who played there.
  std::string LastGame() const;
};

}  // namespace Velmora
