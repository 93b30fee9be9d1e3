#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/analytics/TrackingIds.h"
#include "game/net/models/games/BonusGames.h"

namespace Velmora {

class BetChipStack;
class BlackjackSubView;

void LogBonus(TrackingBlackjack event, std::optional<std::int64_t> chips = {});

/// A game that is played over the three seats, on the top object of its template. The server has decided it
/// before it appears; whatever the player does, it shows that outcome.
class TableBonusGame : public Component {
 public:
  /// It stays so long after its prize is paid.
  static constexpr float LEAVING_SECONDS = 0.8f;
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page, BonusGamePlayResponse answer);

  /// Until the prize is to be claimed.
  virtual FrameTask coShow() = 0;
  /// The server has paid it.
  virtual void OnSettled() {}

  /// The chips that it wins.
  virtual std::int64_t Prize() const = 0;
  bool WinsCollectible() const { return outcome.gameWasWon && outcome.payoutType == "LostCollectible"; }
  /// The price of the game that may follow a win; 0 without one.
  std::int64_t NextWager() const { return outcome.nextBonusGameCost.value_or(0).ToInt64(); }

  /// Holds the text that speaks to the player.
  Ref<SceneObject> message;

 protected:
  static constexpr float MESSAGE_SECONDS = 0.3f;

  std::int64_t Wager() const { return outcome.wager.ToInt64(); }
  Ref<BetChipStack> StackOf(int seat) const;
  /// The finger has left the screen over its collider in this frame.
  bool IsTapped(Ref<SceneObject> object) const;
  void ShowMessage(std::string text, float seconds = MESSAGE_SECONDS);
  void HideMessage();

  Ref<BlackjackSubView> table;
  BonusGamePlayResponse outcome;
};

}  // namespace Velmora
