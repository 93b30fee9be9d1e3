#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "engine/scene/FieldType.h"

namespace Velmora {

/// What templates may call the layers instead of their numbers. The game fills `The<LayerNames>()`.
struct LayerNames {
  std::array<std::string, 32> names;

  /// A name or a number; throws when there is no such layer.
  int Read(const Json& json) const;
};

/// Bit 1 << layer for each of some layers. In templates a list of layers, or the bits as a number.
struct LayerMask {
  std::uint32_t bits;

  constexpr LayerMask(std::uint32_t bits = 0) : bits(bits) {}
  constexpr operator std::uint32_t() const { return bits; }
  constexpr void operator|=(std::uint32_t more) { bits |= more; }
  constexpr void operator&=(std::uint32_t kept) { bits &= kept; }
};

template <>
struct FieldType<LayerMask> : PlainField<LayerMask> {
  static void Read(LayerMask& field, const Json& json, FieldContext& context);
};

}  // namespace Velmora
