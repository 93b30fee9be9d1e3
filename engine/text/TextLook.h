#pragma once
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// The kinds of writing in the game; see `LOOKS` for what they look like.
NAMED_ENUM(Look,
           Label,   // capitals on coloured buttons, badges and bars
           OnGold,  // labels on gold and on white plaques
           Gold,    // amounts of anything one can win
           Title,   // dialog titles and room names; never in capitals only
           Body,    // sentences
           Print);  // capitals printed on the felt

/// Measures are in parts of the text's size.
struct TextLook {
  const char* face;
  /// The letters, from the height of capitals down to the line they stand on.
  Color top, bottom;
  Color edge = Color::Clear();
  float edgeWidth = 0;
  /// Under it all, moved by `shadowOffset`; `shadowGrowth` wider than the letters, fading over `shadowBlur`.
  Color shadow = Color::Clear();
  Vector2 shadowOffset;
  float shadowGrowth = 0, shadowBlur = 0;
  /// Between letters.
  float spacing = 0;
};

const TextLook& LookOf(Look look);

}  // namespace Velmora
