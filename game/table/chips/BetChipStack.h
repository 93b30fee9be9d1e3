#pragma once
#include <cstdint>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class BlackjackHand;
class BlackjackSubView;

/// The chips on one spot of a seat: the bet, the split hand's bet beside it, the insurance, and what is paid
/// for them. It only shows amounts. Chips belong to their pile from the call on, also while they still wait
/// for their turn to appear, so whatever comes next finds the whole pile.
class BetChipStack : public Component {
 public:
  static constexpr float BET_WINNINGS_EFFECT_TIME = 1.25f;
  static void Describe(ClassTable& table);
  void Initialize(Ref<BlackjackSubView> page, Ref<BlackjackHand> hand);

  /// There is no room for a second pile beside the first.
  bool isNarrow = false;

  // `split` means the split hand's pile.

  /// The values of the chips that are bet, from the bottom.
  std::vector<int> Chips(bool split = false) const;
  /// All that lies here, with insurance and winnings.
  Decimal Worth() const;
  /// In the world: where the next chip of the bet would stand.
  Vector3 TopOfBet() const;

  // Betting
  void PutDownChip(int value);
  /// On top of a pile, something that isn't money: a free bet's token. It is copied.
  void PutDownToken(Ref<SceneObject> token, bool split, float delaySeconds = 0);
  void RecreateChipStack(std::int64_t amount);
  /// The largest go to the bottom.
  void SortChipList();
  /// Chip by chip; nothing while there are chips. Bonus games put their prizes at an offset.
  FrameTask coAutoRebetChips(std::int64_t amount, Vector2 offset = {});
  FrameTask coInstantiateChipsInCenter(std::int64_t amount) { return coAutoRebetChips(amount, {0, 50}); }

  // Playing
  /// On top of what is there.
  void AddChips(Decimal amount, bool split);
  /// In the place of what is there; an empty pile stays empty.
  void RecreateChipStackAtAmount(Decimal amount, bool split);
  /// The bet makes room, and a second pile of that amount grows beside it.
  void CreateSplitBet(std::int64_t amount);
  /// The two piles go round each other.
  void SwapChipsDuringSplit(bool atOnce);
  void CreateInsuranceChipStack(Decimal amount);
  void ResolveInsuranceChipStack();

  // Settling
  /// Even money: the dealer pushes over a pile like the bet.
  void PlayChipWinAnimation(Decimal amount, bool split);
  /// Any other amount is counted out first. It goes on top of earlier winnings.
  FrameTask coPayWinnings(Decimal amount, bool split = false);
  /// The amount rises from the pile; that of the split hand a line below the other's.
  FrameTask coPlayBetWinningsTextEffect(Decimal amount, bool split = false);
  void PlayChipLoseAnimation(bool split = false);
  void PlayChipPushAnimation(bool split = false);
  /// Bets and winnings go to the player; the insurance stays.
  void ClearChips(bool immediate);
  /// Bets and winnings slide to the middle seat's circle.
  void PositionChipsToCenter();
  /// They are gathered in one spot before the player, and the hand is cleared.
  FrameTask coPositionChipsToCenterCircle();

 private:
  /// The value of what is not money.
  static constexpr int TOKEN = -1;
  struct Chip {
    Ref<SceneObject> object;
    int value;
  };
  struct Pile {
    /// From the bottom.
    std::vector<Chip> chips;
    Vector2 offset;
  };
  struct Bet {
    Pile stake, winnings;
  };

  Bet& BetOf(bool split) { return split ? splitBet : mainBet; }
  std::vector<Ref<SceneObject>> BetsAndWinnings() const;
  Vector2 GetChipSplitOffset() const;
  Vector3 PlaceIn(const Pile& pile, std::size_t height) const;
  float SecondsBetweenChips() const;

  void Stack(Pile& pile, Ref<SceneObject> chip, int value);
  /// Answers the seconds until the last has appeared.
  float Build(Pile& pile, const std::vector<int>& values, float secondsBetween, float delay = 0);
  void Slide(Pile& pile, Vector2 offset, float seconds);
  void Remove(Pile& pile);
  void ShrinkAway(Pile& pile);
  void BringWinnings(Bet& bet, const std::vector<int>& values);
  void Announce(Decimal amount, bool split, float blackjackVolume);

  Ref<BlackjackSubView> table;
  Ref<BlackjackHand> player;
  Bet mainBet, splitBet;
  Pile insurance;
};

}  // namespace Velmora
