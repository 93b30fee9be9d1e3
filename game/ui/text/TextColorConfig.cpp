/*
 * Holds fixed colour styles and puts one on a text: top and bottom colours directly, the border
 * through an override of its material.
 */
#include "game/ui/text/TextColorConfig.h"

#include "engine/text/RichText.h"

namespace Velmora {
namespace {

constexpr std::string_view BORDER = "_borderColor1";
constexpr Color GREY = Color::Hex(0x545353);

}  // namespace

const TextColorData TextColorConfig::TitleText{Color::Hex(0xff8b3d), Color::Hex(0xd15b0d), {}, true};
const TextColorData TextColorConfig::AwardsText{Color::Hex(0xfff55a), {}, GREY, false, true};
const TextColorData TextColorConfig::PercentText{Color::Hex(0xffffff), {}, GREY, false, true};
const TextColorData TextColorConfig::BodyText{GREY};
const TextColorData TextColorConfig::ChipsText{Color::Hex(0xa47af3)};
const TextColorData TextColorConfig::LoyaltyText{Color::Hex(0xfeae1a)};

void TextColorConfig::SetTextMeshColor(Ref<RichText> textMesh, const TextColorData& style) {
  textMesh->top = style.TopColor;
  // Without a gradient the bottom repeats the top, so the clear default of BottomColor isn't used.
  textMesh->bottom = style.useGradient ? style.BottomColor : style.TopColor;
  // A material that has no such colour gets no override.
  if (style.useBorder && textMesh->MaterialColor(BORDER)) textMesh->overrides.Set(BORDER, style.BorderColor);
}

}  // namespace Velmora
