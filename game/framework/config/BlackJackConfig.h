#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/value/Color.h"
#include "game/framework/config/CommonConfig.h"

namespace Velmora {

/// What is built into this game, and the names of the asset bundles in which its content lies.
struct BlackJackConfig : CommonConfig {
  // The product
  static constexpr std::string_view PRODUCT_NAME = "Blackjack";
  static constexpr std::string_view PRODUCT_NAME_SHORT = "SOLVANTA";
  static constexpr std::string_view PRODUCT_NAME_LONG = "SOLVANTA_Blackjack_Mobile";
  /// In every store; the ids of what is sold begin with it, too.
  static constexpr std::string_view BUNDLE_ID = "com.velmora.solvanta.blackjack";
  static constexpr std::string_view ACTIVITY_ID = "com.velmora.solvanta.customizations.SolvantaActivity";
  static constexpr std::string_view AppStoreURL = "market://details?id=com.velmora.solvanta.blackjack";
  static constexpr std::string_view CURRENCY_NAME = "Chips";
  static constexpr bool ATTRIBUTION_ENABLED = true;
  static constexpr bool SUPPORT_DESK_ENABLED = true;
  static constexpr bool STRIPSTATE_REFETCH_ENABLED = false;

  // Layers of the table
  static constexpr int LAYER_INDEX_3D_WORLD = 20;
  static constexpr int LAYER_INDEX_3D_BACKGROUND = 21;
  static constexpr int LAYER_INDEX_CARD_ACTIVE = 22;
  static constexpr int LAYER_INDEX_CARD_INACTIVE = 23;
  static constexpr int LAYER_INDEX_CARDS_DRAW = 24;
  static constexpr int LAYER_INDEX_UIDDIALOG = 25;
  static constexpr int LAYER_INDEX_3D_WORLD_MASK = 26;

  // Looks
  static constexpr std::string_view PAGE_DOT_INDICATOR_CHARACTER = "-";
  static constexpr float PAGE_DOT_INDICATOR_SPACING = 58.5f;
  static constexpr float TOOLTIP_WIDTH_ADJUSTMENT = 40;
  static constexpr float TOOLTIP_HEIGHT_ADJUSTMENT = 20;
  static constexpr Color COLOR_BUTTON_ACTIVE_GRADIENT_TOP = Color::Hex(0x40d3ef);
  static constexpr Color COLOR_BUTTON_ACTIVE_GRADIENT_BOTTOM = Color::Hex(0x017086);
  static constexpr Color COLOR_BUTTON_INACTIVE_GRADIENT_TOP = Color::Hex(0xc305c2);
  static constexpr Color COLOR_BUTTON_INACTIVE_GRADIENT_BOTTOM = Color::Hex(0x320032);
  static constexpr Color DEFAULT_CHIP_COLOR = Color::Hex(0x557eb8);
  static constexpr Color POKER_CABINET_COLOR = Color::Hex(0x0000ff);

  struct RoomColors {
    std::string_view room;
    Color felt, font;
  };
  static RoomColors GetRoomColors(std::string_view roomName);

  // Games and rooms, under the numbers that the server knows
  static constexpr std::string_view GAME_BLACKJACK_GENERIC = "BlackjackGeneric";
  static constexpr std::string_view GAME_BLACKJACK_SLOTS_GENERIC = "SlotsGeneric";
  static constexpr std::string_view GAME_BLACKJACK_FREEBET = "FreeBet";
  static constexpr std::string_view GAME_BLACKJACK_PROGRESSIVE = "Progressive";
  static constexpr std::string_view GAME_BLACKJACK_DRELMJACK = "DrelmJack";
  static constexpr std::string_view GAME_BLACKJACK_SINGLE_DECK = "SingleDeck";
  static constexpr std::string_view GAME_VIDEO_POKER = "VideoPoker";
  static constexpr std::string_view VIEW_SLOTS = "Slots";
  static constexpr std::string_view VIEW_VIDEOPOKER = "VideoPoker";
  /// The pages to which a click with the action MENU leads.
  static constexpr std::string_view MENU_VIEWS[] = {VIEW_HOME,    VIEW_GAMES,  VIEW_ROOMS,      VIEW_SLOTS,
                                                    VIEW_REWARDS, VIEW_WALLET, VIEW_CROSS_PROMO};

  NAMED_MEMBER_ENUM(RoomId, Corvel, Tarnhold, Dunecrest, Portenna, Liora, Carnivelle, Ombrea, Brisantine,
                    Halvenmoor, Cordavelle, Alderwick, Brennholt, Cassowen, Dunmarrow, Elsenreach, Fairhollow,
                    Glenvardt, Harrowmere, Ivelmoor);
  NAMED_MEMBER_ENUM(GameType, Table, Slots, VideoPoker);
  NAMED_MEMBER_ENUM(PokerVariant, JacksBetter);
  NAMED_MEMBER_ENUM(CardsId, Classic, Liora);
  NAMED_MEMBER_ENUM(BlackjackGameName, TBD, SingleDeck, Progressive, FreeBet, DrelmJack, VideoPoker);
  NAMED_MEMBER_ENUM(BonusGameId, Dice = 1, Shell = 2);

  /// A table unless it is known as something else. Letter case counts.
  static GameType GetGameTypeForGameName(std::string_view gameName);

