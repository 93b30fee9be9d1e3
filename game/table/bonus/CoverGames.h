#pragma once
#include <vector>

#include "engine/motion/Ease.h"
#include "game/table/bonus/TableBonusGame.h"

namespace Velmora {

/// Three covers come down over what there is to win, change places, and wait for the player to pick one. A
/// cover has a collider, "Upright/Body", which is lifted, "Shadow", "PickMe" and "Dust".
class CoverGame : public TableBonusGame {
 public:
  static void Describe(ClassTable& table);
  /// By the seat over which each stands, from the right.
  std::vector<Ref<SceneObject>> covers;

  FrameTask coShow() override;
  bool IsWaitingForPick() const { return isWaitingForPick; }

 protected:
  /// The seats in the order in which their covers are lifted.
  struct Pick {
    int picked, firstOther, secondOther;
  };
  virtual FrameTask coShowPrizes() = 0;
  virtual void HidePrizes() = 0;
  /// The picked cover is about to rise.
  virtual FrameTask coReveal(Pick pick) = 0;

  bool IsGettingChips() const { return outcome.payoutType == "Credits"; }
  Vector3 PlaceOf(int seat) const { return covers[seat]->WorldPosition(); }
  /// Off the screen.
  void Lift(int seat);

 private:
  void Raise(Ref<SceneObject> cover, float height, float seconds, Ease ease);
  void SetEffect(std::string_view name, bool on);
  FrameTask coShuffle();
  Task<std::optional<int>> coWaitForPick();
  FrameTask coAnimateOut();

  bool isWaitingForPick = false;
};

/// A pearl under one of three cups.
class CupGame : public CoverGame {
 public:
  static void Describe(ClassTable& table);
  /// Templates; the game goes on without them. The moth is what an empty cup hides.
  Ref<SceneObject> ballAsset, mothAsset;

  std::int64_t Prize() const override;
  static std::int64_t PrizeFor(std::int64_t price);

 protected:
  FrameTask coShowPrizes() override;
  void HidePrizes() override { Destroy(ball); }
  FrameTask coReveal(Pick pick) override;

 private:
  Ref<SceneObject> PutAt(int seat, Ref<SceneObject> source);

  Ref<SceneObject> ball;
};

/// The lost collectible under one of three tents, and half the price under another.
class TentGame : public CoverGame {
 public:
  static void Describe(ClassTable& table) { CoverGame::Describe(table); }
  std::int64_t Prize() const override { return IsGettingChips() ? ChipAmount() : 0; }

 protected:
  FrameTask coShowPrizes() override;
  void HidePrizes() override;
  FrameTask coReveal(Pick pick) override;

 private:
  std::int64_t ChipAmount() const { return Wager() / 2; }
  FrameTask coRevealCard(Pick pick);
  FrameTask coRevealNoCard(Pick pick);
  void MoveCollectibleTo(int seat, float seconds = 0);
};

}  // namespace Velmora
