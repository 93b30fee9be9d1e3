/*
 * Finds a drawing by name in a collection and turns it, with the layout, into a mesh for the
 * queue. `Choose` looks the name up only when name or collection has changed, and both bounds and
 * drawing go through it by way of `Shape`. `AddTo` keeps its mesh until the drawing, the layout or
 * the size of the material's picture changes. `CollectionOf` wraps a single texture so that it can
 * be shown the same way.
 */
#include "engine/draw/sprites/Sprite.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

/// The same sprite with a whole picture in the place of its own.
SpriteShape Repainted(SpriteShape shape, const std::shared_ptr<Texture>& picture) {
  // `size` stays, so the sprite covers the same units whatever the picture's pixels. All of it
  // counts as visible, since nothing was cut off this picture.
  shape.sheet = picture;
  shape.source = {0, 0, float(picture->Width()), float(picture->Height())};
  shape.visible = {0, 0, shape.size.x, shape.size.y};
  return shape;
}

}  // namespace

void Sprite::Describe(ClassTable& table) {
  Renderer::Describe(table);
  // The layout's members belong to the base `SpriteLayout`, and a plain `&Sprite::kind` has that
  // class in its type; `FieldOf` names `Sprite` instead.
  table.Fields<&Sprite::collection, &Sprite::sprite, FieldOf<Sprite>(&Sprite::kind),
               FieldOf<Sprite>(&Sprite::size), FieldOf<Sprite>(&Sprite::borderOnly),
               FieldOf<Sprite>(&Sprite::clip), FieldOf<Sprite>(&Sprite::anchor),
               FieldOf<Sprite>(&Sprite::scale)>();
}

void Sprite::Choose() {
  if (chosen == sprite && chosenFrom == collection) return;
  // Noted before the search, so that a missing name is logged once and not at every call.
  chosen = sprite;
  const SpriteShape* found = collection ? collection->Find(sprite) : nullptr;
  if (!found && !sprite.empty()) {
    LogError(Object()->Path() + ": there is no sprite \"" + sprite + "\" in " +
             (collection ? "\"" + collection->name + "\"" : "no collection"));
  }
  // The old picture stays only as long as its collection does.
  if (found || chosenFrom != collection) shape = found;
  // Comes last: the line above still compares with the old collection, and `shape` points into the
  // one held here, which this may let go.
  chosenFrom = collection;
}

const SpriteShape* Sprite::Shape() {
  Choose();
  return shape;
}

// Names the class, so that a derived class with other bounds does not change the size.
Vector2 Sprite::Size() { return Sprite::LocalBounds().size.XY(); }

Bounds Sprite::LocalBounds() {
  const SpriteShape* now = Shape();
  if (!now) return {};
  const Rect rect = SpriteRect(*now, *this);
  // A width of -40 still gives a box 40 wide.
  return {rect.Center(), {std::abs(rect.width), std::abs(rect.height), 0}};
}

void Sprite::AddTo(DrawQueue& queue, DrawItem item) {
  const SpriteShape* now = Shape();
  if (!now) return;
  const Vector2 ownPicture =
      item.texture ? Vector2(float(item.texture->Width()), float(item.texture->Height())) : Vector2();
  // Another picture of the same size needs no new mesh, as only its size enters the corners.
  if (now != builtShape || ownPicture != builtPicture || builtLayout != *this) {
    builtShape = now, builtPicture = ownPicture, builtLayout = *this;
    mesh.Clear();
    AddSprite(mesh, item.texture ? Repainted(*now, material->texture) : *now, *this);
  }
  if (!item.texture) item.texture = now->sheet.get();
  item.mesh = &mesh;
  queue.Add(item);
}

std::shared_ptr<SpriteCollection> CollectionOf(std::shared_ptr<Texture> texture, float pixelsPerUnit,
                                               std::optional<Rect> region, Vector2 anchor) {
  auto collection = std::make_shared<SpriteCollection>();
  // Without a texture the collection is empty, not null.
  if (!texture) return collection;
  collection->name = texture->name;
  SpriteShape& shape = collection->sprites.emplace_back();
  shape.name = texture->name;
  shape.source = region.value_or(Rect{0, 0, float(texture->Width()), float(texture->Height())});
  // A region of 200 by 100 pixels at 2 pixels for each unit becomes 100 by 50 units.
  shape.size = Vector2(shape.source.width, shape.source.height) / pixelsPerUnit;
  shape.visible = {0, 0, shape.size.x, shape.size.y};
  shape.anchor = anchor;
  // Moved last, because name and measures are read from the texture before.
  shape.sheet = std::move(texture);
  return collection;
}

}  // namespace Velmora
