#include "engine/draw/Picture.h"

namespace Velmora {

Texture::~Texture() = default;

}  // namespace Velmora
