#include "game/localization/Localizer.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/framework/text/RichTextHelper.h"

namespace Velmora {

void Localizer::SetLocalizedText(Ref<SceneObject> textObject, std::string text,
                                 const Parameters& parameters) {
  if (!textObject) return;
  for (const auto& [place, value] : parameters) text = Replace(text, place, value);
  RichTextHelper::SetTextWithUnderlay(textObject->Get<RichText>(), text);
}

bool Localizer::ResizeMesh(Ref<RichText> textMesh, std::string_view input, float lineWidth, float minScale) {
  const float width = textMesh->SizeOf(input).x;
  if (width * textMesh->Object()->LocalScale().x <= lineWidth) return true;
  if (width * minScale > lineWidth) return false;
  textMesh->Object()->SetLocalScale(lineWidth / width);
  return true;
}

}  // namespace Velmora
