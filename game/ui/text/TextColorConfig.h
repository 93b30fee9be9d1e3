#pragma once
#include "engine/scene/Ref.h"
#include "engine/value/Color.h"

namespace Velmora {

class RichText;

/// Colours of a text that stand for what it tells. None for what its look decides.
struct TextColorData {
  Color TopColor, BottomColor = Color::Clear(), BorderColor = Color::Clear();
  bool useGradient = false, useBorder = false;
};

/// The usual colours of texts. The game doesn't use it yet.
struct TextColorConfig {
  static const TextColorData TitleText, AwardsText, PercentText, BodyText, ChipsText, LoyaltyText;
  static void SetTextMeshColor(Ref<RichText> textMesh, const TextColorData& style);
};

}  // namespace Velmora
