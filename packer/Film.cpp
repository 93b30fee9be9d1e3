/*
 * Turns a table of key pictures into an MP4 held in memory. MakeFilm first replaces the key rows
 * with one row for each picture, draws them all in parallel, and fetches the sound if there is a
 * recipe. FilmWriter then adds its tracks, writes the header, encodes the pictures and after them
 * the sound, and ends with the trailer. Each track's encoder and stream share an index, so tracks
 * must be added in the order of the enum, and before the header.
 */
#include "packer/Film.h"

#include "packer/Parallel.h"
#include "packer/SoundRecipe.h"
#include "packer/SvgDrawing.h"
#include "packer/Synth.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace Velmora {

namespace {

constexpr int PICTURES_PER_SECOND = 24, MOST_SECONDS = 30, BITS_PER_SECOND = 1'200'000;

using Row = std::vector<std::string>;

void Check(int answer) {
  char words[AV_ERROR_MAX_STRING_SIZE];
  if (answer < 0)
    throw PackError(
        fmt::format("A film can't be written: {}", av_make_error_string(words, sizeof words, answer)));
}

// FFmpeg's free functions take the address of a pointer and clear it, so the deleter hands them
// its own copy.
template <class T, void (*free)(T**)>
using Held = std::unique_ptr<T, decltype([](T* held) { free(&held); })>;
using Encoder = Held<AVCodecContext, avcodec_free_context>;
using Frame = Held<AVFrame, av_frame_free>;

/// A row for each picture: numbers on their way from one key to the next, slow at both ends.
std::vector<Row> RowsBetween(const std::vector<Row>& keys) {
  // The number of rows made so far is the clock for all keys together, so rounding doesn't add up
  // from one pair to the next. Keys at 0 and 2 seconds give rows 0 to 47; row 48 would be at 2
  // seconds, which is no longer below `end`. Fewer than two keys give no rows.
  std::vector<Row> rows;
  for (std::size_t next = 1; next < keys.size(); ++next) {
    const Row &from = keys[next - 1], &to = keys[next];
    const double begin = std::stod(from[0]), end = std::min<double>(std::stod(to[0]), MOST_SECONDS);
    for (double time; (time = double(rows.size()) / PICTURES_PER_SECOND) < end;) {
      // Before the first key's time `t` is held at 0, so the film starts with that key standing
      // still. A quarter of the way, `part` is 0.0625 * 2.5 = 0.156; halfway it is 0.5.
      const double t = std::max(0.0, (time - begin) / (end - begin)), part = t * t * (3 - 2 * t);
      Row& row = rows.emplace_back(from);
      // Column 0 is the key's time and is not interpolated.
      for (std::size_t i = 1; i < row.size(); ++i)
        row[i] = fmt::format("{:.4f}", std::lerp(std::stod(from[i]), std::stod(to[i]), part));
    }
  }
  return rows;
}

class FilmWriter {
 public:
  FilmWriter() {
    av_log_set_level(AV_LOG_ERROR);
    Check(avformat_alloc_output_context2(&file, nullptr, "mp4", nullptr));
    // Keeps the library's version out of the file, as the encoders' flag does below, so that it
    // doesn't change the bytes.
    file->flags |= AVFMT_FLAG_BITEXACT;
    Check(avio_open_dyn_buf(&file->pb));
  }
  ~FilmWriter() {
    std::uint8_t* bytes = nullptr;
    // avformat_free_context doesn't free `pb`, so the memory buffer is closed and freed first,
    // while `file` still exists.
    avio_close_dyn_buf(file->pb, &bytes);
    av_free(bytes);
    avformat_free_context(file);
  }

  std::string Write(const std::vector<Picture>& pictures, const std::vector<float>& samples) {
    AddTrack(AV_CODEC_ID_MPEG4, [&](AVCodecContext& video) {
      video.width = pictures[0].width, video.height = pictures[0].height, video.pix_fmt = AV_PIX_FMT_YUV420P;
      video.time_base = {1, PICTURES_PER_SECOND}, video.bit_rate = BITS_PER_SECOND;
    });
    if (!samples.empty()) {
      AddTrack(AV_CODEC_ID_AAC, [](AVCodecContext& audio) {
        audio.sample_fmt = AV_SAMPLE_FMT_FLTP, audio.sample_rate = SAMPLE_RATE,
        audio.time_base = {1, SAMPLE_RATE};
        av_channel_layout_default(&audio.ch_layout, 1);
      });
    }
    Check(avformat_write_header(file, nullptr));
    WritePictures(pictures);
    if (!samples.empty()) WriteSound(samples);
    Check(av_write_trailer(file));
    std::uint8_t* bytes = nullptr;
    const int size = avio_get_dyn_buf(file->pb, &bytes);
    // The buffer still belongs to `pb`, which the destructor closes, so the bytes are copied out.
    return std::string(bytes, bytes + size);
  }

 private:
  enum { VIDEO, AUDIO };

