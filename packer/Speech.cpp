#include "packer/Speech.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "packer/Files.h"
#include "packer/Synth.h"

namespace Velmora {
namespace {

/// A man's and a woman's. For a name that it doesn't know flite would take another without a word.
constexpr std::string_view VOICES[] = {"rms", "slt"};
constexpr int VOICE_RATE = 16000;
constexpr size_t WAV_HEADER_BYTES = 44;
constexpr float SILENCE = 0.01f;

std::string RunFlite(const std::string& voice, const std::string& words) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) throw PackError("there is no pipe for flite");
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
  const char* arguments[] = {"flite",       "-voice", voice.c_str(), "-t",
                             words.c_str(), "-o",     "/dev/stdout", nullptr};
  pid_t flite = 0;
  int failed = posix_spawnp(&flite, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);

  std::string wav;
  char chunk[16384];
  for (ssize_t count; (count = read(ends[0], chunk, sizeof chunk)) > 0;) wav.append(chunk, size_t(count));
  close(ends[0]);
  if (!failed) waitpid(flite, &failed, 0);
  if (failed || wav.size() <= WAV_HEADER_BYTES)
    throw PackError("flite says nothing; setup/install installs it");
  return wav;
}

/// On a curve through the four samples around it.
float Between(const std::vector<std::int16_t>& samples, double place) {
  const auto first = std::ptrdiff_t(place);
  const auto at = [&](int step) {
    return samples[std::clamp<std::ptrdiff_t>(first + step, 0, std::ssize(samples) - 1)] / 32768.f;
  };
  const float a = at(-1), b = at(0), c = at(1), d = at(2), t = float(place - double(first));
  return b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

}  // namespace

std::vector<float> Speak(const std::string& voice, const std::string& words) {
  if (std::ranges::count(VOICES, voice) == 0) throw PackError("there is no voice \"" + voice + "\"");
  const std::string wav = RunFlite(voice, words);
  std::vector<std::int16_t> spoken((wav.size() - WAV_HEADER_BYTES) / 2);
  std::memcpy(spoken.data(), wav.data() + WAV_HEADER_BYTES, spoken.size() * 2);

  std::vector<float> samples(spoken.size() * SAMPLE_RATE / VOICE_RATE);
  for (size_t i = 0; i < samples.size(); i++)
    samples[i] = Between(spoken, double(i) * VOICE_RATE / SAMPLE_RATE);
  // A little is kept at both ends: soft consonants are hardly louder than silence.
  constexpr std::ptrdiff_t KEPT = SAMPLE_RATE / 20;
  const auto isHeard = [](float sample) { return std::abs(sample) > SILENCE; };
  const std::ptrdiff_t before = std::ranges::find_if(samples, isHeard) - samples.begin();
  const std::ptrdiff_t after = std::find_if(samples.rbegin(), samples.rend(), isHeard) - samples.rbegin();
  if (before == std::ssize(samples)) return {};
  return {samples.begin() + std::max<std::ptrdiff_t>(0, before - KEPT),
          samples.end() - std::max<std::ptrdiff_t>(0, after - KEPT)};
}

}  // namespace Velmora
