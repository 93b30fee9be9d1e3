/*
 * Builds a TrackingEvent from an id of one of three enums. Each enum has a table of rows with the
 * event's name, type, flags and fixed st parameters; the type of the id picks the table through
 * RowsOf, and EventOf finds the row and copies it into the event. The constructors only delegate
 * to EventOf, and Set writes the parameters, replacing a key that is already there. The tables are
 * constant, so what EventOf builds depends on the id alone. A new id needs a row here, or its
 * event gets no name from the tables.
 */
#include "game/analytics/TrackingEvent.h"

#include <fmt/format.h>
#include <span>

#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

using Type = TrackingEventTypes;
using enum ThirdParty;
// For rows that go to attribution besides the stream. A row that says nothing has RECORD_STREAM
// alone, so attribution must be asked for, with BOTH or with ATTRIBUTION by itself as the levelup
// rows do.
constexpr ThirdParty BOTH = RECORD_STREAM | ATTRIBUTION;

// One line of a table, the same for each id enum. Rows are filled in by position, so the order of
// the fields is part of the tables: moving or inserting one shifts the meaning of the values
// behind it. The optional fields come last, which lets a row stop early: {Hit, "hit", Type::Games}
// has RECORD_STREAM as its flags and no st2, st1 or st3.
template <class Id>
struct Row {
  Id id;
  // Not unique: "view" stands in many rows, which are told apart by st1, st2 or the id's own name.
  const char* name;
  // Also gives st1 its value when the row has none, except with Type::None.
  Type type;
  // Stands before flags, so a row that sets flags but no st2 puts {} here, which is a null pointer
  // and adds no parameter.
  const char* st2 = nullptr;
  ThirdParty flags = RECORD_STREAM;
  // Behind flags, so a row with either must spell out its flags, even the default RECORD_STREAM;
  // one with only st3 also puts {} for st1, as the spin rows do.
  const char *st1 = nullptr, *st3 = nullptr;
};

