#pragma once
#include <string_view>

#include "engine/tasks/FrameTask.h"
#include "game/table/hands/BlackjackHand.h"

namespace Velmora {

class BlackjackSubView;
struct Decorator;

/// Builds the table of the room in its colours, and looks after what is printed on it.
class BJThemeController : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page) { table = page; }

  /// Answers whether the room has a table; without one of the things on it, play goes on.
  Task<bool> CoLoadTable();
  Ref<SceneObject> BetCircle(BlackjackHand::PlayerAnchor seat) const;
  Ref<SceneObject> SideBetCircle(BlackjackHand::PlayerAnchor seat) const;
  Ref<SceneObject> roomTable, trays;

  /// Shows the rules of that game on the felt.
  void ConfigureTable(std::string_view gameName);
  /// Adds to the blackjacks that this device has seen.
  void UpdateBJCounterText(int playerBJ, int dealerBJ);
  /// The shade over the player's chips lifts for betting, and falls again.
  void AlphaOutBetMask() { FadeBetMask(0); }
  void AlphaInBetMask() { FadeBetMask(BET_MASK_ALPHA_ENABLED); }
  FrameTask coPlayShuffleTextEffect();

 private:
  static constexpr float BET_MASK_ALPHA_ENABLED = 200 / 255.0f;

  Task<Ref<SceneObject>> coAddCommon(std::string name, Ref<SceneObject> parent);
  /// What a take-over of the room brings along, one after the other; play doesn't wait for it.
  FrameTask coDecorate(std::vector<std::shared_ptr<Decorator>> decorators);
  void FadeBetMask(float alpha);

  Ref<BlackjackSubView> table;
  Ref<SceneObject> betMask;
};

}  // namespace Velmora
