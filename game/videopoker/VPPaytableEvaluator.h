#pragma once
#include "engine/value/Color.h"
#include "game/net/models/games/VideoPoker.h"

namespace Velmora {

/// What Jacks or Better pays, for showing it. What a hand has won is the server's to say.
class VPPaytableEvaluator {
 public:
  static Paytable GetJacksOrBetterPaytable() { return Paytable::JacksOrBetter(); }
  const Paytable& GetPaytable() const { return paytable; }
  /// None when none of them pays.
  const WinPayInfo* GetBestWinPayInfo(const std::vector<HandWinType>& winTypes) const;

 private:
  Paytable paytable = GetJacksOrBetterPaytable();
};

/// How a win is called and coloured, with or without a joker.
struct PokerHandDescription {
  /// Throws for `HandWinType::None`.
  static PokerHandDescription Of(HandWinType winType);

  std::string label;
  Color color;
  /// What cards it takes, for those whose name doesn't say it.
  std::string meaning;
};

}  // namespace Velmora
