/*
 * Decodes a video held in memory with FFmpeg: its pictures one at a time as RGBA, its sound at
 * once as a clip. Each `Track` opens the same bytes for itself, with its own read position, and
 * picks one stream. `Advance` asks the decoder for a frame and calls `Feed` until one comes.
 * FFmpeg's error codes become exceptions through `Checked` and `Made`. A `Track` only views the
 * bytes, so they must outlive it.
 */
#include "engine/video/VideoFile.h"

#include <cstring>
#include <stdexcept>

#include "engine/sound/SoundClip.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libswscale/swscale.h>
}

namespace Velmora {

namespace {

constexpr const char *FORMATS = "mov,matroska",
                     *CODECS = "h264,hevc,mpeg4,vp8,vp9,aac,mp3,mp3float,vorbis,opus";
constexpr int BUFFER_BYTES = 1 << 15, HIGHEST_SAMPLE_RATE = 48000;

int Checked(int answer) {
  if (answer >= 0) return answer;
  char words[AV_ERROR_MAX_STRING_SIZE];
  throw std::runtime_error(av_make_error_string(words, sizeof words, answer));
}

template <class T>
T* Made(T* made) {
  if (!made) throw std::runtime_error("It can't be decoded");
  return made;
}

template <class T, void (*free)(T**)>
using Held = std::unique_ptr<T, decltype([](T* held) { free(&held); })>;

// The buffer is freed through the context, not through the pointer first given, because FFmpeg may
// have put another in its place.
void FreeReader(AVIOContext** reader) {
  av_freep(&(*reader)->buffer);
  avio_context_free(reader);
}

void FreeScaler(SwsContext** scaler) { sws_freeContext(*scaler); }

// Lowest byte first, as WAV wants it: 44100 in four bytes becomes 44 AC 00 00 in hex.
void AppendNumber(std::string& bytes, std::uint32_t number, int size) {
  for (int i = 0; i < size; ++i) bytes += char(number >> 8 * i);
}

std::string WavFile(const std::string& samples, int channels, int rate) {
  std::string file = "RIFF";
  AppendNumber(file, std::uint32_t(36 + samples.size()), 4);
  file += "WAVEfmt ";
  // Each pair is a number and its width in bytes. Stereo at 48000 gives 192000 bytes a second, and
  // 4 bytes for one moment of both channels.
  const std::pair<int, int> format[] = {
      {16, 4}, {1, 2}, {channels, 2}, {rate, 4}, {rate * channels * 2, 4}, {channels * 2, 2}, {16, 2}};
  for (const auto& [number, size] : format) AppendNumber(file, number, size);
  file += "data";
  AppendNumber(file, std::uint32_t(samples.size()), 4);
  return file + samples;
}

}  // namespace

/// The pictures or the sound of a file, always one frame ahead.
class VideoFile::Track {
 public:
  Track(std::string_view bytes, AVMediaType kind) : bytes(bytes) {
    OpenFile();
    const AVCodec* codec = nullptr;
    index = av_find_best_stream(file.get(), kind, -1, -1, &codec, 0);
    // Without such a stream there is no decoder: `isAtEnd` stays true, and `Advance` must not be
    // called.
    if (index < 0) return;
    decoder.reset(Made(avcodec_alloc_context3(codec)));
    Checked(avcodec_parameters_to_context(decoder.get(), file->streams[index]->codecpar));
    // Both limits have to stand before `avcodec_open2`, which checks the codec's name. The context
    // frees the string itself, hence the copy.
    decoder->max_pixels = MOST_PIXELS;
    decoder->codec_whitelist = av_strdup(CODECS);
    Checked(avcodec_open2(decoder.get(), codec, nullptr));
    Advance();
  }

  bool isAtEnd = true;
  double seconds = 0;

  // The first frame is at 0, whatever its stamp. Stamps of 2.00, 2.04 and 2.08 give 0, 0.04 and
  // 0.08; at the end the last step is added once more, to 0.12, so that the last picture has a
  // duration too.
  void Advance() {
    isAtEnd = true;
    int answer;
    while ((answer = avcodec_receive_frame(decoder.get(), frame.get())) == AVERROR(EAGAIN)) Feed();
    if (answer == AVERROR_EOF) return void(seconds += frameSeconds);
    Checked(answer);
    isAtEnd = false;
    const double stamp = double(frame->best_effort_timestamp) * av_q2d(file->streams[index]->time_base);
    // Whatever the stamps say, it goes forward, and stands still for a few seconds at most.
    if (lastStamp) seconds += frameSeconds = std::clamp(stamp - *lastStamp, 0.001, 5.0);
    lastStamp = stamp;
  }

  void CopyPicture(Picture& picture) {
    const int width = frame->width, height = frame->height;
    // `sws_getCachedContext` returns the old scaler if it still fits and frees it otherwise, so
    // ownership is given up before the call.
    scaler.reset(
        Made(sws_getCachedContext(scaler.release(), width, height, AVPixelFormat(frame->format), width,
                                  height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr)));
    // The scaler writes beyond the ends of rows, for which only its own frames have room.
    const Held<AVFrame, av_frame_free> scaled(Made(av_frame_alloc()));
    scaled->width = width, scaled->height = height, scaled->format = AV_PIX_FMT_RGBA;
    Checked(av_frame_get_buffer(scaled.get(), 0));
    Checked(sws_scale(scaler.get(), frame->data, frame->linesize, 0, height, scaled->data, scaled->linesize));
    picture.width = width, picture.height = height;
    picture.pixels.resize(std::size_t(width) * height * 4);
    av_image_copy_plane(picture.pixels.data(), width * 4, scaled->data[0], scaled->linesize[0], width * 4,
                        height);
  }