  static constexpr int ClearBetUnlockLevel = 1;
  static constexpr int Bet2xUnlockLevel = 2;
  static constexpr int BetMaxUnlockLevel = 6;
  static constexpr bool AutoBetEnabled = true;
  static constexpr int SlotsLineBets[] = {5, 10, 20, 50, 100, 200, 500, 1000, 2000, 4000};

  // Bundles
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_GENERIC = "_games/blackjackgeneric";
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC = "_games/slotsgeneric";
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_FREEBET = "_games/freebet";
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_PROGRESSIVE = "_games/progressive";
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_DRELMJACK = "_games/drelmjack";
  static constexpr std::string_view BUNDLE_GAME_BLACKJACK_SINGLE_DECK = "_games/singledeck";
  static constexpr std::string_view BUNDLE_GAME_VIDEO_POKER = "_games/videopoker";
  static constexpr std::string_view BUNDLE_VIDEO_POKER_CARDS = "_cardspoker/jacksbetter";
  static constexpr std::string_view BUNDLE_CHIPS = "_games/chips";
  static constexpr std::string_view BUNDLE_STRIP = "_games/strip";
  static constexpr std::string_view STRIP_SUBVIEW_PATH = "prefabs/subviews/Strip";
  static constexpr std::string_view BUNDLE_STRIP_COMMON = "_strip/common";
  static std::vector<std::string> GetBundlesForStrip() { return {std::string(BUNDLE_STRIP)}; }
  static constexpr std::string_view BUNDLE_ROOM_COMMON = "_rooms/common";
  static constexpr std::string_view BUNDLE_BONUS_GAMES_COMMON = "_bonusgames/common";
  static constexpr std::string_view BUNDLE_BONUS_GAMES_BALL_CUP = "_bonusgames/ballcup";
  static constexpr std::string_view BUNDLE_BONUS_GAMES_TENT = "_rooms/carnivelle";
  static constexpr std::string_view BUNDLE_COLLECTIBLES_DIALOG = "_collectibles/dialog";
  static constexpr std::string_view BUNDLE_COLLECTIONS_CONFIG = "_configs/collections";
  static constexpr std::string_view BUNDLE_HELPTIPS_CONFIG = "_configs/helptips";
  static constexpr std::string_view BUNDLE_SLOTS_CONFIG = "_configs/slots";
  static constexpr std::string_view BUNDLE_ROOMS_CONFIG = "_configs/rooms";
  static constexpr std::string_view BUNDLE_HELP_RULES = "_help/rules";
  static constexpr std::string_view BUNDLE_HELP_FREEBET = "_help/freebet";
  static constexpr std::string_view BUNDLE_HELP_DRELMJACK = "_help/drelmjack";
  static constexpr std::string_view BUNDLE_HELP_SIDEBETS = "_help/_sidebets";
  /// For GetBundleForStore.
  static constexpr std::string_view BUNDLE_STORE_VENDING_DEFAULT = "defaultvending";

  // Names may come from the server in any letter case. What can't stand in a bundle's name is left out.
  static std::string GetBundleForGame(std::string_view gameName);
  /// Its own one, and those that it shares with other games. A table needs its room's besides.
  static std::vector<std::string> GetBundlesToPlay(std::string_view gameName);
  static std::string GetBundleForGameCard(std::string_view gameName);
  static std::string GetBundleForBonusGame(std::string_view gameName);
  static std::string_view GetBundleForGameAccumulators() { return BUNDLE_GAME_BLACKJACK_GENERIC; }
  static std::string GetBundleForPromoBlocker(std::string_view promoName);
  static std::string GetBundleForStore(std::string_view storeName);
  static std::string_view GetBundleForRoomCardDownload() { return "_menus/download"; }
  static std::string GetBundleForRoomCard(std::string_view roomName);
  static std::string GetBundleForRoom(std::string_view roomName);
  static std::string GetBundleForCollectibleItem(std::string_view gameName, std::string_view roomName);
  static std::string GetBundleForCollectibleBackground(std::string_view roomName);
  static std::string GetBundleForCards(CardsId id);
  static std::string GetBundleForCardFront(std::string_view roomName);
  static std::string GetBundleForCardBack(std::string_view gameName, std::string_view roomName);
  /// `voice` is the name of the dealer's voice type.
  static std::string GetBundleForDealerVoice(std::string_view voice);

  /// In which built-in assets every font and sprite collection is looked up.
  static constexpr std::string_view FONT_DATA_REFERENCE_LOCATION[] = {
      "placeholders/Comfortaa-BolddataRef", "placeholders/Comfortaa-RegulardataRef",
      "placeholders/Subtitle-DefaultdataRef", "placeholders/Title-DefaultdataRef"};
  static constexpr std::string_view SPRITE_COLLECTION_REFERENCE_LOCATION[] = {
      "placeholders/DialogCollectionRef", "placeholders/MainViewCollectionRef",
      "placeholders/StoreCollectionRef", "placeholders/SystemCollectionRef"};
};

/// A promotion can take a room over and bring other content for it. Whoever runs promotions puts its function
/// here.
struct RoomTakeOvers {
  /// The room, in small letters, or what stands for it at the moment.
  std::function<std::string(const std::string& room)> bundleOf = [](const std::string& room) { return room; };
};

}  // namespace Velmora
