/*
 * Checks sounds, music and vibration by what reaches the device. The shipped clips go through
 * SoundManager to a Speaker that writes a diary, and Diary() returns that text and empties it, so
 * each expectation covers what was heard since the last one. Much depends on timing: some calls
 * must act before a frame passes, others only after a delay, and the seconds let go by between
 * calls are part of what is checked.
 */
#include <gmock/gmock.h>

#include "engine/assets/Bundle.h"
#include "engine/sound/SoundSource.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/ShippedContent.h"
#include "game/audio/AudioComponents.h"
#include "game/audio/SoundManager.h"
#include "game/audio/VibrationManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using enum SoundList;

/// Writes down what would be heard: "+name" and its volume, and "-name" when it falls silent.
struct Listener : Speaker {
  // The life of a voice is the time it can be heard, so its destructor writes the end. It refers
  // to the listener's diary and must not outlive it. Volume changes leave no trace here; tests
  // read them from the SoundSource.
  struct Heard : Voice {
    Heard(std::string& diary, std::string name) : diary(diary), name(std::move(name)) {}
    ~Heard() override { diary += "-" + name + " "; }
    void SetVolume(float) override {}
    void SetPaused(bool paused) override { diary += name + (paused ? "|| " : "> "); }
    std::string& diary;
    std::string name;
  };
  std::string diary;
  std::unique_ptr<Voice> Play(std::shared_ptr<SoundClip> clip, float volume, bool) override {
    // Whole percent, rounded, so that 0.2f reads as 20 instead of a long fraction.
    diary += "+" + clip->name + " " + std::to_string(std::lround(volume * 100)) + " ";
    return std::make_unique<Heard>(diary, clip->name);
  }
};

struct SoundManagerTest : TestWorld {
  // Initialised before the constructor's body, so the listener is in place when the SoundManager
  // is first asked for.
  Listener& listener = static_cast<Listener&>(world.Provide<Speaker>(std::make_unique<Listener>()));
  Ref<SoundManager> sounds;

  SoundManagerTest() {
    OpenShippedContent();
    sounds = SoundManager::GetInstance();
  }
  std::string Diary() { return std::exchange(listener.diary, {}); }
  /// The one that plays the music; effects have sources of their own.
  Ref<SoundSource> MusicSource() { return sounds->Object()->Get<SoundSource>(); }
};

TEST_F(SoundManagerTest, WhoeverWaitsForASoundGoesOnOnceWhateverBecomesOfIt) {
  // A sound that exists keeps its waiter until it has ended, even when sound is switched off: it
  // then plays at volume 0. One that is missing lets the waiter go within four frames and leaves a
  // line in the log.
  const struct {
    const char* bundle;
    SoundPath sound;
    bool isOn, exists;
    const char* heard;
  } cases[] = {
      {"main", SFX_ui_button_click, true, true, "+SFX_ui_button_click 50 "},
      {"main", "audio/SFX_ui_button_click", false, true, "+SFX_ui_button_click 0 "},
      {"main", "audio/SFX_never_recorded", true, false, ""},
      {"main", "audio/SFX_never_recorded", false, false, ""},
      {"_rooms/nowhere", "Audio/welcome_1", true, false, ""},
  };
  struct Waiter : Owner {
    int calls = 0;
    FrameTask coWait(TaskHandle sound) {
      co_await sound;
      ++calls;
    }
  };
  for (const auto& [bundle, sound, isOn, exists, heard] : cases) {
    // The switch can only be toggled, so it is touched only when it differs from what the case
    // wants.
    if (SoundManager::IsSoundEnabled() != isOn) sounds->toggleSound();
    const auto waiter = MakeOwned<Waiter>();
    waiter->StartTask(waiter->coWait(sounds->playSoundEffect(bundle, sound, {.volume = 0.5f})));
    Frames(4);
    EXPECT_EQ(Diary(), heard);
    EXPECT_EQ(waiter->calls, exists ? 0 : 1) << sound.text;
    Seconds(5);
    // Still 1 after five seconds: a waiter already released by a missing sound must not be resumed
    // again.
    EXPECT_EQ(waiter->calls, 1) << sound.text;
    EXPECT_EQ(log.empty(), exists) << sound.text;
    log.clear();
    // Throws away the "-name" written when the sound ended, so the next case starts with an empty
    // diary.
    Diary();
  }
  EXPECT_EQ(sounds->Object()->All<SoundSource>().size(), 1u);  // only the music's is left
}

