#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackSubView;
class TableBonusGame;

/// The small games that the server offers for chips after a swing: the table's own, and the tents, in which a
/// lost collectible can be won back. It shows the offer, takes the price, has the server decide, lets the
/// game show the outcome, and claims the prize. Dealing again or clearing the bets declines.
class BJBonusController : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page) { table = page; }

  /// By the last answer. Such a swing isn't acknowledged: the server would forget the offer with it.
  bool HasOffer() const;
  /// When the swing is over.
  void ShowOffer();
  void HideBonusButton(bool playingBonusGame);
  /// Answers whether a game was paid for and not finished; it goes on when the player can see it.
  bool TryRecoverBonusGame();
  /// The player leaves the table: he declines an offer, and a game waits with the server for his return.
  void Leave();
  bool IsBonusGameInProgress() const { return playing.IsRunning(); }

  void BJBonusTapped() { LaunchBJBonusGame(); }
  void CollectibleBonusTapped();
  void LaunchBJBonusGame();
  void LaunchCollectibleBonusGame();

 protected:
  /// Where the things of the table's own game are.
  struct GameAssets {
    std::string_view bundle;
    const char *button, *offerSound, *game;
  };
  virtual GameAssets Assets() const;
  /// What that game can pay for this price.
  virtual std::string TellPrizes(std::int64_t price) const;
  virtual void PlayLaunchSound();

 private:
  enum class Kind { OwnGame, Tents };

  FrameTask coTryShowCollectibleBonusButton();
  FrameTask coTryShowBJBonusButton();
  void LogBonusVisit() const;
  void LogBonusDecline() const;
  FrameTask coDisplayCollectibleBonusDialog();
  void Launch(Kind kind);
  FrameTask coRecover(Kind kind);
  FrameTask coPlay(Kind kind, bool isRecovery);
  /// Tells the player that his game waits for him, and leads him away.
  static void AskToComeBack();
  FrameTask coClearTable(Kind kind);
  // These answer whether the table may go on.
  Task<bool> coPayOut(Ref<TableBonusGame> game);
  Task<bool> coSettleTents(Ref<TableBonusGame> game);
  void BackToTable();

  Ref<BlackjackSubView> table;
  /// The price of what is offered or played.
  std::int64_t bonusWager = 0;
  Ref<SceneObject> ownGameButton;
  /// None without an open offer.
  Ref<SceneObject> bonusButton;
  TaskHandle offering, asking, playing;
};

}  // namespace Velmora
