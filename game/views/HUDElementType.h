#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// The elements of the main view's heads-up display. Each page says which of them it wants beside it.
NAMED_ENUM(HUDElementType, HeaderBar, BackButton, MainMenu, Chips, Loyalty, XP, Popsicle, Accumulator,
           StripButton, SpinButton, PromoBanner, HourlyBonus, VideoAdsBonus, Generic, DailyBonus,
           SettingsPanel, All);

}  // namespace Velmora
