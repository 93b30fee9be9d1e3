/*
 * Builds small sound files byte by byte and checks how they are measured, refused and played. The
 * first tests read clips without a device, the next one plays on SDL's dummy driver, and the rest
 * put a Listener in the place of the world's Speaker. That Listener keeps a diary of what each
 * voice is told, which the tests compare with the expected text after moving the world on in
 * frames of 0.1 seconds.
 */
#include <SDL_mixer.h>
#include <SDL_timer.h>
#include <cstdlib>
#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/sound/SoundSource.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

// Lowest byte first: Little(8000, 4) gives 40 1F 00 00 in hex. The shift has to stay below 64
// bits, so size may be 8 at most.
std::string Little(std::uint64_t value, int size) {
  std::string bytes;
  for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i);
  return bytes;
}
std::string Big(std::uint64_t value, int size) {
  std::string bytes = Little(value, size);
  return {bytes.rbegin(), bytes.rend()};
}

/// 16 bits a sample.
std::string Wav(int samples, int rate = 8000, int channels = 1) {
  // The format chunk in its fixed order: PCM, channels, samples a second, bytes a second, bytes a
  // frame and bits a sample.
  const std::string format =
      Little(1, 2) + Little(channels, 2) + Little(rate, 4) + Little(16000, 4) + Little(2, 2) + Little(16, 2);
  // The RIFF size leaves out its own first 8 bytes: 4 for "WAVE", 8 + 16 for the format chunk and
  // 8 for the head of the data make 36.
  return "RIFF" + Little(36 + samples * 2, 4) + "WAVEfmt " + Little(16, 4) + format + "data" +
         Little(samples * 2, 4) + std::string(samples * 2, '\0');
}

/// Two channels of 16 bits at 44100 a second, for half a second whatever it announces.
std::string Aif(std::uint32_t announced) {
  // AIFF keeps its rate as an 80-bit float. The exponent 0x400E less the bias 0x3FFF is 15, and
  // the top 16 bits of the mantissa, 0xAC44, are 44100 with the point behind them.
  const std::string rate44100 = Big(0x400E, 2) + Big(0xAC44000000000000, 8);
  return "FORM" + Big(100, 4) + "AIFFCOMM" + Big(18, 4) + Big(2, 2) + Big(announced, 4) + Big(16, 2) +
         rate44100 + "SSND" + Big(4 * 22050, 4) + std::string(4 * 22050, 0);
}

/// One page of an ogg file, with packets that are shorter than 255 bytes.
std::string Page(int flags, int endsAtSample, const std::string& packet, int packets = 1) {
  // The 12 zeros stand where serial number, page number and checksum go. After the packet count
  // comes a table with one length byte a packet; a byte below 255 also ends its packet, hence the
  // limit on their size. The count is a single byte too, so a page takes 255 packets at most.
  std::string page = "OggS" + Little(0, 1) + Little(flags, 1) + Little(endsAtSample, 8) + std::string(12, 0) +
                     Little(packets, 1) + std::string(packets, char(packet.size()));
  for (int i = 0; i < packets; ++i) page += packet;
  return page;
}
/// Two channels at 48000 a second, at most 1024 samples in a packet.
const std::string FIRST_PAGE =
    Page(2, 0, "\x01vorbis" + Little(0, 4) + '\2' + Little(48000, 4) + std::string(12, 0) + "\xb8\x01");

