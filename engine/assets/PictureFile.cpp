/*
 * Converts pictures between files and memory, where a pixel is four bytes: red, green, blue,
 * alpha. Colours from a PNG are multiplied by alpha after unpacking, and divided again in a copy
 * before one is written; sheets store the bytes as they stand. The announced size is checked
 * against MAX_PICTURE_SIDE before pixels are unpacked, so a small file can't demand a huge buffer.
 * Failed reads give no picture, and a failed WritePng gives an empty string.
 */
#include "engine/assets/PictureFile.h"

#include <SDL2/SDL_image.h>
#include <mutex>
#include <png.h>
#include <sys/mman.h>
#include <zstd.h>

namespace Velmora {
namespace {

/// Stands at the start of a sheet's file, in this machine's byte order; the pixels follow, compressed.
struct SheetHeader {
  char mark[4] = {'V', 'S', 'H', '1'};
  std::uint32_t width = 0, height = 0;
};

/// Room for pixels. Asking for large pages makes the first touch of a sheet's many megabytes several times as
/// fast.
std::vector<std::uint8_t> NewPixels(size_t size) {
  constexpr size_t PAGE = 4096, WORTHWHILE = 4 << 20;
  std::vector<std::uint8_t> pixels;
  pixels.reserve(size);
  if (size >= WORTHWHILE) {
    // Rounding up to a page skips less than PAGE bytes, so a length of size - PAGE still ends
    // inside the reserved memory. The advice must come before resize, whose zeros are the first
    // touch.
    const auto start = (reinterpret_cast<std::uintptr_t>(pixels.data()) + PAGE - 1) / PAGE * PAGE;
    madvise(reinterpret_cast<void*>(start), size - PAGE, MADV_HUGEPAGE);
  }
  pixels.resize(size);
  return pixels;
}

void MultiplyAlpha(std::vector<std::uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned alpha = pixels[i + 3];
    if (alpha == 255) continue;
    // Adding 127 rounds to the nearest: colour 200 at alpha 128 gives (25600 + 127) / 255 = 100.
    for (size_t c = i; c < i + 3; c++) pixels[c] = std::uint8_t((pixels[c] * alpha + 127) / 255);
  }
}

void DivideAlpha(std::vector<std::uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned alpha = pixels[i + 3];
    if (alpha == 255 || alpha == 0) continue;
    // Rounding loses a little: 100 at alpha 128 comes back as (25500 + 64) / 128 = 199, not 200. A
    // colour above its alpha would pass 255, hence the cap.
    for (size_t c = i; c < i + 3; c++)
      pixels[c] = std::uint8_t(std::min(255u, (pixels[c] * 255 + alpha / 2) / alpha));
  }
}

/// Of a size that is known to be allowed.
std::optional<Picture> ReadWithSdl(std::string_view bytes, const char* kind) {
  static std::once_flag prepared;
  std::call_once(prepared, [] { IMG_Init(IMG_INIT_JPG | IMG_INIT_PNG); });
  using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
  const Surface read(IMG_LoadTyped_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, kind),
                     SDL_FreeSurface);
  if (!read) return {};
  const Surface image(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!image) return {};
  Picture picture{image->w, image->h};
  for (int row = 0; row < image->h; row++) {
    // A surface's rows may be padded to pitch bytes, so each is copied without its padding.
    const auto* start = static_cast<const std::uint8_t*>(image->pixels) + size_t(row) * image->pitch;
    picture.pixels.insert(picture.pixels.end(), start, start + size_t(image->w) * 4);
  }
  return picture;
}

/// libpng's simple reader, which is the faster one, mixes up the rows of these.
bool IsInterlacedWith16Bits(std::string_view png) {
  // Signature, chunk length and type, width and height fill the first 24 bytes. ReadPngSize must
  // have accepted the bytes before, as no length is checked here.
  constexpr size_t BITS = 24, INTERLACING = 28;
  return png[BITS] == 16 && png[INTERLACING] != 0;
}

}  // namespace

bool IsSmallJpeg(std::string_view bytes) {
  const auto byte = [&](size_t at) { return unsigned(std::uint8_t(bytes[at])); };
  const auto number = [&](size_t at) { return byte(at) << 8 | byte(at + 1); };
  // Starts behind the two opening bytes. Nine must remain because a frame's width ends at at + 8.
  for (size_t at = 2; at + 9 <= bytes.size() && byte(at) == 0xff;) {
    const unsigned mark = byte(at + 1);
    const bool isFrame = mark >= 0xc0 && mark <= 0xcf && mark != 0xc4 && mark != 0xc8 && mark != 0xcc;
    if (isFrame) return number(at + 5) <= MAX_PICTURE_SIDE && number(at + 7) <= MAX_PICTURE_SIDE;
    // Some marks have no length behind them, and a zero is no mark at all.
    const bool standsAlone = mark <= 0x01 || (mark >= 0xd0 && mark <= 0xd9);
    // A length counts its own two bytes: from 2, a length of 16 leads to 2 + 2 + 16 = 20. A second
    // 0xff is filler, passed in a single step. Each case moves forward, so the walk ends.
    at += mark == 0xff ? 1 : standsAlone ? 2 : 2 + number(at + 2);
  }
  return false;
}

