/*
 * Gathers compile-time values that the rest of the game reads by name, together with a few helpers
 * that build and split game names. It holds no state and needs no instance. BlackJackConfig
 * derives from it, so both sets of constants are reached through that type and share one numbering
 * of layers. Some values depend on others: masks are computed from the layer indexes, while the
 * depth offsets are written out by hand and have to be changed along with the depths they belong
 * to.
 */
#pragma once
#include <string>
#include <string_view>

#include "engine/value/NamedEnum.h"

namespace Velmora {

/// What is built into the game and has nothing to do with blackjack: layers and depths of the screen, times,
/// formats of texts, keys of the local storage, names of games and pages.
struct CommonConfig {
  // ---- Layers: each camera draws a set of them

  static constexpr int LAYER_INDEX_DEFAULT = 0;
  static constexpr int LAYER_INDEX_TRANSPARENT = 1;
  static constexpr int LAYER_INDEX_MAIN = 8;
  static constexpr int LAYER_INDEX_SUBVIEW = 9;
  static constexpr int LAYER_INDEX_MENU = 10;
  static constexpr int LAYER_INDEX_MENU_TABLES = 11;
  static constexpr int LAYER_INDEX_SLIDER = 12;
  static constexpr int LAYER_INDEX_DIALOG = 13;
  static constexpr int LAYER_INDEX_DIALOG_MASK = 14;
  static constexpr int LAYER_INDEX_EFFECTS = 15;
  static constexpr int LAYER_INDEX_TOPUI = 16;
  static constexpr int LAYER_INDEX_REELS_BG = 17;
  // BlackJackConfig continues this numbering with 20 to 26, so a layer added here must not take
  // one of those numbers.
  static constexpr int LAYER_INDEX_STRIP = 18;

  // A mask has just the bit set that its index counts to: index 8 gives 256, index 18 gives
  // 262144. Masks can therefore be joined with | into one set. An index has to stay at 30 or below
  // for its mask to remain a positive int.
  static constexpr int LAYER_MASK_MAIN = 1 << LAYER_INDEX_MAIN;
  static constexpr int LAYER_MASK_SUBVIEW = 1 << LAYER_INDEX_SUBVIEW;
  static constexpr int LAYER_MASK_MENU = 1 << LAYER_INDEX_MENU;
  static constexpr int LAYER_MASK_MENU_TABLES = 1 << LAYER_INDEX_MENU_TABLES;
  static constexpr int LAYER_MASK_SLIDER = 1 << LAYER_INDEX_SLIDER;
  static constexpr int LAYER_MASK_DIALOG = 1 << LAYER_INDEX_DIALOG;
  static constexpr int LAYER_MASK_DIALOG_MASK = 1 << LAYER_INDEX_DIALOG_MASK;
  static constexpr int LAYER_MASK_STRIP = 1 << LAYER_INDEX_STRIP;

  // ---- Depths along the cameras' axis, the nearest first

