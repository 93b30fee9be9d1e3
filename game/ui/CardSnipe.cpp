#include "game/ui/CardSnipe.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "game/framework/text/RichTextHelper.h"

namespace Velmora {

// Like SetText, it does nothing when the child it looks for isn't there.
void CardSnipe::SetFillColor(Color color) {
  if (const Ref<Sprite> fill = Object()->Find<Sprite>("Fill")) fill->color = color;
}

void CardSnipe::SetText(const std::string& text) {
  if (const Ref<RichText> textMesh = Object()->Find<RichText>("Text"))
    RichTextHelper::SetTextWithUnderlay(textMesh, text);
}

}  // namespace Velmora
