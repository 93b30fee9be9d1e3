#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// What covers the screen while one page takes the place of another.
NAMED_ENUM(ViewTransitionType, NONE, MENU, STRIP, GAME, BONUSGAME_IN, BONUSGAME_OUT, JOURNEY);

}  // namespace Velmora