  static constexpr float ZPOS_CAMERA = -400;
  // Only 25 in front of the camera and nearer than everything else listed here, so that a fade can
  // cover the whole picture.
  static constexpr float ZPOS_CAMERA_FADE = -375;
  // Nearer than both the alerts at -100 and the dialogs at 0.
  static constexpr float ZPOS_DIALOG_MASK = -125;
  static constexpr float ZPOS_ALERT = -100;
  // Shares its depth with ZPOS_ALERT, in front of dialogs. The non-blocking kind lies at 25,
  // behind them.
  static constexpr float ZPOS_WAITING_ALERT_BLOCKING = -100;
  static constexpr float ZPOS_MAIN_HUD_ITEM = -10;
  static constexpr float ZPOS_MAIN_HEADER_BAR = -1;
  static constexpr float ZPOS_DIALOG = 0;
  // Dialog, strip and physics share depth 0, so depth alone doesn't settle which of them is in
  // front.
  static constexpr float ZPOS_STRIP = 0;
  static constexpr float ZPOS_PHYSICS = 0;
  static constexpr float ZPOS_DOTS = 1;
  static constexpr float ZPOS_WAITING_ALERT_NON_BLOCKING = 25;
  static constexpr float ZPOS_TRANSITION = 75;
  static constexpr float ZPOS_POPSICLE = 100;
  static constexpr float ZPOS_BONUS_CELEBRATION_SHROUD = 225;
  static constexpr float ZPOS_GAME_SIDEBAR_ITEM = 250;
  static constexpr float ZPOS_SPIN_BUTTON = 250;
  static constexpr float ZPOS_VIDEOAD_BONUS = 260;
  static constexpr float ZPOS_FREESPIN_SHROUD = 275;
  static constexpr float ZPOS_MAIN_MENU = 285;
  static constexpr float ZPOS_PROMO_BANNER = 300;
  static constexpr float ZPOS_HOURLY_BONUS = 300;
  static constexpr float ZPOS_CELEBRATION_ITEM = 325;
  static constexpr float ZPOS_MAINVIEW = 400;
  static constexpr float ZPOS_SUBVIEW = 400;
  static constexpr float ZPOS_PAYLINE = 430;
  static constexpr float ZPOS_BACKGROUND = 500;
  static constexpr float ZPOS_DEPTH_OF_FIELD = 900;

  // The same, as seen from what the thing hangs on.
  static constexpr float ZPOS_OFFSET_MAIN_HUD_ITEM = -410;
  // The offset is the thing's own depth minus that of its parent. For most of these the parent is
  // a view at 400: the header bar at -1 gives -1 - 400 = -401, and the payline at 430 gives 30,
  // positive because it lies behind the view. Whoever moves ZPOS_MAINVIEW or ZPOS_SUBVIEW has to
  // recompute them.
  static constexpr float ZPOS_OFFSET_MAIN_HEADER_BAR = -401;
  static constexpr float ZPOS_OFFSET_POPSICLE = -300;
  static constexpr float ZPOS_OFFSET_GAME_SIDEBAR_ITEM = -150;
  static constexpr float ZPOS_OFFSET_SPIN_BUTTON = -150;
  static constexpr float ZPOS_OFFSET_VIDEOAD_BONUS = -140;
  static constexpr float ZPOS_OFFSET_FREESPIN_SHROUD = -125;
  static constexpr float ZPOS_OFFSET_MAIN_MENU = -115;
  static constexpr float ZPOS_OFFSET_PROMO_BANNER = -100;
  static constexpr float ZPOS_OFFSET_HOURLY_BONUS = -100;
  // Counted from -100, the depth of ZPOS_ALERT, and not from a view: -100 - (-100) = 0. The
  // non-blocking one below follows the same way: 25 - (-100) = 125.
  static constexpr float ZPOS_OFFSET_WAITING_ALERT_BLOCKING = 0;
  // Counted from the camera: -375 - (-400) = 25.
  static constexpr float ZPOS_OFFSET_CAMERA_FADE = 25;
  static constexpr float ZPOS_OFFSET_PAYLINE = 30;
  static constexpr float ZPOS_OFFSET_WAITING_ALERT_NON_BLOCKING = 125;
  static constexpr float ZPOS_OFFSET_MENU_TRANSITION = 425;

  // ---- Times in seconds

