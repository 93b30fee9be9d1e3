#include "packer/SvgDrawing.h"

#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <librsvg/rsvg.h>
#include <mutex>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "engine/assets/PictureFile.h"
#include "packer/Files.h"
#include "packer/SvgCheck.h"

namespace Velmora {
namespace {

constexpr int MAX_SPRITE_SIDE = 2040;  // with its border it fits on a sheet

/// librsvg takes another face without a word when a family is missing, so it is asked for by name.
void CheckFamilies(const std::string& svg, const std::string& where) {
  static std::mutex mutex;
  static std::set<std::string> known;
  constexpr std::string_view KEY = "font-family";
  for (size_t at = svg.find(KEY); at != std::string::npos; at = svg.find(KEY, at + 1)) {
    const size_t start = svg.find_first_not_of(" =:\"'", at + KEY.size());
    const std::string family = svg.substr(start, svg.find_first_of(",;\"'", start) - start);
    const std::lock_guard lock(mutex);
    if (known.contains(family)) continue;
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcFontSet* found = FcFontList(nullptr, wanted, nullptr);
    const bool exists = found && found->nfont > 0;
    if (found) FcFontSetDestroy(found);
    FcPatternDestroy(wanted);
    if (!exists) throw PackError(fmt::format("{}: the font family \"{}\" is not installed", where, family));
    known.insert(family);
  }
}

struct RootTag {
  size_t end;  // of its last letter before ">"
  pugi::xml_document attributes;
};

RootTag FindRoot(const std::string& svg, const std::string& where) {
  const size_t start = svg.find("<svg");
  char quote = 0;
  for (size_t i = start; i < svg.size(); i++) {
    if (quote) {
      if (svg[i] == quote) quote = 0;
    } else if (svg[i] == '"' || svg[i] == '\'') {
      quote = svg[i];
    } else if (svg[i] == '>') {
      RootTag root{i};
      const auto parsed = root.attributes.load_string((svg.substr(start, i - start) + "/>").c_str());
      if (parsed) return root;
      break;
    }
  }
  throw PackError(where + ": no readable <svg ...> tag");
}

/// The numbers of an attribute; none when it is absent.
std::vector<float> Numbers(const pugi::xml_node& tag, const char* name, size_t count,
                           const std::string& where) {
  const auto attribute = tag.attribute(name);
  if (!attribute) return {};
  std::istringstream in(attribute.value());
  std::vector<float> numbers;
  for (float number; in >> number;) numbers.push_back(number);
  if (numbers.size() != count)
    throw PackError(fmt::format("{}: {}=\"{}\" wants {} number(s)", where, name, attribute.value(), count));
  return numbers;
}

struct Freeing {
  void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
  void operator()(GInputStream* stream) const { g_object_unref(stream); }
  void operator()(GFile* file) const { g_object_unref(file); }
  void operator()(GError* error) const { g_error_free(error); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(cairo_t* cairo) const { cairo_destroy(cairo); }
};
template <class T>
using Held = std::unique_ptr<T, Freeing>;

Picture Render(const std::string& svg, const std::filesystem::path& path, int width, int height,
               const std::string& where) {
  GError* error = nullptr;
  const auto check = [&](bool good) {
    if (good) return;
    const Held<GError> held(error);
    throw PackError(fmt::format("{}: {}", where, error ? error->message : "can't be drawn"));
  };
  const Held<GFile> base(g_file_new_for_path(path.c_str()));
  const Held<GInputStream> stream(
      g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
  const Held<RsvgHandle> handle(
      rsvg_handle_new_from_stream_sync(stream.get(), base.get(), RSVG_HANDLE_FLAGS_NONE, nullptr, &error));
  check(handle != nullptr);

  Picture picture{width, height, std::vector<std::uint8_t>(size_t(width) * size_t(height) * 4)};
  const Held<cairo_surface_t> surface(cairo_image_surface_create_for_data(
      picture.pixels.data(), CAIRO_FORMAT_ARGB32, width, height, width * 4));
  const Held<cairo_t> cairo(cairo_create(surface.get()));
  const RsvgRectangle viewport{0, 0, double(width), double(height)};
  check(rsvg_handle_render_document(handle.get(), cairo.get(), &viewport, &error));
  cairo_surface_flush(surface.get());
  // Cairo keeps blue first.
  for (size_t i = 0; i < picture.pixels.size(); i += 4) std::swap(picture.pixels[i], picture.pixels[i + 2]);
  return picture;
}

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
  std::string svg = Filled(text, table, row, path);
  CheckSvg(path, svg, definitions);
  CheckFamilies(svg, where);
  const RootTag root = FindRoot(svg, where);
  const pugi::xml_node tag = root.attributes.first_child();

  const auto width = Numbers(tag, "width", 1, where), height = Numbers(tag, "height", 1, where);
  if (width.empty() || height.empty()) throw PackError(where + ": <svg> wants width and height");
  DrawnSprite sprite{.name = Name(row), .size = {width[0], height[0]}};
  const auto given = Numbers(tag, "data-scale", 1, where);
  const float scale = given.empty() ? 1 : given[0];
  const float pixelsWide = std::ceil(width[0] * scale), pixelsHigh = std::ceil(height[0] * scale);
  if (!(pixelsWide >= 1 && pixelsHigh >= 1 && pixelsWide <= MAX_SPRITE_SIDE && pixelsHigh <= MAX_SPRITE_SIDE))
    throw PackError(
        fmt::format("{}: {} x {} pixels; at most {} a side fit on a sheet, data-scale=\"0.5\" halves them",
                    where, pixelsWide, pixelsHigh, MAX_SPRITE_SIDE));
  if (const auto slice = Numbers(tag, "data-slice", 4, where); !slice.empty())
    sprite.left = slice[0], sprite.top = slice[1], sprite.right = slice[2], sprite.bottom = slice[3];
  if (const auto anchor = Numbers(tag, "data-anchor", 2, where); !anchor.empty())
    sprite.anchor = {anchor[0], anchor[1]};

  std::string inserted = tag.attribute("xmlns") ? "" : " xmlns=\"http://www.w3.org/2000/svg\"";
  if (!tag.attribute("xmlns:xlink")) inserted += " xmlns:xlink=\"http://www.w3.org/1999/xlink\"";
  if (!tag.attribute("viewBox")) inserted += fmt::format(" viewBox=\"0 0 {} {}\"", width[0], height[0]);
  // Of two that have one name the first holds, and that is to be the drawing's own.
  if (const size_t end = svg.rfind("</svg>"); end != svg.npos)
    svg.insert(end, "<defs>" + definitions + "</defs>");
  svg.insert(root.end, inserted);
  sprite.picture = Render(svg, path, int(pixelsWide), int(pixelsHigh), where);
  return sprite;
}

DrawnSprite ReadPngSprite(const std::filesystem::path& png) {
  std::optional<Picture> picture = ReadPng(ReadWhole(png));
  if (!picture || picture->width > MAX_SPRITE_SIDE || picture->height > MAX_SPRITE_SIDE)
    throw PackError(fmt::format("{}: not a PNG of at most {} pixels a side", png.string(), MAX_SPRITE_SIDE));
  const Vector2 size{float(picture->width), float(picture->height)};
  return {.name = png.stem().string(), .picture = std::move(*picture), .size = size};
}

}  // namespace Velmora
