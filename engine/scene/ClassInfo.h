#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/scene/Component.h"

namespace Velmora {

class ClassTable;

/// A component class, a base of some, or an interface, as something to look for.
struct TypeKey {
  std::uint32_t id;
  void* (*cast)(Component*);
  static std::uint32_t NextId();
};

template <class T>
const TypeKey& KeyOf() {
  static const TypeKey key{TypeKey::NextId(), [](Component* component) -> void* {
                             if constexpr (std::is_same_v<T, Component>)
                               return component;
                             else
                               return dynamic_cast<T*>(component);
                           }};
  return key;
}

/// "Velmora::Card" out of the compiler's own words for a function of T.
template <class T>
constexpr std::string_view FullNameOf() {
  constexpr std::string_view words = __PRETTY_FUNCTION__;
  constexpr std::size_t from = words.find("T = ") + 4;
  return words.substr(from, words.size() - from - 1);
}

constexpr std::string_view WithoutNamespace(std::string_view fullName) {
  const std::size_t colon = fullName.rfind(':');
  return colon == std::string_view::npos ? fullName : fullName.substr(colon + 1);
}

/// What there is to know about a component class: how it is made, which callbacks it has, what its templates
/// may set and its buttons call.
class ClassInfo {
 public:
  std::string_view name, fullName;
  const std::type_info& type;
  Component* (*make)();
  void (*describe)(ClassTable&);
  bool starts, updates, updatesLate;

  /// The component, which is of this class, as a T; nullptr when it isn't one. Remembered for each class and
  /// T.
  template <class T>
  T* Cast(Component* component) const {
    const TypeKey& key = KeyOf<T>();
    std::ptrdiff_t offset = key.id < offsets.size() ? offsets[key.id] : UNKNOWN;
    if (offset == UNKNOWN) offset = Learn(key, component);
    return offset == NOT_ONE ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset);
  }
  /// The same for a kind known only at run time.
  void* Cast(const TypeKey& key, Component* component) const;

  /// Described fields and operations, the bases' first.
  const ClassTable& Table() const;

 private:
  static constexpr std::ptrdiff_t UNKNOWN = PTRDIFF_MIN, NOT_ONE = PTRDIFF_MAX;
  std::ptrdiff_t Learn(const TypeKey& key, Component* component) const;
  mutable std::vector<std::ptrdiff_t> offsets;
  mutable std::shared_ptr<const ClassTable> table;

 public:
  ClassInfo(std::string_view fullName, const std::type_info& type, Component* (*make)(),
            void (*describe)(ClassTable&), bool starts, bool updates, bool updatesLate)
      : name(WithoutNamespace(fullName)),
        fullName(fullName),
        type(type),
        make(make),
        describe(describe),
        starts(starts),
        updates(updates),
        updatesLate(updatesLate) {}
};

template <class T>
const ClassInfo& ClassOf() {
  using Callback = void (Component::*)();
  static const ClassInfo info(
      // With the brackets, members without a value of their own start at zero.
      FullNameOf<T>(), typeid(T), []() -> Component* { return new T(); }, &T::Describe,
      !std::is_same_v<decltype(&T::Start), Callback>, !std::is_same_v<decltype(&T::Update), Callback>,
      !std::is_same_v<decltype(&T::LateUpdate), Callback>);
  return info;
}

}  // namespace Velmora
