/*
 * Converts single JSON values to and from flags, numbers, enumerations, texts and small engine
 * types. The templates of JsonType.h call these functions after ReadJson has passed over absent
 * and null values, so a reader expects something to convert and otherwise throws through
 * Unexpected. That error carries a line but no place; the containers that called add their key or
 * index by ThrowBelow while it travels up.
 */
#include "engine/value/json/JsonType.h"

#include <charconv>
#include <cmath>

#include "engine/value/Color.h"
#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/Text.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {
namespace {

// Flags are left out although they have characters too, so true isn't taken for a number.
bool IsScalar(const Json& json) { return json.Is(Json::Kind::Number) || json.Is(Json::Kind::Text); }

/// Reads a list of numbers into `parts`, of which the last `optional` may be missing.
void ReadParts(const Json& json, std::initializer_list<float*> parts, std::size_t optional,
               std::string_view wanted) {
  // With 3 parts and 1 optional, lists of 2 or 3 pass. A part that is left out keeps the value it
  // had before.
  const std::size_t size = json.Size();
  if (!json.Is(Json::Kind::List) || size > parts.size() || size + optional < parts.size())
    Unexpected(json, wanted);
  // Parts are written one by one, so an error in the third leaves the first two changed. A null
  // item is an error here, as ReadNumber is called directly.
  for (std::size_t i = 0; i < size; ++i) *parts.begin()[i] = float(JsonConversion::ReadNumber(json[i]));
}

}  // namespace

void Unexpected(const Json& json, std::string_view wanted) {
  std::string found = json.Write();
  // Keeps the message short when a whole list or object was found: 57 characters and three dots
  // make 60.
  if (found.size() > 60) found = found.substr(0, 57) + "...";
  throw JsonError(json.Line(), "expected " + std::string(wanted) + ", found " + found);
}

namespace JsonConversion {

bool ReadFlag(const Json& json) {
  if (json.Is(Json::Kind::Flag)) return json.Text() == "true";
  if (json.Is(Json::Kind::Number)) return ReadNumber(json) != 0;
  // Null, lists and objects have no characters, so they end in the error below like any other
  // word.
  const std::string_view text = Trim(json.Text());
  if (EqualIgnoringCase(text, "true")) return true;
  if (!EqualIgnoringCase(text, "false")) Unexpected(json, "true or false");
  return false;
}

std::int64_t ReadWhole(const Json& json, std::int64_t least, std::int64_t most) {
  if (!IsScalar(json)) Unexpected(json, "a number");
  const std::string_view text = json.Text();
  const char* const end = text.data() + text.size();
  std::int64_t number = 0;
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  // The quick way for plain digits. "12.5" stops at the point and goes on to Decimal, and so does
  // a number out of range, to get the error that names the range.
  if (error == std::errc() && rest == end && number >= least && number <= most) return number;

  const auto decimal = Decimal::Parse(text);
  if (!decimal) Unexpected(json, "a number");
  // Rounded before the range is checked: for 0 to 255, 255.4 is read as 255, but 255.5 becomes 256
  // and is refused.
  const Decimal whole = decimal->Round();
  if (whole < least || whole > most)
    Unexpected(json, "a number from " + std::to_string(least) + " to " + std::to_string(most));
  return whole.ToInt64();
}

double ReadNumber(const Json& json) {
  std::string_view text = Trim(json.Text());
  // from_chars takes no leading plus.
  if (text.starts_with('+')) text.remove_prefix(1);
  const char* const end = text.data() + text.size();
  double number = 0;
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  // from_chars also reads "inf" and "nan", which isfinite turns away; 1e999 already fails as out
  // of range.
  if (!IsScalar(json) || error != std::errc() || rest != end || !std::isfinite(number))
    Unexpected(json, "a number");
  return number;
}

int ReadEnum(const Json& json, const EnumNames& names) {
  if (!IsScalar(json)) Unexpected(json, "a value of " + names.Type());
  const auto read = [&](std::string_view name) {
    const std::optional<int> number = names.Number(name), unknown = names.Unknown();
    const NewNames::Hear* const hear = NewNames::Listener();
    // Without a listener, or without an Unknown to fall back on, the result goes back as it is,
    // and an empty one becomes the caller's error.
    if (!hear || !unknown || (number && names.Has(*number))) return number;
    (*hear)(names.Type(), Trim(name));
    return unknown;
  };
  // Going through As<int> first gives 2.0 the same name as 2.
  if (json.Is(Json::Kind::Number)) return *read(std::to_string(As<int>(json)));
  int all = 0;
  for (const std::string_view name : Split(json.Text(), ",")) {
    const std::optional<int> number = read(name);
    if (!number) Unexpected(json, "a value of " + names.Type());
    // Names joined by commas are combined as flags: values 1 and 4 give 5. A single name is simply
    // its own value.
    all |= *number;
  }
  return all;
}

void ThrowBelow(const JsonError& error, std::size_t index) {
  throw error.Below("[" + std::to_string(index) + "]");
}
void ThrowBelow(const JsonError& error, std::string_view key) { throw error.Below(key); }

}  // namespace JsonConversion

