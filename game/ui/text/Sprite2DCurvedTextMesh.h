#pragma once
#include "engine/text/RichText.h"

namespace Velmora {

/// A short text whose last line rises in an arch (`curveWidth`, `curveStrength`). With `markup`, which
/// templates may call `inlineStyling`, it reads colours from commands instead of tags: "^cF00F" and
/// "^CFF0000FF" for whole letters, "^g" and "^G" with two such colours for their tops and feet, "^^" for a
/// caret. No template uses it yet.
class Sprite2DCurvedTextMesh : public RichText {
 public:
  static void Describe(ClassTable& table);

  Sprite2DCurvedTextMesh();

  /// Takes the words, the width and the colours of another text.
  void Clone(Ref<RichText> other);
  /// Without commands and line breaks: all of them, and those that `maxChars` lets show.
  int NumTotalCharacters();
  int NumDrawnCharacters() { return std::min(NumTotalCharacters(), maxVisibleCharacters); }

 protected:
  std::string AsMarkup(std::string_view written) const override;
};

}  // namespace Velmora
