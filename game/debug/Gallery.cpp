/*
 * Lays out and labels the children of its object once, when it wakes.
 */
#include "game/debug/Gallery.h"

#include "engine/text/RichText.h"

namespace Velmora {
namespace {

constexpr int COLUMNS = 6;
constexpr Vector2 FIRST{-1125, 600}, STEP{450, -375}, LABEL{0, -160};

}  // namespace

void Gallery::Awake() {
  Component::Awake();
  int count = 0;
  for (const Ref<SceneObject>& exhibit : Object()->Children()) {
    // A position of exactly zero counts as having no place. Child number 7, counted from 0, goes
    // to column 1 of row 1, at (-675, 225).
    if (exhibit->LocalPosition() == Vector3())
      exhibit->SetLocalPosition(FIRST + STEP * Vector2(float(count % COLUMNS), float(count / COLUMNS)));
    // Children with a place of their own count too, so their cell stays empty.
    ++count;
    const Ref<RichText> label = NewObject("Label", exhibit)->Add<RichText>();
    label->Object()->SetLocalPosition({LABEL, -50});
    label->text = exhibit->name;
    label->size = 27;
  }
}

}  // namespace Velmora