TEST(SoundClip, KnowsItsLengthWithoutADevice) {
  // Expected lengths: 22050 / 44100 = 0.5 seconds for the aif. For the ogg the position on the
  // last page counts, 36000 / 48000 = 0.75.
  const std::string aif = Aif(22050), ogg = FIRST_PAGE + Page(4, 36000, "end");
  // 128 kbit at 44100: 417 bytes for 1152 samples.
  std::string mp3 = std::string("ID3\4\0\0\0\0\0\5", 10) + "title";
  // Each frame is 4 bytes of header and 413 of silence, 417 in all. A hundred of them last 100 *
  // 1152 / 44100 = 2.6122 seconds and take 41700 bytes, which is the size the clip must keep once
  // the tag in front is gone.
  for (int i = 0; i < 100; ++i) mp3 += "\xff\xfb\x90\x64" + std::string(413, '\0');
  const struct {
    const char* kind;
    std::string file;
    float seconds;
  } cases[] = {{"wav", Wav(4000), 0.5f}, {"aif", aif, 0.5f}, {"ogg", ogg, 0.75f}, {"mp3", mp3, 2.6122f}};
  for (const auto& [kind, file, seconds] : cases)
    EXPECT_NEAR(ReadSoundClip(kind, file)->seconds, seconds, 1e-3f) << kind;
  // Nothing at all, a bare signature, a wav cut off inside its format chunk, and text that is no
  // sound.
  for (const std::string& broken :
       {std::string(), std::string("RIFF"), Wav(100).substr(0, 30), std::string("<html>")}) {
    EXPECT_THROW(ReadSoundClip("broken", broken), std::runtime_error);
  }
  // A decoder would make as much room as a tag asks for.
  EXPECT_EQ(ReadSoundClip("mp3", mp3)->file.size(), 41700u);
}

TEST(SoundClip, IsRefusedWhenItsDecoderWouldMakeTooMuchOfIt) {
  std::string silence = FIRST_PAGE;
  // Each page holds 255 packets but claims to end at sample 48000, one second in. At up to 1024
  // samples a packet, the 51,000 packets could decode to about 18 minutes.
  for (int i = 0; i < 200; ++i) silence += Page(0, 48000, ".", 255);
  // The file sizes are modest; what they would unpack to is not. The announced 0x80000001 frames,
  // for one, would last over 13 hours at 44100 a second, and the count doesn't fit a signed 32-bit
  // number.
  const std::pair<const char*, std::string> files[] = {
      {"a sample a second", Wav(100, 1)},
      {"channels", Wav(100, 8000, 300)},
      {"announces hours", Aif(0x80000001)},
      {"an hour's packets for one second", silence},
      {"another sound behind the first", FIRST_PAGE + Page(4, 36000, "end") + FIRST_PAGE},
  };
  for (const auto& [what, file] : files)
    EXPECT_THROW(ReadSoundClip("damaged", file), std::runtime_error) << what;
}

/// On SDL's dummy driver, which plays in real time.
TEST(SpeakerTest, WhatIsStoppedGivesItsChannelBackHoweverItWasPlaying) {
  // SDL looks at this when audio is opened, so it must be set before OpenSpeaker.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const std::unique_ptr<Speaker> speaker = OpenSpeaker();
  const std::shared_ptr<SoundClip> clip = ReadSoundClip("reels", Wav(8000));
  for (const float volume : {1.f, 0.f}) {
    for (const bool isPaused : {false, true}) {
      // Looped, so that the one-second clip can't end by itself and hide a voice that fails to
      // stop.
      std::unique_ptr<Voice> voice = speaker->Play(clip, volume, true);
      voice->SetPaused(isPaused);
      SDL_Delay(50);
      // SDL_mixer counts a paused channel as playing, so one is expected in all four combinations.
      EXPECT_EQ(Mix_Playing(-1), 1);
      voice.reset();
      // The channel needn't be free at once: this waits up to 200 * 10 ms, two seconds.
      for (int i = 0; i < 200 && Mix_Playing(-1) > 0; ++i) SDL_Delay(10);
      EXPECT_EQ(Mix_Playing(-1), 0) << "volume " << volume << ", paused " << isPaused;
    }
  }
}

/// Writes down what would be heard.
struct Listener : Speaker {
  // Diary entries: "+hit" started, "hit=50" volume in percent, "hit||" paused, "hit>" going on,
  // "-hit" voice destroyed. The diary belongs to the Listener, which therefore has to outlive its
  // voices.
  struct Heard : Voice {
    std::string& diary;
    std::string name;
    Heard(std::string& diary, std::string name) : diary(diary), name(std::move(name)) {}
    ~Heard() override { diary += "-" + name + " "; }
    void SetVolume(float volume) override { diary += name + "=" + std::to_string(int(volume * 100)) + " "; }
    void SetPaused(bool paused) override { diary += name + (paused ? "|| " : "> "); }
  };
  std::string diary;
  std::unique_ptr<Voice> Play(std::shared_ptr<SoundClip> clip, float, bool) override {
    diary += "+" + clip->name + " ";
    return std::make_unique<Heard>(diary, clip->name);
  }
};

