#pragma once
#include "engine/draw/Renderer.h"

namespace Velmora {

enum class MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask };

/// A window, or a hole, for those of the sprites below it that ask for one. They do so by a number of their
/// material, in templates `"overrides": {"_MaskInteraction": 1}`.
class SpriteMask : public Component {
 public:
  static void Describe(ClassTable& table);
  static constexpr std::string_view INTERACTION = "_MaskInteraction";

  /// In its object's own space.
  Rect area;

  /// The parts in which it shows, by the nearest mask above it; none for one that no mask concerns.
  static std::vector<ClipArea> WindowsOf(const Renderer& renderer);
};

}  // namespace Velmora
