/*
 * Holds how each kind of writing looks, in a constant table that is read with the `Look` value as
 * its index.
 */
#include "engine/text/TextLook.h"

namespace Velmora {
namespace {

// The entries stand in the order of `Look`: 0 is `Label`, 4 is `Body`. A new look has to go to the
// same place in both. Fields left out keep the defaults of `TextLook`: without `.edgeWidth` it is
// 0, and `AddLetters` then adds no edge.
constexpr TextLook LOOKS[] = {
    {.face = "League Spartan ExtraBold",
     .top = Color::Hex(0xffffff),
     .bottom = Color::Hex(0xfff1d6),
     .edge = Color::Hex(0x2a1238),
     .edgeWidth = 0.07f,
     .shadow = Color::Hex(0x0a0412, 0.55f),
     .shadowOffset = {0, -0.06f},
     .shadowGrowth = 0.07f,
     .shadowBlur = 0.08f},
    {.face = "League Spartan ExtraBold",
     .top = Color::Hex(0x5c2c04),
     .bottom = Color::Hex(0x7a3d08),
     .shadow = Color::Hex(0xfff4cf, 0.75f),
     .shadowOffset = {0, -0.04f}},
    {.face = "League Spartan ExtraBold",
     .top = Color::Hex(0xfff4d0),
     .bottom = Color::Hex(0xffb437),
     .edge = Color::Hex(0x4a2206),
     .edgeWidth = 0.07f,
     .shadow = Color::Hex(0x000000, 0.6f),
     .shadowOffset = {0, -0.06f},
     .shadowGrowth = 0.07f,
     .shadowBlur = 0.08f},
    {.face = "Lobster Two Bold",
     .top = Color::Hex(0xffffff),
     .bottom = Color::Hex(0xffe08a),
     .edge = Color::Hex(0x5c0a14),
     .edgeWidth = 0.08f,
     .shadow = Color::Hex(0x1c0c2c, 0.55f),
     .shadowOffset = {0, -0.06f},
     .shadowGrowth = 0.08f,
     .shadowBlur = 0.08f},
    {.face = "Quicksand Bold",
     .top = Color::Hex(0xfdf3ff),
     .bottom = Color::Hex(0xfdf3ff),
     .shadow = Color::Hex(0x0a0412, 0.6f),
     .shadowOffset = {0, -0.04f},
     .shadowGrowth = 0.02f,
     .shadowBlur = 0.1f},
    {.face = "Linux Libertine Bold",
     .top = Color::Hex(0xffe9a8, 0.85f),
     .bottom = Color::Hex(0xffe9a8, 0.85f),
     .spacing = 0.12f},
};

}  // namespace

// The table lives as long as the program, so `TextLayout` can keep the reference.
const TextLook& LookOf(Look look) { return LOOKS[int(look)]; }

}  // namespace Velmora
