#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/net/models/Collectibles.h"
#include "game/table/GameState.h"
#include "game/table/hands/BlackjackHand.h"

namespace Velmora {

class BetChipStack;
class SeatCounters;
class SeatEffects;
enum class TrackingBlackjack : int;

/// One of the player's three seats; its object stands in the middle of its bet circle. In bet mode every chip
/// leaves the shown balance when it is put down and returns when it is taken back; the server hears of bets
/// with the deal. From then on the seat only shows what the server has decided.
class BlackjackPlayer : public BlackjackHand {
 public:
  enum class BetType { NewBet, Rebet, Bet2X, BetMax, AutoBet };
  enum class SidebetPhase { Waiting, Won, Lost };
  static void Describe(ClassTable& table);

  /// When the table is dressed. `index` counts from the right.
  void InitializeBetArea(Ref<BlackjackSubView> page, int index);
  void InitializeSideBets(bool active, PlayPhase matchPoint, bool showHelp);
  /// A closed seat shows a padlock and takes no chips.
  void Enable(bool enable);

  int seatIndex = 0;
  bool isEnabled = true;
  Ref<BetChipStack> chipStackMain, chipStackSide;
  Ref<SeatEffects> effects;
  Ref<SeatCounters> counters;

  // Betting
  std::int64_t sideBetAmount = 0;
  BetType lastBetType = BetType::NewBet;
  bool sideBetsActive = false;

  bool IsMouseOverMainBet() const;
  bool IsMouseOverSideBet() const;
  /// On the circle under the finger; with `force` on the main one. True when the main bet has grown.
  bool TryPutDownChip(std::int64_t chipAmount, bool force = false);
  /// Puts a dragged chip on the pile under the finger, if there is one.
  bool TryCreateDummyChip(Ref<SceneObject> chip);
  /// Spends nothing.
  void MultiplyBet(int multiplier, bool canExceedMax);
  void ClearBet();
  void ClearSideBet();
  /// In bet mode the chips go back to the balance all the same.
  void ClearChipsWithoutResettingBet();
  /// Builds the piles for the bets. Spends nothing.
  FrameTask coAutoRebet(bool showBetCounters);
  void SwitchToBetModeStart();
  void SwitchToPlayModeStart();
  FrameTask coClear(bool shouldClearChips) override;

  // Playing. Each task ends when the move is wholly shown; `isEnded` tells whether the turn is over.
  /// Insurance or even money has been taken.
  bool isInsure = false;
  bool isDouble = false, isDoubleSplit = false;

  void ShowInsureButton();
  void HideInsureButton();
  void Insure();
  void ResolveInsurance();
  /// Of the hand in play, or of the one that is named.
  void DoubleDown() { DoubleDownHand(IsCurrentHandTheSplitHand()); }
  void DoubleDownHand(bool split);
  FrameTask coSplit();
  FrameTask coStand();
  void RecoverSplitDisplay();

  // Settling
  SidebetPhase sideBetState = SidebetPhase::Waiting;

  /// What the player has paid for the hand.
  virtual std::int64_t GetTotalBetAmount(bool split) const;
  /// As the analysts know it.
  virtual TrackingBlackjack SideBetEvent() const;
  /// For a blackjack that has just been dealt.
  FrameTask coSetStatusBlackjack(bool shouldPayOut);
  /// With 0, three for two.
  FrameTask PayoutBlackjackChips(Decimal amount);
  FrameTask coHandleEndGameValue(Seat seatState, bool playVoiceOvers, int dealerHandValue);
  /// The seat's side-bet payouts in the last answer, and the changes of the balance that came with them.
  void SetJackpotPayout(std::vector<JackpotHandPayout> newPayouts, std::vector<Balances::Delta> deltas);
  /// Shows how the side bet went, once, when its match point is among the phases reached.
  virtual FrameTask coResolveSideBet(PlayPhase reached);

 protected:
  // Where other kinds of table differ
  virtual std::string WaitingForSideBetEffectName() const;
  /// The chips of a doubled hand, and of a split.
  virtual void ShowDoubledBet(bool split);
  virtual void ShowSplitBet();
  virtual FrameTask coPlaySplitSound();
  /// The dealer has words of his own for a doubled hand that wins.
  virtual bool IsDoubledWinPraised() const { return true; }
  /// The chips for a won hand.
  virtual FrameTask coPayWin(std::int64_t amount, bool split);
  /// Ends with `ClaimSideBetWin`.
  virtual FrameTask coPaySideBet(JackpotHandPayout payout);
  void LogPayout(TrackingBlackjack event, bool split, Decimal amount) const;
  /// The meter rolls up, unless the win is an old one.
  void ClaimSideBetWin(const JackpotHandPayout& payout);

  FrameTask coHandlePostHitActions(Ref<CardList> listToHit) override;
  bool IsDoubled(bool split) const { return split ? isDoubleSplit : isDouble; }

 private:
  bool PutDownMainBet(std::int64_t chipAmount, bool showCounters);
  void PutDownSideBet(std::int64_t chipAmount);
  bool IsEvenMoney() const;
  FrameTask coEndTurn();
  FrameTask coDealToSplitHand(bool split);
  FrameTask coShowResult(HandResult result, bool split, bool playVoiceOvers, int dealerHandValue);
  FrameTask coSetWin(bool split, bool playVoiceOvers);
  FrameTask coShowPush(bool split);

  Ref<SceneObject> sideBetArea;
  bool dummyBetChipSnapped = false;
  TaskHandle sorting;

  PlayPhase latestSideBetMatchPoint = PlayPhase::None;
  /// The side bet has been shown for so many of the seat's hands.
  int sideBetHandsShown = 0;
  std::vector<JackpotHandPayout> payouts;
  std::vector<Balances::Delta> sideBetDeltas;
};

}  // namespace Velmora