// The value passed is unused; its type alone picks the overload, and EventOf relies on that. The
// using enum stands inside the function because the id enums share names: BonusPayout is "paid"
// here and "bonus_payout" among the blackjack rows. Type stays spelled out for a like reason, as
// MarketingBlocker is both an id and a type.
std::span<const Row<TrackingCommon>> RowsOf(TrackingCommon) {
  using enum TrackingCommon;
  // Must be static: the returned span points into the array after the function has ended. Rows of
  // Type::None without st fields, such as DailyBonus, give an event with no st parameters. The
  // three of them named "view" under ATTRIBUTION are alike but for their ids, and so are
  // MenuWalletClick and WalletView, both "action" with st2 "Wallet_Menu".
  static constexpr Row<TrackingCommon> ROWS[] = {
      {Load_Start, "loading", Type::Navigation},
      {Load_Index, "load_index", Type::Navigation},
      {Load_Authenticate, "load_authenticate", Type::Navigation},
      {Load_WaitingOnFBSDK, "load_waiting_fbsdk", Type::Navigation},
      {Load_FBAutoLogin, "load_fbautologin", Type::Navigation},
      {Load_StartupInfo, "load_startupinfo", Type::Navigation},
      {Load_DeviceInfo, "load_deviceinfo", Type::Navigation},
      {Load_AssetManifest, "load_assetmanifest", Type::Navigation},
      {Load_StripState, "load_stripstate", Type::Navigation},
      {Load_PromoData, "load_promodata", Type::Navigation},
      {Load_PromoAssets, "load_promoassets", Type::Navigation},
      {Load_Complete, "loaded", Type::Navigation},
      {DownloadLinkPressed, "DownloadLink_Click", Type::None},
      {Sale, "Sale", Type::None, {}, BOTH},
      {PurchaseDialogView, "Purchase_view", Type::None, {}, BOTH},
      {FirstDeal, "First_Deal", Type::None, {}, BOTH},
      {FirstHourlyBonusCollect, "Ret_1hr", Type::None, {}, BOTH},
      {DailyBonus, "Daily_Bonus", Type::None, {}, BOTH},
      {BuyButtonClick, "Buy_Button", Type::None, {}, BOTH},
      {BundleClick, "Bundle_Click", Type::None, {}, BOTH},
      {TaviskXpromoView, "view", Type::None, {}, ATTRIBUTION},
      {ZestreelsXPromoView, "view", Type::None, {}, ATTRIBUTION},
      {SolvantaXPromoView, "view", Type::None, {}, ATTRIBUTION},
      {LevelUp5, "levelup5", Type::None, {}, ATTRIBUTION},
      {LevelUp8, "levelup8", Type::None, {}, ATTRIBUTION},
      {LevelUp12, "levelup12", Type::None, {}, ATTRIBUTION},
      {LevelUp18, "levelup18", Type::None, {}, ATTRIBUTION},
      {LevelUp25, "levelup25", Type::None, {}, ATTRIBUTION},
      {LevelUp40, "levelup40", Type::None, {}, ATTRIBUTION},
      {LevelUp50, "levelup50", Type::None, {}, ATTRIBUTION},
      {LevelUp75, "levelup75", Type::None, {}, ATTRIBUTION},
      {LevelUp100, "levelup100", Type::None, {}, ATTRIBUTION},
      {LevelUp125, "levelup125", Type::None, {}, ATTRIBUTION},
      {StoreView, "view", Type::Store},
      {StoreBundleClick, "chip_bundle_click", Type::Store},
      {MonetizationValidationAttempt, "fe_validation_attempt", Type::Store},
      {MonetizationTransaction_First, "fe_first_transact", Type::Store},
      {MonetizationTransaction, "fe_transact", Type::Store},
      {MonetizationError, "fe_transact_error", Type::Store},
      {MonetizationCancel, "fe_transact_cancel", Type::Store},
      {MonetizationCelebrationView, "celebration_view", Type::Store},
      {MonetizationCelebrationCollect, "celebration_collect", Type::Store},
      {IAPQueryInventoryStart, "iap_query_inventory_start", Type::Store},
      {IAPQueryInventoryComplete, "iap_query_inventory_complete", Type::Store},
      {IAPServiceInitialize, "initialize", Type::Store},
      {IAPServiceSuccess, "success", Type::Store},
      {IAPServiceFailure, "failure", Type::Error},
      {HomeView, "home_view", Type::Navigation},
      {MenuButton, "click", Type::Navigation},
      {BackButton, "back", Type::Navigation},
      {ApplicationFocus, "focus", Type::Navigation, "application_focus"},
      {NavBuyButtonClick, "click", Type::Navigation},
      {LowFundsView, "view", Type::Dialog, "Low_Funds"},
      {LowFundsAskFriends, "ask_friends", Type::Dialog, "Low_Funds"},
      {LowFundsGoToStore, "go_to_store", Type::Dialog, "Low_Funds"},
      {LowFundsBundleClick, "Bundle_Click", Type::Dialog, "Low_Funds", BOTH},
      {HighRollerView, "view", Type::Dialog, "High_Roller"},
      {HighRollerReduceBet, "reduce_bet", Type::Dialog, "High_Roller"},
      {HighRollerGoToStore, "go_to_store", Type::Dialog, "High_Roller"},
      {InsufficientLoyaltyView, "view", Type::Dialog, "Insufficient_Loyalty"},
      {InsufficientLoyaltyGoToStore, "go_to_store", Type::Dialog, "Insufficient_Loyalty"},
      {LadyLuckView, "view", Type::Dialog, "LadyLuck"},
      {RateUsYes, "Rate_Us_Yes", Type::Navigation},
      {RateUsNo, "Rate_Us_No", Type::Navigation},
      {RateUsLater, "Rate_Us_Later", Type::Navigation},
      {GamesLobbyView, "home_view", Type::Games},
      {GameCardClick, "game_card_click", Type::Games},
      {GameLoading, "loading", Type::Games},
      {GameLoaded, "loaded", Type::Games},
      {GameExit, "exit", Type::Games},
      {WheelBonusSpin, "bonus_game_spin", Type::Games},
      {PickBonusPick, "bonus_game_pick", Type::Games},
      {BonusPayout, "paid", Type::Games},
      {GameOpenedViaLocalNotification, "click", Type::Games},
      {ProgressivesWinEvent, "progressive_win_event", Type::Games},
      {ProgressiveHelp, "progressive_help", Type::Dialog},
      {LevelupView, "view", Type::Dialog, "Level_Up"},
      {LevelupLoyaltyAward, "loyalty_award", Type::Dialog, "Level_Up"},
      {LevelupChipsAward, "chips_award", Type::Dialog, "Level_Up"},
      {LevelBenefitsView, "view", Type::Dialog, "Level_Benefits"},
      {FirstSessionTutorial, "first_session", Type::Tutorial, "First_Session"},
      {TutorialStep, "tutorial_step", Type::Tutorial},
      {TutorialFirstSpin, "tutorial_first_spin", Type::Tutorial},
      {DailyBonusNoBonusWarningHeeded, "db_warning_followed", Type::Games, "DailyBonus"},
      {DailyBonusNoBonusWarningIgnored, "db_warning_ignored", Type::Games, "DailyBonus"},
      {DailyBonusCollect, "db_collect", Type::Games, "DailyBonus"},
      {DoubleXPBonusChipConversion, "collect", Type::Games, "DoubleXP"},
      {HourlyBonusCollect, "collect", Type::Games, "Hourly_Bonus"},
      {DailyBonusVideoOfferViewed, "db_offer_view", Type::RewardedVideoAd, "DailyBonus"},
      {DailyBonusVideoCloseEarly, "db_video_early_exit", Type::RewardedVideoAd, "DailyBonus", BOTH},
      {DailyBonusVideoOfferAccepted, "db_video_started", Type::RewardedVideoAd, "DailyBonus"},
      {DailyBonusVideoOfferCompleted, "db_upgrade", Type::RewardedVideoAd, "DailyBonus", BOTH},
      {DailyBonusVideoOfferDeclined, "db_offer_declined_explicitly", Type::RewardedVideoAd, "DailyBonus"},
      {RewardedVideoOfferViewed, "view", Type::RewardedVideoAd},
      {RewardedVideoAdCompleted, "collect", Type::RewardedVideoAd, {}, BOTH},
      {RewardedVideoAdStarted, "started", Type::RewardedVideoAd},
      {RewardedVideoAdClosedEarly, "early_exit", Type::RewardedVideoAd, {}, BOTH},
      {RewardedVideoAdClicked, "click", Type::RewardedVideoAd},
      {RewardedVideoAdDeclinedExplicitly, "declined_explicitly", Type::RewardedVideoAd},
      {InterstitialAdStarted, "started", Type::InterstitialAd, {}, BOTH},
      {InterstitialAdClicked, "click", Type::InterstitialAd},
      {PromoBannerView, "view", Type::Navigation},
      {PromoBannerClick, "click", Type::Navigation},
      {MarketingBlocker, "Marketing_Blocker", Type::MarketingBlocker},
      {CrossPromoMenuCardClick, "MenuCard_click", Type::Navigation},
      {GameLoyaltyAward, "loyalty_award", Type::Dialog, "Loyalty_Meter"},
      {RewardMenuView, "click", Type::Navigation, "Rewards_Menu"},
      {RewardsFilterSet, "click", Type::Navigation},
      {RewardClick, "click", Type::Rewards},
      {RewardsInfoView, "view", Type::Dialog, "Rewards_Info"},
      {RewardPurchase, "redeem", Type::Rewards},
      {CouponRedemptionView, "view", Type::Dialog, "Coupon"},
      {CouponRedemptionValidationAttempt, "validate", Type::Dialog, "Coupon"},
      {CouponRedemptionValidationSuccessChips, "chips_award", Type::Dialog, "Coupon"},
      {CouponRedemptionValidationSuccessLP, "loyalty_award", Type::Dialog, "Coupon"},
      {CouponRedemptionError, "view", Type::Error, "Coupon"},
      {LobbyView, "lobby_view", Type::Strip},
      {StripCardClick, "strip_card_click", Type::Strip, "StripNavigation"},
      {StripLoading, "strip_loading", Type::Strip},
      {StripLoaded, "strip_loaded", Type::Strip},
      {StripNodeClick, "strip_node_click", Type::Strip},
      {ChallengeView, "challenge_view", Type::Strip},
      {ChallengeClose, "challenge_dialog_close", Type::Strip},
      {ChallengeStart, "challenge_start", Type::Strip},
      {ChallengeSkip, "challenge_skip", Type::Strip},
      {ChallengeComplete, "challenge_complete", Type::Strip},
      {ChallengeLoyaltyAward, "challenge_loyalty_award", Type::Strip},
      {ChallengeChipAward, "challenge_chips_award", Type::Strip},
      {ChallengeRoundelClick, "roundel_click", Type::Strip},
      {StripUnlock, "strip_unlock", Type::Strip},
      {InitialChipBalance, "initial_chip_balance", Type::Navigation, "First_Session"},
      {InitialLoyaltyBalance, "initial_loyalty_balance", Type::Navigation, "First_Session"},
      {FacebookLoginView, "FB_connect_view", Type::FBConnect},
      {FacebookLoginClick, "FB_connect_click", Type::FBConnect},
      {FacebookLoginSuccess, "FB_connect_success", Type::FBConnect, {}, BOTH},
      {Facebook_LoginError, "FB_connect_failed_with_error", Type::FBConnect, {}, BOTH},
      {FacebookLogoutClick, "FB_connect_logout", Type::FBConnect, "Settings"},
      {PlayOnFBMenuCardClick, "PlayOnFB_MenuCard_Click", Type::Navigation},
      {AppleLoginView, "Apple_connect_view", Type::SignInWithApple},
      {AppleLoginClick, "Apple_connect_click", Type::SignInWithApple},
      {AppleLoginSuccess, "Apple_connect_success", Type::SignInWithApple, {}, BOTH},
      {Apple_LoginError, "Apple_connect_failed_with_error", Type::SignInWithApple, {}, BOTH},
      {AppleLogoutClick, "Apple_connect_logout", Type::SignInWithApple, "Settings"},
      {LocationServiceShown, "location_service_view", Type::Rewards},
      {LocationServiceAccept, "location_service_accept", Type::Rewards},
      {ErrorView, "view", Type::Dialog, "Error"},
      {ConnectionErrorBegin, "connection_error_begin", Type::Navigation},
      {ConnectionErrorEnd, "connection_error_end", Type::Navigation},
      {WaitingForNetwork, "view", Type::Error, "Waiting_For_Network"},
      {NetworkDelayView, "view", Type::Error, "Network_Delay"},
      {NetworkDelayWait, "wait", Type::Error, "Network_Delay"},
      {NetworkDelayRestart, "restart", Type::Error, "Network_Delay"},
      {StoreConnectError, "view", Type::Error, "Store_Error"},
      {SettingsMenuView, "view", Type::Dialog, "Settings"},
      {SoundSetting, "sound", Type::Dialog, "Settings"},
      {MusicSetting, "music", Type::Dialog, "Settings"},
      {FXSetting, "fx", Type::Dialog, "Settings"},
      {NotificationSetting, "notifications", Type::Dialog, "Settings"},
      {InviteBlockerShown, "Invite_FB_Friend_Blocker", Type::Dialog},
      {InviteButtonClick, "Invite_FB_Friend_Clicked", Type::Dialog},
      {InviteBlockerClose, "Invite_FB_Friend_Canceled", Type::Dialog},
      {InviteFBConnect, "FB_connect_click_for_invite", Type::Dialog, "FriendInvite"},
      {PanhandlingFriendsView, "Panhandle_FriendPicker_Viewed", Type::Dialog, "Panhandling"},
      {PanhandlingSend, "Panhandle_FriendPicker_Send", Type::Dialog, "Panhandling"},
      {PanhandlingInboxView, "Panhandle_Inbox_Viewed", Type::Dialog, "Panhandling"},
      {PanhandlingGiftAccept, "Panhandle_Gifts_Accepted", Type::Dialog, "Panhandling"},
      {PanhandlingHelpReply, "Panhandle_Help_Replied", Type::Dialog, "Panhandling"},
      {ItemCollects, "item_collect", Type::Games},
      {MilestoneAchieved, "milestone_achieved", Type::Games},
      {MilestoneAward, "milestone_award", Type::Games},
      {HelpDialogView, "view", Type::Dialog, "Help"},
      {MenuWalletClick, "action", Type::Navigation, "Wallet_Menu"},
      {WalletView, "action", Type::Navigation, "Wallet_Menu"},
      {WalletItemClick, "click", Type::Wallet},
      {BonusSpinDialogView, "offer_view", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
      {BonusSpinDialogClose, "offer_no", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
      {BonusSpinDialogClick, "offer_yes", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
      {BonusSpinDialogError, "offer_cancel", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
      {BonusSpinDialogSuccess, "offer_spin", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
      {BonusSpinDialogCollect, "offer_collect", Type::Dialog, "Bonus_Purchase_Wheel", RECORD_STREAM, "Store"},
  };
  // Rows are found by id and not by place, so their order is free. The compiler doesn't notice an
  // id without a row; that shows only when its event is built. Of two rows for one id the first
  // wins.
  return ROWS;
}

// The ids that AnalyticsConfig gives for game unlocks are looked up here: "FreeBet" becomes
// FreeBetUnlock there and "freebet_unlock" here. A game added to that list needs a row here as
// well.
std::span<const Row<TrackingBlackjack>> RowsOf(TrackingBlackjack) {
  using enum TrackingBlackjack;
  // No row sets flags, so all of them have RECORD_STREAM alone. CollectionMainMenu,
  // CollectionInGameMenu and CardBackMenuView are all "menu_view" of Type::Collections, so only
  // eventIdStr tells them apart until a parameter is added. CollectibleSetComplete is written as
  // "loyalty_award", like LevelupLoyaltyAward among the common rows, and differs from it by its
  // type and by having no st2.
  static constexpr Row<TrackingBlackjack> ROWS[] = {
      {Split, "split", Type::Games},
      {Hit, "hit", Type::Games},
      {Stand, "stand", Type::Games},
      {DoubleDown, "double_down", Type::Games},
      {Insurance, "insure", Type::Games},
      {NoInsurance, "no_insure", Type::Games},
      {InsurancePayout, "insure_payout", Type::Games},
      {Winnings, "win", Type::Games},
      {BonusVisit, "visit", Type::Games},
      {BonusPayout, "bonus_payout", Type::Games},
      {BonusDecline, "decline_bonus_game", Type::Games},
      {BoldPlayPayout, "boldplay_payout", Type::Games},
      {SingleDeckSideBet, "play_sidebet", Type::Games},
      {SingleDeckSideBetWin, "sidebet_payout", Type::Games},
      {ProgressiveJackpotBet, "play_jackpot", Type::Games},
      {ProgressiveJackpotWin, "jackpot_payout", Type::Games},
      {DealNewBet, "new_bet", Type::Games},
      {DealRebet, "rebet", Type::Games},
      {DealBet2X, "bet2x", Type::Games},
      {DealBetMax, "betmax", Type::Games},
      {DealAutoBet, "autobet", Type::Games},
      {LeftSeatUnlock, "HL_unlock", Type::Games},
      {RightSeatUnlock, "HR_unlock", Type::Games},
      {BoldPlayUnlock, "boldplay_unlock", Type::Games},
      {ProgressiveUnlock, "progress_unlock", Type::Games},
      {FreeBetUnlock, "freebet_unlock", Type::Games},
      {DrelmJackUnlock, "drelmjack_unlock", Type::Games},
      {RizazedUnlock, "rizazed_unlock", Type::Games},
      {BetMaxUnlock, "betmax_unlock", Type::Games},
      {CollectibleDealt, "collectible_dealt", Type::Collections},
      {CollectibleWon, "collectible_win", Type::Collections},
      {CollectibleSetComplete, "loyalty_award", Type::Collections},
      {CollectionMainMenu, "menu_view", Type::Collections},
      {CollectionInGameMenu, "menu_view", Type::Collections},
      {CollectionUnlocked, "collectible_unlock", Type::Collections},
      {CardBackMenuView, "menu_view", Type::Collections},
      {CardBackChange, "change", Type::Collections},
      {WelcomeView, "view", Type::Tutorial, "IntroBlocker"},
      {WelcomeClickThrough, "CTA1", Type::Tutorial, "IntroBlocker"},
      {WelcomeClose, "close", Type::Tutorial, "IntroBlocker"},
      {DealerVoiceSetting, "dealer_voice", Type::Dialog, "Settings"},
      {AskForInsuranceSetting, "ask_for_insurance", Type::Dialog, "Settings"},
      {PlaySpeed, "click", Type::Games, "Playspeed"},
  };
  return ROWS;
}

std::span<const Row<TrackingSlots>> RowsOf(TrackingSlots) {
  using enum TrackingSlots;
  // The six rows with st3 "Spin" write out {} for st2, RECORD_STREAM and {} for st1 just to reach
  // it. ReelWin and ReelWinProgressive share the name "reel_win" and the type; they differ by st3,
  // which only the second has.
  static constexpr Row<TrackingSlots> ROWS[] = {
      {SpinManual, "manual", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {SpinAutoSelect, "auto_select", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {SpinAuto, "auto", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {SpinManualProgreessive, "manual_prog", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {SpinAutoProgressive, "auto_prog", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {BetMax, "betmax_select", Type::Games},
      {FreeSpin, "freespin", Type::Games, {}, RECORD_STREAM, {}, "Spin"},
      {ReelWin, "reel_win", Type::Games},
      {ReelWinProgressive, "reel_win", Type::Games, {}, RECORD_STREAM, {}, "ProgressiveJackpot"},
  };
  return ROWS;
}

// Copies the row of an id into a new event. The kind is used only in the error message, where it
// says which table lacks the id. For LowFundsView the name becomes "view", the type Type::Dialog,
// the flags RECORD_STREAM and st2 "Low_Funds", and st1 is then taken from the type's name.
template <class Id>
TrackingEvent EventOf(Id id, std::string_view kind) {
  // Made by the default constructor; one that takes an id would lead back here without end.
  TrackingEvent event;
  // Set before the search, so that even an event without a row says which id it came from.
  event.eventIdStr = NameOf(id);
  const auto rows = RowsOf(id);
  const auto row = std::ranges::find(rows, id, &Row<Id>::id);
  if (row == rows.end()) {
    // Nothing is thrown: the event goes back with only eventIdStr set and the rest at its
    // defaults, so a missing row shows up in the log and not as a failure.
    KQLog::LogError(fmt::format("Unable to find {} with eventId={}", kind, NameOf(id)));
    return event;
  }
  event.eventName = row->name;
  event.eventType = row->type;
  event.thirdPartyFlags = row->flags;
  // The tests matter: Set takes a std::string, and making one from a null pointer is undefined. A
  // field that the row leaves out therefore adds no parameter, not an empty one.
  if (row->st1) event.Set("st1", row->st1);
  if (row->st2) event.Set("st2", row->st2);
  if (row->st3) event.Set("st3", row->st3);
  // Without an st1 of its own a row gets the type's name. The BonusSpinDialog rows have
  // Type::Dialog but keep their "Store"; LowFundsView gets the name of Type::Dialog; Sale has
  // Type::None and goes without. Coming last, this puts st1 behind st2 and st3 in the parameters.
  if (!row->st1 && row->type != Type::None) event.Set("st1", NameOf(row->type));
  return event;
}

}  // namespace

// The three constructors differ only in the id's type, which picks the table, and in the kind for
// the log. Each lets EventOf build a whole event and then takes it over by copy or move.
TrackingEvent::TrackingEvent(TrackingCommon id) : TrackingEvent(EventOf(id, "Anaylytics tracking event")) {}
TrackingEvent::TrackingEvent(TrackingBlackjack id) : TrackingEvent(EventOf(id, "BlackjackTrackingEvent")) {}
TrackingEvent::TrackingEvent(TrackingSlots id) : TrackingEvent(EventOf(id, "SlotsTrackingEvent")) {}

// Doesn't write a key twice. A known key gets the new value and keeps its place; a new one goes to
// the end. Setting "st2" on the event of LowFundsView thus replaces "Low_Funds", so what the table
// gave can be overridden afterwards.
void TrackingEvent::Set(std::string_view key, std::string value) {
  const auto known = std::ranges::find(parameters, key, &TrackingParameters::value_type::first);
  if (known != parameters.end()) {
    known->second = std::move(value);
  } else {
    // An empty value is stored like any other; Set has no way to remove a key.
    parameters.emplace_back(key, std::move(value));
  }
}

}  // namespace Velmora
