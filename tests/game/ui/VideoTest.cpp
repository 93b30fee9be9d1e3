/*
 * Plays a bundled clip through the game's video widget and judges it by the player's clock, the
 * buttons on show and the sound heard. The fixture loads the clip before a test runs; Open then
 * copies the widget and gathers the events of player and controller in one string. A test that
 * uses the controller has to call Open before it hands over a clip or a path. Damaged bytes go
 * straight to the decoder, without the widget.
 */
#include "engine/assets/Bundle.h"
#include "engine/draw/Camera.h"
#include "engine/sound/SoundClip.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Random.h"
#include "engine/video/VideoFile.h"
#include "engine/video/VideoPlayer.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/ui/VideoPlayerController.h"
#include "tests/support/EmptyLobby.h"
#include "tests/support/GameTest.h"
#include "tests/support/SoundDiary.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {

namespace {

struct VideoTest : GameTest {
  std::shared_ptr<TextAsset> clip;
  Ref<VideoPlayerController> controller;
  Ref<VideoPlayer> player;
  // Event names in the order they came, each with a space behind it, so one comparison checks both
  // their order and their number.
  std::string notices;

  void SetUp() override {
    Start();
    EmptyLobby(*this);
    clip = Finish(AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>(
        "videos", "welcome.mp4", {.forceBundleLoad = true}));
  }

  void Open() {
    const Ref<SceneObject> object = Copy(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
                                             "main", "prefabs/widgets/VideoPlayer"),
                                         {.position = Vector3(0, 0, -300)});
    object->SetLayerBelow(13);
    controller = object->Get<VideoPlayerController>();
    player = controller->associatedVideoPlayer;
    player->prepareCompleted.Subscribe(Listener(), [this] { notices += "prepared "; });
    player->started.Subscribe(Listener(), [this] { notices += "started "; });
    player->loopPointReached.Subscribe(Listener(), [this] { notices += "end "; });
    controller->ErrorOccurred.Subscribe(Listener(), [this] { notices += "error "; });
  }
};

// The second "started" comes from going on after the pause, the third from the reset.
TEST_F(VideoTest, AClipIsPausedPlaysToItsEndAndBeginsAgain) {
  Open();
  controller->InitWithVideoClip(clip);
  Seconds(0.7);
  Tap("VideoPause");
  const double pausedAt = player->Seconds();
  // Longer than the clip's 3.5 seconds, so a clock that ran on would be found at another place.
  Seconds(5);
  EXPECT_EQ(player->Seconds(), pausedAt);
  Tap("VideoPlay");
  Seconds(1.4);
  Picture("video_playing");
  Find("VideoReset");
  EXPECT_NEAR(player->Seconds(), 3.5, 0.05);
  Picture("video_end");
  Tap("VideoReset");
  Seconds(0.5);
  EXPECT_NEAR(player->Seconds(), 0.5, 0.2);
  EXPECT_FALSE(Has("VideoReset"));
  EXPECT_EQ(notices, "prepared started started end started ");
}

TEST_F(VideoTest, InTheBackgroundItIsSilentAndThenGoesOnUnlessItWasPaused) {
  Open();
  controller->InitWithVideoClip(clip);
  Seconds(0.7);
  // The playing case has to come first, since the second round leaves the player paused.
  for (const bool isPaused : {false, true}) {
    if (isPaused) player->Pause();
    The<Scene>().PauseApplication(true);
    EXPECT_THAT(Heard().Now(), testing::Not(testing::HasSubstr("video")));
    The<Scene>().PauseApplication(false);
    Frames(5);
    EXPECT_EQ(Contains(Heard().Now(), "video"), !isPaused);
  }
}

TEST_F(VideoTest, AFileWaitsForThePlayerAndIsSilentWithTheGame) {
  const TemporaryFolder folder;
  ASSERT_TRUE(ReplaceFile(folder / "intro.mp4", clip->text));
  SoundManager::GetInstance()->toggleSound();
  Open();
  controller->AutoPlayOnPrepare = false;
  controller->InitWithVideoURL(folder / "intro.mp4");
  Find("VideoPlay");
  Seconds(1);
  EXPECT_EQ(notices, "prepared ");
  EXPECT_EQ(player->volume, 0);
  // The file does have sound, so the volume of 0 is not owed to a silent clip.
  EXPECT_GT(VideoFile(clip->text).sound->seconds, 2.5f);
}

TEST_F(VideoTest, WhatIsNoVideoOfThisDeviceIsAnError) {
  const TemporaryFolder folder;
  ReplaceFile(folder / "good.mp4", clip->text);
  ReplaceFile(folder / "cut.mp4", clip->text.substr(0, clip->text.size() / 2));
  // A playlist whose entry exists beside it, so it has to be refused for its kind and not for a
  // missing file.
  ReplaceFile(folder / "list.mp4", "ffconcat version 1.0\nfile good.mp4\n");
  ExpectError("Error playing video with VideoPlayer");
  Open();
  for (const std::string path : {"cut.mp4", "list.mp4", "missing.mp4", "http://localhost/good.mp4"}) {
    notices.clear();
    controller->InitWithVideoURL(path.starts_with("http") ? path : (folder / path).string());
    Sees("This video can't be shown right now.");
    EXPECT_EQ(notices, "error ") << path;
  }
  Picture("video_error");
  // After four failures the same controller must still play a good file and take its message away.
  controller->InitWithVideoURL(folder / "good.mp4");
  Find("VideoReset");
  EXPECT_FALSE(Has("Error"));
}

TEST_F(VideoTest, ADamagedFileEndsOrThrows) {
  // The fixed seed keeps the damage the same from run to run.
  Random random(7);
  int refused = 0;
  for (int round = 0; round < 24; ++round) {
    std::string bytes = clip->text;
    // Every other time in its index, at the end.
    const int from = round % 2 ? int(bytes.size()) - 2500 : 0;
    for (int i = 0; i < 20; ++i) bytes[random.Whole(from, int(bytes.size()))] = char(random.Whole(256));
    try {
      VideoFile file(bytes);
      // Qualified, because plain Picture means the fixture's function here.
      Velmora::Picture picture;
      // The limit turns a decoder that never reaches its end into a failure instead of a hanging
      // test.
      for (int count = 0; !file.IsAtEnd(); file.Take(picture)) ASSERT_LT(++count, 1000);
    } catch (const std::runtime_error&) {
      ++refused;
    }
  }
  // Without a single refusal the damage would not have reached anything the decoder checks.
  EXPECT_GT(refused, 0);
}

}  // namespace

}  // namespace Velmora
