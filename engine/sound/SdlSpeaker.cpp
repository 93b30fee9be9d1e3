#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/sound/Speaker.h"
#include "engine/world/Log.h"

namespace Velmora {

namespace {

constexpr int CHANNELS = 64;
/// Longer ones are decoded while they play. There is one such stream; a second long one is decoded at once.
constexpr float LONG_SECONDS = 15;
/// What is stopped in the middle would click if it ended at once.
constexpr int STOP_MILLISECONDS = 50;

int MixerVolume(float volume) {
  return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

/// Whose a channel is: the mixer gives it to the next sound once it has fallen silent.
const Voice* channelOwners[CHANNELS] = {};
const Voice* streamOwner = nullptr;

class ChannelVoice final : public Voice {
 public:
  ChannelVoice(std::shared_ptr<SoundClip> clip, float volume, bool loop) : clip(std::move(clip)) {
    if (channel < 0) return;  // all are taken
    channelOwners[channel] = this;
    SetVolume(volume);
    Mix_PlayChannel(channel, static_cast<Mix_Chunk*>(this->clip->decoded.get()), loop ? -1 : 0);
  }
  ~ChannelVoice() override {
    if (!IsMine()) return;
    // The mixer fades no silent one, and a paused one would wait for ever: either would keep its channel.
    const bool fades = !Mix_Paused(channel) && Mix_FadeOutChannel(channel, STOP_MILLISECONDS) > 0;
    if (!fades) Mix_HaltChannel(channel);
    channelOwners[channel] = nullptr;
  }
  void SetVolume(float volume) override {
    if (IsMine()) Mix_Volume(channel, MixerVolume(volume));
  }
  void SetPaused(bool paused) override {
    if (IsMine()) paused ? Mix_Pause(channel) : Mix_Resume(channel);
  }

 private:
  bool IsMine() const { return channel >= 0 && channelOwners[channel] == this; }
  std::shared_ptr<SoundClip> clip;
  const int channel = Mix_GroupAvailable(-1);
};

class StreamVoice final : public Voice {
 public:
  StreamVoice(std::shared_ptr<SoundClip> clip, float volume, bool loop) : clip(std::move(clip)) {
    streamOwner = this;
    const std::string& file = this->clip->file;
    music = Mix_LoadMUS_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    if (!music || Mix_PlayMusic(music, loop ? -1 : 0) < 0) {
      LogWarning("Can't play " + this->clip->name + ": " + Mix_GetError());
    }
    SetVolume(volume);
  }
  ~StreamVoice() override {
    if (music) Mix_FreeMusic(music);
    streamOwner = nullptr;
  }
  void SetVolume(float volume) override { Mix_VolumeMusic(MixerVolume(volume)); }
  void SetPaused(bool paused) override { paused ? Mix_PauseMusic() : Mix_ResumeMusic(); }

 private:
  std::shared_ptr<SoundClip> clip;
  Mix_Music* music;
};

bool Decode(SoundClip& clip) {
  if (clip.decoded) return true;
  SDL_RWops* file = SDL_RWFromConstMem(clip.file.data(), static_cast<int>(clip.file.size()));
  if (Mix_Chunk* chunk = Mix_LoadWAV_RW(file, 1)) {
    clip.decoded =
        std::shared_ptr<void>(chunk, [](void* old) { Mix_FreeChunk(static_cast<Mix_Chunk*>(old)); });
    return true;
  }
  LogWarning("Can't play " + clip.name + ": " + Mix_GetError());
  return false;
}

class SdlSpeaker final : public Speaker {
 public:
  ~SdlSpeaker() override {
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  std::unique_ptr<Voice> Play(std::shared_ptr<SoundClip> clip, float volume, bool loop) override {
    if (!clip) return {};
    if (clip->seconds > LONG_SECONDS && !streamOwner) {
      return std::make_unique<StreamVoice>(std::move(clip), volume, loop);
    }
    if (!Decode(*clip)) return {};
    return std::make_unique<ChannelVoice>(std::move(clip), volume, loop);
  }
};

}  // namespace

std::unique_ptr<Speaker> OpenSpeaker() {
  constexpr int BUFFERED_SAMPLES = 1024;
  std::string reason = "none is connected";
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) < 0) {
    reason = SDL_GetError();
  } else {
    if (SDL_GetNumAudioDevices(0) != 0) {  // opening none would fill the console with the driver's complaints
      if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, BUFFERED_SAMPLES) == 0) {
        Mix_AllocateChannels(CHANNELS);
        return std::make_unique<SdlSpeaker>();
      }
      reason = SDL_GetError();
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  LogLine("The game is silent, there is no sound device: " + reason);
  return std::make_unique<Speaker>();
}

}  // namespace Velmora
