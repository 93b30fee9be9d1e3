#pragma once
#include <concepts>
#include <functional>
#include <initializer_list>
#include <span>
#include <string_view>
#include <type_traits>

#include "engine/tasks/TaskHost.h"

namespace Velmora {

/// Results that have a "none" to answer when a task was stopped or a callback was dropped: std::optional,
/// Ref, smart pointers, std::function; and bool, whose none is false.
template <class T>
concept CanSayNone =
    std::default_initializable<T> &&
    (std::same_as<T, bool> || (std::is_class_v<T> && std::is_constructible_v<bool, const T&>));

template <class T>
constexpr bool IS_VIEW = false;
template <class Letter>
constexpr bool IS_VIEW<std::basic_string_view<Letter>> = true;
template <class T, std::size_t SIZE>
constexpr bool IS_VIEW<std::span<T, SIZE>> = true;
template <class T>
constexpr bool IS_VIEW<std::initializer_list<T>> = true;
template <class T>
constexpr bool IS_VIEW<std::reference_wrapper<T>> = true;

/// A parameter that is still whole after a wait.
template <class T>
constexpr bool OUTLIVES_WAITS = !std::is_reference_v<T> && !IS_VIEW<std::remove_cv_t<T>> &&
                                (!std::is_pointer_v<T> || std::is_function_v<std::remove_pointer_t<T>>);

template <class T>
constexpr bool IsLambda() {
  return std::string_view(__PRETTY_FUNCTION__).find("(lambda") != std::string_view::npos;
}

/// In the place of a member function's object, for a function that has none.
struct NoObject {};

/// What the compiler checks of every frame task; the first parameter of a member function
/// is its object.
template <class... Parameters>
struct TaskRules {};

template <class First, class... Rest>
struct TaskRules<First, Rest...> {
  static constexpr bool IsAllowedFirst() {
    using Object = std::remove_cvref_t<First>;
    if constexpr (OUTLIVES_WAITS<First>) {
      return true;
    } else {
      return std::is_lvalue_reference_v<First> && std::derived_from<Object, TaskHost>;
    }
  }
  static_assert(
      IsAllowedFirst() && (OUTLIVES_WAITS<Rest> && ...),
      "A frame task takes its parameters by value, as std::string, Ref or std::shared_ptr: what a "
      "reference, pointer or view leads to may be gone after a wait. A class that has frame tasks is a "
      "Component or an Owner");
};

}  // namespace Velmora
