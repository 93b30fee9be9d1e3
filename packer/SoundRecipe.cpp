/*
 * Turns the text of a recipe into finished sounds. `MakeSounds` looks for a table: with one, each
 * row fills in the text and gets a `Kitchen` of its own, else a single `Kitchen` takes the text as
 * it is. `Follow` handles one line at a time and adds its sound to the shared `mix`; `Make` then
 * adds the room, trims the end and packs the result. A `loop` line must stand before the lines
 * that sound, because `Mix` lays out every layer by it.
 */
#include "packer/SoundRecipe.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <regex>
#include <sstream>

#include "packer/Files.h"
#include "packer/Ogg.h"
#include "packer/Parallel.h"
#include "packer/Speech.h"
#include "packer/Synth.h"

namespace Velmora {
namespace {

/// One line of a recipe that makes sound: a tone, a noise, or another recipe.
struct Layer {
  std::string instrument = "sine", notes = "A4";
  Envelope envelope;
  float at = 0, volume = 1, pan = 0;
  /// Semitones that it moves up over its time.
  float slide = 0;
  /// Seconds from one step of `notes` to the next, and between the notes of a chord.
  float every = 0.5f, strum = 0;
  /// Plays all of it so many times, with chance in time, pitch and volume.
  float times = 1, stray = 0;
  // Only a noise uses these two; tones leave them unread.
  Glide low{20, 20}, high{16000, 16000};
};

// Maps the words of a recipe to fields, so a new number needs only its field and a row here.
constexpr struct {
  std::string_view name;
  float Layer::* value;
} NUMBERS[] = {
    {"at", &Layer::at},       {"volume", &Layer::volume}, {"pan", &Layer::pan},     {"slide", &Layer::slide},
    {"every", &Layer::every}, {"strum", &Layer::strum},   {"times", &Layer::times}, {"stray", &Layer::stray},
};
constexpr struct {
  std::string_view name;
  float Envelope::* value;
} TIMES[] = {
    {"for", &Envelope::length},
    {"attack", &Envelope::attack},
    {"release", &Envelope::release},
    {"fade", &Envelope::fade},
};

// The whole text must be a finite number: "", "3s", "+3" and "inf" all throw.
float ToNumber(const std::string& text) {
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
    throw PackError(fmt::format("\"{}\" is no number", text));
  return number;
}

// "200>800" goes from 200 to 800, while "200" stays there. "200>" throws, as nothing follows the
// arrow.
Glide ToGlide(const std::string& text) {
  const size_t arrow = text.find('>');
  const float from = ToNumber(text.substr(0, arrow));
  return {from, arrow == text.npos ? from : ToNumber(text.substr(arrow + 1))};
}

/// "A4", "Bb2", "F#5", or a number in hertz.
float ToHertz(const std::string& note) {
  // The position of a letter is its count of semitones above C, with blanks for the black keys: C
  // is 0, E 4, F 5, A 9 and B 11.
  constexpr std::string_view KEYS = "C D EF G A B";
  std::smatch parts;
  static const std::regex FORM("([A-G])([#b]?)([0-9])");
  if (!std::regex_match(note, parts, FORM)) {
    if (!note.empty() && std::isdigit(static_cast<unsigned char>(note[0]))) return ToNumber(note);
    throw PackError(
        fmt::format("there is no note \"{}\": write C D E F G A B, with # or b if need be, and its octave "
                    "(B5, F#3), or hertz",
                    note));
  }
  const int half = parts[2] == "#" ? 1 : parts[2] == "b" ? -1 : 0;
  const float octave = ToNumber(parts[3]), key = float(KEYS.find(note[0]));
  // Counts octaves from A4 at 440 hertz. "Bb2" gives 2 - 4 + (11 - 1 - 9) / 12, about -1.92, and
  // so 116.5 hertz.
  return 440 * std::exp2(octave - 4 + (key + float(half) - 9) / 12);
}

// An empty part in the middle stays, one at the end doesn't: "A4,,C5" has three steps, the second
// silent, but "A4," has one. A pause at the end is written "A4,-".
std::vector<std::string> Split(const std::string& text, char by) {
  std::vector<std::string> parts;
  std::istringstream in(text);
  for (std::string part; std::getline(in, part, by);) parts.push_back(part);
  return parts;
}

void SetValue(Layer& layer, const std::string& name, const std::string& value) {
  for (const auto& row : NUMBERS)
    if (row.name == name) return void(layer.*row.value = ToNumber(value));
  for (const auto& row : TIMES)
    if (row.name == name) return void(layer.envelope.*row.value = ToNumber(value));
  if (name == "low") return void(layer.low = ToGlide(value));
  if (name == "high") return void(layer.high = ToGlide(value));
  if (name == "notes") return void(layer.notes = value);
  throw PackError(fmt::format("there is no \"{}\"", name));
}

// `std::abs` is overloaded and can't be passed as a projection by its bare name.
float AbsoluteOf(float sample) { return std::abs(sample); }

/// Reads a recipe line by line and mixes what it asks for.
class Kitchen {
 public:
  // Seeded by the recipe's name, so all rows of a table start from the same chance.
  explicit Kitchen(const std::filesystem::path& recipe)
      : recipe(recipe), random(std::hash<std::string>()(recipe.stem().string())) {}

