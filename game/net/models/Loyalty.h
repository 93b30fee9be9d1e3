#pragma once
#include "game/net/models/Common.h"

namespace Velmora {

/// Play fills a bar ("banana") and a coin ("fishbowl"); each pays loyalty points whenever it is full.
struct LoyaltyAccumulator {
  /// 1 is full.
  Decimal bananaFillPercent, fishbowlFillPercent;
  /// What a full one pays.
  Decimal bananaLoyaltyFull, fishbowlLoyaltyFull;
  /// Filled by this very request.
  bool bananaRolledOver = false, fishbowlRolledOver = false;
  int loyaltyAwarded = 0;

  /// Points are only awarded for a full bar.
  void SetLoyaltyAwarded(int loyalty) {
    loyaltyAwarded = loyalty;
    bananaRolledOver = loyalty > 0;
  }
  void Describe(ModelTable& table);
};

/// The answer to a claim of the points that come with time.
struct LoyaltyTimerModel : ModelWithCommon {
  Decimal amount;
  bool claimSuccess = false;
  /// When it was too early.
  double secondsRemaining = 0;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
