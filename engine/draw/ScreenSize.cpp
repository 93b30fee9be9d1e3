/*
 * Polls the screen's size in the input phase and raises Changed when it differs from the last.
 */
#include "engine/draw/ScreenSize.h"

#include "engine/draw/gpu/Gpu.h"
#include "engine/world/World.h"

namespace Velmora {

ScreenSize::ScreenSize() : last(The<Gpu>().Size()) {
  World::Get().At(Phase::Input, [this] {
    const Vector2 size = The<Gpu>().Size();
    if (std::exchange(last, size) != size) Changed.Raise();
  });
}

}  // namespace Velmora
