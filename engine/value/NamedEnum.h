#pragma once
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

/// The names of an enumeration's values, in their order.
class EnumNames {
 public:
  struct Value {
    std::string name;
    int number;
  };

  /// `values` is the text between the enumeration's braces.
  EnumNames(std::string_view type, std::string_view values, bool flags);

  const std::string& Type() const { return type; }
  const std::vector<Value>& Values() const { return values; }
  /// The name; of flags the names of all that are set, "Hit, Stand"; else the number.
  std::string Text(int number) const;
  /// Reads a name in any letter case, several with commas between them, or any number.
  std::optional<int> Number(std::string_view text) const;
  /// Flags can be joined to any number.
  bool Has(int number) const;
  /// The number that stands for names it doesn't know: no flag at all, or its value "Unknown" or "None".
  std::optional<int> Unknown() const;

 private:
  const Value* Find(std::string_view name) const;
  int Evaluate(std::string_view expression) const;

  std::string type;
  std::vector<Value> values;
  bool flags;
};

template <class E>
concept NamedEnum = requires(E value) {
  { NamesOf(value) } -> std::same_as<const EnumNames&>;
};

template <NamedEnum E>
std::string NameOf(E value) {
  return NamesOf(value).Text(int(value));
}
template <NamedEnum E>
std::optional<E> FromName(std::string_view text) {
  const std::optional<int> number = NamesOf(E()).Number(text);
  return number ? std::optional(E(*number)) : std::nullopt;
}
template <NamedEnum E>
std::vector<E> AllOf() {
  std::vector<E> all;
  for (const auto& value : NamesOf(E()).Values()) all.push_back(E(value.number));
  return all;
}

}  // namespace Velmora

/// Defines an enumeration that knows its names: `NAMED_ENUM(PlaySpeed, Normal, Fast = 5, Turbo);`
/// A value may be a number, a value before it, and these joined by `|` or shifted by `<<`.
#define NAMED_ENUM(Type, ...) VELMORA_NAMED_ENUM(inline, Type, false, __VA_ARGS__)
/// The same inside a class.
#define NAMED_MEMBER_ENUM(Type, ...) VELMORA_NAMED_ENUM(friend, Type, false, __VA_ARGS__)
/// Values that can be joined: `NAMED_FLAGS(GameActions, None = 0, Deal = 1, Hit = 2, Stand = 4);`
/// `Has(all, some)` tells whether all of `some` are set.
#define NAMED_FLAGS(Type, ...)                                                                \
  VELMORA_NAMED_ENUM(inline, Type, true, __VA_ARGS__)                                         \
  [[maybe_unused]] constexpr Type operator|(Type a, Type b) { return Type(int(a) | int(b)); } \
  [[maybe_unused]] constexpr Type operator&(Type a, Type b) { return Type(int(a) & int(b)); } \
  [[maybe_unused]] constexpr Type operator~(Type a) { return Type(~int(a)); }                 \
  [[maybe_unused]] constexpr Type& operator|=(Type& a, Type b) { return a = a | b; }          \
  [[maybe_unused]] constexpr Type& operator&=(Type& a, Type b) { return a = a & b; }          \
  [[maybe_unused]] constexpr bool Has(Type all, Type some) { return (all & some) == some; }

#define VELMORA_NAMED_ENUM(linkage, Type, flags, ...)                    \
  enum class Type : int { __VA_ARGS__ };                                 \
  [[maybe_unused]] linkage const ::Velmora::EnumNames& NamesOf(Type) {   \
    static const ::Velmora::EnumNames names(#Type, #__VA_ARGS__, flags); \
    return names;                                                        \
  }
