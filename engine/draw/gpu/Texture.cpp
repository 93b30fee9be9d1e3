#include "engine/draw/gpu/GlScreen.h"

namespace Velmora {

Texture::~Texture() {
  if (driverId) GlScreen::Forget(*this);
}

const Picture& Texture::Unpacked() {
  if (picture.pixels.empty() && unpack) picture = unpack();
  return picture;
}

void Texture::Changed(int fromRow, int toRow) {
  if (changedFrom == changedTo) {
    changedFrom = fromRow, changedTo = toRow;
  } else {
    changedFrom = std::min(changedFrom, fromRow), changedTo = std::max(changedTo, toRow);
  }
}

}  // namespace Velmora
