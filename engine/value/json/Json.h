#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Velmora {

/// What is wrong with a JSON text or a value in it, and where.
/// `what()` reads `Hands[1].HandId: expected a number, found "ten"`, or `line 4: ...` while there is no
/// place.
class JsonError : public std::runtime_error {
 public:
  JsonError(std::uint32_t line, std::string message, std::string place = "");

  std::uint32_t Line() const { return line; }             ///< 0 when it isn't known
  const std::string& Place() const { return place; }      ///< Hands[1].HandId
  const std::string& Message() const { return message; }  ///< without line and place
  /// The same error seen from one level up: `step` is a key or "[1]".
  JsonError Below(std::string_view step) const;

 private:
  std::uint32_t line;
  std::string message, place;
};

/// A JSON value with all that is below it. Numbers keep their own text, objects the order of their keys.
/// What isn't there reads as none, all the way down: `answer["Hands"][1]["HandId"]`.
class Json {
 public:
  enum class Kind : std::uint8_t { None, Null, Flag, Number, Text, List, Object };
  struct Limits {
    std::size_t bytes = 32 << 20;
    std::size_t depth = 100;
    bool relaxed = false;  ///< allows comments and trailing commas, for texts written by hand
  };
  struct Member {
    std::string_view key;
    const Json& value;
  };
  struct NewMember;
  class MemberList;

  Json() = default;
  Json(const Json& other);
  Json(Json&& other) noexcept { Take(other); }
  Json& operator=(Json other) noexcept;
  ~Json() {
    if (shortSize == ON_HEAP) Free();
  }

  Json(std::nullptr_t) : kind(Kind::Null) {}
  template <std::same_as<bool> T>
  Json(T flag) : Json(Kind::Flag, flag ? "true" : "false") {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Json(T number) : Json(Kind::Number, std::to_string(number)) {}
  Json(double number);  ///< 5 is written 5.0; what no JSON number can hold becomes null
  Json(float number);
  Json(std::string_view text) : Json(Kind::Text, text) {}
  Json(const std::string& text) : Json(Kind::Text, text) {}
  Json(const char* text) : Json(Kind::Text, text) {}

  /// A number written exactly so, as exact decimals need it.
  static Json Number(std::string_view text) { return {Kind::Number, text}; }
  static Json List(std::initializer_list<Json> items = {});
  static Json Object(std::initializer_list<NewMember> members = {});

  /// Throws `JsonError` when the text is no JSON or beyond the limits.
  static Json Parse(std::string_view text, const Limits& limits);
  static Json Parse(std::string_view text);
  /// None instead of an error.
  static Json ParseOrNone(std::string_view text);

  Kind Is() const { return kind; }
  bool Is(Kind other) const { return kind == other; }
  /// Neither absent nor null.
  bool HasValue() const { return kind > Kind::Null; }
  /// The line of the parsed text on which it stands, from 1; 0 for what was built in code.
  std::uint32_t Line() const { return line; }

  /// The characters of a text, a number or a flag; empty for anything else. `As<T>` of JsonType.h converts.
  std::string_view Text() const;
  /// Empty for a number or a flag, too.
  std::string_view TextOnly() const { return Is(Kind::Text) ? Text() : ""; }

  const Json& operator[](std::string_view key) const;  ///< the last one, should a key come twice
  const Json& operator[](std::size_t index) const;
  /// The exact key, or else one that differs only in letter case.
  const Json& AnyCase(std::string_view key) const;
  std::size_t Size() const;             ///< of a list or an object
  std::span<const Json> Items() const;  ///< of a list
  MemberList Members() const;           ///< of an object: `for (const auto [key, value] : json.Members())`

  /// The value below this key, added when there was none. None and null become an object.
  Json& Slot(std::string_view key);
  void Set(std::string_view key, Json value) { Slot(key) = std::move(value); }
  bool Remove(std::string_view key);
  /// Adds to a list. None and null become a list.
  Json& Add(Json value);

  /// Compact, with all keys in their order. None is written as null.
  std::string Write() const;

 private:
  friend class JsonBuilder;
  static constexpr std::uint8_t ON_HEAP = 255;
  struct Block {
    void* start;
    std::uint32_t size, capacity;
  };

  Json(Kind kind, std::string_view characters);
  explicit Json(Kind kind);
  void SetCharacters(std::string_view characters);
  /// Takes over the bytes of these values; the caller forgets them.
  void Fill(const Json* row, std::size_t count);
  /// The items of a list, or the keys and values of an object in turn.
  Json* Row() const { return static_cast<Json*>(block.start); }
  std::size_t RowSize() const { return kind >= Kind::List ? block.size : 0; }
  const Json* Find(std::string_view key) const;
  Json& Append();
  void Grow();
  void Take(Json& other) noexcept;
  void Free() noexcept;

  // Most texts and numbers are short and stand in the value itself. No value holds a pointer into itself, so
  // whole rows move as plain bytes.
  std::uint32_t line = 0;
  Kind kind = Kind::None;
  std::uint8_t shortSize = 0;
  union {
    char shortText[16];
    Block block;
  };
};

struct Json::NewMember {
  std::string_view key;
  Json value;
};

class Json::MemberList {
 public:
  struct Iterator {
    const Json* at;
    Member operator*() const { return {at->Text(), at[1]}; }
    Iterator& operator++() { return at += 2, *this; }
    bool operator==(const Iterator&) const = default;
  };
  Iterator begin() const { return {row.data()}; }
  Iterator end() const { return {row.data() + row.size()}; }

 private:
  friend class Json;
  explicit MemberList(std::span<const Json> row) : row(row) {}
  std::span<const Json> row;
};

}  // namespace Velmora
