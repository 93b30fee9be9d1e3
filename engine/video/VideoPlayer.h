#pragma once
#include "engine/draw/Renderer.h"
#include "engine/sound/Speaker.h"
#include "engine/tasks/Event.h"

namespace Velmora {

struct TextAsset;
class VideoFile;

/// Shows a video and makes it heard. It goes on while the game is paused, and waits while its object is
/// switched off or the game is in the background.
class VideoPlayer : public Renderer {
 public:
  static void Describe(ClassTable& table);

  /// What the picture is fitted into, in units.
  Vector2 size{640, 360};
  bool isLooping = false;
  float volume = 1;

  /// `loopPointReached` comes at each end, `started` whenever it begins or goes on.
  Event<> prepareCompleted, started, loopPointReached;
  /// It has no video any more then.
  Event<std::string> errorReceived;

  /// The path of a file on this device, or a video of a bundle. Another than before has to be prepared anew.
  void SetUrl(std::string path) { SetSource(std::move(path), {}); }
  void SetClip(std::shared_ptr<TextAsset> video) { SetSource({}, std::move(video)); }
  /// Reads it beside the frames; then its first picture shows.
  void Prepare();
  /// Prepares it if need be. At its end it begins anew.
  void Play();
  void Pause();
  /// Back to its first picture.
  void Stop();

  bool IsPrepared() const { return bool(file); }
  bool IsPlaying() const { return state == State::Playing; }
  bool IsPaused() const { return state == State::Paused; }
  double Seconds() const { return seconds; }

  void Update() override;
  void OnDisable() override;
  void OnApplicationPause(bool paused) override;
  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  /// `Starting`: it plays from the next frame in which it can.
  enum class State { Stopped, Starting, Playing, Paused };
  struct Preparation;

  void SetSource(std::string path, std::shared_ptr<TextAsset> video);
  void TakeIn(Preparation& done);
  /// False when that has failed.
  bool Decode(const std::function<void()>& work);
  void Fail(std::string why);
  void ShowDuePicture();
  void Rewind();

  std::string url;
  std::shared_ptr<TextAsset> clip;
  std::shared_ptr<Preparation> preparation;
  std::shared_ptr<VideoFile> file;
  State state = State::Stopped;
  double seconds = 0;
  std::unique_ptr<Voice> voice;
  std::shared_ptr<Texture> texture;
  Mesh mesh;
};

}  // namespace Velmora
