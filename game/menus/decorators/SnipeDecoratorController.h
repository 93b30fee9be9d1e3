#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// A ribbon on a card: a jackpot, a text, or a button back to the game that was last opened from a card. With
/// the trait "UNTIL_PLAYED" it has gone when the player has been at the card's game.
class SnipeDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table);
  void HandleLastPlayPressed();

 private:
  void Build() override;
  FrameTask coLoad();
  /// That of the card's game; the largest on any other card.
  FrameTask coShowJackpot();
  void SetUpLastPlay();
  /// Of the kind that the decorator names: a table's, or a machine's, which no card shows yet. Empty when
  /// there is none, or when it isn't open to this player: it may have been another who played there.
  std::string LastGame() const;
};

}  // namespace Velmora
