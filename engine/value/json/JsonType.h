#pragma once
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/value/json/Json.h"

namespace Velmora {

class DateTime;
class Decimal;
class EnumNames;
class TimeSpan;
struct Color;
struct Rect;
struct Vector2;
struct Vector3;

/// How a type is read from JSON and written to it. A new type needs one specialisation with these two:
///   static void Read(const Json& json, T& value);   // `json` has a value; throws by `Unexpected`
///   static Json Write(const T& value);
template <class T>
struct JsonType;

/// Throws `expected a number, found "ten"` with the value's line.
[[noreturn]] void Unexpected(const Json& json, std::string_view wanted);

/// Reads into `value`, which absent and null leave as it is.
template <class T>
void ReadJson(const Json& json, T& value) {
  if (json.HasValue()) JsonType<T>::Read(json, value);
}
/// `As<int>(answer["Level"])`; throws `JsonError` when the value can't be converted.
template <class T>
T As(const Json& json, T fallback = T()) {
  ReadJson(json, fallback);
  return fallback;
}
/// For what is good to know, and nothing to stumble over.
template <class T>
T AsOrDefault(const Json& json) {
  try {
    return As<T>(json);
  } catch (const JsonError&) {
    return T();
  }
}
template <class T>
Json ToJson(const T& value) {
  return JsonType<T>::Write(value);
}

/// A server may be newer than the game. While one of these lives, a name or number that an enumeration
/// doesn't know is read as its "Unknown", or left out of its flags, and told here. Otherwise it can't be
/// converted.
class NewNames {
 public:
  using Hear = std::function<void(std::string_view type, std::string_view name)>;

  explicit NewNames(Hear hear) : hear(std::move(hear)), outer(std::exchange(current, this)) {}
  ~NewNames() { current = outer; }
  NewNames(const NewNames&) = delete;
  NewNames& operator=(const NewNames&) = delete;

  static const Hear* Listener() { return current ? &current->hear : nullptr; }

 private:
  static inline thread_local NewNames* current = nullptr;
  const Hear hear;
  NewNames* const outer;
};

namespace JsonConversion {
bool ReadFlag(const Json& json);
/// Numbers and texts with a number; fractions are rounded, halves to even.
std::int64_t ReadWhole(const Json& json, std::int64_t least, std::int64_t most);
double ReadNumber(const Json& json);
int ReadEnum(const Json& json, const EnumNames& names);
/// The error of an item, as the list's error.
[[noreturn]] void ThrowBelow(const JsonError& error, std::size_t index);
[[noreturn]] void ThrowBelow(const JsonError& error, std::string_view key);
}  // namespace JsonConversion

template <>
struct JsonType<bool> {
  static void Read(const Json& json, bool& value) { value = JsonConversion::ReadFlag(json); }
  static Json Write(bool value) { return value; }
};

template <std::integral T>
struct JsonType<T> {
  using Limits = std::numeric_limits<T>;
  static_assert(sizeof(T) < 8 || std::is_signed_v<T>, "Use std::int64_t");
  static void Read(const Json& json, T& value) {
    value = T(JsonConversion::ReadWhole(json, Limits::min(), Limits::max()));
  }
  static Json Write(T value) { return value; }
};

template <std::floating_point T>
struct JsonType<T> {
  static void Read(const Json& json, T& value) { value = T(JsonConversion::ReadNumber(json)); }
  static Json Write(T value) { return value; }
};

/// Read by number, name or a list of flags, written as a number. Without names only numbers are read.
template <class T>
  requires std::is_enum_v<T>
struct JsonType<T> {
  static void Read(const Json& json, T& value) {
    if constexpr (requires { NamesOf(value); }) {
      value = T(JsonConversion::ReadEnum(json, NamesOf(value)));
    } else {
      value = T(As<std::underlying_type_t<T>>(json));
    }
  }
  static Json Write(T value) { return std::underlying_type_t<T>(value); }
};

template <>
struct JsonType<Json> {
  static void Read(const Json& json, Json& value) { value = json; }
  static Json Write(const Json& value) { return value; }
};

#define VELMORA_JSON_TYPE(Type)                      \
  template <>                                        \
  struct JsonType<Type> {                            \
    static void Read(const Json& json, Type& value); \
    static Json Write(const Type& value);            \
  };
VELMORA_JSON_TYPE(std::string)
VELMORA_JSON_TYPE(Decimal)
VELMORA_JSON_TYPE(DateTime)  ///< ISO 8601
VELMORA_JSON_TYPE(TimeSpan)
VELMORA_JSON_TYPE(Vector2)  ///< a list of 2 numbers
VELMORA_JSON_TYPE(Vector3)  ///< a list of 3 numbers; the third may be left out
VELMORA_JSON_TYPE(Rect)     ///< x, y, width, height
VELMORA_JSON_TYPE(Color)    ///< "#ffcc00" or a list of 3 or 4 numbers from 0 to 1
#undef VELMORA_JSON_TYPE

template <class T>
struct JsonType<std::vector<T>> {
  static void Read(const Json& json, std::vector<T>& list) {
    if (!json.Is(Json::Kind::List)) Unexpected(json, "a list");
    list.clear();
    list.reserve(json.Size());
    for (const Json& item : json.Items()) {
      try {
        list.push_back(As<T>(item));
      } catch (const JsonError& error) {
        JsonConversion::ThrowBelow(error, list.size());
      }
    }
  }
  static Json Write(const std::vector<T>& list) {
    Json json = Json::List();
    for (const auto& item : list) json.Add(ToJson<T>(item));
    return json;
  }
};

/// Both forms of a dictionary; the list of pairs keeps the order.
template <class Dictionary, class Key, class T>
struct JsonDictionary {
  static void Read(const Json& json, Dictionary& dictionary) {
    if (!json.Is(Json::Kind::Object)) Unexpected(json, "an object");
    dictionary.clear();
    for (const auto [key, value] : json.Members()) {
      try {
        dictionary.insert(dictionary.end(), {As<Key>(key), As<T>(value)});
      } catch (const JsonError& error) {
        JsonConversion::ThrowBelow(error, key);
      }
    }
  }
  static Json Write(const Dictionary& dictionary) {
    Json json = Json::Object();
    for (const auto& [key, value] : dictionary) json.Set(ToJson<Key>(key).Text(), ToJson<T>(value));
    return json;
  }
};
template <class Key, class T, class Less>
struct JsonType<std::map<Key, T, Less>> : JsonDictionary<std::map<Key, T, Less>, Key, T> {};
template <class T>
struct JsonType<std::vector<std::pair<std::string, T>>>
    : JsonDictionary<std::vector<std::pair<std::string, T>>, std::string, T> {};

template <class T>
struct JsonType<std::optional<T>> {
  static void Read(const Json& json, std::optional<T>& value) { value = As<T>(json); }
  static Json Write(const std::optional<T>& value) { return value ? ToJson<T>(*value) : nullptr; }
};
template <class T>
struct JsonType<std::shared_ptr<T>> {
  static void Read(const Json& json, std::shared_ptr<T>& value) { value = std::make_shared<T>(As<T>(json)); }
  static Json Write(const std::shared_ptr<T>& value) { return value ? ToJson<T>(*value) : nullptr; }
};
template <class T>
struct JsonType<std::unique_ptr<T>> {
  static void Read(const Json& json, std::unique_ptr<T>& value) { value = std::make_unique<T>(As<T>(json)); }
  static Json Write(const std::unique_ptr<T>& value) { return value ? ToJson<T>(*value) : nullptr; }
};

}  // namespace Velmora
