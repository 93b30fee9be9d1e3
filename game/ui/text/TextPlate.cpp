/*
 * Sets the sprite's size anew at every late update, so that nobody has to announce a changed text.
 */
#include "game/ui/text/TextPlate.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"

namespace Velmora {

void TextPlate::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TextPlate::text, &TextPlate::margins>();
}

void TextPlate::LateUpdate() { Object()->Get<Sprite>()->size = text->Size() + margins; }

}  // namespace Velmora
