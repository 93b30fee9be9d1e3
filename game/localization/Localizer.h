#pragma once
#include <algorithm>
#include <map>
#include <string>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;

/// Puts a text, with its parameters filled in, on an object.
struct Localizer {
  /// What a text has in places of its own, by how they are written there: "{0}", "{name}".
  using Parameters = std::map<std::string, std::string>;

  /// On the object's text and on the copies below it that are its shadow.
  static void SetLocalizedText(Ref<SceneObject> textObject, std::string text,
                               const Parameters& parameters = {});
  /// With a line break before each word for which there is no room in this text's style.
  static std::string WrapText(Ref<RichText> textMesh, std::string_view input, float lineWidth);
  static int CountNewLines(std::string_view input) { return int(std::ranges::count(input, '\n')); }

  /// Makes a text smaller in steps of 0.05 until `input` fits on one line. False, and nothing changes,
  /// when that would be below `minScale`.
  static bool ResizeMesh(Ref<RichText> textMesh, std::string_view input, float lineWidth, float minScale);
};

}  // namespace Velmora
