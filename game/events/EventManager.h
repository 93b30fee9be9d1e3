#pragma once
#include <any>
#include <memory>
#include <string>
#include <vector>

#include "engine/tasks/Callback.h"
#include "engine/value/Decimal.h"
#include "game/events/ViewTransitionType.h"
#include "game/framework/AutoDispatchableSignal.h"
#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"

namespace Velmora {

class Alert;
class DateTime;
class Dialog;
class RichText;
class SubViewController;

// Models of the server's answers travel as shared pointers, none where the answer had none. A handler that
// keeps one keeps all of it, and handlers that only pass it on don't need its header.
struct Balances;
struct Challenge;
struct DailyBonusProgress;
struct JackpotInfo;
struct LevelInfo;
struct LoyaltyAccumulator;
struct LoyaltyTimerModel;
struct PlayerCollectiblesResponse;
struct StartUpInfo;
struct Unlocks;
namespace Challenges {
struct State;
}
namespace SlotsModels {
struct JackpotSpin;
}

/// The challenges as the player last saw them on the strip are out of date: the strip asks the server again
/// before it next shows them.
struct StripStateNotice {
  bool isNeeded = false;
};

/// The one place where the features tell each other what has changed, without knowing each other:
///
///     EventManager::DialogClosed.Subscribe(*this, &Lobby::HandleDialogClosed);   // ends with the lobby
///     EventManager::OnDialogClosed(dialog);                                      // tells everybody
///
/// Handlers may leave out what is told. Whoever asks for a page change only asks: the page stack decides.
class EventManager : public Manager {
 public:
  static Ref<EventManager> GetInstance() { return Manager::GetInstance<EventManager>(); }

  // Start-up
  /// The server's start-up answer has been taken in: at the first start and after every reconnection.
  static inline const AutoDispatchableSignal<std::shared_ptr<const StartUpInfo>> AppStart, AppRefresh,
      AppReset;
  /// Everything that the first page needs is there.
  static inline const AutoDispatchableSignal<> AppInitComplete;

  /// A session begins under another account than the one before, and its news follow: whoever has kept
  /// something of that account forgets it.
  HUB_EVENT(AccountChange);

  // Application, configuration, network, log-in
  static inline const WorldEvent<> ApplicationQuit;
  /// Tells that the application is about to quit, and quits it.
  static void Quit();
  static constexpr auto OnApplicationQuit = &Quit;
  HUB_EVENT(ApplicationPaused, bool /*paused*/);
  HUB_EVENT(SoundEnable, bool /*on*/);
  HUB_EVENT(AssetBundleError, std::string /*bundle*/, std::string /*assetPath*/, std::string /*extraLog*/,
            bool /*shouldShowDialogue*/);
  HUB_EVENT(AssetBundleCacheClean);
  HUB_EVENT(HeartbeatSuccess);
  HUB_EVENT(ConfigurationUpdate);
  HUB_EVENT(ConfigurationReset);
  HUB_EVENT(TermsAndPrivacyAcceptedByPlayer, bool /*accepted*/);
  HUB_EVENT(LanguageChange);
  HUB_EVENT(FacebookLoginChange, bool /*loggedIn*/);
  HUB_EVENT(AppleLoginChange, bool /*loggedIn*/);

  // Balances, heads-up display, player progress
  HUB_EVENT(BalancesUpdate, std::shared_ptr<const Balances>);
  /// The chips of a roll-up claim have reached the display.
  HUB_EVENT(ClaimChips, int /*claimId*/, bool /*playSound*/);
  HUB_EVENT(ClaimLoyalty, int /*claimId*/);
  HUB_EVENT(ClaimXp, int /*claimId*/);
  /// The display shows the balance: it rolls there or jumps.
  HUB_EVENT(UpdateChipDisplay, bool /*rollup*/, bool /*playSound*/);
  HUB_EVENT(UpdateLoyaltyDisplay);
  HUB_EVENT(UpdateXPDisplay);
  HUB_EVENT(SpendChips, int /*amount*/);
  HUB_EVENT(DooberFlyComplete);
  HUB_EVENT(LevelUpStart, int /*newLevel*/, Decimal /*chipAmount*/, Decimal /*loyaltyAmount*/,
            bool /*causedByCollectibles*/);
  /// The player's new level with all that belongs to it; told before the balances that came with it.
  HUB_EVENT(LevelInfoUpdate, std::shared_ptr<const LevelInfo>);
  HUB_EVENT(UpdatedUserLevel, int /*newLevel*/);
  HUB_EVENT(LevelIconEffectForLevelUp, int /*newLevel*/);
  HUB_EVENT(DoubleXPBuffShown);
  HUB_EVENT(DoubleXPBuffHide);
  HUB_EVENT(DoubleXPBuffUntil, DateTime);
  /// What was left of the double experience became chips.
  HUB_EVENT(DoubleXPBonusChipsAwarded, int /*chipAward*/);
  HUB_EVENT(LoyaltyAccumulator, std::shared_ptr<const ::Velmora::LoyaltyAccumulator>,
            bool /*isLoyaltyAvailable*/);
  HUB_EVENT(LoyaltyTimerUpdate, DateTime /*nextLoyaltyTimerCollect, UTC*/, bool /*isLoyaltyTimerAvailable*/);
  HUB_EVENT(LoyaltyTimerClaim, std::shared_ptr<const LoyaltyTimerModel>);
  HUB_EVENT(LoyaltyAllotmentUsedUp);
  /// All that the player may use by now.
  HUB_EVENT(UnlocksUpdate, std::shared_ptr<const Unlocks>);
  /// An answer names newly unlocked games; `UnlockedGame` follows when the player didn't have them yet.
  HUB_EVENT(UnlockedGames, std::vector<std::string>);
  HUB_EVENT(UnlockedGame);
  HUB_EVENT(StripUnlocked);
  HUB_EVENT(HourlyBonusComplete);
  HUB_EVENT(DailyBonusComplete);
  HUB_EVENT(DailyBonusProgressUpdate, std::shared_ptr<const DailyBonusProgress>);
  /// A machine has been spun.
  HUB_EVENT(WagerStart);
  /// Of whatever game: the player has seen how his round has ended.
  HUB_EVENT(WagerComplete);

