#pragma once
#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"

namespace Velmora {

/// A second colour by which a renderer is multiplied, its material's "_TintColor": for scripts that fade what
/// has a colour of its own.
struct Tint {
  static Color Of(Ref<Renderer> renderer) { return renderer->MaterialColor(NAME).value_or(Color()); }
  static void Set(Ref<Renderer> renderer, Color tint) { renderer->overrides.Set(NAME, tint); }
  static Tween To(Ref<Renderer> renderer, Color tint, float seconds) {
    return TweenTo(
        renderer, [](Renderer& r) { return Of(&r); }, [](Renderer& r, Color now) { Set(&r, now); }, tint,
        seconds, Ease::Linear);
  }

 private:
  static constexpr std::string_view NAME = "_TintColor";
};

}  // namespace Velmora