  void AddTrack(AVCodecID id, const std::function<void(AVCodecContext&)>& set) {
    const Encoder& encoder = encoders.emplace_back(avcodec_alloc_context3(avcodec_find_encoder(id)));
    // MP4 keeps the codec's settings once in its header. The flag must be set before the encoder
    // is opened, and the settings are copied to the stream only after that.
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    set(*encoder);
    Check(avcodec_open2(encoder.get(), nullptr, nullptr));
    AVStream* const stream = avformat_new_stream(file, nullptr);
    stream->time_base = encoder->time_base;
    Check(avcodec_parameters_from_context(stream->codecpar, encoder.get()));
  }

  void WritePictures(const std::vector<Picture>& pictures) {
    const int width = pictures[0].width, height = pictures[0].height, rowBytes = width * 4;
    const std::shared_ptr<SwsContext> scaler(
        sws_getContext(width, height, AV_PIX_FMT_RGBA, width, height, AV_PIX_FMT_YUV420P, SWS_BILINEAR,
                       nullptr, nullptr, nullptr),
        sws_freeContext);
    for (std::size_t i = 0; i < pictures.size(); ++i) {
      // The scaler and `rowBytes` are made for the first picture, so another size would be read
      // wrongly.
      if (pictures[i].width != width || pictures[i].height != height)
        throw PackError("A film keeps its size");
      const Frame frame(av_frame_alloc());
      frame->width = width, frame->height = height, frame->format = AV_PIX_FMT_YUV420P,
      frame->pts = std::int64_t(i);
      // Size and format must be set before this call, which works out the planes from them.
      Check(av_frame_get_buffer(frame.get(), 0));
      // RGBA lies in a single plane; the other three pointers stay null.
      const std::uint8_t* const planes[4] = {pictures[i].pixels.data()};
      const int rows[4] = {rowBytes};
      Check(sws_scale(scaler.get(), planes, rows, 0, height, frame->data, frame->linesize));
      Encode(VIDEO, frame.get());
    }
    Encode(VIDEO, nullptr);
  }

  void WriteSound(const std::vector<float>& samples) {
    // The encoder sets its frame size when opened, and only the last frame may be shorter. With a
    // step of 1024, 2500 samples give 1024, 1024 and 452. The time stamp counts samples, as the
    // track's time base is one sample.
    const std::size_t step = encoders[AUDIO]->frame_size;
    for (std::size_t at = 0; at < samples.size(); at += step) {
      const Frame frame(av_frame_alloc());
      frame->nb_samples = int(std::min(step, samples.size() - at)), frame->format = AV_SAMPLE_FMT_FLTP,
      frame->pts = std::int64_t(at);
      av_channel_layout_default(&frame->ch_layout, 1);
      Check(av_frame_get_buffer(frame.get(), 0));
      std::copy_n(&samples[at], frame->nb_samples, reinterpret_cast<float*>(frame->data[0]));
      Encode(AUDIO, frame.get());
    }
    Encode(AUDIO, nullptr);
  }

  /// No frame: the track is complete.
  void Encode(int track, const AVFrame* frame) {
    AVCodecContext* const encoder = encoders[track].get();
    // An encoder may hold frames back, so one frame can yield no packet or several. The null frame
    // makes it give up the rest.
    Check(avcodec_send_frame(encoder, frame));
    const Held<AVPacket, av_packet_free> packet(av_packet_alloc());
    while (avcodec_receive_packet(encoder, packet.get()) == 0) {
      // One tick of the encoder's time base is one picture, so this must be set before the
      // rescaling.
      if (track == VIDEO) packet->duration = 1;
      // Writing the header may have changed the stream's time base, so the encoder's can't be
      // assumed here.
      av_packet_rescale_ts(packet.get(), encoder->time_base, file->streams[track]->time_base);
      packet->stream_index = track;
      // Takes over the packet's data and leaves the packet blank, ready for the next turn of the
      // loop.
      Check(av_interleaved_write_frame(file, packet.get()));
    }
  }

  AVFormatContext* file = nullptr;
  std::vector<Encoder> encoders;
};

}  // namespace

std::string MakeFilm(const std::filesystem::path& folder, const std::string& sharedDefinitions) {
  SvgDrawing drawing(folder / "picture.svg", sharedDefinitions);
  try {
    drawing.Rows() = RowsBetween(drawing.Rows());
  } catch (const std::logic_error&) {
    // std::stod reports both text that is no number and numbers out of range as logic errors.
    throw PackError(folder.string() + ": a film's table holds only numbers");
  }
  // Also guards FilmWriter, which takes the film's size from the first picture.
  if (drawing.Count() == 0) throw PackError(folder.string() + ": a film wants two key pictures or more");
  std::vector<Picture> pictures(drawing.Count());
  // Each call writes only its own element, so the threads need no lock.
  ForAll(pictures.size(), [&](size_t i) { pictures[i] = drawing.Draw(i).picture; });
  const std::filesystem::path recipe = folder / "track.sound";
  const std::vector<MadeSound> sounds =
      std::filesystem::exists(recipe) ? MakeSounds(recipe) : std::vector<MadeSound>();
  return FilmWriter().Write(
      pictures, sounds.empty() ? std::vector<float>() : Interleaved(sounds[0].mix, sounds[0].peak, false));
}

}  // namespace Velmora