TEST_F(SoundManagerTest, OfALoopThereIsOneAndItCanBeStoppedBeforeItIsHeard) {
  const auto play = [this](bool replace) {
    sounds->playSoundEffect("main", SFX_generic_chip_count_loop, {.loop = true, .replace = replace});
  };
  play(true);
  // No frame has passed since play, so the loop is still being started and must be caught before
  // it reaches the speaker.
  sounds->stopLoopingSoundEffect(SFX_generic_chip_count_loop);
  Seconds(1);
  EXPECT_EQ(Diary(), "");

  play(true);
  Seconds(5);
  // Without replace a running loop is left alone: the diary shows the one start from before. With
  // replace, below, the old voice ends before the new one begins.
  play(false);
  EXPECT_EQ(Diary(), "+SFX_generic_chip_count_loop 100 ");
  play(true);
  Frames(2);
  EXPECT_EQ(Diary(), "-SFX_generic_chip_count_loop +SFX_generic_chip_count_loop 100 ");
  sounds->toggleSound();
  Frames(2);
  EXPECT_EQ(Diary(), "-SFX_generic_chip_count_loop ");
  play(true);  // unheard, and no hindrance for the next
  sounds->toggleSound();
  play(false);
  Frames(2);
  // Only the end is compared, since the unheard loop may leave entries of its own before it.
  EXPECT_THAT(Diary(), testing::EndsWith("+SFX_generic_chip_count_loop 100 "));
}

TEST_F(SoundManagerTest, ItsTraceTellsWhatIsPlayedAndStopped) {
  KQLog::ActivateFilter(KQLog::LogFilter::SOUND);
  std::string trace;
  world.The<LogSink>().write = [&](LogKind, std::string_view line) { trace += line; };
  sounds->playSoundEffect("main", SFX_generic_chip_count_loop, {.loop = true});
  Seconds(0.5);
  sounds->stopAllSoundEffects();
  // The writer above refers to the local trace, so it has to be replaced before that goes out of
  // scope.
  world.The<LogSink>().write = [](LogKind, std::string_view) {};
  EXPECT_THAT(trace, testing::ContainsRegex("Playing sfx: .*removeWhenFinished.false.*Stopping sfx: "));
}

TEST_F(SoundManagerTest, PausedSoundsGoOnAndFinishedOnesDont) {
  sounds->playSoundEffect("main", SFX_ui_button_click);
  sounds->playSoundEffect("main", SFX_generic_chip_count_loop, {.loop = true});
  // Long enough for the click to end while the loop goes on. Pausing, and later stopping and
  // resuming, must then concern the loop alone.
  Seconds(1);
  Diary();
  sounds->pauseEverything();
  Frames();
  sounds->resumeEverything();
  EXPECT_EQ(Diary(), "SFX_generic_chip_count_loop|| SFX_generic_chip_count_loop> ");
  sounds->stopAllSoundEffects();
  sounds->resumeAllSoundEffects();
  // Stopping ended the voice, so resuming starts the loop afresh instead of writing "> ".
  EXPECT_EQ(Diary(), "-SFX_generic_chip_count_loop +SFX_generic_chip_count_loop 100 ");
}

