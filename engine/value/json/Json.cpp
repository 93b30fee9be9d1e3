/*
 * Parses JSON into a tree of values, searches and changes it, and writes it out. RapidJSON reads a
 * private copy of the text and calls JsonBuilder, which collects values in one row and moves them
 * into their container when it closes. A value keeps short characters inside itself; longer ones,
 * and a container's items, lie in a heap block, marked by ON_HEAP in shortSize. Values are moved
 * by copying their bytes, after which the old place must not be destroyed as a value. An object's
 * row holds keys and values in turn.
 */
#include "engine/value/json/Json.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

// Lookups return a reference to this when they find nothing, so json["a"]["b"] works even if "a"
// is absent.
const Json NONE{};

std::string Compose(std::uint32_t line, const std::string& place, const std::string& message) {
  if (!place.empty()) return place + ": " + message;
  return line ? "line " + std::to_string(line) + ": " + message : message;
}

template <class T>
Json FromFloating(T number) {
  // JSON has no way to write NaN or infinity, so they become null.
  if (!std::isfinite(number)) return nullptr;
  // The point added below goes before an exponent: 1E20 becomes 1.0E20, and 5 becomes 5.0.
  std::string text = NumberText(number);
  // The point tells readers that it isn't a whole number by kind.
  if (text.find('.') == text.npos) text.insert(std::min(text.find('E'), text.size()), ".0");
  return Json::Number(text);
}

void WriteText(std::string_view text, std::string& out) {
  static constexpr char HEX[] = "0123456789abcdef";
  out += '"';
  for (const char c : text) {
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
      default:
        // Where char is signed, the bytes of UTF-8 letters are negative. Without the cast they
        // would be taken for control characters; so they pass unchanged.
        if (static_cast<unsigned char>(c) >= 0x20) {
          out += c;
        } else {
          out += "\\u00";
          out += HEX[c >> 4];
          out += HEX[c & 15];
        }
    }
  }
  out += '"';
}

void WriteValue(const Json& json, std::string& out) {
  bool first = true;
  const auto comma = [&] {
    if (!first) out += ',';
    first = false;
  };
  switch (json.Is()) {
    case Json::Kind::None:
    case Json::Kind::Null:
      out += "null";
      break;
    case Json::Kind::Flag:
    case Json::Kind::Number:
      // Numbers are kept as text, so their digits come out just as they were read.
      out += json.Text();
      break;
    case Json::Kind::Text:
      WriteText(json.Text(), out);
      break;
    case Json::Kind::List:
      out += '[';
      for (const Json& item : json.Items()) comma(), WriteValue(item, out);
      out += ']';
      break;
    case Json::Kind::Object:
      out += '{';
      for (const auto [key, value] : json.Members()) {
        comma();
        WriteText(key, out);
        out += ':';
        WriteValue(value, out);
      }
      out += '}';
      break;
  }
}

}  // namespace

// The base is initialized first, so Compose reads `message` and `place` before they are moved
// from.
JsonError::JsonError(std::uint32_t line, std::string message, std::string place)
    : std::runtime_error(Compose(line, place, message)),
      line(line),
      message(std::move(message)),
      place(std::move(place)) {}

JsonError JsonError::Below(std::string_view step) const {
  std::string longer(step);
  // Lengthens the place at its front: the step `a` before `b` gives `a.b`, before `[2]` it gives
  // `a[2]`.
  if (!place.empty() && place[0] != '[') longer += '.';
  return {line, message, longer + place};
}

inline Json& Json::Append() {
  // Growing moves the row, so references to earlier items, and the one returned here, hold only
  // until a later call grows it.
  if (block.size == block.capacity) Grow();
  return *new (Row() + block.size++) Json;
}

/// Takes the reader's calls. Finished values wait in one row until their list or object closes over them, so
/// that each container is allocated once, at its size, and filled with one copy of bytes.
class JsonBuilder {
 public:
  static constexpr std::size_t SPARE = sizeof Json::shortText;

  /// `text` is what `stream` reads from a copy of, with `SPARE` bytes behind it.
  JsonBuilder(std::string_view text, rapidjson::InsituStringStream& stream, std::size_t depthLimit)
      : text(text),
        stream(stream),
        depthLimit(depthLimit),
        oneLine(text.find('\n') == std::string_view::npos) {}

