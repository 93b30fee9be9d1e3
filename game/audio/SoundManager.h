#pragma once
#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Text.h"
#include "game/audio/SoundList.h"
#include "game/framework/Manager.h"

namespace Velmora {

class SoundSource;
struct SoundClip;

/// A sound by its id, or by its path in a bundle.
struct SoundPath {
  std::string text;

  SoundPath(SoundList id);
  template <std::convertible_to<std::string_view> Text>
  SoundPath(const Text& path) : text(std::string_view(path)) {}
  /// By which a playing sound is found again.
  std::string_view Name() const { return std::string_view(text).substr(text.rfind('/') + 1); }
};

/// How an effect is played.
struct SoundEffect {
  float volume = 1;
  /// Seconds of play, of which it takes twice as many at half speed; none while the game is paused.
  float delay = 0;
  /// Until it is stopped.
  bool loop = false;
  /// A loop that is heard also while the game is paused. What isn't a loop always is.
  bool onRealTime = false;
  /// A loop of that name begins anew. Otherwise the one that is playing goes on in its place.
  bool replace = true;
  /// The caller's own, instead of one of the manager's. It stays his, but for a loop, which ends as the
  /// manager's do. Without a bundle it plays the clip that it has, and then ends.
  Ref<SoundSource> source;
};

/// How a piece of music is played. Its times are real ones: it begins also behind a dialog.
struct Music {
  float volume = 1;
  float delay = 0;
  /// As for `fadeMusic`.
  float fadeIn = 0;
  bool loop = true;
};

/// Plays what the game is heard by, as far as the player wants to hear it:
///
///     SoundManager::GetInstance()->playSoundEffect(machine, "Audio/reels", {.volume = 0.5f, .loop = true});
///     co_await SoundManager::GetInstance()->playSoundEffect(voices, "Audio/welcome_1");   // to its end
class SoundManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<SoundManager> GetInstance() { return Manager::GetInstance<SoundManager>(); }
  static bool IsSoundEnabled();
  static bool isMusicEnabled();
  /// New ones are unheard for a while; the player's own switch stays as it is.
  static void MuteSoundEffects(bool mute);

  // Effects. Any number of them are heard together, but the same one only once at a time.
  /// The task ends with the sound, or with the first round of a loop; at once when there is no such sound. It
  /// is the same while sound effects are switched off.
  TaskHandle playSoundEffect(std::string_view bundle, const SoundPath& sound, SoundEffect how = {});
  /// Heard even while sound effects are switched off.
  TaskHandle forcePlaySoundEffect(std::string_view bundle, const SoundPath& sound, SoundEffect how = {});
  void playSoundEffect(std::shared_ptr<SoundClip> clip, float volume = 1, bool loop = false);
  /// So that it is heard at once when it is played. The task ends when it is there.
  TaskHandle cacheSoundEffect(std::string_view bundle, const SoundPath& sound);

  /// All of that name, the music too.
  void StopSoundEffect(const SoundPath& sound);
  /// Only the oldest of that name.
  void stopLoopingSoundEffect(const SoundPath& sound);
  void stopAllLoopingSoundEffects();
  // Those that were stopped begin anew when all are resumed, and those that were paused go on.
  void stopAllSoundEffects();
  void pauseAllSoundEffects();
  void resumeAllSoundEffects();

  // Music: one at a time. While it is switched off, the last one waits for that to change.
  /// Music that is playing already goes on, and comes back if it was faded out.
  void switchMusic(std::string_view bundle, const SoundPath& music, Music how = {});
  /// Some is being heard, or on its way.
  bool IsMusicPlaying() const;
  void playMusic(float delay = 0, float fadeIn = 0);
  void playMusicOnce(float delay = 0, float fadeIn = 0);
  /// `seconds` are those from silence to full volume; a smaller change takes as much less.
  void fadeMusic(float volume, float seconds);
  void pauseMusic();
  void resumeMusic() { playMusic(); }
  void stopMusic();
  /// The next `switchMusic` begins anew, whatever is playing.
  void silenceMusic();
  void clearMusicName();

  void pauseEverything();
  void resumeEverything();

  // The player's switches
  void toggleMusic();
  void toggleSound();

  /// Logs all that is playing.
  void SndDebug(std::string_view message) const;

  /// From 0 to 1, as the device last told it.
  float deviceVolume = 1;
  void OnDeviceVolumeChanged(float volume) { deviceVolume = volume; }

  void Awake() override;

 private:
  struct Playing {
    std::string name;
    Ref<SoundSource> source;
    double askedAt;
    /// Waits for `resumeAllSoundEffects`.
    bool isPaused = false;
  };

  Ref<SoundSource> NewSource(std::string_view name, float volume, bool loop);
  Ref<SoundSource> FindLoop(std::string_view name) const;
  bool IsAskedForAgain(std::string_view name, const SoundEffect& how) const;
  FrameTask coPlay(std::string bundle, SoundPath sound, SoundEffect how);
  Task<std::shared_ptr<SoundClip>> coGetClip(std::string bundle, std::string path);
  FrameTask coSwitchMusic(std::string bundle, std::string path, Music how);
  FrameTask coPlayMusic(float delay, float fadeIn, bool once);

  /// Those that have ended are swept out when another begins.
  std::vector<Playing> effects;
  /// By bundle and path.
  std::map<std::string, std::shared_ptr<SoundClip>, LessIgnoringCase> cachedClips;
  Ref<SoundSource> musicSource;
  std::string currentMusicBundle, currentMusicAssetPath;
  TaskHandle musicSwitch;
  Tween musicFade;
};

/// An effect of the bundle "main", where those of buttons, pages and dialogs are.
void PlayMainSound(const SoundPath& sound, float volume = 1);

}  // namespace Velmora