TEST_F(SoundManagerTest, ADelayIsAsMuchLongerAsTheGameIsSlower) {
  world.clock.scale = 0.5f;
  sounds->playSoundEffect("main", SFX_ui_button_click, {.delay = 1});
  // At half speed a delay of 1 has not passed after 3.8 seconds but has after 4.2. That puts it at
  // about 4, not at 2.
  Seconds(3.8);
  EXPECT_EQ(Diary(), "");
  Seconds(0.4);
  EXPECT_EQ(Diary(), "+SFX_ui_button_click 100 ");
}

TEST_F(SoundManagerTest, MusicThatPlaysGoesOnAndComesBackWhenItWasFadedOut) {
  const auto play = [this] { sounds->switchMusic("main", "Audio/LobbyTheme", {.volume = 0.2f}); };
  play();
  Frames(4);
  // The same music again while it plays: no second start, as the diary shows.
  play();
  Frames(4);
  EXPECT_EQ(Diary(), "+LobbyTheme 20 ");
  sounds->fadeMusic(0, 5);
  Seconds(0.5);
  // Halfway from 0.2 to silence, so the next request has a fade to undo.
  EXPECT_NEAR(MusicSource()->volume, 0.1f, 0.01f);
  // Asking again during the fade or after it brings the volume back to 0.2 while the same voice
  // goes on; the diary stays empty throughout.
  for (const double seconds : {0., 2.}) {  // on its way down, and silent
    sounds->fadeMusic(0, 5);
    Seconds(seconds);
    play();
    Seconds(0.5);
    EXPECT_EQ(MusicSource()->volume, 0.2f);
  }
  EXPECT_EQ(Diary(), "");
  // Once the name is forgotten, the same music counts as new and starts over.
  sounds->clearMusicName();
  play();
  Frames(4);
  EXPECT_EQ(Diary(), "-LobbyTheme +LobbyTheme 20 ");
}

TEST_F(SoundManagerTest, MusicThatWaitsForItsTurnBringsNotBackTheOneBefore) {
  sounds->switchMusic("main", SFX_generic_chip_count_loop);
  Frames(4);
  sounds->fadeMusic(0, 0.5f);
  // The second request, a second later, must not start the delay again. When the volume is checked
  // last, 1 + 1 + 1.5 = 3.5 seconds have passed since the first request but only 2.5 since the
  // second, and the delay is 3. Until then the faded music must stay silent.
  for (int page = 0; page < 2; ++page) {
    sounds->switchMusic("main", "Audio/LobbyTheme", {.volume = 0.2f, .delay = 3});
    Seconds(1);
    EXPECT_EQ(MusicSource()->volume, 0) << "after page " << page;
  }
  Seconds(1.5);
  EXPECT_EQ(MusicSource()->volume, 0.2f);
  EXPECT_THAT(Diary(), testing::EndsWith("+LobbyTheme 20 "));
}

TEST_F(SoundManagerTest, TheLastMusicAskedForIsPlayedOnceThePlayerWantsMusic) {
  sounds->toggleMusic();
  sounds->switchMusic("main", SFX_cards_in, {.delay = 1});
  sounds->switchMusic("main", "Audio/LobbyTheme");
  Seconds(2);
  EXPECT_EQ(Diary(), "");
  // What was asked for while music was off is remembered, the latest request only, and starts as
  // soon as the switch is turned, without a frame.
  sounds->toggleMusic();
  EXPECT_EQ(Diary(), "+LobbyTheme 100 ");
  EXPECT_TRUE(SoundManager::isMusicEnabled());
}

TEST_F(SoundManagerTest, MusicThatIsStoppedBeforeItBeginsStaysAway) {
  sounds->switchMusic("main", "Audio/LobbyTheme", {.delay = 1});
  Frames(4);
  sounds->stopMusic();
  Seconds(2);
  EXPECT_EQ(Diary(), "");
  // Stopping also forgets the name; otherwise this request would be taken for music that is
  // already on.
  sounds->switchMusic("main", "Audio/LobbyTheme");
  Frames(4);
  EXPECT_EQ(Diary(), "+LobbyTheme 100 ");
}

