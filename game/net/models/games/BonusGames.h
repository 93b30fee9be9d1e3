#pragma once
#include <memory>

#include "game/net/models/Balances.h"
#include "game/net/models/Common.h"

namespace Velmora {

/// What came of a bonus game at the table, played or left unfinished.
struct BonusGamePlayResponse {
  int bonusGamePlayed = 0;
  Balances balances;
  bool gameWasWon = false;
  /// "Credits", "LostCollectible" ...
  std::string payoutType;
  std::optional<int> nextBonusGameId;
  std::optional<Decimal> nextBonusGameCost;
  Decimal wager;
  std::optional<int> numberOfHits;
  std::shared_ptr<PlayerCollectiblesResponse> collectibleEvent;
  void Describe(ModelTable& table);
};
using BonusRecoveryState = BonusGamePlayResponse;

/// A guess in the slot machines' hi-lo game: is the next card higher or lower?
struct HiLoAdvance {
  bool high = false;
  void Describe(ModelTable& table);
};

/// Tells the server that the player has seen the end of a hi-lo game.
struct HiLoAckGameOver {
  int knownMoneyWon = 0;
  void Describe(ModelTable& table);
};

/// The guesses so far, the first one first; each list has an entry for every guess.
struct HiLoHistory {
  /// The card that was shown and the one that came.
  std::vector<int> pastShown, pastActuals;
  /// The player said "higher".
  std::vector<bool> pastDecisions;
  std::vector<int> pastPays;

  /// The server sends the four together, guess by guess.
  void SetPastShownActualHighPaid(const std::vector<std::vector<int>>& guesses);
  void Describe(ModelTable& table);
};

/// A hi-lo game that waits for the next guess.
struct HiLoGameInProgress : HiLoHistory {
  /// -1: the last one that came.
  int currentShown = -1;
  void Describe(ModelTable& table);
};

namespace RurezozuHiLoBonusModels {

/// A hi-lo game that has ended.
struct GameOver : HiLoHistory {
  bool won = false;
  /// What the end pays besides the guesses.
  int possibleGameOverPrize = 0;

  int TotalWon() const;
  void Describe(ModelTable& table);
};

}  // namespace RurezozuHiLoBonusModels

/// The answer to a guess.
struct HiLoAdvanceResponse : ModelWithCommon {
  int actualValueFlipped = 0;
  /// None while the game goes on.
  std::optional<RurezozuHiLoBonusModels::GameOver> gameOver;
  int awardForSuccessfulFlip = 0;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
