/*
 * Encodes samples as an Ogg Vorbis file in memory. WriteOgg hands them over in steps: it asks the
 * encoder for room, fills a row for each channel, and reports how many it filled. Encode turns
 * them into packets, and TakePages appends finished pages to `file`. A last call with 0 must
 * follow, or the end of the music would be missing.
 */
#include "packer/Ogg.h"

#include <vorbis/vorbisenc.h>

#include "packer/Files.h"

namespace Velmora {
namespace {

class Encoder {
 public:
  explicit Encoder(int channels) {
    constexpr float QUALITY = 0.4f;
    constexpr int SERIAL_NUMBER = 1;  // always the same, so that the same music makes the same bytes
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, SAMPLE_RATE, QUALITY) != 0)
      throw PackError("music can't be encoded");
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, SERIAL_NUMBER);

    vorbis_comment noComment{};
    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &noComment, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
    // Flushing ends the page after the three headers, because Vorbis wants the sound to begin on a
    // fresh one.
    TakePages(ogg_stream_flush);
  }
  ~Encoder() {
    // Cleared in the reverse order of their making, since the block refers to the state and the
    // state to the info.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_info_clear(&info);
  }

  /// To be filled, a row for each channel.
  float** Room(int count) { return vorbis_analysis_buffer(&state, count); }
  /// What has been filled in; 0 is the end.
  void Encode(int count) {
    vorbis_analysis_wrote(&state, count);
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);)
        ogg_stream_packetin(&stream, &packet);
    }
    // While sound is still coming, only full pages are taken; at the end a flush forces out the
    // last one, however short.
    TakePages(count ? ogg_stream_pageout : ogg_stream_flush);
  }

  std::string file;

 private:
  void TakePages(int (*next)(ogg_stream_state*, ogg_page*)) {
    for (ogg_page page; next(&stream, &page);) {
      file.append(page.header, page.header + page.header_len).append(page.body, page.body + page.body_len);
    }
  }

  vorbis_info info;
  vorbis_dsp_state state;
  vorbis_block block;
  ogg_stream_state stream;
};

}  // namespace

std::string WriteOgg(const Samples& samples, float peak, bool stereo) {
  constexpr size_t STEP = 4096;
  const std::vector<float> interleaved = Interleaved(samples, peak, stereo);
  const int channels = stereo ? 2 : 1;
  Encoder encoder(channels);
  for (size_t first = 0; first < samples.Length(); first += STEP) {
    const int count = int(std::min(STEP, samples.Length() - first));
    float** const room = encoder.Room(count);
    for (int channel = 0; channel < channels; channel++) {
      // In stereo, with `first` 4096, `i` 2 and channel 1, the index is 4098 * 2 + 1 = 8197.
      for (int i = 0; i < count; i++) room[channel][i] = interleaved[(first + i) * channels + channel];
    }
    encoder.Encode(count);
  }
  encoder.Encode(0);
  // A member isn't moved on return by itself; this spares copying the whole file.
  return std::move(encoder.file);
}

}  // namespace Velmora
