#pragma once
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;

/// How texts of the scene are filled.
struct RichTextHelper {
  /// Also on the texts below it: copies that lie under it as its shadow. None is left alone.
  static void SetTextWithUnderlay(Ref<RichText> textMesh, std::string_view text);
  /// If it is wider.
  static void ShrinkTo(Ref<RichText> textMesh, float width);
};

}  // namespace Velmora
