/*
 * Turns raw bytes into base64, percent escapes and zlib streams, and reads base64 and zlib back.
 * No state outlives a call. ToBase64Url only rewrites what ToBase64 made, and FromBase64 reads
 * both forms. The two readers, FromBase64 and Inflate, return none for input they can't take, so
 * callers must check before they use the bytes.
 */
#include "engine/value/Encoding.h"

#include <algorithm>
#include <zlib.h>

namespace Velmora {
namespace {

constexpr std::string_view BASE64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Folds the address alphabet onto the usual one before the search. "=" gives -1 like any foreign
// character, so FromBase64 has to deal with it first.
int Base64Digit(char c) {
  if (c == '-') c = '+';
  if (c == '_') c = '/';
  const std::size_t digit = BASE64.find(c);
  return digit == BASE64.npos ? -1 : int(digit);
}

bool IsUnreserved(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_' ||
         c == '.' || c == '~';
}

const Bytef* Bytes(std::string_view text) { return reinterpret_cast<const Bytef*>(text.data()); }

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    std::uint32_t group = 0;
    for (std::size_t k = 0; k < 3; ++k)
      group = group << 8 | (i + k < bytes.size() ? std::uint8_t(bytes[i + k]) : 0u);
    // A group with n real bytes has n + 1 digits, the rest is "=". The single byte "M" (0x4D)
    // gives "TQ==".
    for (std::size_t k = 0; k < 4; ++k)
      text += i + k <= bytes.size() ? BASE64[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  std::uint32_t bits = 0;
  int count = 0, digits = 0;
  bool ended = false;
  for (const char c : text) {
    if (c == ' ' || (c >= '\t' && c <= '\r')) continue;
    if (c == '=') {
      ended = true;
      continue;
    }
    const int digit = Base64Digit(c);
    if (digit < 0 || ended) return std::nullopt;
    ++digits;
    bits = bits << 6 | std::uint32_t(digit);
    count += 6;
    // At most 6 bits wait between rounds. Older ones stay in `bits`, but the cast to char cuts
    // them off.
    if (count >= 8) bytes += char(bits >> (count -= 8));
  }
  // One digit left over holds only 6 bits, too few for a byte. Two or three are fine: "TQ" gives
  // "M".
  if (digits % 4 == 1) return std::nullopt;
  return bytes;
}

std::string ToBase64Url(std::string_view bytes) {
  std::string text = ToBase64(bytes);
  // Without any "=" the search gives npos, and the minimum keeps the whole text.
  text.resize(std::min(text.find('='), text.size()));
  std::replace(text.begin(), text.end(), '+', '-');
  std::replace(text.begin(), text.end(), '/', '_');
  return text;
}

std::string EscapeUrl(std::string_view text) {
  static constexpr char HEX[] = "0123456789ABCDEF";
  // Dots are unreserved and would pass as they are, so these two texts are escaped whole: ".."
  // becomes "%2E%2E".
  const bool onlyDots = text == "." || text == "..";
  std::string escaped;
  for (const char c : text) {
    if (IsUnreserved(c) && !onlyDots) {
      escaped += c;
    } else {
      escaped += {'%', HEX[std::uint8_t(c) >> 4], HEX[c & 15]};
    }
  }
  return escaped;
}

std::optional<std::string> Inflate(std::string_view packed, std::size_t limit) {
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return std::nullopt;
  stream.next_in = const_cast<Bytef*>(Bytes(packed));
  stream.avail_in = uInt(packed.size());

  std::string bytes;
  int result = Z_OK;
  while (result == Z_OK && bytes.size() <= limit) {
    const std::size_t before = bytes.size();
    // Room grows by 4096 bytes at first, then doubles, with steps of at most 1 MiB. The loop ends
    // once the limit is passed, so a small stream can't unpack without bound.
    bytes.resize(before + std::clamp<std::size_t>(before, 4096, 1 << 20));
    stream.next_out = reinterpret_cast<Bytef*>(bytes.data() + before);
    stream.avail_out = uInt(bytes.size() - before);
    result = inflate(&stream, Z_NO_FLUSH);
    // Cuts off what inflate left unfilled, so the size is again the number of bytes unpacked.
    bytes.resize(bytes.size() - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || bytes.size() > limit) return std::nullopt;
  return bytes;
}

std::string Deflate(std::string_view bytes) {
  // `size` goes in as the room there is and comes back as the length used.
  uLongf size = compressBound(uLong(bytes.size()));
  std::string packed(size, '\0');
  compress2(reinterpret_cast<Bytef*>(packed.data()), &size, Bytes(bytes), uLong(bytes.size()), 9);
  packed.resize(size);
  return packed;
}

}  // namespace Velmora
