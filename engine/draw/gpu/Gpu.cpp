/*
 * Does the byte arithmetic for inks and gives the answers of a screen that draws nothing: a batch
 * count, a fixed shortest frame time and a black picture.
 */
#include "engine/draw/gpu/Gpu.h"

#include "engine/world/World.h"

namespace Velmora {
namespace {

std::uint8_t Byte(float part) { return std::uint8_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }
// Adding 127 rounds to the nearest byte: a factor of 255 changes nothing, and 128 times 128 gives
// 64.
std::uint8_t Times(unsigned a, unsigned b) { return std::uint8_t((a * b + 127) / 255); }

}  // namespace

Ink Ink::Of(Color color, bool additive) {
  const float alpha = std::clamp(color.a, 0.0f, 1.0f);
  return {Byte(color.r * alpha), Byte(color.g * alpha), Byte(color.b * alpha),
          additive ? std::uint8_t(0) : Byte(alpha)};
}

Ink Ink::operator*(Ink o) const { return {Times(r, o.r), Times(g, o.g), Times(b, o.b), Times(a, o.a)}; }

void Gpu::Draw(const DrawnFrame& frame) { drawCalls = frame.batches.size(); }

std::chrono::duration<double> Gpu::ShortestFrame() const {
  return std::chrono::duration<double>(1.0 / FRAMES_PER_SECOND);
}

Picture Gpu::ReadFrame() {
  Picture black{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
  // The vector starts zeroed, so only every fourth byte, the alpha, has to be set.
  for (std::size_t i = 3; i < black.pixels.size(); i += 4) black.pixels[i] = 255;
  return black;
}

}  // namespace Velmora
