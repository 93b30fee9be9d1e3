/*
 * Merges changed rows into one range that spans them all, and gives up the driver's copy on
 * destruction.
 */
#include "engine/draw/GlScreen.h"

namespace Velmora {

Texture::~Texture() {
  if (driverId) GlScreen::Forget(*this);
}

void Texture::Changed(int fromRow, int toRow) {
  if (changedFrom == changedTo) {
    changedFrom = fromRow, changedTo = toRow;
  } else {
    changedFrom = std::min(changedFrom, fromRow), changedTo = std::max(changedTo, toRow);
  }
}

}  // namespace Velmora
