#include "engine/sound/SoundClip.h"

#include <stdexcept>

namespace Velmora {

namespace {

/// Reads numbers out of a file; what lies beyond its end is 0.
struct Bytes {
  std::string_view all;

  std::uint64_t Little(std::size_t at, int size) const {
    std::uint64_t value = 0;
    for (int i = size - 1; i >= 0; --i) value = value << 8 | Byte(at + i);
    return value;
  }
  std::uint64_t Big(std::size_t at, int size) const {
    std::uint64_t value = 0;
    for (int i = 0; i < size; ++i) value = value << 8 | Byte(at + i);
    return value;
  }
  std::uint8_t Byte(std::size_t at) const { return at < all.size() ? static_cast<std::uint8_t>(all[at]) : 0; }
  bool Says(std::string_view word, std::size_t at) const {
    return at <= all.size() && all.substr(at).starts_with(word);
  }
};

double Divide(double a, double b) { return b > 0 ? a / b : 0; }

/// Calls `visit(name, start, size)` for each part of a wav or aif file.
template <class Visit>
void EachChunk(const Bytes& bytes, std::uint64_t (Bytes::*number)(std::size_t, int) const,
               const Visit& visit) {
  for (std::size_t at = 12; at + 8 <= bytes.all.size();) {
    const std::size_t size = std::min<std::size_t>((bytes.*number)(at + 4, 4), bytes.all.size() - at - 8);
    visit(bytes.all.substr(at, 4), at + 8, size);
    at += 8 + size + size % 2;
  }
}

double WavSeconds(const Bytes& bytes) {
  double bytesPerSecond = 0, size = 0;
  EachChunk(bytes, &Bytes::Little, [&](std::string_view name, std::size_t start, std::size_t length) {
    if (name == "fmt ") bytesPerSecond = double(bytes.Little(start + 8, 4));
    if (name == "data") size = double(length);
  });
  return Divide(size, bytesPerSecond);
}

double AifSeconds(const Bytes& bytes) {
  double seconds = 0;
  EachChunk(bytes, &Bytes::Big, [&](std::string_view name, std::size_t start, std::size_t) {
    if (name != "COMM") return;
    // The rate is an 80-bit number: exponent, then 64 bits after the point.
    const int exponent = static_cast<int>(bytes.Big(start + 8, 2) & 0x7fff) - 16383 - 63;
    const double rate = std::ldexp(double(bytes.Big(start + 10, 8)), exponent);
    // A file that was cut off holds fewer than it announces.
    const double frameBytes = double(bytes.Big(start, 2) * bytes.Big(start + 6, 2)) / 8;
    seconds =
        Divide(std::min(double(bytes.Big(start + 2, 4)), Divide(double(bytes.all.size()), frameBytes)), rate);
  });
  return seconds;
}

double OggSeconds(const Bytes& bytes) {
  const std::size_t lastPage = bytes.all.rfind("OggS");
  const double samples = double(bytes.Little(lastPage + 6, 8));
  const std::size_t vorbis = bytes.all.find("\x01vorbis");
  if (vorbis != std::string_view::npos) return Divide(samples, double(bytes.Little(vorbis + 12, 4)));
  return bytes.all.find("OpusHead") != std::string_view::npos ? samples / 48000 : 0;
}

struct Mp3Frame {
  std::size_t size;
  double seconds;
};

std::optional<Mp3Frame> ReadMp3Frame(const Bytes& bytes, std::size_t at) {
  constexpr int KILOBITS[2][16] = {{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0},
                                   {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0}};
  constexpr int RATES[4] = {44100, 48000, 32000, 0};
  const auto header = static_cast<std::uint32_t>(bytes.Big(at, 4));
  const int version = header >> 19 & 3, layer = header >> 17 & 3;  // version 3 is MPEG 1, 2 is 2, 0 is 2.5
  if (header >> 21 != 0x7ff || version == 1 || layer != 1) return {};
  const bool isFirst = version == 3;
  const int rate = RATES[header >> 10 & 3] / (isFirst ? 1 : version == 2 ? 2 : 4);
  const int kilobits = KILOBITS[isFirst][header >> 12 & 15];
  if (!rate || !kilobits) return {};
  const int samples = isFirst ? 1152 : 576;
  const std::size_t padding = header >> 9 & 1;
  return Mp3Frame{samples / 8 * std::size_t(kilobits) * 1000 / rate + padding, double(samples) / rate};
}

double Mp3Seconds(const Bytes& bytes) {
  std::size_t at = 0;
  if (bytes.Says("ID3", 0)) {
    for (int i = 6; i < 10; ++i) at = at << 7 | (bytes.Byte(i) & 0x7f);
    at += 10;
  }
  double seconds = 0;
  while (at < bytes.all.size()) {
    const std::optional<Mp3Frame> frame = ReadMp3Frame(bytes, at);
    if (frame) seconds += frame->seconds;
    at += frame ? frame->size : 1;
  }
  return seconds;
}

double Seconds(const Bytes& bytes) {
  if (bytes.Says("RIFF", 0) && bytes.Says("WAVE", 8)) return WavSeconds(bytes);
  if (bytes.Says("FORM", 0) && bytes.Says("AIF", 8)) return AifSeconds(bytes);
  if (bytes.Says("OggS", 0)) return OggSeconds(bytes);
  if (bytes.Says("ID3", 0) || ReadMp3Frame(bytes, 0)) return Mp3Seconds(bytes);
  return 0;
}

}  // namespace

std::shared_ptr<SoundClip> ReadSoundClip(std::string name, std::string file) {
  const auto seconds = float(Seconds({file}));
  constexpr float LONGEST_SECONDS = 3600;
  if (seconds > LONGEST_SECONDS) throw std::runtime_error("is damaged: no sound lasts so long");
  if (!(seconds > 0)) throw std::runtime_error("is no sound: expected aif, wav, mp3 or ogg");
  auto clip = std::make_shared<SoundClip>();
  clip->name = std::move(name);
  clip->file = std::move(file);
  clip->seconds = seconds;
  return clip;
}

}  // namespace Velmora
