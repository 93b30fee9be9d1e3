/*
 * Sets a text together with the texts below it, and scales a text down to a given width.
 */
#include "game/framework/text/RichTextHelper.h"

#include "engine/text/RichText.h"

namespace Velmora {

void RichTextHelper::SetTextWithUnderlay(Ref<RichText> textMesh, std::string_view text) {
  if (!textMesh) return;
  for (const Ref<RichText>& copy : textMesh->Object()->AllBelow<RichText>(Inactive::Include))
    copy->text = text;
  textMesh->text = text;
}

void RichTextHelper::ShrinkTo(Ref<RichText> textMesh, float width) {
  // With a limit of 150, a text 200 wide has its size multiplied by 0.75.
  if (const float actual = textMesh->Size().x; actual > width) textMesh->size *= width / actual;
}

}  // namespace Velmora
