/*
 * Keeps a list of sounds, each with a voice that may be absent and its own countdown, so a sound
 * ends by the clock even on a silent machine. Play and PlayOnce add to the list through Begin;
 * Update counts down, follows the volume and drops what is over, which also lets its voice go.
 */
#include "engine/sound/SoundSource.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

/// What the device has buffered is heard a little later; its end isn't cut off.
constexpr float TAIL_SECONDS = 0.25f;

}  // namespace

void SoundSource::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SoundSource::clip, &SoundSource::volume, &SoundSource::loop, &SoundSource::playOnAwake,
               &SoundSource::onRealTime>();
  table.Operations<&SoundSource::Play, &SoundSource::Pause, &SoundSource::Stop>();
}

void SoundSource::OnEnable() {
  if (playOnAwake) Play();
}

void SoundSource::OnDisable() { Stop(); }

void SoundSource::Play() {
  if (std::any_of(sounds.begin(), sounds.end(), [](const Sound& sound) { return sound.paused; })) {
    return SetPaused(false);
  }
  // A main sound that is still running is cut off and starts anew; those from PlayOnce go on.
  std::erase_if(sounds, [](const Sound& sound) { return sound.isMain; });
  Begin(clip, loop, true);
}

void SoundSource::PlayOnce(const std::shared_ptr<SoundClip>& other) {
  Begin(other ? other : clip, false, false);
}

void SoundSource::Begin(std::shared_ptr<SoundClip> started, bool looping, bool isMain) {
  if (!started || !IsEnabled() || !Object()->IsActiveInScene()) return;
  // Taken first, since `started` is moved away in the next statement.
  const float seconds = started->seconds, heard = HeardVolume();
  sounds.push_back(
      {The<Speaker>().Play(std::move(started), heard, looping), seconds, heard, looping, isMain});
}

// While the clock's scale is 0 the sound is muted, not stopped: Update goes on counting it down.
float SoundSource::HeardVolume() const { return onRealTime || World::Get().clock.scale > 0 ? volume : 0; }

void SoundSource::SetPaused(bool paused) {
  for (Sound& sound : sounds) {
    sound.paused = paused;
    if (sound.voice) sound.voice->SetPaused(paused);
  }
}

void SoundSource::OnApplicationPause(bool paused) {
  for (const Sound& sound : sounds) {
    if (sound.voice) sound.voice->SetPaused(paused || sound.paused);
  }
}

bool SoundSource::IsPlaying() const {
  return std::any_of(sounds.begin(), sounds.end(), [](const Sound& sound) {
    return !sound.paused && (sound.loop || sound.secondsLeft > Clock::SLACK_SECONDS);
  });
}

void SoundSource::Update() {
  const float heard = HeardVolume();
  for (Sound& sound : sounds) {
    if (sound.paused) continue;
    sound.secondsLeft -= World::Get().clock.realStep;
    if (sound.voice && sound.volume != heard) sound.voice->SetVolume(heard);
    sound.volume = heard;
  }
  // A clip of 1 second is dropped once more than 1.25 seconds have been counted; a loop never
  // leaves this way.
  std::erase_if(sounds, [](const Sound& sound) { return !sound.loop && sound.secondsLeft < -TAIL_SECONDS; });
}

}  // namespace Velmora
