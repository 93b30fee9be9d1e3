#pragma once
#include <fstream>

#include "engine/assets/PictureFile.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/world/World.h"

namespace Velmora {

/// Draws the running World's scene as it is now into a PNG file, also where a test has no real screen.
inline bool SavePicture(const std::string& file) {
  Gpu* screen = &The<Gpu>();
  std::unique_ptr<Gpu> own;
  if (screen->Driver() == "none") {
    const Vector2 size = screen->Size();
    own = OpenScreen({.width = int(size.x), .height = int(size.y), .offscreen = true});
    screen = own.get();
  }
  std::ofstream out(file, std::ios::binary);
  out << WritePng(The<Drawing>().TakePicture(*screen));
  return out.good();
}

}  // namespace Velmora
