/*
 * Shows a text in the scene and tells its size, from a `TextLayout` that is kept until something
 * it was made from changes. `Size`, `LocalBounds`, `SpritePositions` and `AddTo` all get it
 * through `Layout`, so it is made on the first question, drawn or not. A new layout clears
 * `built`, and the next `AddTo` then fills the meshes anew.
 */
#include "engine/text/RichText.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {

void RichText::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&RichText::text, FieldOf<RichText>(&RichText::look), FieldOf<RichText>(&RichText::size),
               FieldOf<RichText>(&RichText::anchor), FieldOf<RichText>(&RichText::align),
               FieldOf<RichText>(&RichText::width), FieldOf<RichText>(&RichText::height),
               FieldOf<RichText>(&RichText::balanced), FieldOf<RichText>(&RichText::markup),
               FieldOf<RichText>(&RichText::capitals), FieldOf<RichText>(&RichText::letterSpacing),
               FieldOf<RichText>(&RichText::lineSpacing), FieldOf<RichText>(&RichText::maxVisibleCharacters),
               FieldOf<RichText>(&RichText::maxVisibleLines), FieldOf<RichText>(&RichText::overflow),
               FieldOf<RichText>(&RichText::page), FieldOf<RichText>(&RichText::bend),
               FieldOf<RichText>(&RichText::top), FieldOf<RichText>(&RichText::bottom),
               FieldOf<RichText>(&RichText::edge)>();
}

const TextLayout& RichText::Layout() {
  Fonts& fonts = The<Fonts>();
  // The kept copies are the key of the cache. `laidStyle != *this` compares only the `TextStyle`
  // part of this object. `AsMarkup` is called only when one of these differs, so a change in
  // anything else that it uses has no effect until then.
  if (!layout || laidText != text || laidStyle != *this || laidSprites != fonts.sprites ||
      laidFaces != fonts.FaceCount()) {
    // Holding the shared pointer keeps the sprite collection alive for as long as the layout made
    // with it is in use.
    laidText = text, laidStyle = *this, laidSprites = fonts.sprites, laidFaces = fonts.FaceCount();
    layout.emplace(fonts, AsMarkup(text), laidStyle, laidSprites.get());
    built = false;
  }
  return *layout;
}

Vector2 RichText::Size() {
  const Rect& box = Layout().Box();
  return {box.width, box.height};
}

Vector2 RichText::SizeOf(std::string_view other) const {
  Fonts& fonts = The<Fonts>();
  // A layout of its own for each call: the kept one and its meshes stay as they are, but nothing
  // is remembered for the next call.
  const TextLayout measured(fonts, AsMarkup(other), *this, fonts.sprites.get());
  return {measured.Box().width, measured.Box().height};
}

Bounds RichText::LocalBounds() {
  const Rect& box = Layout().Box();
  return {box.Center(), {box.width, box.height, 0}};
}

std::vector<Vector3> RichText::SpritePositions(std::string_view name) {
  std::vector<Vector3> positions;
  const Placement& place = Object()->World();
  for (const TextCharacter& character : Layout().Characters()) {
    if (character.visible && character.sprite && EqualIgnoringCase(character.sprite->name, name)) {
      // `Center` is in units of the object and already includes the bending; the placement brings
      // it into the world.
      positions.push_back(place.Point(character.Center()));
    }
  }
  return positions;
}

void RichText::AddTo(DrawQueue& queue, DrawItem item) {
  const TextLayout& now = Layout();
  if (!built) {
    built = true;
    letters.Clear();
    icons.clear();
    now.AddLetters(letters);
    for (const TextCharacter& character : now.Characters()) {
      Texture* sheet = character.sprite ? character.sprite->sheet.get() : nullptr;
      // A draw item has one texture, so each sheet gets one mesh. `AddSprites` takes all sprites
      // of the sheet at once; a second entry for it would draw them twice.
      if (!sheet || std::any_of(icons.begin(), icons.end(), [=](const Icons& i) { return i.sheet == sheet; }))
        continue;
      now.AddSprites(icons.emplace_back(sheet).mesh, sheet);
    }
  }
  item.mesh = &letters;
  item.texture = The<Fonts>().Letters().get();
  item.shading = Shading::Text;
  queue.Add(item);
  // The addresses of these meshes are taken only now that `icons` has its full length, since
  // growing the vector can move its entries.
  for (const Icons& some : icons) {
    item.mesh = &some.mesh;
    item.texture = some.sheet;
    item.shading = Shading::Plain;
    queue.Add(item);
  }
}

}  // namespace Velmora
