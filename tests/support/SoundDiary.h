#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/sound/Speaker.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {

/// A speaker that writes down what the player hears, and from when to when in `RealTime()`. What is played at
/// no volume he doesn't hear.
class SoundDiary : public Speaker {
 public:
  struct Sound {
    std::string name;
    bool loop;
    double begins, ends;
    float volume;
    bool isPaused = false;

    bool IsHeardAt(double time) const { return begins <= time && time < ends && volume > 0 && !isPaused; }
    bool IsSpoken() const { return Contains(name, "_voice_"); }
    bool IsMusic() const { return Contains(ToLower(name), "theme"); }
  };

  std::unique_ptr<Voice> Play(std::shared_ptr<SoundClip> clip, float volume, bool loop) override {
    const double ends = loop ? 1e9 : RealTime() + clip->seconds;
    sounds.push_back(std::make_shared<Sound>(Sound{clip->name, loop, RealTime(), ends, volume}));
    return std::make_unique<Entry>(sounds.back());
  }

  // Names, with " " between them
  /// Those that are heard just now.
  std::string Now() const {
    return NamesOf([](const Sound& sound) { return sound.IsHeardAt(RealTime()); });
  }
  /// Only the loops that aren't music.
  std::string LoopsNow() const {
    return NamesOf(
        [](const Sound& sound) { return sound.loop && !sound.IsMusic() && sound.IsHeardAt(RealTime()); });
  }
  /// Those that have begun since then.
  std::string Since(double time) const {
    return NamesOf([=](const Sound& sound) { return sound.begins >= time && sound.volume > 0; });
  }
  /// Whether an effect, other than a button's click, was heard between the two times.
  bool HasEffectBetween(double from, double to) const {
    return std::ranges::any_of(sounds, [=](const auto& sound) {
      return sound->volume > 0 && sound->begins < to && sound->ends > from && !sound->IsMusic() &&
             !Contains(sound->name, "click");
    });
  }
  /// Each time that the dealer begins a line before he has ended another.
  std::string SpokenAtOnce() const {
    std::string pairs;
    const Sound* last = nullptr;
    for (const auto& sound : sounds) {
      if (!sound->IsSpoken()) continue;
      if (last && sound->begins < last->ends - SLACK_SECONDS) pairs += last->name + "+" + sound->name + " ";
      last = sound.get();
    }
    return pairs;
  }

 private:
  /// A frame or two are not heard.
  static constexpr double SLACK_SECONDS = 0.05;

  struct Entry : Voice {
    explicit Entry(std::shared_ptr<Sound> sound) : sound(std::move(sound)) {}
    ~Entry() override { sound->ends = std::min(sound->ends, RealTime()); }
    void SetVolume(float volume) override { sound->volume = volume; }
    void SetPaused(bool paused) override { sound->isPaused = paused; }
    std::shared_ptr<Sound> sound;
  };

  template <class Condition>
  std::string NamesOf(Condition isMeant) const {
    std::string names;
    for (const auto& sound : sounds) {
      if (isMeant(*sound) && sound->ends > sound->begins + SLACK_SECONDS) names += sound->name + " ";
    }
    return names;
  }

  std::vector<std::shared_ptr<Sound>> sounds;
};

}  // namespace Velmora