  // Collections and jackpots
  /// Told by every answer, also by those that bring no news of collections.
  HUB_EVENT(CollectibleStatsUpdate, std::shared_ptr<const PlayerCollectiblesResponse>);
  HUB_EVENT(JackpotsUpdate, std::shared_ptr<const JackpotInfo>, bool /*shouldClearWinEvents*/);
  /// A machine with a jackpot has been spun.
  HUB_EVENT(JackpotSpin, std::shared_ptr<const SlotsModels::JackpotSpin>);

  // Store and promotions
  HUB_EVENT(RefreshServerProducts);
  HUB_EVENT(IapProductRecieved);
  HUB_EVENT(PendingPurchaseValidated, int /*bundleType*/, Decimal /*dollars*/, Decimal /*loyaltyPurchased*/);
  HUB_EVENT(PurchaseHistoryUpdate, Decimal /*newLifeTimeSpend*/, DateTime /*lastPurchase*/);
  /// Whoever knows the value writes it into the text.
  static inline const WorldEvent<Ref<RichText>> SetIAPValuePercentage, SetJackpotValue;
  static constexpr Raiser OnIAPValuePercentage{SetIAPValuePercentage}, OnJackpotValue{SetJackpotValue};
  static inline const WorldEvent<> SetJackpotValueUpdated;
  static constexpr Raiser OnJackpotValueUpdated{SetJackpotValueUpdated};
  /// The player is back from an ad, however long it has kept him.
  HUB_EVENT(AdEnded);
  HUB_EVENT(TimedPromotionRefresh);
  HUB_EVENT(BottomBannerRefresh);
  HUB_EVENT(PopsicleOpened);
  HUB_EVENT(CardSlideInComplete);

  // Pages
  /// The state is what the page expects, often none.
  HUB_EVENT(TransitionToGame, std::string /*gameName*/, std::any /*gameState*/, ViewTransitionType,
            bool /*shouldPopCurrentView*/);
  HUB_EVENT(TransitionToBonusGame, std::string /*bonusGameName*/, std::any /*bonusGameState*/,
            ViewTransitionType);
  HUB_EVENT(TransitionToMenu, std::string /*menuViewName*/, bool /*shouldClearViewStack*/);
  HUB_EVENT(TransitionToHome);
  HUB_EVENT(TransitionToStrip);
  HUB_EVENT(TransitionToPrevious);
  HUB_EVENT(GameEntered, std::string /*gameName*/);
  HUB_EVENT(GameExit, std::string /*gameName*/);
  HUB_EVENT(GameTransitionComplete);
  HUB_EVENT(StripTransitionComplete);
  HUB_EVENT(SubViewLoad);
  HUB_EVENT(SubViewLoaded, Ref<SubViewController>);
  /// Menus, tables and machines refuse input until `UnlockView`. Who listens counts, if anybody does.
  HUB_EVENT(LockView);
  HUB_EVENT(UnlockView);
  HUB_EVENT(TutorialComplete);

  // Dialogs and alerts
  HUB_EVENT(DialogOpened, Ref<Dialog>);
  /// It has been destroyed: good for comparing only.
  HUB_EVENT(DialogClosed, Ref<Dialog>);
  HUB_EVENT(AlertOpened, Ref<Alert>);
  HUB_EVENT(AlertClosed, Ref<Alert>);
  HUB_EVENT(ShowWaitingAlert, bool /*isBlocking*/, std::string /*message*/,
            Callback<Ref<Dialog>> /*readyCallback*/);
  HUB_EVENT(HideWaitingAlert, Callback<> /*dismissedCallback*/);

  // Strip and challenges
  static inline const WorldEvent<std::shared_ptr<Challenge>, std::shared_ptr<Challenge>> ChallengeCompleted;
  /// The strip state is marked as needed before anybody hears of it.
  static void OnChallengeCompleted(const std::shared_ptr<Challenge>& completed,
                                   const std::shared_ptr<Challenge>& next);
  static inline const WorldEvent<std::shared_ptr<Challenge>> ChallengeProgress;
  /// No progress is nothing to tell.
  static void OnChallengeProgress(const std::shared_ptr<Challenge>& progress);
  HUB_EVENT(ChallengeSkipped);
  HUB_EVENT(ChangeActiveChallenge, int /*newChallengeId*/);
  HUB_EVENT(ChangeActiveChallengeMultiChoice, int /*newChallengeId*/, std::string /*actionName*/);
  HUB_EVENT(NewChallengeSeen, std::shared_ptr<Challenge>);
  HUB_EVENT(NewStripStateSeen, std::shared_ptr<Challenges::State>);
  HUB_EVENT(AnimateChallengeNodesIn, int /*zoneIndex*/, bool /*releaseSuppression*/);
  HUB_EVENT(PrepareNodesForZoneUnlock, int /*zoneToBeUnlocked*/);
  HUB_EVENT(StripNodePopInComplete);
  HUB_EVENT(ShowFirstChallenge, std::string /*gameToReturnToName*/);
  HUB_EVENT(ShowActiveChallengeDialog);
  HUB_EVENT(StripBranchComplete);
  HUB_EVENT(ZoneUnlocked);
};

}  // namespace Velmora