struct SoundSourceTest : testing::Test {
  World world;
  // The cast holds because the object provided here is a Listener. The world must be declared
  // first, as the members below are made in it.
  Listener& listener = static_cast<Listener&>(world.Provide<Speaker>(std::make_unique<Listener>()));
  Scene& scene = The<Scene>();
  Ref<SoundSource> source = NewObject("Dealer")->Add<SoundSource>();

  void SetUp() override { source->clip = ReadSoundClip("hit", Wav(8000)); }
  void Play(int frames) {
    // The clip set in SetUp has 8000 samples at 8000 a second, so it lasts ten of these frames.
    for (int i = 0; i < frames; ++i) world.Frame(0.1f);
  }
  // Empties the diary as it reads it, so each check sees only what happened since the last one.
  std::string Diary() { return std::exchange(listener.diary, {}); }
};

TEST_F(SoundSourceTest, PlaysAsLongAsItsClipAlsoWhileTheGameIsPaused) {
  world.clock.scale = 0;
  source->Play();
  Play(9);
  EXPECT_TRUE(source->IsPlaying());
  // The tenth frame completes the second. The source no longer counts as playing, yet its voice is
  // kept a little longer, so no "-hit" is written yet.
  Play(1);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(Diary(), "+hit ");
  Play(5);  // the device may be a little behind
  EXPECT_EQ(Diary(), "-hit ");

  source->loop = true;
  source->Play();
  Play(50);
  EXPECT_TRUE(source->IsPlaying());
  source->Stop();
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(Diary(), "+hit -hit ");
}

TEST_F(SoundSourceTest, APausedSoundGoesOnWhereItWas) {
  source->Play();
  Play(5);
  source->Pause();
  Play(20);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();
  // Five frames before the pause and four now make nine. The twenty in between don't count, so the
  // next frame is the last.
  Play(4);
  EXPECT_TRUE(source->IsPlaying());
  Play(1);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(Diary(), "+hit hit|| hit> ");
}

TEST_F(SoundSourceTest, NothingIsHeardInTheBackgroundAndWhatWasPausedStaysSo) {
  const auto paused = NewObject("Guest")->Add<SoundSource>();
  paused->clip = ReadSoundClip("song", Wav(8000));
  for (const Ref<SoundSource>& each : {source, paused}) each->Play();
  paused->Pause();
  Play(1);
  // Throws away the entries from starting and pausing, so that only the switch to the background
  // is compared.
  Diary();
  scene.PauseApplication(true);
  EXPECT_EQ(Diary(), "hit|| song|| ");
  scene.PauseApplication(false);
  // The song was paused by its own source, so it is told to stay paused where the other goes on.
  EXPECT_EQ(Diary(), "hit> song|| ");
}

TEST_F(SoundSourceTest, SoundsPlayedOnceAddUpAndFollowTheVolume) {
  source->Play();
  source->PlayOnce(ReadSoundClip("chip", Wav(4000)));
  source->PlayOnce();
  // Reaches the running voices with the next frame, those played once included.
  source->volume = 0.5f;
  Play(1);
  EXPECT_EQ(Diary(), "+hit +chip +hit hit=50 chip=50 hit=50 ");
  source->Play();  // starts its own anew
  EXPECT_EQ(Diary(), "-hit +hit ");
  source->Object()->SetActive(false);
  // Only the length is compared, which leaves open the order in which the three voices go.
  EXPECT_EQ(Diary().size(), std::string("-chip -hit -hit ").size());
  // On an inactive object this starts nothing.
  source->Play();
  EXPECT_EQ(Diary(), "");
  source->playOnAwake = true;
  source->Object()->SetActive(true);
  EXPECT_EQ(Diary(), "+hit ");
}

}  // namespace
}  // namespace Velmora
