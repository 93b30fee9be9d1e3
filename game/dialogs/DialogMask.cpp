/*
 * Each frame, turns the bounds of the dialog's frame, less the insets, into the clip rectangle of
 * the content's sorting group. The corners go through world space into the content's own space, so
 * the window stays in place while the content slides.
 */
#include "game/dialogs/DialogMask.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

void DialogMask::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DialogMask::content, &DialogMask::insetLeft, &DialogMask::insetRight, &DialogMask::insetTop,
               &DialogMask::insetBottom>();
}

void DialogMask::LateUpdate() {
  const Ref<Renderer> frame = Object()->Get<Renderer>();
  if (!frame || !content) return;
  const Vector3 inset(insetLeft, insetBottom), otherInset(insetRight, insetTop);
  const Vector3 low = content->ToLocal(Object()->ToWorld(frame->LocalBounds().Min() + inset));
  const Vector3 high = content->ToLocal(Object()->ToWorld(frame->LocalBounds().Max() - otherInset));
  const Ref<SortingGroup> group = content->GetOrAdd<SortingGroup>();
  group->clips = true;
  // Corner and size: from (-300, -200) to (300, 200) becomes {-300, -200, 600, 400}.
  group->clip = {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace Velmora
