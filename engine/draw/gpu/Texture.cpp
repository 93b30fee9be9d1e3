/*
 * Unpacks a texture's pixels on demand or ahead of time, and counts the unpacked bytes of all
 * textures in one total that holds back further unpacking ahead.
 */
#include "engine/draw/gpu/GlScreen.h"

namespace Velmora {

namespace {

/// Of all textures.
std::atomic<std::size_t> unpackedBytes = 0;

}  // namespace

Texture::~Texture() {
  GlScreen::Forget(*this);
  Repack();
}

const Picture& Texture::Unpacked() {
  if (picture.pixels.empty() && unpack) {
    picture = unpack();
    unpackedBytes += picture.pixels.size();
  }
  return picture;
}

void Texture::UnpackAhead() {
  constexpr std::size_t MOST_BYTES = 256 << 20;
  if (unpackedBytes >= MOST_BYTES) return;
  Unpacked();
  GlScreen::Expect(*this);
}

void Texture::Repack() {
  // Without `unpack` the pixels couldn't be made again, so they stay. The exchange leaves the
  // vector empty, so a second call subtracts 0.
  if (unpack) unpackedBytes -= std::exchange(picture.pixels, {}).size();
}

void Texture::Changed(int fromRow, int toRow) {
  // Equal ends mean that no rows wait. Otherwise one range covers both: 2 to 5 and 10 to 12 become
  // 2 to 12.
  if (changedFrom == changedTo) {
    changedFrom = fromRow, changedTo = toRow;
  } else {
    changedFrom = std::min(changedFrom, fromRow), changedTo = std::max(changedTo, toRow);
  }
}

}  // namespace Velmora
