/*
 * Lists what can be reported to the analysts as three enumerations: general events, blackjack and
 * slots. TrackingEvent has one constructor for each of them, so an id can be passed straight to
 * LogEvent and its enumeration decides which constructor runs. Only the first value of a list is
 * written out and the rest count up from it, so Load_Index is 302 and Load_Complete 312. A name
 * put in the middle therefore shifts the numbers of those behind it, while one added at the end
 * shifts none. The names matter too: HearTheNetwork looks up a load event's text among those of
 * TrackingCommon.
 */
#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

// All that the game tells the analysts of. TrackingEvent.cpp has what is written for each.

NAMED_ENUM(TrackingCommon, Load_Start = 301, Load_Index, Load_Authenticate, Load_WaitingOnFBSDK,
           Load_FBAutoLogin, Load_StartupInfo, Load_DeviceInfo, Load_AssetManifest, Load_StripState,
           Load_PromoData, Load_PromoAssets, Load_Complete, DownloadLinkPressed, Sale, PurchaseDialogView,
           FirstDeal, FirstHourlyBonusCollect, DailyBonus, BuyButtonClick, BundleClick, TaviskXpromoView,
           ZestreelsXPromoView, SolvantaXPromoView, LevelUp5, LevelUp8, LevelUp12, LevelUp18, LevelUp25,
           LevelUp40, LevelUp50, LevelUp75, LevelUp100, LevelUp125, StoreView, StoreBundleClick,
           MonetizationValidationAttempt, MonetizationTransaction_First, MonetizationTransaction,
           MonetizationError, MonetizationCancel, MonetizationCelebrationView, MonetizationCelebrationCollect,
           IAPQueryInventoryStart, IAPQueryInventoryComplete, IAPServiceInitialize, IAPServiceSuccess,
           IAPServiceFailure, HomeView, GamesView, MenuButton, BackButton, ApplicationFocus,
           NavBuyButtonClick, LowFundsView, LowFundsAskFriends, LowFundsGoToStore, LowFundsBundleClick,
           HighRollerView, HighRollerReduceBet, HighRollerGoToStore, InsufficientLoyaltyView,
           InsufficientLoyaltyGoToStore, LadyLuckView, LastPurchase, LastView, LastDealAmount, RateUsYes,
           RateUsNo, RateUsLater, GamesLobbyView, GameCardClick, GameLoading, GameLoaded, OLGameLoaded,
           GameExit, WheelBonusSpin, PickBonusPick, BonusPayout, GameOpenedViaLocalNotification,
           ProgressivesWinEvent, ProgressiveHelp, OLLevelup, LevelupView, LevelupLoyaltyAward,
           LevelupChipsAward, LevelBenefitsView, FirstSessionTutorial, TutorialStep, TutorialFirstSpin,
           DailyBonusNoBonusWarningHeeded, DailyBonusNoBonusWarningIgnored, DailyBonusCollect,
           DoubleXPBonusChipConversion, HourlyBonusCollect, DailyBonusVideoOfferViewed,
           DailyBonusVideoCloseEarly, DailyBonusVideoOfferAccepted, DailyBonusVideoOfferCompleted,
           DailyBonusVideoOfferDeclined, RewardedVideoOfferViewed, RewardedVideoAdCompleted,
           RewardedVideoAdStarted, RewardedVideoAdClosedEarly, RewardedVideoAdClicked,
           RewardedVideoAdDeclinedExplicitly, InterstitialAdStarted, InterstitialAdClicked, PromoBannerView,
           PromoBannerClick, MarketingBlocker, CrossPromoMenuCardClick, GameLoyaltyAward, RewardMenuView,
           RewardsFilterSet, RewardClick, RewardsInfoView, RewardPurchase, OLRewardMenuView, OLRewardDetails,
           OLRewardPurchase, CouponRedemptionView, CouponRedemptionValidationAttempt,
           CouponRedemptionValidationSuccessChips, CouponRedemptionValidationSuccessLP, CouponRedemptionError,
           LobbyView, StripCardClick, StripLoading, StripLoaded, StripNodeClick, ChallengeView,
           ChallengeClose, ChallengeStart, ChallengeSkip, ChallengeComplete, OLChallengeComplete,
           ChallengeLoyaltyAward, ChallengeChipAward, ChallengeRoundelClick, StripUnlock, InitialChipBalance,
           InitialLoyaltyBalance, FacebookLoginView, FacebookLoginClick, FacebookLoginSuccess,
           Facebook_LoginError, FacebookLogoutClick, PlayOnFBMenuCardClick, OLFBConnected, AppleLoginView,
           AppleLoginClick, AppleLoginSuccess, Apple_LoginError, AppleLogoutClick, LocationServiceShown,
           LocationServiceAccept, ErrorView, ConnectionErrorBegin, ConnectionErrorEnd, WaitingForNetwork,
           NetworkDelayView, NetworkDelayWait, NetworkDelayRestart, StoreConnectError, SettingsMenuView,
           SoundSetting, MusicSetting, FXSetting, NotificationSetting, InviteBlockerShown, InviteButtonClick,
           InviteBlockerClose, InviteFBConnect, PanhandlingFriendsView, PanhandlingSend, PanhandlingInboxView,
           PanhandlingGiftAccept, PanhandlingHelpReply, ItemCollects, MilestoneAchieved, MilestoneAward,
           HelpDialogView, MenuWalletClick, WalletView, WalletItemClick, BonusSpinDialogView,
           BonusSpinDialogClose, BonusSpinDialogClick, BonusSpinDialogError, BonusSpinDialogSuccess,
           BonusSpinDialogCollect);

// The numbers run on from 1001, so Hit is 1002, Stand 1003 and BonusPayout 1010. That is clear of
// TrackingCommon, which begins at 301 and has far fewer than 700 names. TrackingCommon has a
// BonusPayout of its own: the enumeration written in front tells the two apart, and with it the
// constructor of TrackingEvent that is called. The bare name, passed on without its enumeration,
// would lose that difference.
NAMED_ENUM(TrackingBlackjack, Split = 1001, Hit, Stand, DoubleDown, Insurance, NoInsurance, InsurancePayout,
           Winnings, BonusVisit, BonusPayout, BonusDecline, BoldPlayPayout, SingleDeckSideBet,
           SingleDeckSideBetWin, ProgressiveJackpotBet, ProgressiveJackpotWin, DealNewBet, DealRebet,
           DealBet2X, DealBetMax, DealAutoBet, LeftSeatUnlock, RightSeatUnlock, BoldPlayUnlock, AutoBetUnlock,
           ProgressiveUnlock, FreeBetUnlock, DrelmJackUnlock, RizazedUnlock, BetMaxUnlock, CollectibleDealt,
           CollectibleWon, CollectibleSetComplete, CollectionMainMenu, CollectionInGameMenu,
           CollectionUnlocked, CardBackMenuView, CardBackChange, WelcomeView, WelcomeClickThrough,
           WelcomeClose, DealerVoiceSetting, AskForInsuranceSetting, PlaySpeed);

// Nine names, numbered 1 to 9. Zero is left out, so a zero-initialized TrackingSlots matches none
// of them; the same holds for the other two lists, whose smallest values are 301 and 1001. The
// numbers from 10 to 300 are free, which leaves room for 291 more names at the end before they
// would meet the first of TrackingCommon.
NAMED_ENUM(TrackingSlots, SpinManual = 1, SpinAutoSelect, SpinAuto, SpinManualProgreessive,
           SpinAutoProgressive, BetMax, FreeSpin, ReelWin, ReelWinProgressive);

}  // namespace Velmora
