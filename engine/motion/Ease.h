#pragma once
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// How a value goes its way: "in" starts slowly, "out" ends slowly. Where none is named it is the first.
/// `SmallBackInOut` swings back and over only a little.
NAMED_ENUM(Ease, QuadOut, Linear, SineIn, SineOut, SineInOut, QuadIn, QuadInOut, CubicIn, CubicOut,
           CubicInOut, QuartIn, QuartOut, QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut,
           ExpoInOut, CircIn, CircOut, CircInOut, BackIn, BackOut, BackInOut, SmallBackInOut, ElasticIn,
           ElasticOut, ElasticInOut, BounceIn, BounceOut, BounceInOut);

/// How far the value has come, 0 to 1 and for some eases beyond, when `t` of its time has passed. Exactly 0
/// and 1 at the ends.
float Eased(Ease ease, float t);
/// Slow at both ends; `t` is held between 0 and 1.
float SmoothStep(float t);

}  // namespace Velmora