std::optional<Picture> ReadPicture(std::string_view bytes) {
  if (!bytes.starts_with("\xff\xd8\xff")) return ReadPng(bytes);
  // A JPEG has no alpha, so its pixels come out opaque and need no MultiplyAlpha.
  return IsSmallJpeg(bytes) ? ReadWithSdl(bytes, "JPG") : std::nullopt;
}

std::optional<Picture> ReadPng(std::string_view bytes) {
  std::optional<Picture> picture = ReadPngSize(bytes);
  if (!picture) return {};
  if (IsInterlacedWith16Bits(bytes)) {
    picture = ReadWithSdl(bytes, "PNG");
    if (!picture) return {};
  } else {
    png_image image{.version = PNG_IMAGE_VERSION};
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
    // Set after the begin call, which fills the image anew from the file, and before
    // PNG_IMAGE_SIZE, which depends on the format.
    image.format = PNG_FORMAT_RGBA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    picture->pixels = NewPixels(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), 0, nullptr)) return {};
  }
  MultiplyAlpha(picture->pixels);
  return picture;
}

std::string WritePng(const Picture& picture) {
  std::vector<std::uint8_t> pixels = picture.pixels;
  DivideAlpha(pixels);
  png_image image{.version = PNG_IMAGE_VERSION,
                  .width = png_uint_32(picture.width),
                  .height = png_uint_32(picture.height),
                  .format = PNG_FORMAT_RGBA,
                  .flags = PNG_IMAGE_FLAG_FAST};
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) return {};
  bytes.resize(size);
  return bytes;
}

std::optional<Picture> ReadPngSize(std::string_view bytes) {
  png_image image{.version = PNG_IMAGE_VERSION};
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
  // The begin call keeps a reader alive inside image; freeing it before the size check covers the
  // refusal too.
  png_image_free(&image);
  if (image.width > MAX_PICTURE_SIDE || image.height > MAX_PICTURE_SIDE) return {};
  return Picture{int(image.width), int(image.height)};
}

std::optional<Picture> ReadSheetSize(std::string_view bytes) {
  SheetHeader header;
  if (bytes.size() < sizeof header || std::memcmp(bytes.data(), header.mark, sizeof header.mark) != 0)
    return {};
  std::memcpy(&header, bytes.data(), sizeof header);
  bytes.remove_prefix(sizeof header);
  // Being unsigned, a side of 0 wraps to 4294967295 and is refused like 4097; 4096 gives 4095 and
  // passes.
  if (header.width - 1 >= MAX_PICTURE_SIDE || header.height - 1 >= MAX_PICTURE_SIDE) return {};
  // Zstandard's answers for an unknown size or an error are huge numbers, which no allowed size
  // equals.
  if (ZSTD_getFrameContentSize(bytes.data(), bytes.size()) != size_t(header.width) * header.height * 4)
    return {};
  return Picture{int(header.width), int(header.height)};
}

std::optional<Picture> ReadSheet(std::string_view bytes) {
  std::optional<Picture> picture = ReadSheetSize(bytes);
  if (!picture) return {};
  bytes.remove_prefix(sizeof(SheetHeader));
  const size_t size = size_t(picture->width) * picture->height * 4;
  picture->pixels = NewPixels(size);
  if (ZSTD_decompress(picture->pixels.data(), size, bytes.data(), bytes.size()) != size) return {};
  return picture;
}

std::string WriteSheet(const Picture& picture) {
  constexpr int LEVEL = 3;  // higher ones take much longer and save little
  const SheetHeader header{.width = unsigned(picture.width), .height = unsigned(picture.height)};
  std::string bytes(sizeof header + ZSTD_compressBound(picture.pixels.size()), '\0');
  std::memcpy(bytes.data(), &header, sizeof header);
  const size_t size = ZSTD_compress(bytes.data() + sizeof header, bytes.size() - sizeof header,
                                    picture.pixels.data(), picture.pixels.size(), LEVEL);
  bytes.resize(sizeof header + size);
  return bytes;
}

}  // namespace Velmora
