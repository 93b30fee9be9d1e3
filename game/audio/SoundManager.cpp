/*
 * Plays sound effects and one piece of music at a time through sources on the manager's object. An
 * effect asked for by path becomes a coPlay task, which enters the manager's own sources and every
 * loop in `effects`, and the calls that stop, pause and resume effects work through that list.
 * Clips loaded for effects pass through a small cache, while music is loaded without it. The music
 * source is made in Awake, so Awake must have run before any music call. switchMusic loads a piece
 * and coPlayMusic starts it, and both kinds heed the player's stored switches unless an effect is
 * forced.
 */
#include "game/audio/SoundManager.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundSource.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/PlayerSwitch.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/platform/NativeBridgeManager.h"

namespace Velmora {
namespace {

// Kept apart from the stored switch, so that muting for a while never changes what the player
// chose.
struct Muting {
  bool isOn = false;
};

// A new clip that finds 31 in the cache has them cut to 20 before it is added, which leaves 21.
// The next ten new clips then need no trimming.
constexpr std::size_t MOST_CACHED_CLIPS = 31, CLIPS_AFTER_TRIM = 20;
/// Sources outlive their sound a little: the device may be behind.
constexpr float TAIL_SECONDS = 1;
constexpr float MUSIC_COMES_BACK_SECONDS = 0.5f;

constexpr KQLog::Category Trace{KQLog::LogFilter::SOUND};

// At half speed a delay of 1 becomes a wait of 2 game seconds. At scale 0 there is no wait at all,
// which also keeps the division from being by zero.
FrameTask coDelay(float seconds) {
  const float scale = World::Get().clock.scale;
  if (seconds > 0 && scale > 0) co_await GameSeconds(seconds / scale);
}

/// Bundles that aren't loaded stay so: nobody wants to hear a sound a minute later.
Task<std::shared_ptr<SoundClip>> coLoad(std::string bundle, std::string path) {
  auto clip = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<SoundClip>(bundle, path);
  co_return clip;
}

}  // namespace

// Name() keeps only what follows the last slash, so "Audio/reels" is found again as "reels", and
// the same file name in two folders or bundles counts as one sound.
SoundPath::SoundPath(SoundList id) : text("audio/" + NameOf(id)) {}

void SoundManager::Describe(ClassTable& table) {
  Manager::Describe(table);
  table.Operations<&SoundManager::OnDeviceVolumeChanged>();
}

bool SoundManager::IsSoundEnabled() { return SOUND_EFFECTS.IsOn() && !The<Muting>().isOn; }
void SoundManager::MuteSoundEffects(bool mute) { The<Muting>().isOn = mute; }
bool SoundManager::isMusicEnabled() { return MUSIC.IsOn(); }

// The other music methods use musicSource without a check, so it has to be made here.
void SoundManager::Awake() {
  Manager::Awake();
  musicSource = Object()->Add<SoundSource>();
  deviceVolume = NativeBridgeManager::DeviceVolume();
  // Writes each switch back as it reads, so one that was never set is stored as on.
  for (const PlayerSwitch& each : {MUSIC, SOUND_EFFECTS, VIBRATION}) each.Set(each.IsOn());
  Trace(fmt::format("Initial music enabled setting: {}", isMusicEnabled()));
  Trace(fmt::format("Initial device volume: {}", deviceVolume));
}

// This is the only place where entries of ended sources are swept out. Elsewhere a dead source may
// still be in the list, so loops over it must check the reference first.
Ref<SoundSource> SoundManager::NewSource(std::string_view name, float volume, bool loop) {
  std::erase_if(effects, [](const Playing& effect) { return !effect.source; });
  const Ref<SoundSource> source = Object()->Add<SoundSource>();
  source->volume = volume;
  source->loop = loop;
  effects.push_back({std::string(name), source, RealTime()});
  return source;
}

// An unwanted effect is played at volume 0 rather than left out, so that a caller who awaits the
// task waits just as long as if it were heard.
TaskHandle SoundManager::playSoundEffect(std::string_view bundle, const SoundPath& sound, SoundEffect how) {
  if (!IsSoundEnabled() || IsAskedForAgain(sound.Name(), how)) how.volume = 0;
  return forcePlaySoundEffect(bundle, sound, how);
}

TaskHandle SoundManager::forcePlaySoundEffect(std::string_view bundle, const SoundPath& sound,
                                              SoundEffect how) {
  // The task outlives this call, so it gets its own copies of the bundle and the path instead of
  // views into the caller's text.
  return StartTask(coPlay(std::string(bundle), sound, how));
}

FrameTask SoundManager::coPlay(std::string bundle, SoundPath sound, SoundEffect how) {
  const bool isProvided = bool(how.source);
  if (how.loop && !isProvided) {
    const Ref<SoundSource> playing = FindLoop(sound.Name());
    // The caller's task ends at once here, since the loop that is already playing goes on.
    if (playing && !how.replace) co_return;
    Destroy(playing);
  }
  // It has its place from now on, so that it can be stopped before it is heard.
  const Ref<SoundSource> source = isProvided ? how.source : NewSource(sound.Name(), how.volume, how.loop);
  // NewSource enters the manager's own sources. A caller's loop has to be entered here, or the
  // calls that stop and pause loops would not find it.
  if (isProvided && how.loop) effects.push_back({std::string(sound.Name()), source, RealTime()});
  const bool playsOwnClip = isProvided && bundle.empty();
  std::shared_ptr<SoundClip> clip = source->clip;
  if (!playsOwnClip) clip = co_await coGetClip(bundle, sound.text);
  if (!clip && playsOwnClip)
    KQLog::LogError(fmt::format("Could not locate sound effect: name[{}]", source->Object()->name));
  if (!clip && !isProvided) Destroy(source);
  if (!clip) co_return;

  // A loop stays until it is stopped. A caller's source that was lent for a clip from a bundle
  // stays too, as it belongs to the caller; one that plays its own clip is removed like the
  // manager's.
  const bool removeWhenFinished = !how.loop && (!isProvided || playsOwnClip);
  const std::string ending = fmt::format("delay[{}] removeWhenFinished[{}]", how.delay, removeWhenFinished);
  Trace(fmt::format("Playing sfx: {} loop[{}] volume[{}] {}", clip->name, how.loop, how.volume, ending));
  Trace(fmt::format("Play sfx after delay: {} {}", clip->name, ending));
  co_await coDelay(how.delay);
  // The source may have been destroyed during the load or the delay, which is how an effect is
  // stopped before it is heard.
  if (!source) co_return;
  source->clip = clip;
  source->volume = how.volume;
  source->loop = how.loop;
  source->onRealTime = !how.loop || how.onRealTime;
  source->Play();
  // One length of the clip, also for a loop, so awaiting a loop ends after its first round while
  // the sound goes on.
  co_await RealSeconds(clip->seconds);
  if (removeWhenFinished) DestroyAfter(source, TAIL_SECONDS);
}

void SoundManager::playSoundEffect(std::shared_ptr<SoundClip> clip, float volume, bool loop) {
  // Unlike the form with a bundle, this one starts nothing while effects are off, as there is no
  // task to wait for.
  if (!clip || !IsSoundEnabled()) return;
  const Ref<SoundSource> source = NewSource(clip->name, volume, loop);
  source->clip = clip;
  source->Play();
  DestroyAfter(source, clip->seconds + TAIL_SECONDS);
}

TaskHandle SoundManager::cacheSoundEffect(std::string_view bundle, const SoundPath& sound) {
  return StartTask(coGetClip(std::string(bundle), sound.text));
}

// The key joins bundle and path, and the map ignores case. A clip that fails to load is not
// entered, so the next request tries again.
Task<std::shared_ptr<SoundClip>> SoundManager::coGetClip(std::string bundle, std::string path) {
  const std::string key = bundle + ":" + path;
  if (const auto cached = cachedClips.find(key); cached != cachedClips.end()) co_return cached->second;
  Trace("Loading and caching sfx from bundle: " + key);
  std::shared_ptr<SoundClip> clip = co_await coLoad(bundle, path);
  if (!clip) {
    KQLog::LogError(fmt::format("Unable to load missing sfx: bundle[{}] name[{}]", bundle, path));
    co_return {};
  }
  if (cachedClips.size() >= MOST_CACHED_CLIPS) {
    // Clips go in the order of their keys, not of their age. A task or source that shares a clip
    // keeps it alive after it has left the cache.
    while (cachedClips.size() > CLIPS_AFTER_TRIM)
      Trace("Removing cached clip: " + cachedClips.extract(cachedClips.begin()).key());
  }
  cachedClips[key] = clip;
  co_return clip;
}

/// In the same frame, when it would only be twice as loud.
bool SoundManager::IsAskedForAgain(std::string_view name, const SoundEffect& how) const {
  // Loops and delayed effects are exempt: coPlay settles loops by `replace`, and a delayed one may
  // be heard at another time.
  return !how.loop && how.delay == 0 && std::ranges::any_of(effects, [name](const Playing& effect) {
    return effect.source && effect.askedAt == RealTime() && EqualIgnoringCase(effect.name, name);
  });
}

Ref<SoundSource> SoundManager::FindLoop(std::string_view name) const {
  // Entries are appended, so the first match is the oldest.
  const auto found = std::ranges::find_if(effects, [name](const Playing& effect) {
    return effect.source && effect.source->loop && EqualIgnoringCase(effect.name, name);
  });
  return found == effects.end() ? Ref<SoundSource>() : found->source;
}

void SoundManager::StopSoundEffect(const SoundPath& sound) {
  for (const Playing& effect : effects) {
    // The entry itself stays, because erasing it would upset the loop over the list. NewSource
    // sweeps it out later.
    if (EqualIgnoringCase(effect.name, sound.Name())) Destroy(effect.source);
  }
  if (musicSource->clip && EqualIgnoringCase(musicSource->clip->name, sound.Name())) musicSource->Stop();
}

void SoundManager::stopLoopingSoundEffect(const SoundPath& sound) { Destroy(FindLoop(sound.Name())); }

void SoundManager::stopAllLoopingSoundEffects() {
  for (const Playing& effect : effects) {
    if (effect.source && effect.source->loop) Destroy(effect.source);
  }
}

void SoundManager::stopAllSoundEffects() {
  Trace("Stopping All SFX");
  for (Playing& effect : effects) {
    if (!effect.source) continue;
    Trace("Stopping sfx: name[" + effect.name + "]");
    // One that has no clip yet would be heard as soon as it has.
    if (!effect.source->clip) Destroy(effect.source);
    // One that was paused before isn't playing now, and a plain assignment would clear its mark,
    // so that resuming would pass it over.
    effect.isPaused |= effect.source->IsPlaying();
    effect.source->Stop();
  }
}

void SoundManager::pauseAllSoundEffects() {
  Trace("Pausing All SFX");
  for (Playing& effect : effects) {
    if (!effect.source || !effect.source->IsPlaying()) continue;
    effect.source->Pause();
    // Only what was playing is marked, so that resuming doesn't start a source that was still
    // waiting for its clip or its delay.
    effect.isPaused = true;
  }
}

void SoundManager::resumeAllSoundEffects() {
  // Leaving here keeps the marks, so a later call can still resume them once effects are on.
  if (!IsSoundEnabled()) return;
  Trace("Resuming All SFX");
  for (Playing& effect : effects) {
    // The mark is cleared before the source is looked at, so each pause is answered by one Play at
    // most.
    if (std::exchange(effect.isPaused, false) && effect.source) effect.source->Play();
  }
}

void SoundManager::switchMusic(std::string_view bundle, const SoundPath& music, Music how) {
  const bool isCurrent = bundle == currentMusicBundle && music.text == currentMusicAssetPath;
  // Until it has its turn, the source still plays the one before it.
  const bool isWaiting = musicSwitch.IsRunning();
  // Music that doesn't loop starts anew even when it is the current piece.
  if (!isCurrent || !how.loop) {
    ReplaceTask(musicSwitch, coSwitchMusic(std::string(bundle), music.text, how));
  } else if (!isWaiting && (musicSource->volume == 0 || musicFade.IsRunning())) {
    // With 0.5 seconds for the full range, coming back from 0.4 to 1 takes 0.3 seconds.
    fadeMusic(how.volume, MUSIC_COMES_BACK_SECONDS);
  }
}

FrameTask SoundManager::coSwitchMusic(std::string bundle, std::string path, Music how) {
  // The names are set before the first wait, so a second request for the same looping piece counts
  // as current and doesn't start the load again.
  currentMusicBundle = bundle;
  currentMusicAssetPath = path;
  if (how.delay > 0) co_await RealSeconds(how.delay);
  const std::shared_ptr<SoundClip> clip = co_await coLoad(bundle, path);
  if (!clip) {
    KQLog::LogError(fmt::format("Unable to load missing music: bundle[{}] name[{}]", bundle, path));
    // Otherwise the next request would take the missing piece for the current one and never try to
    // load it.
    clearMusicName();
    co_return;
  }
  // A fade meant for the piece before would go on changing the volume that is set below.
  musicFade.Stop();
  musicSource->clip = clip;
  musicSource->volume = how.volume;
  musicSource->loop = how.loop;
  // The delay has been waited for already. The volume just set is the one that coPlayMusic fades
  // up to.
  playMusic(0, how.fadeIn);
}

bool SoundManager::IsMusicPlaying() const { return musicSwitch.IsRunning() || musicSource->IsPlaying(); }

void SoundManager::playMusic(float delay, float fadeIn) { StartTask(coPlayMusic(delay, fadeIn, false)); }
void SoundManager::playMusicOnce(float delay, float fadeIn) { StartTask(coPlayMusic(delay, fadeIn, true)); }

FrameTask SoundManager::coPlayMusic(float delay, float fadeIn, bool once) {
  Trace(fmt::format("Play music after delay: {} delay[{}] fadeIn[{}]", currentMusicAssetPath, delay, fadeIn));
  if (delay > 0) co_await RealSeconds(delay);
  // Asked after the delay, so music that was switched off meanwhile stays silent. Its clip remains
  // in the source, ready for when the switch is turned on.
  if (!isMusicEnabled()) co_return;
  // The target has to be read before the volume is set to 0 for the fade.
  const float volume = musicSource->volume;
  if (fadeIn > 0) musicSource->volume = 0;
  once ? musicSource->PlayOnce() : musicSource->Play();
  if (fadeIn > 0) fadeMusic(volume, fadeIn);
}

// The time goes by the distance: from 1 to 0.4 with `seconds` at 2 takes 1.2 seconds.
void SoundManager::fadeMusic(float volume, float seconds) {
  if (!isMusicEnabled()) return;
  Trace(fmt::format("Music fade start: volume[{}]", musicSource->volume));
  musicFade = TweenTo(musicSource, &SoundSource::volume, volume,
                      std::abs(volume - musicSource->volume) * seconds, Ease::Linear)
                  .OnRealTime()
                  .Then([volume] {
                    Trace(fmt::format("Music fade end: volume[{}]", volume));
                    Trace(fmt::format("Finished music fade at: {}", GameTime()));
                  });
}

void SoundManager::pauseMusic() {
  if (isMusicEnabled()) musicSource->Pause();
}

void SoundManager::stopMusic() {
  // One that is still on its way must not begin after this.
  if (musicSwitch.IsRunning()) clearMusicName();
  // The names were cleared above because coSwitchMusic had already set them to the piece that is
  // now cancelled. IsRunning has to be asked before this line ends the task.
  musicSwitch.Stop();
  if (isMusicEnabled()) silenceMusic();
}

void SoundManager::silenceMusic() {
  musicSource->Stop();
  clearMusicName();
}

void SoundManager::clearMusicName() {
  currentMusicBundle.clear();
  currentMusicAssetPath.clear();
}

void SoundManager::pauseEverything() {
  pauseAllSoundEffects();
  pauseMusic();
}

void SoundManager::resumeEverything() {
  resumeAllSoundEffects();
  resumeMusic();
}

void SoundManager::toggleMusic() {
  const bool on = !isMusicEnabled();
  if (!on) silenceMusic();
  MUSIC.Set(on);
  // The new setting must be stored first, as coPlayMusic reads it and starts nothing when it is
  // off.
  playMusic();
  Trace(fmt::format("SoundManger music toggle: {}", on));
}

void SoundManager::toggleSound() {
  // Reads the stored switch and not IsSoundEnabled, so a passing mute doesn't turn the toggle
  // round.
  const bool on = !SOUND_EFFECTS.IsOn();
  // Those that began unheard would keep the next of their name from being heard.
  stopAllLoopingSoundEffects();
  SOUND_EFFECTS.Set(on);
  // Sent after the switch is stored, so that listeners who ask for it get the new value.
  EventManager::OnSoundEnable(on);
}

void SoundManager::SndDebug(std::string_view message) const {
  std::string text(message);
  // Lists the sources of the manager's object whether they are heard or not, the music source
  // among them.
  for (const Ref<SoundSource>& source : Object()->All<SoundSource>()) {
    text += "   AUDIO SOURCE: " + (source->clip ? source->clip->name : "unknown") + "\n";
  }
  Trace(text);
}

void PlayMainSound(const SoundPath& sound, float volume) {
  SoundManager::GetInstance()->playSoundEffect("main", sound, {.volume = volume});
}

}  // namespace Velmora
