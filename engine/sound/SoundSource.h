#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/sound/Speaker.h"

namespace Velmora {

/// Plays sounds. It falls silent when its object is switched off or the game is in the background.
class SoundSource : public Component {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<SoundClip> clip;
  /// 0 to 1; may change while it plays, by a tween for example.
  float volume = 1;
  bool loop = false;
  bool playOnAwake = false;
  /// Heard also while the game is paused.
  bool onRealTime = true;

  /// From the clip's start, or from where it was paused.
  void Play();
  /// Beside what is playing already, and never in a loop; its own clip if none is given.
  void PlayOnce(const std::shared_ptr<SoundClip>& other = {});
  void Pause() { SetPaused(true); }
  void Stop() { sounds.clear(); }
  bool IsPlaying() const;

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  void OnApplicationPause(bool paused) override;

 private:
  struct Sound {
    std::unique_ptr<Voice> voice;
    float secondsLeft, volume;
    bool loop, isMain, paused = false;
  };
  void Begin(std::shared_ptr<SoundClip> started, bool looping, bool isMain);

  float HeardVolume() const;
  void SetPaused(bool paused);

  std::vector<Sound> sounds;
};

}  // namespace Velmora
