#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/draw/gpu/Picture.h"
#include "packer/Files.h"

namespace Velmora {

/// A sprite as drawn, before it has a place on a sheet.
struct DrawnSprite {
  std::string name;
  Picture picture;
  /// Width and height in units.
  Vector2 size;
  Vector2 anchor{0.5f, 0.5f};
  float left = 0, bottom = 0, right = 0, top = 0;
};

/// An SVG source with the rows of its table: one sprite a row, or just one without a table.
class SvgDrawing {
 public:
  /// Reads the drawing, the `.table` of the same name beside it, and the shared definitions it may use.
  SvgDrawing(const std::filesystem::path& svg, std::string sharedDefinitions);

  std::vector<std::vector<std::string>>& Rows() { return table.rows; }
  size_t Count() const { return table.rows.size(); }
  const std::string& Name(size_t row) const { return table.rows[row].front(); }
  /// May run on many threads at once. Throws `PackError` when the drawing can't be drawn as it says.
  DrawnSprite Draw(size_t row) const;

 private:
  std::filesystem::path path;
  std::string text, definitions;
  Table table;
};

/// A photo as it is.
DrawnSprite ReadPhotoSprite(const std::filesystem::path& photo);

}  // namespace Velmora
