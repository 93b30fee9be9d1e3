/*
 * Turns a part of time into a part of the way. Each curve is written once, in its "in" form, and a
 * table pairs every ease with a curve and a way to play it. Eased looks up the row by the ease's
 * number and mirrors or halves the curve as that way asks. It answers the ends itself, so the
 * curves need only hold between 0 and 1.
 */
#include "engine/motion/Ease.h"

#include <cmath>
#include <numbers>

namespace Velmora {

namespace {

using Curve = float (*)(float);

constexpr float PI = std::numbers::pi_v<float>;
constexpr float OVERSHOOT = 1.70158f;  // a tenth of the way
constexpr float SMALL_OVERSHOOT = 0.7f;

float Linear(float t) { return t; }
float Sine(float t) { return 1 - std::cos(t * PI / 2); }
template <int power>
float Power(float t) {
  float result = t;
  for (int i = 1; i < power; ++i) result *= t;
  return result;
}
// At 0 this is 2^-10, about 0.001, and not quite 0; Eased never asks it there.
float Expo(float t) { return std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
// Runs below 0 until t passes overshoot / (overshoot + 1), about 0.63 for OVERSHOOT, and meets 1
// at the end whatever the overshoot.
float BackBy(float overshoot, float t) { return t * t * ((overshoot + 1) * t - overshoot); }
float Back(float t) { return BackBy(OVERSHOOT, t); }
// InOut halves the curve, so it must dip twice as deep, about 0.2, to swing back by a tenth of the
// whole way.
float WideBack(float t) { return BackBy(OVERSHOOT * 1.525f, t); }
float SmallBack(float t) { return BackBy(SMALL_OVERSHOOT, t); }
// The shift beyond 1 is a quarter of the wave's length, 0.075 of 0.3, so that the sine is -1 and
// the value 1 at the end.
float Elastic(float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f); }
float WideElastic(float t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.1125f) * 2 * PI / 0.45f); }

/// A ball that falls from 1, seen backwards.
float Bounce(float t) {
  struct Hop {
    float until, middle, lift;
  };
  // Each hop is a parabola around `middle` with its peak at 1 - lift: 1, 0.25, 0.0625, 0.015625.
  constexpr Hop HOPS[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
  // Time runs backwards from 2.75 to 0. At t = 0.5 it is 1.375, in the second hop: 1 - 0.125² -
  // 0.75 = 0.234.
  const float time = (1 - t) * 2.75f;
  for (const Hop& hop : HOPS) {
    if (time <= hop.until) return 1 - (time - hop.middle) * (time - hop.middle) - hop.lift;
  }
  return 0;
}

enum class Way { In, Out, InOut };
struct Row {
  Ease ease;
  Way way;
  Curve curve;
};
constexpr Row ROWS[] = {
    {Ease::QuadOut, Way::Out, Power<2>},
    {Ease::Linear, Way::In, Linear},
    {Ease::SineIn, Way::In, Sine},
    {Ease::SineOut, Way::Out, Sine},
    {Ease::SineInOut, Way::InOut, Sine},
    {Ease::QuadIn, Way::In, Power<2>},
    {Ease::QuadInOut, Way::InOut, Power<2>},
    {Ease::CubicIn, Way::In, Power<3>},
    {Ease::CubicOut, Way::Out, Power<3>},
    {Ease::CubicInOut, Way::InOut, Power<3>},
    {Ease::QuartIn, Way::In, Power<4>},
    {Ease::QuartOut, Way::Out, Power<4>},
    {Ease::QuartInOut, Way::InOut, Power<4>},
    {Ease::QuintIn, Way::In, Power<5>},
    {Ease::QuintOut, Way::Out, Power<5>},
    {Ease::QuintInOut, Way::InOut, Power<5>},
    {Ease::ExpoIn, Way::In, Expo},
    {Ease::ExpoOut, Way::Out, Expo},
    {Ease::ExpoInOut, Way::InOut, Expo},
    {Ease::CircIn, Way::In, Circ},
    {Ease::CircOut, Way::Out, Circ},
    {Ease::CircInOut, Way::InOut, Circ},
    {Ease::BackIn, Way::In, Back},
    {Ease::BackOut, Way::Out, Back},
    {Ease::BackInOut, Way::InOut, WideBack},
    {Ease::SmallBackInOut, Way::InOut, SmallBack},
    {Ease::ElasticIn, Way::In, Elastic},
    {Ease::ElasticOut, Way::Out, Elastic},
    {Ease::ElasticInOut, Way::InOut, WideElastic},
    {Ease::BounceIn, Way::In, Bounce},
    {Ease::BounceOut, Way::Out, Bounce},
    {Ease::BounceInOut, Way::InOut, Bounce},
};
// Eased finds a row by its position, so the rows must stand in the order of the enum; a row out of
// place stops the build.
static_assert([] {
  int index = 0;
  for (const Row& row : ROWS) {
    if (static_cast<int>(row.ease) != index++) return false;
  }
  return true;
}());

}  // namespace

float Eased(Ease ease, float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  const Row& row = ROWS[static_cast<int>(ease)];
  switch (row.way) {
    case Way::In:
      return row.curve(t);
    case Way::Out:
      // The curve turned by half a circle: QuadOut at 0.25 gives 1 - 0.75² = 0.4375.
      return 1 - row.curve(1 - t);
    case Way::InOut:
      // Half the curve forwards, then half of it turned round; both meet at 0.5. QuadInOut gives
      // 0.125 at 0.25 and 0.875 at 0.75.
      return t < 0.5f ? row.curve(t * 2) / 2 : 1 - row.curve(2 - t * 2) / 2;
  }
  return t;
}

float SmoothStep(float t) {
  const float held = std::clamp(t, 0.0f, 1.0f);
  return held * held * (3 - 2 * held);
}

}  // namespace Velmora
