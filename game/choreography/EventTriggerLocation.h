#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// The moments of play on which popups, ads and presentations can be hung. They travel by name, as the remote
/// configuration writes them. The packer knows no other moments: a new room brings the names that are put
/// together of it and its games.
NAMED_ENUM(
    EventTriggerLocation, LoyaltyAllotmentUsedUp, StoreClosing, LowFundsDialog, RewardsEducationDialogClosed,
    LevelUpDialog, DailyBonusDoubleUp, RewardedVideoButton, PostHand, PostSpin, SubViewLoad, LeavingSubView,
    SlotsViewLoad, BlackjackViewLoad, LeavingSlotsView, LeavingBlackjackView, RewardsViewEnter,
    LeavingRewardsView, WalletViewEnter, LeavingWalletView, RewardsView_Categories, RewardsView_Featured,
    RewardsView_Price, RewardsView_Partners, CrossPromoLoad, LeavingCrossPromo, StripLoad, LeavingStrip,
    SlotsWinHuge, SlotsWinEpic, HourlyBonusPress, DailyBonusEntry, LeavingDailyBonus, HomeMenuEntry,
    LeavingHomeMenu, BlackjackMenuEntry, LeavingBlackjackMenu, SlotsMenuEntry, LeavingSlotsMenu,
    RoomMenuEntry, LeavingRoomMenu, SingleDeckMenuEntry, ProgressiveMenuEntry, FreeBetMenuEntry,
    DrelmJackMenuEntry, LeavingSingleDeckMenu, LeavingProgressiveMenu, LeavingFreeBetMenu,
    LeavingDrelmJackMenu, rurezozuLoad, rizazedLoad, Leaving_rurezozu, Leaving_rizazed, corvel_SingleDeckLoad,
    Leaving_corvel_SingleDeck, Leaving_corvel_FreeBet, Leaving_corvel_Progressive, corvel_SingleDeckPostHand,
    corvel_ProgressiveLoad, corvel_ProgressivePostHand, corvel_FreeBetLoad, corvel_FreeBetPostHand,
    tarnhold_SingleDeckLoad, tarnhold_SingleDeckPostHand, tarnhold_ProgressiveLoad,
    tarnhold_ProgressivePostHand, tarnhold_FreeBetLoad, tarnhold_FreeBetPostHand, Leaving_tarnhold_SingleDeck,
    Leaving_tarnhold_FreeBet, Leaving_tarnhold_Progressive, dunecrest_SingleDeckLoad,
    dunecrest_SingleDeckPostHand, dunecrest_ProgressiveLoad, dunecrest_ProgressivePostHand,
    dunecrest_FreeBetLoad, dunecrest_FreeBetPostHand, Leaving_dunecrest_SingleDeck, Leaving_dunecrest_FreeBet,
    Leaving_dunecrest_Progressive, portenna_SingleDeckLoad, portenna_SingleDeckPostHand,
    portenna_ProgressiveLoad, portenna_ProgressivePostHand, portenna_FreeBetLoad, portenna_FreeBetPostHand,
    Leaving_portenna_SingleDeck, Leaving_portenna_FreeBet, Leaving_portenna_Progressive, liora_SingleDeckLoad,
    liora_SingleDeckPostHand, liora_ProgressiveLoad, liora_ProgressivePostHand, liora_FreeBetLoad,
    liora_FreeBetPostHand, Leaving_liora_SingleDeck, Leaving_liora_FreeBet, Leaving_liora_Progressive,
    carnivelle_SingleDeckLoad, carnivelle_SingleDeckPostHand, carnivelle_ProgressiveLoad,
    carnivelle_ProgressivePostHand, carnivelle_FreeBetLoad, carnivelle_FreeBetPostHand,
    Leaving_carnivelle_SingleDeck, Leaving_carnivelle_FreeBet, Leaving_carnivelle_Progressive,
    ombrea_SingleDeckLoad, ombrea_SingleDeckPostHand, ombrea_ProgressiveLoad, ombrea_ProgressivePostHand,
    ombrea_FreeBetLoad, ombrea_FreeBetPostHand, Leaving_ombrea_SingleDeck, Leaving_ombrea_FreeBet,
    Leaving_ombrea_Progressive, alderwick_DrelmJackLoad, alderwick_DrelmJackPostHand, brennholt_DrelmJackLoad,
    brennholt_DrelmJackPostHand, cassowen_DrelmJackLoad, cassowen_DrelmJackPostHand, dunmarrow_DrelmJackLoad,
    dunmarrow_DrelmJackPostHand, elsenreach_DrelmJackLoad, elsenreach_DrelmJackPostHand,
    fairhollow_DrelmJackLoad, fairhollow_DrelmJackPostHand, glenvardt_DrelmJackLoad,
    glenvardt_DrelmJackPostHand, Leaving_alderwick_DrelmJack, Leaving_brennholt_DrelmJack,
    Leaving_cassowen_DrelmJack, Leaving_dunmarrow_DrelmJack, Leaving_elsenreach_DrelmJack,
    Leaving_fairhollow_DrelmJack, Leaving_glenvardt_DrelmJack, MenuNewPageSlideIn, HomeMenuNewPageSlideIn,
    CrossPromoMenuNewPageSlideIn, GamesMenuNewPageSlideIn, RoomMenuNewPageSlideIn,
    SingleDeckMenuNewPageSlideIn, ProgressiveMenuNewPageSlideIn, FreebetMenuNewPageSlideIn,
    DrelmJackMenuNewPageSlideIn, SlotsMenuNewPageSlideIn, WalletMenuNewPageSlideIn, RewardsMenuNewPageSlideIn,
    DAILY_BONUS_UPGRADE, NoLocation);

}  // namespace Velmora
