/*
 * Measures letters and draws them into one shared picture of distances to their edges. FreeType
 * opens a face and draws its letters, HarfBuzz gives advances and kerning. Each Font keeps what it
 * has worked out, and borrows a letter that it lacks from the first face that has it. A new glyph
 * goes from FreeType's coverage through DistancesOf to a place from Fonts::Reserve, and is never
 * moved or removed afterwards.
 */
#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>

#include "engine/assets/Bundle.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/text/DistancePicture.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

constexpr int PICTURE_WIDTH = 1024, PICTURE_GROWTH = 512;
/// What every graphics chip takes.
constexpr int GREATEST_PICTURE_HEIGHT = 4096;
/// Of a letter that no face has.
constexpr float BLANK_ADVANCE = 0.55f;

}  // namespace

// Fonts declares its library before its faces, so it is destroyed after them; FT_Done_FreeType
// would otherwise close faces that ~Face still has to close.
struct Fonts::Library {
  FT_Library freetype = nullptr;
  Library() { FT_Init_FreeType(&freetype); }
  ~Library() { FT_Done_FreeType(freetype); }
};

struct Font::Face {
  FT_Face letters = nullptr;
  hb_font_t* pairs = nullptr;
  hb_buffer_t* buffer = hb_buffer_create();

  ~Face() {
    hb_buffer_destroy(buffer);
    hb_font_destroy(pairs);
    FT_Done_Face(letters);
  }
  /// In units of the face; ligatures stay apart, since letters are placed one by one.
  int Width(const std::uint32_t* text, int length) {
    static const hb_feature_t APART[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u},
                                         {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u},
                                         {HB_TAG('c', 'a', 'l', 't'), 0, 0, ~0u}};
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, text, length, 0, length);
    hb_buffer_guess_segment_properties(buffer);
    // Must follow the guess, which sets a direction of its own.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(pairs, buffer, APART, std::size(APART));
    unsigned count = 0;
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    int width = 0;
    for (unsigned i = 0; i < count; ++i) width += positions[i].x_advance;
    return width;
  }
};

