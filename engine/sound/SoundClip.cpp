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

/// What the file says of itself.
struct Recording {
  double rate = 0;
  int channels = 0;
  double seconds = 0;
  /// What the decoder may make of it, where that can be more.
  double mostSeconds = 0;
};

// The chunks of wav and aif files are read as the decoder does it, or it might take in others than were
// checked.

Recording ReadWav(std::string& file) {
  const Bytes bytes{file};
  Recording found;
  double bytesPerSecond = 0, size = 0;
  for (std::size_t at = 12, length = 0; at + 8 <= bytes.all.size() && !size; at += 8 + length + length % 2) {
    length = bytes.Little(at + 4, 4);
    if (bytes.Says("fmt ", at) && !found.rate) {
      found.channels = int(bytes.Little(at + 10, 2));
      found.rate = double(bytes.Little(at + 12, 4));
      bytesPerSecond = found.rate * found.channels * double(bytes.Little(at + 22, 2)) / 8;
    }
    if (!bytes.Says("data", at)) continue;
    // It may announce more than there is, as a recorder does that was switched off.
    length = std::min(length, file.size() - at - 8);
    for (int i = 0; i < 4; ++i) file[at + 4 + i] = char(length >> 8 * i);
    size = double(length);
  }
  found.seconds = Divide(size, bytesPerSecond);
  return found;
}

Recording ReadAif(const Bytes& bytes) {
  Recording found;
  bool hasSamples = false;
  for (std::size_t at = 12, length = 0; at + 8 <= bytes.all.size() && !(found.rate && hasSamples);
       at += 8 + length) {
    length = bytes.Big(at + 4, 4);
    hasSamples |= bytes.Says("SSND", at);
    if (!bytes.Says("COMM", at)) continue;
    found.channels = int(bytes.Big(at + 8, 2));
    // The rate is an 80-bit number: exponent, then 64 bits after the point.
    const int exponent = static_cast<int>(bytes.Big(at + 16, 2) & 0x7fff) - 16383 - 63;
    found.rate = std::ldexp(double(bytes.Big(at + 18, 8)), exponent);
    found.mostSeconds = Divide(double(bytes.Big(at + 10, 4)), found.rate);
    // A file that was cut off holds less than it announces.
    const double bytesPerSecond = found.rate * found.channels * double(bytes.Big(at + 14, 2)) / 8;
    found.seconds = std::min(found.mostSeconds, Divide(double(bytes.all.size()), bytesPerSecond));
  }
  return found;
}

/// Only Vorbis.
Recording ReadOgg(const Bytes& bytes) {
  const std::size_t head = 27 + bytes.Byte(26);
  if (!bytes.Says("\x01vorbis", head)) return {};
  Recording found{.rate = double(bytes.Little(head + 12, 4)), .channels = bytes.Byte(head + 11)};
  double packets = 0;
  for (std::size_t page = 0; page != bytes.all.npos; page = bytes.all.find("OggS", page + 4)) {
    constexpr int BEGINS = 2;
    if (page > 0 && bytes.Byte(page + 5) & BEGINS) throw std::runtime_error("has more than one sound");
    for (int part = bytes.Byte(page + 26); part > 0; --part) packets += bytes.Byte(page + 26 + part) < 255;
    found.seconds = Divide(double(bytes.Little(page + 6, 8)), found.rate);
  }
  const double packetSamples = double(1 << (bytes.Byte(head + 28) >> 4)) / 2;
  found.mostSeconds = Divide(packets * packetSamples, found.rate);
  return found;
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

/// Leaves nothing in the file but its sound: the decoder would believe whatever sizes stand in a tag.
Recording ReadMp3(std::string& file) {
  const Bytes bytes{file};
  std::size_t at = 0;
  if (bytes.Says("ID3", 0)) {
    for (int i = 6; i < 10; ++i) at = at << 7 | (bytes.Byte(i) & 0x7f);
    at += 10;
  }
  Recording found{.rate = 44100, .channels = 2};  // all that there are will do
  std::string frames;
  while (at < file.size()) {
    const std::optional<Mp3Frame> frame = ReadMp3Frame(bytes, at);
    if (frame) frames.append(file, at, frame->size), found.seconds += frame->seconds;
    at += frame ? frame->size : 1;
  }
  file = std::move(frames);
  return found;
}

Recording Read(std::string& file) {
  const Bytes bytes{file};
  if (bytes.Says("RIFF", 0) && bytes.Says("WAVE", 8)) return ReadWav(file);
  if (bytes.Says("FORM", 0) && bytes.Says("AIF", 8)) return ReadAif(bytes);
  if (bytes.Says("OggS", 0)) return ReadOgg(bytes);
  if (bytes.Says("ID3", 0) || ReadMp3Frame(bytes, 0)) return ReadMp3(file);
  return {};
}

}  // namespace

std::shared_ptr<SoundClip> ReadSoundClip(std::string name, std::string file) {
  constexpr double LONGEST_SECONDS = 600, LOWEST_RATE = 4000, HIGHEST_RATE = 96'000;
  constexpr int MOST_CHANNELS = 2;
  const Recording found = Read(file);
  const auto seconds = float(found.seconds);
  if (!(seconds > 0)) throw std::runtime_error("is no sound: expected aif, wav, mp3 or ogg");
  // The decoder reckons with what follows from these, and makes no room for more.
  if (std::max(found.seconds, found.mostSeconds) > LONGEST_SECONDS || found.channels > MOST_CHANNELS ||
      found.rate < LOWEST_RATE || found.rate > HIGHEST_RATE)
    throw std::runtime_error("is damaged: no sound is like that");
  auto clip = std::make_shared<SoundClip>();
  clip->name = std::move(name);
  clip->file = std::move(file);
  clip->seconds = seconds;
  return clip;
}

}  // namespace Velmora