  // Can be called only once, since it moves the results out of the members.
  MadeSound Make(const std::string& text) {
    std::istringstream in(text);
    int number = 0;
    for (std::string line; std::getline(in, line);) {
      number++;
      std::istringstream words(line);
      std::string first;
      if (!(words >> first) || first[0] == '#' || first == "rows") continue;
      try {
        Follow(first, words);
      } catch (const std::exception& error) {
        throw PackError(fmt::format("{}:{}: {}", recipe.string(), number, error.what()));
      }
    }
    if (mix.Length() == 0) throw PackError(recipe.string() + ": makes no sound");
    constexpr size_t RINGS_ON = SAMPLE_RATE / 2;
    // Gives the echo half a second to fade in. A loop must keep its exact length, so it is neither
    // extended here nor trimmed below.
    if (room > 0 && loop == 0) mix.left.resize(mix.Length() + RINGS_ON), mix.right.resize(mix.left.size());
    if (room > 0) AddRoom(mix, room, loop > 0);
    if (loop == 0) TrimEnd(mix);
    constexpr size_t SHORTEST_MUSIC = 6 * SAMPLE_RATE;
    const bool isOgg = speaks || mix.Length() >= SHORTEST_MUSIC;
    // Lines are spoken equally loud, whatever their loudest sample is.
    if (speaks) peak *= std::min(1.0f, std::abs(*std::ranges::max_element(mix.left, {}, AbsoluteOf)));
    // Must come before `mix` is moved away. Speech whose loudest sample is 0.9 is written with a
    // peak of 0.63 when `peak` is 0.7.
    made.file = (isOgg ? WriteOgg : WriteAif)(mix, peak, stereo);
    made.ending = isOgg ? ".ogg" : ".aif";
    made.mix = std::move(mix), made.peak = peak, made.stereo = stereo;
    return std::move(made);
  }

 private:
  void Follow(const std::string& first, std::istringstream& words) {
    std::string word;
    if (first == "pack") {
      MadeSound::Place place;
      if (!(words >> place.bundle >> place.path)) throw PackError("pack wants a bundle and a path");
      made.places.push_back(place);
    } else if (first == "say") {
      std::string sentence;
      if (!std::getline(words >> word >> std::ws, sentence)) throw PackError("say wants a voice and words");
      Mix(Speak(word, sentence), 0, 1, 0);
      speaks = true;
    } else if (first == "stereo") {
      stereo = true;
    } else if (first == "peak" || first == "room" || first == "loop") {
      // With no value `word` stays empty, and `ToNumber` throws.
      words >> word;
      (first == "peak" ? peak : first == "room" ? room : loop) = ToNumber(word);
    } else {
      Layer layer;
      layer.instrument = first;
      while (words >> word) {
        const size_t equals = word.find('=');
        if (equals == word.npos) throw PackError(fmt::format("\"{}\" wants a value", word));
        SetValue(layer, word.substr(0, equals), word.substr(equals + 1));
      }
      Play(layer);
    }
  }

