#pragma once
#include "engine/tasks/Answer.h"
#include "game/table/BJSubviewConfig.h"

namespace Velmora {

class BJBonusController;
class BJCameraController;
class BJCardAnimationController;
class BJChipsController;
class BJCollectibleController;
class BJDialogController;
class BJHandController;
class BJThemeController;
class BJUIController;
class BlackjackPlayer;
class BlackjackPlayingCard;
struct RoomVisit;
enum class TrackingBlackjack : int;

/// The page of a blackjack table; each kind of table (`variants/`) derives its own.
///
/// Everything on the table holds this page as `table`, and finds the rest through it. The page alone tells
/// the story of a swing (BlackjackSubViewSwing.cpp): it asks the player, then the server, then its
/// controllers to show the answer, and waits for each. They never start the next step.
class BlackjackSubView : public BJSubviewConfig {
 public:
  static void Describe(ClassTable& table);

  // What is on the table. The controllers are components beside the page.
  Ref<BJBonusController> bonusController;
  Ref<BJCameraController> cameraController;
  Ref<BJCardAnimationController> cardAnimationController;
  Ref<BJChipsController> chipsController;
  Ref<BJCollectibleController> collectibleController;
  Ref<BJDialogController> dialogController;
  Ref<BJHandController> handController;
  Ref<BJThemeController> themeController;
  Ref<BJUIController> uiController;
  /// The main play field: table, seats and dealer with all that lies there. And parts of it.
  Ref<SceneObject> mpf, shoe, discardPile, handMarker;

  // Coming and going: BlackjackSubView.cpp
  void Awake() override;
  std::string GetSubviewName() const override;
  std::int64_t ChipsAtStake() const override;
  std::vector<std::string> GetBundleDependencies() const override;
  std::vector<std::string> GetAccessories() const override;
  FrameTask PrepareView() override;
  void OnViewWillAppear() override;
  FrameTask PlayOpeningAnimation() override;
  /// They are away while he bets.
  FrameTask ShowSubViewHUDItems() override;
  void OnViewDidAppear() override;
  FrameTask PlayClosingAnimation() override;
  void OnViewWillDisappear() override;
  void DestroyView() override;

  // For those on the table
  /// Those of the room as it is now.
  void TakeBetLimits();
  /// The room's music.
  void PlayTheme() const;
  /// Adds the chips to the `stake`; if the player hasn't got them, he is offered more.
  bool HasSufficientCredits(Decimal amount);
  /// The last card of one of the active seat's hands, by the server's answer.
  std::optional<Blackjack::Card> GetJustHitCard(int handIndex) const;
  /// Tells the analysts what has happened at one of a seat's hands, with its cards and the dealer's.
  void LogForSeat(TrackingBlackjack event, int seatIndex, bool split, std::optional<Decimal> value) const;

  // What the player presses: BlackjackSubViewButtons.cpp. A press that comes out of turn does nothing.
  /// What lies on the felt; after a swing, its bets again.
  void Deal();
  void Bet2x();
  void Hit();
  void Stand();
  void Split();
  void DoubleDown();
  void InsureDone();
  /// In bet mode: takes all chips back.
  void Clear();
  /// After a swing: back to bet mode.
  void ClearBets();
  void Speed();
  void Help();
  /// Holding the rebet button starts auto-bet.
  void Update() override;

  FrameTask coSwitchToBetMode(bool shouldPlaySound);

  // What the other tables do their own way
  virtual Ref<BlackjackPlayingCard> CreateCard(int number);
  /// Where a bold move throws sparks; nowhere, unless a table wants them.
  virtual Ref<SceneObject> GetActionHandMarker() const { return {}; }
  /// The rules of the game.
  virtual void LaunchRulesDialog() = 0;
  virtual void PlayCollectibleSound();
  virtual void PlayPlayerSweepSound();
  virtual void PlayDealerSweepSound();
  virtual void PlayDealerBustSound();
  virtual FrameTask coPlayerBJSound();

 protected:
  /// Fetched in the background.
  virtual std::vector<std::string> GetHelpBundles() const;
  /// Answers whether there is a table to play at.
  virtual Task<bool> coLoadTable();
  virtual void ConfigureTable();
  virtual void ProcessPlayers();
  /// What it costs the active seat to split or to double.
  virtual std::int64_t PriceOf(GameActions move) const;
  /// What the analysts are told of a double that has cost so much.
  virtual std::int64_t ValueOfDouble(std::int64_t price) const { return 2 * price; }
  /// Those of the last swing, before the next.
  virtual FrameTask coGatherCards();
  virtual FrameTask coDealOutCards();
  /// Face down; under a ten he looks at it.
  FrameTask coDealHoleCard();
  void ProcessState() override;

 private:
  // BlackjackSubView.cpp
  FrameTask coCatchUpOnNews();
  Task<bool> coSetUp();
  Task<bool> coLoadMPF();
  void SetPlaySpeed(PlaySpeed speed);
  /// "corvel_SingleDeck"
  static std::string RoomAndGame();

  // BlackjackSubViewButtons.cpp
  struct Choice {
    GameActions move;
    std::int64_t price;
  };
  void Rebet();
  void BeginSwing();
  void Choose(GameActions move);
  void SwitchToPlayMode();

  // BlackjackSubViewSwing.cpp. Those that ask the server answer whether the swing can go on.
  FrameTask coPlaySwing(bool isRebet);
  FrameTask coPlayOn();
  Task<bool> coDeal(bool isRebet);
  FrameTask coTakeDealAction();
  FrameTask coShowBlackjacks();
  Task<bool> coInsure();
  FrameTask coSwitchIntoInsureMode();
  FrameTask coSwitchOutOfInsureMode();
  Task<bool> coPlaySeat(Ref<BlackjackPlayer> seat);
  FrameTask coShowMove(Ref<BlackjackPlayer> seat, Choice choice);
  FrameTask coDealerDrawing();
  Task<bool> coHandleEndGameValue();
  FrameTask coEndSwing();
  void NoteDeal() const;

  // BlackjackSubViewRecovery.cpp
  FrameTask coTakeGetStateAction();
  FrameTask coStartFirstGameTutorial();
  FrameTask coTakeRecoveryAction();
  FrameTask coRecoverDealerCards();

  std::shared_ptr<const RoomVisit> visit;
  /// Everything is there that play needs.
  bool isSetUp = false;
  /// They are there while the swing waits for the player.
  std::optional<Answer<std::optional<Choice>>::Giver> moveWanted;
  std::optional<Answer<>::Giver> insuranceWanted;
  float rebetHeldSeconds = 0;
};

}  // namespace Velmora