  Json Result() { return row.Size() ? std::move(row.Row()[0]) : Json(); }
  // Open raises the depth past the limit and stops the reader at once. No Close can lower it
  // again, so this still holds after the parse.
  bool TooDeep() const { return depth > depthLimit; }

  bool Null() { return Push(Json::Kind::Null), true; }
  bool Bool(bool flag) { return Push(Json::Kind::Flag).SetCharacters(flag ? "true" : "false"), true; }
  bool RawNumber(const char* start, unsigned size, bool) { return Leaf(Json::Kind::Number, start, size); }
  bool String(const char* start, unsigned size, bool) { return Leaf(Json::Kind::Text, start, size); }
  // Keys go into the row as texts like the values, which is why EndObject closes over twice the
  // number of members.
  bool Key(const char* start, unsigned size, bool) { return Leaf(Json::Kind::Text, start, size); }
  bool StartObject() { return Open(Json::Kind::Object); }
  bool StartArray() { return Open(Json::Kind::List); }
  bool EndObject(unsigned count) { return Close(2 * std::size_t(count)); }
  bool EndArray(unsigned count) { return Close(count); }

  // Asked of every handler; numbers always come as text.
  bool Int(int) { return false; }
  bool Uint(unsigned) { return false; }
  bool Int64(std::int64_t) { return false; }
  bool Uint64(std::uint64_t) { return false; }
  bool Double(double) { return false; }

 private:
  Json& Push(Json::Kind kind) {
    Json& value = row.Append();
    value.kind = kind;
    // A text without line breaks needs no counting at all.
    value.line = oneLine ? 1 : LineHere();
    return value;
  }
  bool Leaf(Json::Kind kind, const char* start, unsigned size) {
    Json& value = Push(kind);
    if (size > sizeof value.shortText) {
      value.SetCharacters({start, size});
    } else {
      value.shortSize = std::uint8_t(size);
      // This may read past the end of a short text, which is why the copy has SPARE bytes after
      // it. What lies beyond shortSize is ignored.
      std::memcpy(value.shortText, start, sizeof value.shortText);  // all of it: a fixed size is faster
    }
    return true;
  }
  bool Open(Json::Kind kind) {
    // The empty container enters the row ahead of its items, where Close finds it at first[-1].
    Push(kind).block = {nullptr, 0, 0};
    return ++depth <= depthLimit;
  }
  bool Close(std::size_t count) {
    // For [1,2] the row is list, 1, 2. Taking off 2 leaves the list as the last entry, and Fill
    // copies the two behind it. Running their destructors here would free blocks that the
    // container now owns.
    row.block.size -= count;  // their bytes live on in the container
    Json* first = row.Row() + row.block.size;
    first[-1].Fill(first, count);
    --depth;
    return true;
  }
  /// Counts on in the untouched text, since the reader writes into its own copy.
  std::uint32_t LineHere() {
    const std::size_t here = std::min(stream.Tell(), text.size());
    // Goes on from where the last call stopped, so the whole parse passes over the text just once.
    line += std::count(text.data() + counted, text.data() + here, '\n');
    counted = here;
    return line;
  }

  std::string_view text;
  rapidjson::InsituStringStream& stream;
  std::size_t depthLimit, depth = 0, counted = 0;
  bool oneLine;
  std::uint32_t line = 1;
  Json row = Json::List();
};

Json::Json(Kind kind, std::string_view characters) : kind(kind) { SetCharacters(characters); }

// Overwrites what was there without freeing it, so it is meant for a value that has no heap block.
void Json::SetCharacters(std::string_view characters) {
  char* start = shortText;
  if (characters.size() > sizeof shortText) {
    start = static_cast<char*>(::operator new(characters.size()));
    const auto size = std::uint32_t(characters.size());
    block = {start, size, size};
    shortSize = ON_HEAP;
  } else {
    shortSize = std::uint8_t(characters.size());
  }
  characters.copy(start, characters.size());
}

Json::Json(Kind kind) : kind(kind), block{nullptr, 0, 0} {}

void Json::Fill(const Json* row, std::size_t count) {
  if (!count) return;
  block = {::operator new(count * sizeof(Json)), std::uint32_t(count), std::uint32_t(count)};
  shortSize = ON_HEAP;
  // Takes the items over instead of copying them in depth; the caller must drop the originals
  // without destroying them. Bytes can move like this because Text() works out the address of
  // short characters anew each time.
  std::memcpy(block.start, static_cast<const void*>(row), count * sizeof(Json));
}