  static constexpr float MASTER_ANIMATION_TUNING_FACTOR = 0.5f;
  /// Menus and page changes are written down at half their speed and pass through here.
  static constexpr float MasterAnimationTuner(float seconds) {
    // A time written as 0.5 seconds lasts 0.25. The constants below are plain values and don't
    // include this factor; it applies only where a caller passes a time through here.
    return MASTER_ANIMATION_TUNING_FACTOR * seconds;
  }
  static constexpr float HUD_ELEMENT_INTRO_WAIT_INTERVAL = 1;
  static constexpr float MAINVIEW_HUD_ITEMS_CASCADE_INTERVAL = 0.125f;
  static constexpr float SUBVIEW_HUD_ITEMS_CASCADE_INTERVAL = 0;
  static constexpr float MAIN_MENU_POP_INTERVAL = 0.25f;
  static constexpr float POPSICLE_POP_INTERVAL = 0.25f;
  static constexpr float POPSICLE_SYMBOL_ROTATE_INTERVAL = 0.5f;
  static constexpr float DIALOG_SCALE_INTERVAL = 0.4f;
  static constexpr float MENU_LOADER_MIN_START_DELAY = 0.5f;
  static constexpr float MENU_LOADER_MIN_WAIT_DELAY = 0.5f;
  static constexpr float QUIT_FADE_TIME = 0.5f;
  static constexpr std::string_view QUIT_FADE_COLOR = "black";
  static constexpr int CAMERA_FADE_INTERVAL = 15;  ///< not seconds: so many steps

  // ---- Sizes and texts

  static constexpr float GRID_SIZE = 40;
  static constexpr float DIALOG_TITLE_MAX_WIDTH = 960;
  static constexpr float ALERT_DEFAULT_WIDTH = 800;
  static constexpr float LOCALIZATION_TEXTMESH_MIN_SCALE = 2;
  static constexpr float LOCALIZATION_SPRITE2D_TEXTMESH_MIN_SCALE = 0.6f;

  static constexpr std::string_view STREAK_LEVEL_FORMAT = "Streak Level {0}";
  static constexpr std::string_view CHIP_FORMAT = "<sprite name=chip> {0}";
  // The numbers in braces are the positions of the arguments, so this text needs two of them where
  // CHIP_FORMAT needs one. A caller has to supply as many as the text names.
  static constexpr std::string_view CHIP_POTENTIAL_FORMAT = "<sprite name=chip> {0} - {1} ";
  static constexpr std::string_view LOYALTY_FORMAT = "<sprite name=lp> {0}";
  static constexpr std::string_view XP_FORMAT = "<sprite name=xp> {0}";
  // With 3 as the argument this reads "3X".
  static constexpr std::string_view MULTI_FORMAT = "{0}X";
  static constexpr std::string_view MINBET_FORMAT = "MinBet: <sprite name=chip>{0}";
  static constexpr std::string_view COMPLETED_SWIG_FORMAT = "Completed: {0}/{1}";
  static constexpr std::string_view WARNING_FORMAT = "<sprite name=warn>{0}";

  // ---- Keys of the local storage, and of the remote configuration

  static constexpr std::string_view LOCAL_PREFS_REWARD_INFO_FIRST_NAME = "PlayerPrefs_RewardInfo_FirstName";
  // Values on a player's device are found by the exact text of the key. After a change to one of
  // these texts, what was stored under the old one would no longer be found.
  static constexpr std::string_view LOCAL_PREFS_REWARD_INFO_LAST_NAME = "PlayerPrefs_RewardInfo_LastName";
  static constexpr std::string_view LOCAL_PREFS_REWARD_INFO_EMAIL = "PlayerPrefs_RewardInfo_Email";
  static constexpr std::string_view LOCAL_PREFS_HAS_SEEN_STRIP_WELCOME = "HAS_SEEN_STRIP_WELCOME";
  static constexpr std::string_view CONF_KEY_IAP_PURCHASE_RETRY_INTERVAL = "IAP_Purchase_Retry_Interval";
  static constexpr int IAP_PURCHASE_RETRY_INTERVAL_DEFAULT = 30;

  // ---- Tags of the strip's tile map

  static constexpr std::string_view TAG_TMX_STATIC = "TMX_Static";
  static constexpr std::string_view TAG_TMX_PHYSICS = "TMX_Physics";
  static constexpr std::string_view TAG_TMX_ANCHOR = "TMX_Anchor";

  // ---- Games and pages

