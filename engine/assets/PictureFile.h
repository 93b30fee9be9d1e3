#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/gpu/Picture.h"

namespace Velmora {

/// Larger pictures than this, in pixels a side, are refused.
constexpr int MAX_PICTURE_SIDE = 4096;
/// One that is fetched by itself may be no longer file.
constexpr std::size_t MAX_FETCHED_PICTURE_BYTES = 8 << 20;

/// Reads a PNG; none when it is damaged or too large.
std::optional<Picture> ReadPng(std::string_view bytes);
std::string WritePng(const Picture& picture);
/// A PNG or JPEG from anywhere; none for anything else. May be called on any thread.
std::optional<Picture> ReadPicture(std::string_view bytes);

/// The form in which sprite sheets are kept: ten times as fast to read as a PNG.
std::optional<Picture> ReadSheet(std::string_view bytes);
std::string WriteSheet(const Picture& picture);

/// Whether the size that a JPEG announces is allowed: nothing is unpacked before that is known.
bool IsSmallJpeg(std::string_view bytes);
/// Width and height without the pixels.
std::optional<Picture> ReadPngSize(std::string_view bytes);
std::optional<Picture> ReadSheetSize(std::string_view bytes);

}  // namespace Velmora
