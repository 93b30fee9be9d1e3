#pragma once
#include "engine/value/NamedEnum.h"

/// The words of which published files have a choice.
namespace Velmora {

/// To which games a menu's card can lead.
NAMED_ENUM(CardGame, SingleDeck, Progressive, FreeBet, DrelmJack, VideoPoker, Rizazed, Rurezozu, Strip);
/// The game's name in its own letters.
inline std::optional<std::string> GameNamed(std::string_view name) {
  const std::optional<CardGame> game = FromName<CardGame>(name);
  return game && NamesOf(*game).Has(int(*game)) ? std::optional(NameOf(*game)) : std::nullopt;
}
/// How the card looks.
NAMED_ENUM(MenuCardTemplateType, Standard, Reward, Banner);

// Decorators
NAMED_ENUM(DecoratorAnchor, TopFrame, BottomFrame, Main);
NAMED_ENUM(AssetLoaderType, AssetBundle, LiteConfig, WebRequest);
NAMED_ENUM(SnipeDecoratorType, JackpotSnipe, TextSnipe, PlayLastGameSnipe);
NAMED_ENUM(DataDrivenClickType, STORE, COLLECTIBLES, SETTINGS, STRIP, MENU, GAME, ROOM_MENU, OPEN_URL,
           BUNDLE_PURCHASE, FACEBOOK_LOGIN, VIDEO_AD, DATADRIVEN_POPUP, CLOSE_DIALOG, TRACKING_CLICK,
           KQ_BI_TRACKING_CLICK, DONT_SHOW_AGAIN, NO_OP);
NAMED_ENUM(TextAnchor, Left, Center, Right);
NAMED_ENUM(UIFont, Title, Body);

/// Where the reward of a video comes from.
NAMED_ENUM(RewardFaucet, DefaultRewardedVideoFaucet, DailyBonusUpgrade, WinCollectible, NoReward,
           NotSpecified);

}  // namespace Velmora
