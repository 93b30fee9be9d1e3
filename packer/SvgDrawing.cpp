#include "packer/SvgDrawing.h"

#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <sstream>

#include "packer/Files.h"
#include "packer/Photo.h"
#include "packer/SvgCheck.h"
#include "packer/XmlSource.h"

namespace Velmora {
namespace {

constexpr int MAX_SPRITE_SIDE = 2040;  // with its border it fits on a sheet
constexpr double UNITS_PER_INCH = 96;  // as drawing programs have it

/// Millimetres never make quite a whole number.
float Pixels(float units) { return std::ceil(units - 0.01f); }

/// The numbers of an attribute; none when it is absent.
std::vector<float> Numbers(const XmlElement& tag, const char* name, size_t count, const std::string& where) {
  const auto attribute = tag.Attribute(name);
  if (!attribute) return {};
  std::istringstream in(*attribute);
  std::vector<float> numbers;
  for (float number; in >> number;) numbers.push_back(number);
  if (numbers.size() != count)
    throw PackError(fmt::format("{}: {}=\"{}\" wants {} number(s)", where, name, *attribute, count));
  return numbers;
}

struct Freeing {
  void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
  void operator()(GInputStream* stream) const { g_object_unref(stream); }
  void operator()(GError* error) const { g_error_free(error); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(cairo_t* cairo) const { cairo_destroy(cairo); }
};
template <class T>
using Held = std::unique_ptr<T, Freeing>;

/// A drawing as the library has read it.
class Rendering {
 public:
  Rendering(const std::string& svg, const std::string& where) : where(where) {
    const Held<GInputStream> stream(
        g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
    // Without a place of its own it can read no other file, of which the cache wouldn't know. Without limits
    // it may hold a large photo.
    handle.reset(
        rsvg_handle_new_from_stream_sync(stream.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
    Check(handle != nullptr);
    rsvg_handle_set_dpi(handle.get(), UNITS_PER_INCH);
  }

  /// In units, whatever it is given in. One that fills its page is as large as what it shows.
  Vector2 Size() const {
    gdouble wide = 0, high = 0;
    if (rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &wide, &high))
      return {float(wide), float(high)};
    RsvgLength width{}, height{};
    RsvgRectangle shown{};
    gboolean isShownGiven = false;
    rsvg_handle_get_intrinsic_dimensions(handle.get(), nullptr, &width, nullptr, &height, &isShownGiven,
                                         &shown);
    if (!isShownGiven || width.unit != height.unit) throw PackError(where + ": <svg> wants width and height");
    return {float(shown.width), float(shown.height)};
  }

  Picture Draw(Vector2 size, int width, int height) {
    Picture picture{width, height, std::vector<std::uint8_t>(size_t(width) * size_t(height) * 4)};
    const Held<cairo_surface_t> surface(cairo_image_surface_create_for_data(
        picture.pixels.data(), CAIRO_FORMAT_ARGB32, width, height, width * 4));
    const Held<cairo_t> cairo(cairo_create(surface.get()));
    cairo_scale(cairo.get(), width / size.x, height / size.y);
    const RsvgRectangle viewport{0, 0, size.x, size.y};
    Check(rsvg_handle_render_document(handle.get(), cairo.get(), &viewport, &error));
    cairo_surface_flush(surface.get());
    // Cairo keeps blue first.
    for (size_t i = 0; i < picture.pixels.size(); i += 4) std::swap(picture.pixels[i], picture.pixels[i + 2]);
    return picture;
  }

 private:
  void Check(bool isGood) const {
    if (isGood) return;
    const Held<GError> held(error);
    throw PackError(fmt::format("{}: {}", where, error ? error->message : "can't be drawn"));
  }

  const std::string where;
  GError* error = nullptr;
  Held<RsvgHandle> handle;
};

}  // namespace

SvgDrawing::SvgDrawing(const std::filesystem::path& svg, std::string sharedDefinitions)
    : path(svg), text(ReadWhole(svg)), definitions(std::move(sharedDefinitions)) {
  // On one line, so that the lines in librsvg's complaints stay those of the drawing.
  std::replace(definitions.begin(), definitions.end(), '\n', ' ');

  std::filesystem::path file = svg;
  file.replace_extension(".table");
  if (std::filesystem::exists(file))
    table = ReadTable(file);
  else
    table = {{"name"}, {{svg.stem().string()}}};
  if (table.columns[0] != "name") throw PackError(file.string() + ": the first column has to be \"name\"");
}

DrawnSprite SvgDrawing::Draw(size_t row) const {
  const std::string where = fmt::format("{} ({})", path.string(), Name(row));
  std::string svg = WithoutRemarks(Filled(text, table, row, path));
  const XmlElement tag = CheckSvg(path, svg, definitions);
  std::string inserted = tag.Attribute("xmlns") ? "" : " xmlns=\"http://www.w3.org/2000/svg\"";
  if (!tag.Attribute("xmlns:xlink")) inserted += " xmlns:xlink=\"http://www.w3.org/1999/xlink\"";
  // Of two that have one name the first holds, and that is to be the drawing's own.
  if (const size_t end = svg.rfind("</"); end != svg.npos)
    svg.insert(end, "<defs>" + definitions + "</defs>");
  svg.insert(tag.Place() + tag.Name().size(), inserted);
  Rendering rendering(svg, where);

  DrawnSprite sprite{.name = Name(row), .size = rendering.Size()};
  const auto given = Numbers(tag, "data-scale", 1, where);
  const float scale = given.empty() ? 1 : given[0];
  const float pixelsWide = Pixels(sprite.size.x * scale), pixelsHigh = Pixels(sprite.size.y * scale);
  if (!(pixelsWide >= 1 && pixelsHigh >= 1 && pixelsWide <= MAX_SPRITE_SIDE && pixelsHigh <= MAX_SPRITE_SIDE))
    throw PackError(
        fmt::format("{}: {} x {} pixels; at most {} a side fit on a sheet, data-scale=\"0.5\" halves them",
                    where, pixelsWide, pixelsHigh, MAX_SPRITE_SIDE));
  if (const auto slice = Numbers(tag, "data-slice", 4, where); !slice.empty())
    sprite.left = slice[0], sprite.top = slice[1], sprite.right = slice[2], sprite.bottom = slice[3];
  if (const auto anchor = Numbers(tag, "data-anchor", 2, where); !anchor.empty())
    sprite.anchor = {anchor[0], anchor[1]};
  sprite.picture = rendering.Draw(sprite.size, int(pixelsWide), int(pixelsHigh));
  return sprite;
}

DrawnSprite ReadPhotoSprite(const std::filesystem::path& photo) {
  Picture picture = ReadPhoto(photo, MAX_SPRITE_SIDE);
  const Vector2 size{float(picture.width), float(picture.height)};
  return {.name = photo.stem().string(), .picture = std::move(picture), .size = size};
}

}  // namespace Velmora
