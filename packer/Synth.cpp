/*
 * Makes tones and filtered noise sample by sample, lets them ring in a room, trims them and writes
 * them as AIFF or WAV bytes. `MakeTone` and `MakeNoise` each give one channel with its envelope
 * already applied, while `AddRoom` and `TrimEnd` change a pair of equally long channels in place.
 * Levels are free until `Interleaved` scales the loudest sample to the peak, which both writers
 * rely on. `AddRoom` adds no length, so an ending that is to ring on needs silence behind it
 * beforehand, and trimming comes after.
 */
#include "packer/Synth.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <map>
#include <numbers>

namespace Velmora {
namespace {

constexpr float SILENCE = 6.9f;  // e to the power of it is 1000, or 60 dB

// Each partial is ratio, strength, haste. Two that lie close together beat: in "pad" at 440 Hz, 1
// and 1.003 differ by about 1.3 Hz.
const std::map<std::string, std::vector<Partial>> INSTRUMENTS = {
    {"sine", {{1, 1, 1}}},
    {"bass", {{1, 1, 1}, {2, .4f, 2}, {3, .12f, 3}, {4, .05f, 5}}},
    {"piano", {{1, 1, 1}, {2, .32f, 1.6f}, {3, .1f, 2}, {4, .09f, 3}, {7, .05f, 9}, {14, .025f, 14}}},
    {"pad", {{1, 1, 1}, {1.003f, .8f, 1}, {2, .25f, 1}, {1.996f, .2f, 1}, {3, .07f, 1}}},
    {"bell",
     {{1, 1, 1}, {2, .5f, 1.3f}, {3.01f, .3f, 2}, {4.17f, .2f, 3}, {5.43f, .14f, 4}, {6.8f, .06f, 6}}},
    {"coin",
     {{1, .7f, 1}, {1.48f, 1, 1.2f}, {2.09f, .6f, 1.5f}, {2.56f, .5f, 2}, {3.39f, .3f, 3}, {4.08f, .2f, 4}}},
    {"clay", {{1, 1, 1}, {1.58f, .8f, 1.3f}, {2.24f, .5f, 1.8f}, {2.92f, .35f, 2.4f}, {3.7f, .2f, 3}}},
    {"wood", {{1, 1, 1}, {2.57f, .4f, 2}, {4.9f, .15f, 4}}},
};

// Rounds down, and a negative time gives no samples: 0.005 s are 220.
size_t CountOf(float seconds) { return size_t(std::max(0.0f, seconds) * SAMPLE_RATE); }

// Half a cosine wave leads from 0 towards 1, so the first and the last sample are silent and don't
// click. Both ramps are cut to the length of the sound; where they overlap, both apply.
void Shape(std::vector<float>& samples, const Envelope& envelope) {
  const size_t attack = std::min(CountOf(envelope.attack), samples.size());
  const size_t release = std::min(CountOf(envelope.release), samples.size());
  const auto ease = [](size_t i, size_t count) {
    return .5f - .5f * std::cos(std::numbers::pi_v<float> * float(i) / float(count));
  };
  for (size_t i = 0; i < attack; i++) samples[i] *= ease(i, attack);
  for (size_t i = 0; i < release; i++) samples[samples.size() - 1 - i] *= ease(i, release);
}

/// Echoes of the walls, thinned out by two diffusers. Lengths in samples; they share no factors.
class Room {
 public:
  // The spread makes every line longer, so that two rooms fed with the same sound answer
  // differently.
  explicit Room(size_t spread) {
    for (const size_t length : {1557, 1617, 1491, 1422, 1277, 1356})
      echoes.push_back({Line(length + spread)});
    for (const size_t length : {225, 556}) diffusers.push_back(Line(length + spread));
  }
  // To be called once for each sample in order, since every call moves all the lines on by one.
  float Next(float in) {
    constexpr float KEPT = .8f, DULLED = .35f, DIFFUSION = .5f;
    float out = 0;
    for (Echo& echo : echoes) {
      const float heard = echo.line.Now();
      out += heard;
      // A low-pass within the loop: high pitches die sooner. It never amplifies, so with `KEPT`
      // below 1 each round is weaker than the last.
      echo.dull = heard * (1 - DULLED) + echo.dull * DULLED;
      echo.line.Put(in + echo.dull * KEPT);
    }
    out /= float(echoes.size());
    for (Line& line : diffusers) {
      const float heard = line.Now();
      // Has to come before `out` is replaced, because the line takes the value that came in.
      line.Put(out + heard * DIFFUSION);
      out = heard - out * DIFFUSION;
    }
    return out;
  }