  void Play(const Layer& layer) {
    const std::vector<std::string> steps = Split(layer.notes, ',');
    // The time from one repeat to the next: three steps of 0.5 seconds take 1.5. A noise has no
    // notes, so its turn is one step.
    const float turn = layer.every * float(layer.instrument == "noise" ? 1 : steps.size());
    for (int time = 0; time < int(layer.times); time++) {
      // At a `stray` of 1 a repeat shifts by up to half a turn either way, loses up to all its
      // volume, and is detuned by up to two semitones. The order of the draws matters: changing it
      // changes every sound that strays.
      const float start = layer.at + turn * (float(time) + layer.stray * random.Float(-1, 1) / 2);
      const float volume = layer.volume * (1 - layer.stray * std::abs(random.Float(-1, 1)));
      const float detune = std::exp2(layer.stray * random.Float(-1, 1) / 6);
      if (layer.instrument == "noise") {
        Mix(MakeNoise(layer.low, layer.high, layer.envelope, random), start, volume, layer.pan);
        continue;
      }
      const auto* instrument = FindInstrument(layer.instrument);
      if (!instrument) throw PackError(fmt::format("there is no instrument \"{}\"", layer.instrument));
      for (size_t step = 0; step < steps.size(); step++) {
        float noteStart = start + float(step) * layer.every;
        for (const std::string& note : Split(steps[step], '+')) {
          if (note == "-") continue;
          const float hertz = ToHertz(note) * detune;
          Mix(MakeTone(*instrument, {hertz, hertz * std::exp2(layer.slide / 12)}, layer.envelope), noteStart,
              volume, layer.pan);
          // A strum of 0.02 starts "C4+E4+G4" at 0, 0.02 and 0.04 seconds.
          noteStart += layer.strum;
        }
      }
    }
  }

  void Mix(const std::vector<float>& samples, float start, float volume, float pan) {
    const size_t first = size_t(std::max(0.0f, start) * SAMPLE_RATE);
    const size_t length =
        loop > 0 ? size_t(loop * SAMPLE_RATE) : std::max(mix.Length(), first + samples.size());
    mix.left.resize(length), mix.right.resize(length);
    for (size_t i = 0; i < samples.size(); i++) {
      // In a loop of 4 seconds, a tone of 1 second that starts at 3.5 ends in the loop's first
      // half second, so the seam isn't heard as a cut. Without a loop `length` covers the samples
      // and nothing wraps.
      const size_t at = (first + i) % length;
      // The nearer side keeps its full volume and only the other gets softer: a pan of 0.5 gives
      // 0.5 left and 1 right.
      mix.left[at] += samples[i] * volume * std::min(1.0f, 1 - pan);
      mix.right[at] += samples[i] * volume * std::min(1.0f, 1 + pan);
    }
  }

  const std::filesystem::path recipe;
  Random random;
  MadeSound made;
  Samples mix;
  float peak = 0.7f, room = 0, loop = 0;
  bool stereo = false, speaks = false;
};

}  // namespace

std::vector<MadeSound> MakeSounds(const std::filesystem::path& recipe) {
  const std::string text = ReadWhole(recipe);
  constexpr std::string_view ROWS = "rows ";
  for (const std::string& line : Split(text, '\n')) {
    if (!line.starts_with(ROWS)) continue;
    const Table table = ReadTable(recipe.parent_path() / (line.substr(ROWS.size()) + ".table"));
    std::vector<MadeSound> sounds(table.rows.size());
    // Each row writes only its own slot of a vector that already has its full size, so the rows
    // need no lock.
    ForAll(sounds.size(), [&](size_t row) {
      sounds[row] = Kitchen(recipe).Make(Filled(text, table, row, recipe));
      sounds[row].row = table.rows[row][0];
    });
    return sounds;
  }
  return {Kitchen(recipe).Make(text)};
}

}  // namespace Velmora
