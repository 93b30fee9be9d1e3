#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/sound/SoundSource.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

std::string Little(std::uint64_t value, int size) {
  std::string bytes;
  for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * i);
  return bytes;
}
std::string Big(std::uint64_t value, int size) {
  std::string bytes = Little(value, size);
  return {bytes.rbegin(), bytes.rend()};
}

/// One channel of 16 bits at 8000 a second.
std::string Wav(int samples) {
  const std::string format =
      Little(1, 2) + Little(1, 2) + Little(8000, 4) + Little(16000, 4) + Little(2, 2) + Little(16, 2);
  return "RIFF" + Little(36 + samples * 2, 4) + "WAVEfmt " + Little(16, 4) + format + "data" +
         Little(samples * 2, 4) + std::string(samples * 2, '\0');
}

TEST(SoundClip, KnowsItsLengthWithoutADevice) {
  const std::string rate44100 = Big(0x400E, 2) + Big(0xAC44000000000000, 8);
  const std::string aif = "FORM" + Big(100, 4) + "AIFFCOMM" + Big(18, 4) + Big(2, 2) + Big(22050, 4) +
                          Big(16, 2) + rate44100 + std::string(4 * 22050, 0);
  const std::string page = std::string("OggS") + '\0';
  const std::string ogg = page + '\2' + Little(0, 8) + "....\x01vorbis" + Little(0, 4) + '\2' +
                          Little(48000, 4) + "..." + page + '\4' + Little(36000, 8) + "end";
  // 128 kbit at 44100: 417 bytes for 1152 samples.
  std::string mp3 = std::string("ID3\4\0\0\0\0\0\5", 10) + "title";
  for (int i = 0; i < 100; ++i) mp3 += "\xff\xfb\x90\x64" + std::string(413, '\0');
  const struct {
    const char* kind;
    std::string file;
    float seconds;
  } cases[] = {{"wav", Wav(4000), 0.5f}, {"aif", aif, 0.5f}, {"ogg", ogg, 0.75f}, {"mp3", mp3, 2.6122f}};
  for (const auto& [kind, file, seconds] : cases)
    EXPECT_NEAR(ReadSoundClip(kind, file)->seconds, seconds, 1e-3f) << kind;
  for (const std::string& broken :
       {std::string(), std::string("RIFF"), Wav(100).substr(0, 30), std::string("<html>")}) {
    EXPECT_THROW(ReadSoundClip("broken", broken), std::runtime_error);
  }
}

/// Writes down what would be heard.
struct Listener : Speaker {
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
  Listener& listener = static_cast<Listener&>(world.Provide<Speaker>(std::make_unique<Listener>()));
  Scene& scene = The<Scene>();
  Ref<SoundSource> source = NewObject("Dealer")->Add<SoundSource>();

  void SetUp() override { source->clip = ReadSoundClip("hit", Wav(8000)); }
  void Play(int frames) {
    for (int i = 0; i < frames; ++i) world.Frame(0.1f);
  }
  std::string Diary() { return std::exchange(listener.diary, {}); }
};

TEST_F(SoundSourceTest, PlaysAsLongAsItsClipAlsoWhileTheGameIsPaused) {
  world.clock.scale = 0;
  source->Play();
  Play(9);
  EXPECT_TRUE(source->IsPlaying());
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
  Play(4);
  EXPECT_TRUE(source->IsPlaying());
  Play(1);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(Diary(), "+hit hit|| hit> ");
}

TEST_F(SoundSourceTest, SoundsPlayedOnceAddUpAndFollowTheVolume) {
  source->Play();
  source->PlayOnce(ReadSoundClip("chip", Wav(4000)));
  source->PlayOnce();
  source->volume = 0.5f;
  Play(1);
  EXPECT_EQ(Diary(), "+hit +chip +hit hit=50 chip=50 hit=50 ");
  source->Play();  // starts its own anew
  EXPECT_EQ(Diary(), "-hit +hit ");
  source->Object()->SetActive(false);
  EXPECT_EQ(Diary().size(), std::string("-chip -hit -hit ").size());
  source->Play();
  EXPECT_EQ(Diary(), "");
  source->playOnAwake = true;
  source->Object()->SetActive(true);
  EXPECT_EQ(Diary(), "+hit ");
}

}  // namespace
}  // namespace Velmora
