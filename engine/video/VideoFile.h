#pragma once
#include <memory>
#include <string>

#include "engine/draw/gpu/Picture.h"

namespace Velmora {

struct SoundClip;

/// Reads the pictures of a video, one after the other. Only MP4 and WebM are read, and nothing that a file
/// points to. What is damaged or beyond the limits throws `std::runtime_error`.
class VideoFile {
 public:
  static constexpr std::size_t MOST_BYTES = 64 << 20;
  static constexpr int MOST_PIXELS = 1920 * 1088, MOST_SOUND_SECONDS = 180;

  /// May run on any thread.
  explicit VideoFile(std::string bytes);
  ~VideoFile();

  /// Its first sound track, whole; none without one.
  std::shared_ptr<SoundClip> sound;

  /// When the next picture is due, in seconds; at the end, when the last is over.
  double NextSeconds() const;
  bool IsAtEnd() const;
  /// Gives the next picture, and goes on to the one after it.
  void Take(Picture& picture);
  void Rewind();

 private:
  class Track;

  const std::string bytes;
  std::unique_ptr<Track> pictures;
};

}  // namespace Velmora