void JsonType<std::string>::Read(const Json& json, std::string& value) {
  if (json.Is(Json::Kind::Flag)) {
    value = FlagText(json.Text() == "true");
  } else if (IsScalar(json)) {
    // A number keeps the digits it was sent with, so 1.50 becomes "1.50".
    value = json.Text();
  } else {
    Unexpected(json, "a text");
  }
}
Json JsonType<std::string>::Write(const std::string& value) { return value; }

void JsonType<Decimal>::Read(const Json& json, Decimal& value) {
  // Parsed from the characters and not by way of a double, which would lose exact decimals such as
  // 0.1.
  const auto number = IsScalar(json) ? Decimal::Parse(json.Text()) : std::nullopt;
  if (!number) Unexpected(json, "a number");
  value = *number;
}
Json JsonType<Decimal>::Write(const Decimal& value) { return Json::Number(value.Text()); }

void JsonType<DateTime>::Read(const Json& json, DateTime& value) {
  const auto date = DateTime::Parse(json.Text());
  if (!date) Unexpected(json, "a date");
  value = *date;
}
Json JsonType<DateTime>::Write(const DateTime& value) { return value.Iso(); }

void JsonType<TimeSpan>::Read(const Json& json, TimeSpan& value) {
  const auto span = TimeSpan::Parse(json.Text());
  if (!span) Unexpected(json, "a span of time");
  value = *span;
}
Json JsonType<TimeSpan>::Write(const TimeSpan& value) { return value.Text(); }

void JsonType<Vector2>::Read(const Json& json, Vector2& v) {
  ReadParts(json, {&v.x, &v.y}, 0, "a list of 2 numbers");
}
Json JsonType<Vector2>::Write(const Vector2& v) { return Json::List({v.x, v.y}); }

void JsonType<Vector3>::Read(const Json& json, Vector3& v) {
  ReadParts(json, {&v.x, &v.y, &v.z}, 1, "a list of 3 numbers");
}
Json JsonType<Vector3>::Write(const Vector3& v) { return Json::List({v.x, v.y, v.z}); }

void JsonType<Rect>::Read(const Json& json, Rect& r) {
  ReadParts(json, {&r.x, &r.y, &r.width, &r.height}, 0, "a list of 4 numbers");
}
Json JsonType<Rect>::Write(const Rect& r) { return Json::List({r.x, r.y, r.width, r.height}); }

void JsonType<Color>::Read(const Json& json, Color& color) {
  if (json.Is(Json::Kind::List)) {
    ReadParts(json, {&color.r, &color.g, &color.b, &color.a}, 1, "a colour of 3 or 4 numbers");
    return;
  }
  const std::optional<Color> found = Color::Parse(json.Text());
  if (!found) Unexpected(json, "a colour such as \"#ffcc00\"");
  color = *found;
}
// Written as four numbers even when it was read from a text such as "#ffcc00".
Json JsonType<Color>::Write(const Color& c) { return Json::List({c.r, c.g, c.b, c.a}); }

}  // namespace Velmora