// Kinds before List have characters, those from List on have a row, so the order of the
// enumerators matters. The copy is deep and keeps the line.
Json::Json(const Json& other)
    : Json(other.kind, other.kind < Kind::List ? other.Text() : std::string_view()) {
  line = other.line;
  if (kind < Kind::List) return;
  block = {nullptr, 0, 0};
  for (std::size_t i = 0; i < other.RowSize(); ++i) Append() = other.Row()[i];
}

// The argument is a finished copy before the old content is freed, so a value may be assigned to
// itself or replaced by one of its own items.
Json& Json::operator=(Json other) noexcept {
  if (shortSize == ON_HEAP) Free();
  Take(other);
  return *this;
}

void Json::Take(Json& other) noexcept {
  std::memcpy(static_cast<void*>(this), &other, sizeof *this);
  // Leaves `other` without a block, or two values would free the same one. What this value held
  // before must already be freed.
  other.kind = Kind::None;
  other.shortSize = 0;
}

void Json::Free() noexcept {
  // The items were built in raw memory, so each has to be destroyed by hand before the block goes.
  for (std::size_t i = 0; i < RowSize(); ++i) Row()[i].~Json();
  ::operator delete(block.start);
  kind = Kind::None;
  shortSize = 0;
}

void Json::Grow() {
  // Goes 0, 4, 8, 16, so that adding one by one seldom moves the row.
  const std::uint32_t capacity = std::max(4u, block.capacity * 2);
  void* wider = ::operator new(capacity * sizeof(Json));
  if (block.size) std::memcpy(wider, block.start, block.size * sizeof(Json));
  ::operator delete(block.start);
  block = {wider, block.size, capacity};
  shortSize = ON_HEAP;
}

Json::Json(double number) : Json(FromFloating(number)) {}
Json::Json(float number) : Json(FromFloating(number)) {}

Json Json::List(std::initializer_list<Json> items) {
  Json json(Kind::List);
  for (const Json& item : items) json.Append() = item;
  return json;
}

Json Json::Object(std::initializer_list<NewMember> members) {
  Json json(Kind::Object);
  // The comma makes sure that the key is appended before its value. A repeated key isn't merged;
  // Find then takes the last.
  for (const auto& [key, value] : members) json.Append() = key, json.Append() = value;
  return json;
}

Json Json::Parse(std::string_view text) { return Parse(text, Limits()); }

/// A name that was cut to length may end in one half of a surrogate pair; that is no reason to refuse it all.
static void ReplaceHalfLetters(std::string& text) {
  constexpr std::size_t LENGTH = 6;
  enum Half { None, First, Second };
  const auto halfAt = [&](std::size_t at) {
    // Setting bit 32 makes a letter small and leaves digits as they are, so D and d both match.
    if (at + LENGTH > text.size() || text.compare(at, 2, "\\u") != 0 || (text[at + 2] | 32) != 'd')
      return None;
    // The digit after the d tells the halves apart: 8 to b begins a pair, c to f ends one.
    const char digit = char(text[at + 3] | 32);
    return digit >= 'c' && digit <= 'f' ? Second : digit >= '8' && digit <= 'b' ? First : None;
  };
  // Stepping over the character after a backslash too keeps an escaped backslash followed by
  // `ud800` from being taken for an escape.
  for (std::size_t at = 0; (at = text.find('\\', at)) != text.npos; at += 2) {
    if (halfAt(at) == First && halfAt(at + LENGTH) == Second) {
      at += LENGTH;
    } else if (halfAt(at) != None) {
      // The replacement character is written at the same length, so offsets in the copy still fit
      // the original text.
      text.replace(at, LENGTH, "\\ufffd");
    }
  }
}