  static constexpr std::string_view GAME_DAILY_BONUS = "DailyBonus";
  static constexpr std::string_view GAME_DAILY_BONUS_CHEST = "DailyBonusChest";
  static constexpr std::string_view GAME_STRIP = "Strip";
  // This name and the next two are also spelled this way in BlackJackConfig::RoomId.
  static constexpr std::string_view GAME_TARNHOLD = "Tarnhold";
  static constexpr std::string_view GAME_PORTENNA = "Portenna";
  static constexpr std::string_view GAME_DUNECREST = "Dunecrest";
  static constexpr std::string_view GAME_RUREZOZU = "Rurezozu";
  static constexpr std::string_view GAME_RIZAZED = "Rizazed";

  static constexpr std::string_view VIEW_MAIN = "Main";
  static constexpr std::string_view VIEW_HOME = "Home";
  static constexpr std::string_view VIEW_GAMES = "Games";
  static constexpr std::string_view VIEW_REWARDS = "Rewards";
  // The text differs from the constant's name, so compare with the constant and not with "Wallet".
  static constexpr std::string_view VIEW_WALLET = "RewardsWallet";
  static constexpr std::string_view VIEW_ROOMS = "Rooms";
  // Same text as GAME_STRIP: the string alone doesn't tell whether the game or the page is meant.
  static constexpr std::string_view VIEW_STRIP = "Strip";
  static constexpr std::string_view VIEW_JOURNEY = "Journey";
  static constexpr std::string_view VIEW_CROSS_PROMO = "CrossPromo";
  static constexpr std::string_view INITIAL_VIEWS[] = {VIEW_MAIN};

  static constexpr int SUPPRESS_DIALOG_FOR_LEVELS[] = {2};
  static constexpr std::string_view MUSIC_THEME = "tarnhold_theme";
  static constexpr std::string_view BUNDLE_MAIN = "main";

  /// What a game's name can have behind its first "_": the game itself or one of its bonus games.
  NAMED_MEMBER_ENUM(CommonGameTypes, Slots, WheelBonus, PickBonus, RingBonus, HiLoBonus, HogBonus, DiceBonus);

  /// "Rurezozu" of "Rurezozu_PickBonus".
  static constexpr std::string_view GetBaseGameName(std::string_view gameName) {
    // Without a "_", find returns npos and substr keeps the whole name, so a base name comes back
    // unchanged. With several, the first one counts: "A_B_C" gives "A". The result is a view into
    // the caller's text and must not outlive it.
    return gameName.substr(0, gameName.find('_'));
  }
  /// "Rurezozu_PickBonus" of "Rurezozu" or any other game that belongs to it.
  static std::string GetGameName(std::string_view gameName, std::string_view gameType) {
    // Cutting the old ending off first keeps endings from piling up: "Rurezozu_HogBonus" with
    // "PickBonus" gives "Rurezozu_PickBonus". The type isn't checked against CommonGameTypes, and
    // an empty one leaves the "_" at the end.
    return std::string(GetBaseGameName(gameName)) + "_" + std::string(gameType);
  }
  static std::string GetGameName(std::string_view gameName, CommonGameTypes gameType) {
    // The enumerator's own name becomes part of the text, so renaming one in CommonGameTypes
    // changes the game names built here.
    return GetGameName(gameName, NameOf(gameType));
  }
  // Not among CommonGameTypes, hence a function of its own. It appends without cutting, so it has
  // to be given a base name: "Rurezozu_PickBonus" would become "Rurezozu_PickBonus_SongBonus".
  static std::string SongBonusGameName(const std::string& baseGameName) {
    return baseGameName + "_SongBonus";
  }
  // Joined without "_", unlike the others: "Rurezozu" gives "RurezozuMissileBonus", which
  // GetBaseGameName returns whole.
  static std::string MissileBonusGameName(const std::string& baseGameName) {
    return baseGameName + "MissileBonus";
  }
};

}  // namespace Velmora
