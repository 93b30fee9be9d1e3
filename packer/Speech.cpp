#include "packer/Speech.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <numbers>
#include <numeric>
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
/// Of a line's loud half, where 1 is the most that a sample can be.
constexpr double LOUDNESS = 0.28;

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

/// At `SAMPLE_RATE`. Through a window over the sine curve, so that nothing is mirrored above flite's own
/// range.
std::vector<float> Resampled(const std::vector<float>& spoken) {
  constexpr int REACH = 16;
  std::vector<float> samples(spoken.size() * SAMPLE_RATE / VOICE_RATE);
  for (size_t i = 0; i < samples.size(); i++) {
    const double place = double(i) * VOICE_RATE / SAMPLE_RATE;
    const auto middle = std::ptrdiff_t(place);
    double sum = 0;
    for (std::ptrdiff_t at = middle - REACH + 1; at <= middle + REACH; at++) {
      if (at < 0 || at >= std::ssize(spoken)) continue;
      const double x = std::numbers::pi * (place - double(at));
      sum += spoken[at] * (x == 0 ? 1 : std::sin(x) / x) * (1 + std::cos(x / REACH)) / 2;
    }
    samples[i] = float(sum);
  }
  return samples;
}

/// A filter of two poles, with the usual names of its coefficients.
struct Filter {
  double b0, b1, b2, a1, a2;
  void Run(std::vector<float>& samples) const {
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (float& sample : samples) {
      const double x = sample, y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      x2 = std::exchange(x1, x);
      y2 = std::exchange(y1, y);
      sample = float(y);
    }
  }
};

Filter WithoutBelow(double hertz) {
  const double w = 2 * std::numbers::pi * hertz / VOICE_RATE, alpha = std::sin(w) / std::numbers::sqrt2,
               a0 = 1 + alpha, up = (1 + std::cos(w)) / 2;
  return {up / a0, -2 * up / a0, up / a0, -2 * std::cos(w) / a0, (1 - alpha) / a0};
}

Filter LiftedAbove(double hertz, double decibels) {
  const double w = 2 * std::numbers::pi * hertz / VOICE_RATE, c = std::cos(w);
  const double a = std::pow(10, decibels / 40), beta = std::sqrt(a) * std::sin(w) * std::numbers::sqrt2;
  const double a0 = (a + 1) - (a - 1) * c + beta;
  return {a * ((a + 1) + (a - 1) * c + beta) / a0, -2 * a * ((a - 1) + (a + 1) * c) / a0,
          a * ((a + 1) + (a - 1) * c - beta) / a0, 2 * ((a - 1) - (a + 1) * c) / a0,
          ((a + 1) - (a - 1) * c - beta) / a0};
}

/// Every line as loud as the others: by its loud parts, and not by its loudest sample, which is held back
/// softly.
void SetLoudness(std::vector<float>& samples) {
  constexpr std::ptrdiff_t BLOCK = VOICE_RATE / 20;
  std::vector<double> powers;
  for (auto at = samples.begin(); samples.end() - at >= BLOCK; at += BLOCK)
    powers.push_back(std::inner_product(at, at + BLOCK, at, 0.0) / BLOCK);
  if (powers.empty()) return;
  std::ranges::sort(powers, std::greater());
  const size_t loud = (powers.size() + 1) / 2;
  const double power =
      std::accumulate(powers.begin(), powers.begin() + std::ptrdiff_t(loud), 0.0) / double(loud);
  const double gain = power > 0 ? LOUDNESS / std::sqrt(power) : 1;
  for (float& sample : samples) sample = float(std::tanh(sample * gain));
}

}  // namespace

std::vector<float> Speak(const std::string& voice, const std::string& words) {
  if (std::ranges::count(VOICES, voice) == 0) throw PackError("there is no voice \"" + voice + "\"");
  const std::string wav = RunFlite(voice, words);
  std::vector<float> spoken((wav.size() - WAV_HEADER_BYTES) / 2);
  for (size_t i = 0; i < spoken.size(); i++) {
    std::int16_t sample;
    std::memcpy(&sample, wav.data() + WAV_HEADER_BYTES + 2 * i, sizeof sample);
    spoken[i] = sample / 32768.f;
  }
  // Words are told by what lies high in a voice. What lies low only drowns in chips and music.
  WithoutBelow(250).Run(spoken);
  LiftedAbove(1500, 6).Run(spoken);
  SetLoudness(spoken);
  const std::vector<float> samples = Resampled(spoken);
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