TEST_F(SoundManagerTest, MissingMusicLeavesTheOldAndIsTriedAgain) {
  sounds->switchMusic("main", "Audio/LobbyTheme");
  Frames(4);
  Diary();
  // The second round shows that a missing name is not kept as the current music: it is looked for,
  // and logged, again. The old music has no "-" in the diary, so it plays on.
  for (int i = 0; i < 2; ++i) {
    sounds->switchMusic("main", "Audio/Nothing");
    Frames(4);
    EXPECT_THAT(log,
                testing::Contains(HasSubstr("Unable to load missing music: bundle[main] name[Audio/Noth")));
    log.clear();
  }
  EXPECT_EQ(Diary(), "");
}

TEST_F(SoundManagerTest, SoundsOfTemplatesHeedThePlayersSwitches) {
  for (const bool isOn : {true, false}) {
    // Both switches are turned together, since the sparkle heeds the one for sound and the radio
    // the one for music.
    if (!isOn) sounds->toggleSound(), sounds->toggleMusic();
    const Ref<SceneObject> sparkle = NewObject("Sparkle"), radio = NewObject("Radio");
    sparkle->SetActive(false);
    sparkle->Add<PlayAudioOnEnable>();  // wakes before its source
    const auto clip = The<Resources>().Asset<SoundClip>("Bundles/main/audio/SFX_back_button");
    sparkle->Add<SoundSource>()->clip = clip;
    sparkle->SetActive(true);
    EXPECT_EQ(Diary(), isOn ? "+SFX_back_button 100 " : "");
    radio->Add<SoundSource>()->clip = clip;
    radio->Add<StartMusicSwitch>();
    Frames();
    EXPECT_EQ(Diary(), isOn ? "+SFX_back_button 100 " : "");
    // With music off the radio loses its source altogether, so nothing is left that could start
    // later.
    EXPECT_EQ(bool(radio->Get<SoundSource>()), isOn);
    Destroy(sparkle);
    Destroy(radio);
    Frames();
    Diary();
  }
  // There is no source and so no clip to play; this is logged and nothing more.
  NewObject("Mute")->Add<PlayAudioOnEnable>();
  EXPECT_THAT(log, ElementsAre(HasSubstr("Missing audio file")));
}

TEST_F(SoundManagerTest, SwitchedOnAgainTheDeviceShakesOnce) {
  struct Counter : Vibrator {
    int shakes = 0;
    void Vibrate() override { ++shakes; }
  };
  const Counter& device = static_cast<Counter&>(world.Provide<Vibrator>(std::make_unique<Counter>()));
  VibrationManager::ToggleVibration();
  VibrationManager::Vibrate();
  EXPECT_EQ(device.shakes, 0);
  VibrationManager::ToggleVibration();
  // Switching on shakes the device by itself, as a sign to the player. The Vibrate call made while
  // it was off is not made up for.
  EXPECT_EQ(device.shakes, 1);
}

// Enumerators are reached by arithmetic as well as by name: the first of a series plus 4 must be
// its fifth, "_05". Inserting or removing one in the middle shifts those after it, which these
// samples would show.
TEST(SoundList, SeriesKeepTheirNumbers) {
  const std::pair<SoundList, int> ids[] = {{SFX_back_button, 0},
                                           {SFX_ui_button_click, 31},
                                           {generic_slots_bonus_3, 86},
                                           {SFX_rurezozu_card_burning, 230},
                                           {rizazed_audio_freespin_symbol_01, 246},
                                           {SFX_rizazed2_freespinTriggered, 323}};
  for (const auto& [id, number] : ids) EXPECT_EQ(int(id), number) << NameOf(id);
  EXPECT_EQ(SoundPath(SoundList(int(SFX_prog_index_01) + 4)).text, "audio/SFX_prog_index_05");
}

}  // namespace
}  // namespace Velmora
