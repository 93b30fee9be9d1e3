#pragma once
#include "engine/draw/gpu/Picture.h"

namespace Velmora {

/// Turns a letter's coverage (a byte a pixel) into distances to its edge: 128 on the edge, more inside, 0 and
/// 255 at `reach` pixels. The picture grows by `reach` on every side.
Picture DistancesOf(const std::uint8_t* coverage, int width, int height, int stride, int reach);

}  // namespace Velmora