// Both libraries read from `bytes` without copying, so it must stay unchanged as long as `face`
// lives; it is declared before `face` and so outlives it. If the face can't be opened, `face`
// stays null, which marks the font as unusable, and the default measures remain.
Font::Font(Fonts& fonts, std::string content) : fonts(fonts), bytes(std::move(content)) {
  auto opened = std::make_unique<Face>();
  const auto* data = reinterpret_cast<const FT_Byte*>(bytes.data());
  if (FT_New_Memory_Face(fonts.library->freetype, data, FT_Long(bytes.size()), 0, &opened->letters)) return;
  FT_Set_Pixel_Sizes(opened->letters, 0, unsigned(LETTER_SIZE));
  hb_blob_t* blob =
      hb_blob_create(bytes.data(), unsigned(bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shapes = hb_face_create(blob, 0);
  opened->pairs = hb_font_create(shapes);
  // Only gives up this function's own references: the font holds the face, and the face holds the
  // blob.
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
  face = std::move(opened);

  const float em = face->letters->units_per_EM;
  lineHeight = float(face->letters->height) / em;
  if (!FT_Load_Char(face->letters, 'H', FT_LOAD_NO_SCALE)) {
    capitals = float(face->letters->glyph->metrics.height) / em;
  }
}

Font::~Font() = default;

bool Font::Has(char32_t letter) const { return face && FT_Get_Char_Index(face->letters, letter) != 0; }

Font* Font::DrawerOf(char32_t letter) {
  if (Has(letter)) return this;
  const auto other =
      std::ranges::find_if(fonts.faces, [=](const auto& face) { return face.second->Has(letter); });
  return other == fonts.faces.end() ? nullptr : other->second.get();
}

// Divides by the drawer's own units, as faces differ: 500 of 1000 and 1024 of 2048 both give 0.5.
// The answer is kept, also for a letter that no face had when it was first asked for.
float Font::Advance(char32_t letter) {
  const auto [at, isNew] = advances.try_emplace(letter, BLANK_ADVANCE);
  if (!isNew) return at->second;
  const Font* const drawer = DrawerOf(letter);
  const std::uint32_t text = letter;
  if (drawer) at->second = float(drawer->face->Width(&text, 1)) / float(drawer->face->letters->units_per_EM);
  return at->second;
}

// The returned reference stays valid when more glyphs are added, since an unordered_map doesn't
// move its elements. A letter that can't be drawn is kept as an empty glyph and not tried again.
const Glyph& Font::GlyphOf(char32_t letter) {
  const auto [at, isNew] = glyphs.try_emplace(letter);
  Font* const drawer = isNew ? DrawerOf(letter) : nullptr;
  if (drawer) at->second = drawer->Draw(letter);
  return at->second;
}

float Font::Kerning(char32_t first, char32_t second) {
  if (!face) return 0;
  const auto [at, isNew] = kernings.try_emplace(std::uint64_t(first) << 32 | second);
  if (isNew) {
    const std::uint32_t both[] = {first, second};
    // What the pair's width differs from that of its letters alone: 1180 - 640 - 620 = -80 units,
    // at 1000 to the em -0.08.
    at->second = float(face->Width(both, 2) - face->Width(both, 1) - face->Width(both + 1, 1)) /
                 float(face->letters->units_per_EM);
  }
  return at->second;
}

Glyph Font::Draw(char32_t letter) {
  if (FT_Load_Char(face->letters, letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
  const FT_GlyphSlot slot = face->letters->glyph;
  // A letter without ink, such as a space, ends here and takes no room in the picture.
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) || slot->bitmap.width == 0) return {};

  const int width = int(slot->bitmap.width), height = int(slot->bitmap.rows);
  const Picture distances =
      DistancesOf(slot->bitmap.buffer, width, height, slot->bitmap.pitch, int(LETTER_REACH));
  const std::optional<Vector2> free = fonts.Reserve(distances.width, distances.height);
  if (!free) return {};
  const Vector2 room = *free;
  Picture& all = fonts.letters->picture;
  for (int y = 0; y < distances.height; ++y) {
    std::copy_n(&distances.pixels[std::size_t(y) * distances.width], distances.width,
                &all.pixels[(std::size_t(room.y) + y) * all.width + std::size_t(room.x)]);
  }
  fonts.letters->Changed(int(room.y), int(room.y) + distances.height);
  // `bitmap_top` counts upwards from the line, so the ink's y is its lower edge: a top of 30 and a
  // height of 44 give -14 / 64, about -0.22. `pixels` leaves out the border that DistancesOf has
  // added.
  return {.ink = {float(slot->bitmap_left) / LETTER_SIZE, float(slot->bitmap_top - height) / LETTER_SIZE,
                  float(width) / LETTER_SIZE, float(height) / LETTER_SIZE},
          .pixels = {room.x + LETTER_REACH, room.y + LETTER_REACH, float(width), float(height)}};
}

Fonts::Fonts() : library(std::make_unique<Library>()), blank(new Font(*this, "")) {
  letters->name = "letters";
  letters->holdsDistances = true;
}

Fonts::~Fonts() = default;

bool Fonts::Add(const std::string& name, std::string bytes) {
  // The first face of a name stays; the new bytes are dropped, and the answer is still true.
  if (Has(name)) return true;
  std::unique_ptr<Font> font(new Font(*this, std::move(bytes)));
  if (!font->face) return false;
  faces.emplace_back(name, std::move(font));
  return true;
}

void Fonts::Add(Bundle& bundle) {
  for (const std::string& path : bundle.PathsIn("fonts/")) {
    const std::shared_ptr<TextAsset> file = bundle.Asset<TextAsset>(path);
    if (!file || !Add(file->name, file->text)) LogError(path + " is no font");
  }
}

bool Fonts::Has(std::string_view name) const {
  return std::any_of(faces.begin(), faces.end(), [&](const auto& face) { return face.first == name; });
}

Font& Fonts::Find(std::string_view name) {
  for (const auto& [known, font] : faces) {
    if (known == name) return *font;
  }
  return faces.empty() ? *blank : *faces[0].second;
}

// Fills shelves from left to right, each as high as its highest letter. With shelfX at 950, a
// width of 100 would reach 1050, beyond 1024, so a new shelf begins below.
std::optional<Vector2> Fonts::Reserve(int width, int height) {
  if (shelfX + width > PICTURE_WIDTH) shelfY += shelfHeight, shelfX = shelfHeight = 0;
  if (width > PICTURE_WIDTH || shelfY + height > GREATEST_PICTURE_HEIGHT) {
    if (!std::exchange(isFull, true)) LogError("There is no room for more letters; new ones stay blank");
    return {};
  }
  const Vector2 room{float(shelfX), float(shelfY)};
  shelfX += width;
  shelfHeight = std::max(shelfHeight, height);
  Picture& picture = letters->picture;
  // Only the height grows, so the letters already placed keep their offsets. A shelf that ends at
  // 590 takes the picture from 512 to 1024 rows.
  while (picture.height < shelfY + shelfHeight) {
    picture.width = PICTURE_WIDTH;
    picture.height += PICTURE_GROWTH;
    picture.pixels.resize(std::size_t(picture.width) * picture.height);
  }
  return room;
}

}  // namespace Velmora
