/*
 * Fills in, wraps and shrinks texts for text meshes, measuring them with the mesh itself.
 */
#include "game/localization/Localizer.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/framework/text/RichTextHelper.h"

namespace Velmora {

void Localizer::SetLocalizedText(Ref<SceneObject> textObject, std::string text,
                                 const Parameters& parameters) {
  if (!textObject) return;
  // Places are filled in the map's order, so a value that itself contains "{1}" is filled again
  // when "{1}" comes later.
  for (const auto& [place, value] : parameters) text = Replace(text, place, value);
  RichTextHelper::SetTextWithUnderlay(textObject->Get<RichText>(), text);
}

std::string Localizer::WrapText(Ref<RichText> textMesh, std::string_view input, float lineWidth) {
  std::string closed, line;
  for (const auto& word : Split(Trim(input), " ")) {
    const std::string longer = line.empty() ? std::string(word) : fmt::format("{} {}", line, word);
    // The first word of a line is taken even when it is too wide, so no empty line arises and a
    // long word stands alone.
    if (line.empty() || textMesh->SizeOf(longer).x <= lineWidth) {
      line = longer;
    } else {
      closed += std::exchange(line, word) + '\n';
    }
  }
  return closed + line;
}

bool Localizer::ResizeMesh(Ref<RichText> textMesh, std::string_view input, float lineWidth, float minScale) {
  const float width = textMesh->SizeOf(input).x;
  float scale = textMesh->Object()->LocalScale().x;
  if (width * scale <= lineWidth) return true;
  // Checked before the loop, so a refusal leaves the scale alone. With width 1000, room 920 and
  // scale 1, the loop tries 0.95 (950) and stops at 0.9 (900).
  if (width * minScale > lineWidth) return false;
  while (width * scale > lineWidth) scale -= 0.05f;
  textMesh->Object()->SetLocalScale({scale, scale, 1});
  return true;
}

}  // namespace Velmora