Json Json::Parse(std::string_view text, const Limits& limits) {
  using namespace rapidjson;
  constexpr unsigned STRICT = kParseInsituFlag | kParseNumbersAsStringsFlag;
  constexpr unsigned RELAXED = STRICT | kParseCommentsFlag | kParseTrailingCommasFlag;

  if (text.size() > limits.bytes)
    throw JsonError(0, "a JSON text of " + std::to_string(text.size()) + " bytes is too long");
  // A byte order mark is no part of the JSON, and the reader would refuse it.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);

  std::string copy(text);
  ReplaceHalfLetters(copy);
  // The zero bytes end the stream for the reader and give Leaf room to read past the last text.
  copy.resize(text.size() + JsonBuilder::SPARE);
  InsituStringStream stream(copy.data());
  JsonBuilder builder(text, stream, limits.depth);
  Reader reader;
  const ParseResult result =
      limits.relaxed ? reader.Parse<RELAXED>(stream, builder) : reader.Parse<STRICT>(stream, builder);

  // A zero byte within the text also looks like the end to the reader, so a success counts only if
  // the whole text was used.
  const std::size_t end = std::min(result ? stream.Tell() : result.Offset(), text.size());
  if (result && end == text.size()) return builder.Result();
  std::string message = result ? "there is more after the end" : GetParseError_En(result.Code());
  // When a handler stops the reader, its own message just says that parsing was terminated.
  if (builder.TooDeep()) message = "lists and objects are nested too deep";
  throw JsonError(std::uint32_t(1 + std::count(text.begin(), text.begin() + end, '\n')), std::move(message));
}

Json Json::ParseOrNone(std::string_view text) {
  try {
    return Parse(text);
  } catch (const JsonError&) {
    // Errors of other types, such as running out of memory, still reach the caller.
    return {};
  }
}

// The view points into the value or its block, so it must not outlive a change or move of the
// value. Lists and objects give an empty one.
std::string_view Json::Text() const {
  if (kind >= Kind::List) return {};
  if (shortSize == ON_HEAP) return {static_cast<const char*>(block.start), block.size};
  return {shortText, shortSize};
}

std::span<const Json> Json::Items() const {
  return kind == Kind::List ? std::span<const Json>(Row(), RowSize()) : std::span<const Json>();
}

Json::MemberList Json::Members() const {
  return MemberList(kind == Kind::Object ? std::span<const Json>(Row(), RowSize()) : std::span<const Json>());
}

std::size_t Json::Size() const { return kind == Kind::Object ? RowSize() / 2 : RowSize(); }

const Json* Json::Find(std::string_view key) const {
  if (kind != Kind::Object) return nullptr;
  // Searches from the end, so the last of repeated keys wins: {"a":1,"a":2} has a row of 4, and
  // its entry 3, the 2, is found first.
  for (std::size_t i = RowSize(); i > 0; i -= 2)
    if (Row()[i - 2].Text() == key) return Row() + i - 1;
  return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
  const Json* found = Find(key);
  return found ? *found : NONE;
}

const Json& Json::operator[](std::size_t index) const {
  return kind == Kind::List && index < RowSize() ? Row()[index] : NONE;
}

const Json& Json::AnyCase(std::string_view key) const {
  if (const Json* exact = Find(key)) return *exact;
  const Json* found = &NONE;
  // Runs to the end without a break, so here too the last match wins.
  for (const auto [name, value] : Members())
    if (EqualIgnoringCase(name, key)) found = &value;
  return *found;
}

Json& Json::Slot(std::string_view key) {
  // A value that is still empty becomes an object, so that nested slots can be filled without
  // creating each level first.
  if (!HasValue()) *this = Object();
  if (kind != Kind::Object) throw std::logic_error("Only an object has keys; asked for " + std::string(key));
  if (const Json* found = Find(key)) return const_cast<Json&>(*found);
  Append() = key;
  // Room for the value may move the row, so the reference is taken from this last call. It holds
  // until the row grows again or the pair moves.
  return Append();
}

bool Json::Remove(std::string_view key) {
  bool removed = false;
  while (const Json* found = Find(key)) {
    Json* pair = Row() + (found - Row() - 1);
    // Moves the pair to the end and keeps the order of the rest: from a, 1, b, 2 removing `a`
    // makes b, 2, a, 1, and the last two are destroyed. The loop goes on until repeated keys are
    // gone as well.
    std::rotate(pair, pair + 2, Row() + block.size);
    for (int i = 0; i < 2; ++i) Row()[--block.size].~Json();
    removed = true;
  }
  return removed;
}

Json& Json::Add(Json value) {
  if (!HasValue()) *this = List();
  if (kind != Kind::List) throw std::logic_error("Only a list can be added to");
  // `value` is a copy of its own, so an item of this very list can be added even if the row moves.
  return Append() = std::move(value);
}

std::string Json::Write() const {
  std::string out;
  WriteValue(*this, out);
  return out;
}

}  // namespace Velmora
