#pragma once
#include <vector>

#include "game/table/hands/BlackjackHand.h"

namespace Velmora {

enum class HandResult : int;

/// The dealer's hand. It decides nothing: it shows what the server has dealt.
class BlackjackDealer : public BlackjackHand {
 public:
  static void Describe(ClassTable& table);
  bool IsDealer() const override { return true; }

  /// What the first card counts; 0 without one.
  int UpCardValue() const;
  /// Where the rules say so, that pushes all hands and is no bust.
  bool Has22() const { return cardListController->value.high == 22; }
  /// Lifts the hole card, peeks, and lays it down again.
  FrameTask coDealerCheckCard();
  /// Turns the hole card over as the first of `numbers`, draws the others, shows the result and lays the
  /// hand down. It locks the view, which the end of the swing unlocks.
  FrameTask coDealerHit(std::vector<int> numbers, HandResult result, bool insuranceTaken);

 private:
  FrameTask coShowResult(HandResult result, bool insuranceTaken);
  /// "Prefabs/Effects/FreebetPushText" of the game's bundle.
  FrameTask coShowPushText();
};

}  // namespace Velmora
