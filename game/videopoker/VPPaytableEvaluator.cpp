/*
 * Finds the best-paying row among several win types, and gives a win its name, colour and
 * explanation for display. The first reads the evaluator's own paytable, the second a fixed table
 * that has no part in what a win pays.
 */
#include "game/videopoker/VPPaytableEvaluator.h"

#include <algorithm>
#include <stdexcept>

#include "game/localization/Language.h"

namespace Velmora {
namespace {

using enum HandWinType;

// Each row answers for two win types, with and without a joker, so both look the same to the
// player.
constexpr struct {
  HandWinType natural, withJoker;
  const char* labelKey;
  Color color;
  const char* meaningKey = nullptr;
} DESCRIPTIONS[] = {
    {NaturalPair, Pair, "POKER_PAIR", Color::Hex(0xff0000)},
    {NaturalJacksOrBetter, JacksOrBetter, "POKER_JACKS_OR_BETTER", Color::Hex(0x00ff00)},
    {NaturalTwoPair, TwoPair, "POKER_TWO_PAIR", Color::Hex(0xffff00)},
    {NaturalThreeOfAKind, ThreeOfAKind, "POKER_THREE_OF_A_KIND", Color::Hex(0xff0000)},
    {NaturalStraight, Straight, "POKER_STRAIGHT", Color::Hex(0x48d9ee), "POKER_STRAIGHT_MEANS"},
    {NaturalFlush, Flush, "POKER_FLUSH", Color::Hex(0x118930), "POKER_FLUSH_MEANS"},
    {NaturalFullHouse, FullHouse, "POKER_FULL_HOUSE", Color::Hex(0x48fd0f), "POKER_FULL_HOUSE_MEANS"},
    {NaturalFourOfAKind, FourOfAKind, "POKER_FOUR_OF_A_KIND", Color::Hex(0xffff00)},
    {NaturalStraightFlush, StraightFlush, "POKER_STRAIGHT_FLUSH", Color::Hex(0xff8b00)},
    {NaturalRoyalFlush, RoyalFlush, "POKER_ROYAL_FLUSH", Color::Hex(0xffff00), "POKER_ROYAL_FLUSH_MEANS"},
};

}  // namespace

// The answer points into this evaluator's paytable, so it must not be used after the evaluator is
// gone.
const WinPayInfo* VPPaytableEvaluator::GetBestWinPayInfo(const std::vector<HandWinType>& winTypes) const {
  const WinPayInfo* best = nullptr;
  for (const WinPayInfo& row : paytable.winPays) {
    // valueOrder decides, not the place in the table. With matching rows of order 3, 7 and 7 the
    // second is chosen, since a tie keeps the earlier one.
    if (std::ranges::count(winTypes, row.winType) && (!best || row.valueOrder > best->valueOrder))
      best = &row;
  }
  return best;
}

PokerHandDescription PokerHandDescription::Of(HandWinType winType) {
  for (const auto& row : DESCRIPTIONS) {
    if (winType != row.natural && winType != row.withJoker) continue;
    return {Localized(row.labelKey), row.color, row.meaningKey ? Localized(row.meaningKey) : ""};
  }
  // Reached by any type that no row names, HandWinType::None among them, so callers have to rule
  // that out first.
  throw std::out_of_range("This hand is no win");
}

}  // namespace Velmora
