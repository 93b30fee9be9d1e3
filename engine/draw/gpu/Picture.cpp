/*
 * Finds a sprite by comparing names in list order, so the first of two equal names wins.
 */
#include "engine/draw/gpu/Picture.h"

namespace Velmora {

const SpriteShape* SpriteCollection::Find(std::string_view spriteName) const {
  const auto found = std::find_if(sprites.begin(), sprites.end(),
                                  [&](const SpriteShape& sprite) { return sprite.name == spriteName; });
  return found == sprites.end() ? nullptr : &*found;
}

}  // namespace Velmora