  /// All that is left of it; of more than two channels the first two.
  std::shared_ptr<SoundClip> ReadSound() {
    if (isAtEnd) return {};
    const int channels = std::min(2, frame->ch_layout.nb_channels), rate = frame->sample_rate;
    // For stereo at 48000 Hz that is 34,560,000 bytes. A higher rate gets no more, so at 96000 Hz
    // the limit comes after 90 seconds.
    const std::size_t mostBytes =
        std::size_t(MOST_SOUND_SECONDS) * std::min(rate, HIGHEST_SAMPLE_RATE) * channels * 2;
    std::string samples;
    for (; !isAtEnd; Advance()) {
      // Checked for each frame, since the loop below reads one plane of floats per channel.
      if (frame->format != AV_SAMPLE_FMT_FLTP || frame->ch_layout.nb_channels < channels)
        throw std::runtime_error("Its sound is of an unknown kind");
      if (samples.size() > mostBytes) throw std::runtime_error("It is too long");
      for (int i = 0; i < frame->nb_samples; ++i) {
        for (int channel = 0; channel < channels; ++channel) {
          const float sample = reinterpret_cast<const float*>(frame->extended_data[channel])[i];
          // `fmax` turns a NaN into -1, as converting it to a whole number would be undefined. 0.5
          // becomes 16383, and -1 becomes -32767.
          AppendNumber(samples, std::uint32_t(int(std::fmin(std::fmax(sample, -1.f), 1.f) * 32767)), 2);
        }
      }
    }
    return ReadSoundClip("video", WavFile(samples, channels, rate));
  }

 private:
  void OpenFile() {
    av_log_set_level(AV_LOG_QUIET);
    reader.reset(Made(avio_alloc_context(static_cast<std::uint8_t*>(Made(av_malloc(BUFFER_BYTES))),
                                         BUFFER_BYTES, 0, this, Read, nullptr, Seek)));
    // `avformat_open_input` frees the context itself when it fails, so `file` takes it only
    // afterwards.
    AVFormatContext* opened = Made(avformat_alloc_context());
    opened->pb = reader.get();
    opened->format_whitelist = av_strdup(FORMATS);
    opened->protocol_whitelist = av_strdup("none");
    Checked(avformat_open_input(&opened, "", nullptr, nullptr));
    file.reset(opened);
  }

  // At the end of the file the null packet makes the decoder hand out the frames it still holds,
  // and then report the end instead of asking for more. Packets of other streams are dropped.
  void Feed() {
    const int answer = av_read_frame(file.get(), packet.get());
    if (answer == AVERROR_EOF) return void(Checked(avcodec_send_packet(decoder.get(), nullptr)));
    Checked(answer);
    const int sent = packet->stream_index == index ? avcodec_send_packet(decoder.get(), packet.get()) : 0;
    av_packet_unref(packet.get());
    Checked(sent);
  }

  static int Read(void* self, std::uint8_t* to, int wanted) {
    Track& track = *static_cast<Track*>(self);
    const std::size_t count = track.bytes.copy(reinterpret_cast<char*>(to), wanted, track.position);
    track.position += count;
    return count ? int(count) : AVERROR_EOF;
  }

  static std::int64_t Seek(void* self, std::int64_t to, int from) {
    Track& track = *static_cast<Track*>(self);
    const auto size = std::int64_t(track.bytes.size());
    if (from == AVSEEK_SIZE) return size;
    // `Read` relies on this range, as `copy` throws for a position beyond the end. The end itself
    // is allowed and reads nothing.
    if (from != SEEK_SET || to < 0 || to > size) return AVERROR(EINVAL);
    return std::int64_t(track.position = std::size_t(to));
  }

  const std::string_view bytes;
  std::size_t position = 0;
  int index = -1;
  std::optional<double> lastStamp;
  double frameSeconds = 0;
  // Declared before `file`, so that it is destroyed after it: FFmpeg doesn't close a reader that
  // was handed in.
  Held<AVIOContext, FreeReader> reader;
  Held<AVFormatContext, avformat_close_input> file;
  Held<AVCodecContext, avcodec_free_context> decoder;
  Held<AVPacket, av_packet_free> packet{Made(av_packet_alloc())};
  Held<AVFrame, av_frame_free> frame{Made(av_frame_alloc())};
  Held<SwsContext, FreeScaler> scaler;
};

// Once this has run, a first picture is ready. The sound is decoded by a `Track` of its own, which
// leaves the place in the pictures alone.
VideoFile::VideoFile(std::string file) : bytes(std::move(file)) {
  if (bytes.size() > MOST_BYTES) throw std::runtime_error("It is too large");
  Rewind();
  if (IsAtEnd()) throw std::runtime_error("It has no pictures");
  sound = Track(bytes, AVMEDIA_TYPE_AUDIO).ReadSound();
}

VideoFile::~VideoFile() = default;

double VideoFile::NextSeconds() const { return pictures->seconds; }
bool VideoFile::IsAtEnd() const { return pictures->isAtEnd; }
// Opens the file anew instead of seeking; if that throws, the old track stays.
void VideoFile::Rewind() { pictures = std::make_unique<Track>(bytes, AVMEDIA_TYPE_VIDEO); }

// Not to be called at the end, where no frame is left. The copy comes first, because `Advance`
// overwrites the frame.
void VideoFile::Take(Picture& picture) {
  pictures->CopyPicture(picture);
  pictures->Advance();
}

}  // namespace Velmora