 private:
  // A ring that delays by its length: `Now` reads the oldest value and `Put` overwrites that same
  // place, so reading comes first.
  struct Line {
    std::vector<float> held;
    size_t at = 0;
    explicit Line(size_t length) : held(length) {}
    float Now() const { return held[at]; }
    void Put(float value) { held[at] = value, at = (at + 1) % held.size(); }
  };
  struct Echo {
    Line line;
    float dull = 0;
  };
  std::vector<Echo> echoes;
  std::vector<Line> diffusers;
};

}  // namespace

// The pointer leads into a constant table and stays good for the rest of the program.
const std::vector<Partial>* FindInstrument(const std::string& name) {
  const auto found = INSTRUMENTS.find(name);
  return found == INSTRUMENTS.end() ? nullptr : &found->second;
}

std::vector<float> MakeTone(const std::vector<Partial>& instrument, Glide hertz, const Envelope& envelope) {
  constexpr size_t STEP = 64;  // samples between two looks at the glide
  std::vector<float> samples(CountOf(envelope.length));
  for (const Partial& partial : instrument) {
    // With a fade of 0.5 s and a haste of 1 this is about 0.000313, which after 22050 samples adds
    // up to 6.9. A haste of 2 gets there in half the time.
    const float dying = envelope.fade > 0 ? SILENCE * partial.haste / envelope.fade / SAMPLE_RATE : 0;
    // Turns by the pitch's angle and shrinks a little with each sample.
    std::complex<float> hand(partial.strength, 0), turn;
    for (size_t i = 0; i < samples.size(); i++) {
      // Also true for the first sample, so `turn` is set before it is used.
      if (i % STEP == 0) {
        const float pitch = hertz.At(float(i) / float(samples.size())) * partial.ratio;
        // Above 19845 Hz a partial comes near half the sample rate, beyond which it would fold
        // back as a false pitch. It ends here and the others go on: the 14th of "piano" is left
        // out at 1500 Hz.
        if (pitch > SAMPLE_RATE * .45f) break;
        turn = std::polar(std::exp(-dying), 2 * std::numbers::pi_v<float> * pitch / SAMPLE_RATE);
      }
      hand = {hand.real() * turn.real() - hand.imag() * turn.imag(),
              hand.real() * turn.imag() + hand.imag() * turn.real()};
      samples[i] += hand.imag();
    }
  }
  Shape(samples, envelope);
  return samples;
}

std::vector<float> MakeNoise(Glide low, Glide high, const Envelope& envelope, Random& random) {
  std::vector<float> samples(CountOf(envelope.length));
  // A factor for each sample, where `MakeTone` has an exponent; 1 holds the strength.
  const float dying = envelope.fade > 0 ? std::exp(-SILENCE / envelope.fade / SAMPLE_RATE) : 1;
  // How far a filter moves towards its input in one sample: 0 at 0 Hz, about .13 at 1000 Hz,
  // nearly 1 for very high pitches.
  const auto share = [](float hertz) {
    return 1 - std::exp(-2 * std::numbers::pi_v<float> * hertz / SAMPLE_RATE);
  };
  float below[2] = {}, above[2] = {}, strength = 1;
  for (size_t i = 0; i < samples.size(); i++, strength *= dying) {
    const float part = float(i) / float(samples.size());
    const float lowShare = share(low.At(part)), highShare = share(high.At(part));
    float value = random.Float(-1, 1);
    // Two low-passes in a row, for a steeper edge, take away what lies above the high pitch.
    for (float& held : above) value = held += (value - held) * highShare;
    // Each round first moves the low-pass on and then subtracts it, which leaves what lies above
    // the low pitch.
    for (float& held : below) value -= held += (value - held) * lowShare;
    samples[i] = value * strength;
  }
  Shape(samples, envelope);
  return samples;
}

void AddRoom(Samples& samples, float share, bool loop) {
  constexpr size_t SPREAD = 23;
  for (auto* channel : {&samples.left, &samples.right}) {
    Room room(channel == &samples.left ? 0 : SPREAD);
    // One round whose output is dropped fills the lines with the end of the loop, which then
    // echoes into its beginning.
    if (loop)
      for (const float sample : *channel) room.Next(sample);
    for (float& sample : *channel) sample += room.Next(sample) * share;
  }
}

void TrimEnd(Samples& samples) {
  float loudest = 0;
  for (const auto* channel : {&samples.left, &samples.right})
    for (const float sample : *channel) loudest = std::max(loudest, std::abs(sample));
  // A thousandth of the loudest is 60 dB below it. In a silent sound nothing is greater than 0, so
  // all of it goes.
  const auto heard = [&](float sample) { return std::abs(sample) > loudest / 1000; };
  size_t length = samples.Length();
  while (length > 0 && !heard(samples.left[length - 1]) && !heard(samples.right[length - 1])) length--;
  samples.left.resize(length), samples.right.resize(length);
}

std::vector<float> Interleaved(const Samples& samples, float peak, bool stereo) {
  std::vector<float> interleaved;
  for (size_t i = 0; i < samples.Length(); i++) {
    if (stereo)
      interleaved.insert(interleaved.end(), {samples.left[i], samples.right[i]});
    else
      interleaved.push_back((samples.left[i] + samples.right[i]) / 2);
  }
  // Not 0, so that silence isn't divided by zero. Measured after mixing, since the channels can
  // cancel out: .8 and -.4 make .2.
  float loudest = 1e-6f;
  for (const float sample : interleaved) loudest = std::max(loudest, std::abs(sample));
  for (float& sample : interleaved) sample = sample / loudest * peak;
  return interleaved;
}

std::string WriteAif(const Samples& samples, float peak, bool stereo) {
  const std::vector<float> interleaved = Interleaved(samples, peak, stereo);
  std::string file;
  // Highest byte first, as AIFF wants it: 18 in four bytes is 0, 0, 0, 18.
  const auto put = [&](std::uint64_t number, int bytes) {
    while (bytes--) file += char(number >> bytes * 8);
  };
  const size_t soundBytes = interleaved.size() * 2;
  file += "FORM";
  put(4 + 8 + 18 + 8 + 8 + soundBytes, 4);
  file += "AIFFCOMM";
  put(18, 4);
  put(stereo ? 2 : 1, 2);
  // Counts moments, not values: a stereo sound has twice as many values.
  put(samples.Length(), 4);
  put(16, 2);
  // The rate as a number of 80 bits: exponent of its highest bit, then the number from that bit on.
  constexpr int HIGHEST_BIT = 15;
  static_assert(SAMPLE_RATE >> HIGHEST_BIT == 1);
  put(16383 + HIGHEST_BIT, 2);
  // 44100 has its highest bit at 15; a shift by 48 brings it to 63, the top of the 64 bits.
  put(std::uint64_t(SAMPLE_RATE) << (63 - HIGHEST_BIT), 8);
  file += "SSND";
  put(8 + soundBytes, 4);
  put(0, 8);
  // Fits into 16 bits as long as `peak` is at most 1.
  for (const float sample : interleaved) put(std::uint16_t(std::lround(sample * 32767)), 2);
  return file;
}

std::string WriteWav(const Samples& samples, float peak, bool stereo) {
  const std::vector<float> interleaved = Interleaved(samples, peak, stereo);
  std::string file;
  // Lowest byte first, the reverse of `WriteAif`.
  const auto put = [&](std::uint32_t number, int bytes) {
    for (; bytes--; number >>= 8) file += char(number);
  };
  const std::uint32_t soundBytes = std::uint32_t(interleaved.size()) * 2, frameBytes = stereo ? 4 : 2;
  file += "RIFF";
  put(4 + 8 + 16 + 8 + soundBytes, 4);
  file += "WAVEfmt ";
  put(16, 4);
  put(1, 2);  // plain samples
  put(stereo ? 2 : 1, 2);
  put(SAMPLE_RATE, 4);
  // Bytes for a second: 176400 in stereo, 88200 in mono.
  put(SAMPLE_RATE * frameBytes, 4);
  put(frameBytes, 2);
  put(16, 2);
  file += "data";
  put(soundBytes, 4);
  for (const float sample : interleaved) put(std::uint16_t(std::lround(sample * 32767)), 2);
  return file;
}

}  // namespace Velmora
