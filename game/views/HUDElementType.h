#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// The elements of the main view's heads-up display. Each page says which of them it wants beside it.
NAMED_ENUM(HUDElementType, HeaderBar, BackButton, MainMenu, Chips, Loyalty, XP, Popsicle, Accumulator,
           StripButton, SpinButton, PromoBanner, HourlyBonus, VideoAdsBonus, Generic, DailyBonus,
           SettingsPanel, All);

/// Tables, machines and video poker all do without the same ones.
constexpr bool IsShownBesideAGame(HUDElementType type) {
  using enum HUDElementType;
  return type != PromoBanner && type != HourlyBonus && type != VideoAdsBonus && type != DailyBonus &&
         type != SettingsPanel;
}

}  // namespace Velmora
