#pragma once
#include "engine/scene/SceneEvent.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

class ScalingButton;
struct TextAsset;
class VideoPlayer;

/// A video with its buttons: play, pause, again, and the picture itself, which brings up the sign for
/// pausing.
class VideoPlayerController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<VideoPlayer> associatedVideoPlayer;
  Ref<ScalingButton> playButton, pauseButton, resetButton, screenButton;
  /// The pause button can be pressed also while this, its sign, is hidden.
  Ref<SceneObject> pauseButtonSprite;
  Ref<SceneObject> display, errorDisplay;
  SceneEvent ErrorOccurred;
  bool AutoPlayOnPrepare = true;

  /// A file on this device.
  void InitWithVideoURL(std::string path);
  void InitWithVideoClip(std::shared_ptr<TextAsset> clip);
  /// There is no video to be had.
  void InitWithError();

  void Awake() override;

 private:
  /// Once, when it wakes or is first given something while it is still hidden. False without a player.
  bool SetUp();
  void Prepare();
  void ShowButtons(std::initializer_list<Ref<ScalingButton>> shown);

  void OnPrepared();
  void OnStarted();
  void OnEndReached();
  void OnError(std::string message);
  void PlayButtonPressed();
  void PauseButtonPressed();
  void ResetButtonPressed();
  void ScreenButtonPressed();

  bool isSetUp = false;
};

}  // namespace Velmora
