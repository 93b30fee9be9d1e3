/*
 * Drives a video player through its events and keeps the buttons in step with it. The Init calls
 * for a URL or a clip hand over the source and prepare the player; once prepared, it plays by
 * itself or offers the play button. After that the events for start, end and error choose the
 * buttons, and ShowButtons hides whichever are not named. InitWithError goes straight to the error
 * display.
 */
#include "game/ui/VideoPlayerController.h"

#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/video/VideoPlayer.h"
#include "game/audio/SoundManager.h"
#include "game/framework/KQLog.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

namespace {

constexpr float PAUSE_SIGN_SECONDS = 3;

void Trace(std::string_view what) {
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, fmt::format("VideoPlayerController {}", what));
}

}  // namespace

void VideoPlayerController::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = VideoPlayerController;
  table.Fields<&This::associatedVideoPlayer, &This::playButton, &This::pauseButton, &This::resetButton,
               &This::screenButton, &This::pauseButtonSprite, &This::display, &This::errorDisplay,
               &This::ErrorOccurred, &This::AutoPlayOnPrepare>();
}

void VideoPlayerController::Awake() {
  Component::Awake();
  SetUp();
}

bool VideoPlayerController::SetUp() {
  using This = VideoPlayerController;
  // Tested before the flag is touched, so that a call without a player leaves the set-up to be
  // done by a later one.
  if (!associatedVideoPlayer) return false;
  // The flag is read and set in one step. A second round of subscriptions would have each press
  // and event handled twice.
  if (std::exchange(isSetUp, true)) return true;
  for (const auto& [button, pressed] : {std::pair{playButton, &This::PlayButtonPressed},
                                        {pauseButton, &This::PauseButtonPressed},
                                        {resetButton, &This::ResetButtonPressed},
                                        {screenButton, &This::ScreenButtonPressed}}) {
    if (button) button->OnPressed.Subscribe(*this, pressed);
  }
  associatedVideoPlayer->prepareCompleted.Subscribe(*this, &This::OnPrepared);
  associatedVideoPlayer->started.Subscribe(*this, &This::OnStarted);
  associatedVideoPlayer->loopPointReached.Subscribe(*this, &This::OnEndReached);
  associatedVideoPlayer->errorReceived.Subscribe(*this, &This::OnError);
  // Read once, here: a later change of the sound switch is not passed on to the player by this
  // class.
  associatedVideoPlayer->volume = SoundManager::IsSoundEnabled() ? 1 : 0;
  // Nothing can be pressed until the player reports that it is prepared or has started.
  ShowButtons({});
  SetActive(errorDisplay, false);
  return true;
}

void VideoPlayerController::ShowButtons(std::initializer_list<Ref<ScalingButton>> shown) {
  for (const Ref<ScalingButton>& button : {playButton, pauseButton, resetButton, screenButton}) {
    if (button) button->Object()->SetActive(std::ranges::count(shown, button) > 0);
  }
}

void VideoPlayerController::InitWithVideoURL(std::string path) {
  if (!SetUp()) return;
  associatedVideoPlayer->SetUrl(std::move(path));
  Prepare();
}

void VideoPlayerController::InitWithVideoClip(std::shared_ptr<TextAsset> clip) {
  if (!clip) return KQLog::LogError("Initializing Video Player Controller with null clip");
  if (!SetUp()) return;
  associatedVideoPlayer->SetClip(std::move(clip));
  Prepare();
}

void VideoPlayerController::InitWithError() {
  // Comes first because it hides the error display when it runs for the first time. Its result
  // doesn't matter, as an error can be shown without a player.
  SetUp();
  SetActive(errorDisplay, true);
}

void VideoPlayerController::Prepare() {
  SetActive(display, true);
  SetActive(errorDisplay, false);
  // A player that is already prepared is not prepared again; its handler is called directly below,
  // so that autoplay and buttons follow all the same.
  if (!associatedVideoPlayer->IsPrepared()) return associatedVideoPlayer->Prepare();
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "VideoPlayer Prepared handler called with null");
  OnPrepared();
}

void VideoPlayerController::OnPrepared() {
  // A video that is already running keeps the buttons that its start has brought up.
  if (associatedVideoPlayer->IsPlaying()) return;
  if (!AutoPlayOnPrepare) return ShowButtons({playButton, screenButton});
  Trace("set to autoplay");
  ShowButtons({screenButton});
  associatedVideoPlayer->Play();
}

void VideoPlayerController::OnStarted() {
  Trace("video started.");
  ShowButtons({screenButton, pauseButton});
  // Only the sign is hidden; the pause button itself stays active. Pressing the screen brings up
  // the sign for a few seconds.
  SetActive(pauseButtonSprite, false);
}

void VideoPlayerController::OnEndReached() {
  Trace("video end reached.");
  // A looping video goes on by itself, so its buttons stay as they are.
  if (!associatedVideoPlayer->isLooping) ShowButtons({resetButton});
}

void VideoPlayerController::OnError(std::string message) {
  ShowButtons({});
  SetActive(display, false);
  SetActive(errorDisplay, true);
  KQLog::LogError("Error playing video with VideoPlayer, error with message: " + message);
  // Raised last, so that handlers find the error display already up and the buttons gone.
  ErrorOccurred.Raise();
}

void VideoPlayerController::ScreenButtonPressed() {
  Trace("player screen was pressed.");
  SetActive(pauseButtonSprite, true);
  StartTask(After(RealSeconds(PAUSE_SIGN_SECONDS), [this] { SetActive(pauseButtonSprite, false); }));
}

void VideoPlayerController::PauseButtonPressed() {
  Trace("paused was pressed.");
  // A press while the video is already paused resumes it instead.
  if (associatedVideoPlayer->IsPaused()) return associatedVideoPlayer->Play();
  associatedVideoPlayer->Pause();
  ShowButtons({playButton});
}

void VideoPlayerController::PlayButtonPressed() {
  Trace("play was pressed.");
  // No button shows until the player reports its start, when OnStarted brings up those for the
  // screen and for pausing.
  ShowButtons({});
  associatedVideoPlayer->Play();
}

void VideoPlayerController::ResetButtonPressed() {
  Trace("reset was pressed.");
  ShowButtons({});
  associatedVideoPlayer->Play();
}

}  // namespace Velmora
