#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/value/Random.h"

namespace Velmora {

constexpr int SAMPLE_RATE = 44100;

/// The two channels of a sound in the making.
struct Samples {
  std::vector<float> left, right;

  explicit Samples(size_t length = 0) : left(length), right(length) {}
  size_t Length() const { return left.size(); }
};

/// A value that moves evenly from one end of a layer to the other.
struct Glide {
  float from, to;
  float At(float part) const { return from + (to - from) * part; }
};

/// How loud a layer is over its time, in seconds.
struct Envelope {
  float length = 0.5f, attack = 0.005f, release = 0.05f;
  /// Until it has died away by itself; 0 for a sound that is held.
  float fade = 0;
};

/// One partial of an instrument: its pitch and strength beside the first, and how much faster it dies.
struct Partial {
  float ratio, strength, haste;
};
/// None when there is no such instrument.
const std::vector<Partial>* FindInstrument(const std::string& name);

std::vector<float> MakeTone(const std::vector<Partial>& instrument, Glide hertz, const Envelope& envelope);
/// Hiss between two pitches.
std::vector<float> MakeNoise(Glide lowHertz, Glide highHertz, const Envelope& envelope, Random& random);
/// Lets the sound ring in a room. A loop's end rings on in its beginning.
void AddRoom(Samples& samples, float share, bool loop);
/// Cuts off what nobody hears any more.
void TrimEnd(Samples& samples);
/// Left and right in turn, or both as one; the loudest is `peak`.
std::vector<float> Interleaved(const Samples& samples, float peak, bool stereo);
/// Files of 16 bits whose loudest sample is `peak`.
std::string WriteAif(const Samples& samples, float peak, bool stereo);
std::string WriteWav(const Samples& samples, float peak, bool stereo);

}  // namespace Velmora
