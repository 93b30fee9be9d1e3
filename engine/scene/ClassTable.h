#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/scene/FieldType.h"
#include "engine/scene/Message.h"

namespace Velmora {

/// How fields of one type are handled by those who know it only at run time.
struct FieldKind {
  void (*read)(void* field, const Json& json, FieldContext& context);
  void (*copy)(void* to, const void* from, const CopyMap& copies);
};

/// A field that templates can set by its name.
struct FieldInfo {
  std::string_view name;
  const FieldKind* kind;
  std::ptrdiff_t offset;  ///< from the component, or from the record's own start
  const std::type_info* owner;
};

/// An operation that buttons and animations can call by its name.
struct OperationInfo {
  std::string_view name;
  void (*call)(Component* component, const Argument& argument);
  const std::type_info* owner;
};

/// What templates may set in a class or record, and what buttons, animations and messages call in it. Each
/// has one `static void Describe(ClassTable& table)`, in its source file, which calls its base's first:
///
///   void Tooltip::Describe(ClassTable& table) {
///     GuiWidget::Describe(table);
///     table.Fields<&Tooltip::text, &Tooltip::holdSeconds>();
///     table.Operations<&Tooltip::Dismiss>();
///   }
class ClassTable {
 public:
  /// Under the members' own names, without `m_` or `_`.
  template <auto... members>
  void Fields() {
    (Field<members>(NameOf<members>()), ...);
  }
  template <auto member>
  void Field(std::string_view name);

  /// Functions with one argument or none. One that answers a frame task is started on its component.
  template <auto... functions>
  void Operations() {
    (Operation<functions>(NameOf<functions>()), ...);
  }
  template <auto function>
  void Operation(std::string_view name);

  const FieldInfo* FindField(std::string_view name) const;
  const OperationInfo* FindOperation(std::string_view name) const;

  std::vector<FieldInfo> fields;
  std::vector<OperationInfo> operations;

 private:
  template <auto member>
  static std::string_view NameOf() {
    return MemberName(__PRETTY_FUNCTION__);
  }
  static std::string_view MemberName(std::string_view words);
  void Add(FieldInfo field);
  void Add(OperationInfo operation);
};

/// The table of a record, made at the first call.
template <class T>
const ClassTable& TableOf() {
  static_assert(!std::is_polymorphic_v<T>, "A record has no virtual functions");
  static const ClassTable table = [] {
    ClassTable made;
    T::Describe(made);
    return made;
  }();
  return table;
}

// An argument as the operation's function wants it. Numbers and flags are also read from texts; nothing
// counts as zero, "" and no object. They throw when it can't be had.
bool ArgumentAsFlag(const Argument& argument);
std::int64_t ArgumentAsWhole(const Argument& argument);
double ArgumentAsFraction(const Argument& argument);
std::string ArgumentAsText(const Argument& argument);
Ref<SceneObject> ArgumentAsObject(const Argument& argument);

template <class T>
inline constexpr FieldKind FIELD_KIND{[](void* field, const Json& json, FieldContext& context) {
                                        FieldType<T>::Read(*static_cast<T*>(field), json, context);
                                      },
                                      [](void* to, const void* from, const CopyMap& copies) {
                                        FieldType<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from),
                                                           copies);
                                      }};

/// Fills what the object names; what is wrong is noted in the context.
void ReadFields(const ClassTable& table, void* start, const Json& json, FieldContext& context);
void CopyFields(const ClassTable& table, void* to, const void* from, const CopyMap& copies);

template <class T>
struct FieldType<T, std::enable_if_t<IS_RECORD<T>>> {
  static void Read(T& field, const Json& json, FieldContext& context) {
    ReadFields(TableOf<T>(), &field, json, context);
  }
  static void Copy(T& to, const T& from, const CopyMap& copies) {
    CopyFields(TableOf<T>(), &to, &from, copies);
  }
};

template <class Member>
struct MemberTraits;
/// Takes a pointer to a member apart.
template <class Type, class Class>
struct MemberTraits<Type Class::*> {
  using Owner = Class;
  using Value = Type;
};

template <auto member>
void ClassTable::Field(std::string_view name) {
  using Owner = typename MemberTraits<decltype(member)>::Owner;
  using Value = typename MemberTraits<decltype(member)>::Value;
  // Only addresses are compared; nothing stands there.
  Owner* const owner = reinterpret_cast<Owner*>(std::uintptr_t(1) << 20);
  const void* start = owner;
  if constexpr (std::is_base_of_v<Component, Owner>) start = static_cast<Component*>(owner);
  const void* field = &(owner->*member);
  Add(FieldInfo{name, &FIELD_KIND<Value>, static_cast<const char*>(field) - static_cast<const char*>(start),
                &typeid(Owner)});
}

template <class T>
inline constexpr bool IS_REF = false;
template <class T>
inline constexpr bool IS_REF<Ref<T>> = true;

template <class T>
T ArgumentAs(const Argument& argument) {
  if constexpr (IS_REF<T>) {
    const Ref<SceneObject> object = ArgumentAsObject(argument);
    if constexpr (std::is_same_v<T, Ref<SceneObject>>)
      return object;
    else
      return object ? object->template Get<std::remove_pointer_t<decltype(T().operator->())>>() : T();
  } else if constexpr (std::is_same_v<T, bool>) {
    return ArgumentAsFlag(argument);
  } else if constexpr (std::is_floating_point_v<T>) {
    return static_cast<T>(ArgumentAsFraction(argument));
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    return static_cast<T>(ArgumentAsWhole(argument));
  } else {
    static_assert(
        std::is_constructible_v<T, std::string>,
        "An operation called by name takes nothing, a flag, a number, a text or something of the scene");
    return T(ArgumentAsText(argument));
  }
}

/// What is kept while the function runs; views need something to look at.
template <class Wanted>
using Kept = std::conditional_t<std::is_same_v<std::remove_cvref_t<Wanted>, std::string_view>, std::string,
                                std::remove_cvref_t<Wanted>>;

template <class Class, class Result, class... Wanted>
void CallOperation(Component* component, Result (Class::*function)(Wanted...), const Argument& argument) {
  static_assert(sizeof...(Wanted) <= 1, "An operation called by name takes one argument at most");
  Class* target;
  if constexpr (std::is_base_of_v<Component, Class>)
    target = static_cast<Class*>(component);
  else
    target = dynamic_cast<Class*>(component);
  if constexpr (std::is_same_v<Result, FrameTask>) {
    component->StartTask((target->*function)(ArgumentAs<Kept<Wanted>>(argument)...));
  } else {
    (target->*function)(ArgumentAs<Kept<Wanted>>(argument)...);
  }
}

template <auto function>
void ClassTable::Operation(std::string_view name) {
  Add(OperationInfo{
      name,
      [](Component* component, const Argument& argument) { CallOperation(component, function, argument); },
      &typeid(typename MemberTraits<decltype(function)>::Owner)});
}

}  // namespace Velmora
