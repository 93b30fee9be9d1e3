#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "game/table/hands/BlackjackPlayer.h"

namespace Velmora {

class BlackjackDealer;
class BlackjackSubView;

/// All that the table does with its three seats together, and the taps on their circles. What the server has
/// answered it reads from the page's `state`.
class BJHandController : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page);
  /// When the table is dressed, and other kinds of table have put their own seats and dealer in place.
  void ProcessPlayers();
  /// Before that: seats of another kind take the place of those that the stage has brought along.
  template <class Player>
  void ReplaceSeats() {
    for (const Ref<BlackjackPlayer> seat : players) {
      seat->Object()->Add<Player>()->anchor = seat->anchor;
      Destroy(seat);
    }
  }
  /// Opens as many as the player has unlocked.
  void UpdateSeatAvailability();

  /// From the right.
  std::array<Ref<BlackjackPlayer>, SEAT_COUNT> players;
  Ref<BlackjackDealer> dealer;

  /// None while no seat has the turn.
  Ref<BlackjackPlayer> GetActivePlayer() const;
  Ref<HandMarker> GetActionHandMarker() const;
  bool GetSideBetsActive() const;
  bool IsBlackjack() const;
  bool IsInsure() const;
  /// What the last answer has paid for the seat's hands. The last answer of a swing is claimed all together
  /// at its end: it counts only for the chip stack, and without the stake that lies there.
  Decimal GetPerhandWinning(int seatIndex, bool forChipStack) const;

  // Bets
  std::int64_t GetTotalMainBet() const;
  std::int64_t GetTotalSideBet() const;
  std::int64_t GetTotalWager() const { return GetTotalMainBet() + GetTotalSideBet(); }
  bool IsBetZero() const { return GetTotalMainBet() < 1; }
  bool IsElibleForBet2X() const;
  std::int64_t GetPotentialBet2XAmount() const;

  bool TryPutDownChip(std::int64_t amount);
  bool TryCreateDummyChip(Ref<SceneObject> chip);
  /// Brings every bet within the limits, and answers all of them together.
  std::int64_t ValidateBet();
  /// Shares the balance among the open seats; for a rebet, among those that have a bet. Builds no piles.
  void FillBetCircles(bool isRebet);
  void BetMax();
  /// Spends nothing.
  void Bet2X();
  void ClearBets();
  void SetLastBetType(BlackjackPlayer::BetType type);
  void AutoRebet(bool showBetCounters);
  void PlaceTutorialBet();
  void FormatBettingIntoLists(std::vector<Decimal>& wagers, std::vector<Decimal>& sideBets) const;

  // Modes and hints
  void SwitchToBetModeStart();
  void SwitchToPlayModeStart();
  FrameTask ClearPlayersAndDealer();
  void ShowBetCircleDragToBetEffect();
  void ShowBetCircleUnlockEffect();

  // A swing, in its order
  /// With every answer: hands the seats their side-bet payouts.
  void ProcessJackPot();
  void PlayDealSound();
  /// All but the dealer's hole card. Another up card than the answer's may be given.
  FrameTask coDealOutCards(std::optional<Blackjack::Card> dealerUpCard = {});
  void LogDeal();
  FrameTask coHandlePlayerBlackjack(bool shouldPayOut);

  void ShowInsureButton();
  void HideInsureButtons();
  /// Every seat's choice, for the request.
  void AddInsureStatusToList(std::vector<bool>& list) const;
  void LogInsurance() const;
  /// Answers whether insurance has been lost.
  bool HandleInsureDone(bool isDealerBJ);
  /// Pays the blackjacks that had to wait for the insurance.
  FrameTask coPayOutChips();

  /// Gives the turn to the next seat that has something to decide, or leaves `activeIndex` at -1.
  FrameTask coProceed();
  /// Answers whether the dealer is still to speak about each hand.
  bool HandleSweepSoundPlay();
  FrameTask coHandleEndGameValue(bool playIndividualVoiceOvers);

  // Laying out again what the player has left, in its order
  FrameTask RecoverPlayersState();
  void RecoverSplitDisplay();
  FrameTask RecoverSideBetDisplay();
  void RecoverActivatedHards(bool inMiddle);
  void RecoverDoubleDownDisplay();
  FrameTask RecoverHandResult();

  void Update() override;

 private:
  void CollectHands();
  /// From the right.
  std::vector<Ref<BlackjackPlayer>> SeatsWithBets() const;
  void HandleTap(Ref<BlackjackPlayer> seat, bool onSideBet);
  FrameTask coBetMax();
  void ClaimBlackjack(int seatIndex);

  Ref<BlackjackSubView> table;
};

/// What each of so many seats bets when they share a balance. None when it is too small for that.
struct SharedBet {
  std::int64_t main = 0, side = 0;
  bool operator==(const SharedBet&) const = default;
};
/// What a seat may bet at this table.
struct BetLimits {
  std::int64_t minBet, maxBet;
  /// Both 0 without side bets.
  std::int64_t minSideBet = 0, maxSideBet = 0;
};
std::optional<SharedBet> ShareBalance(std::int64_t balance, int seats, const BetLimits& limits);

}  // namespace Velmora
