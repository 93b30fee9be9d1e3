#pragma once
#include <any>
#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Velmora {

/// Events that are known by a text only, with up to five arguments of any type: `The<EventController>()`. For
/// all others there is the hub (EventManager.h). The game doesn't use it yet.
class EventController {
 public:
  using Arguments = std::array<std::any, 5>;
  /// Answers whether it stays registered.
  using EventDelegate = std::function<bool(const Arguments& arguments)>;
  struct EventObject {
    std::string name;
    EventDelegate call;
  };

  /// Answers a number that no other registration has.
  int RegisterEvent(std::string_view name, EventDelegate call);
  /// For any function with up to five parameters; an argument that is missing or of another type arrives as
  /// its parameter's default. One that answers false is dropped after that call.
  template <class Function>
  int OnEvent(std::string_view name, Function function) {
    return RegisterEvent(name, Untyped(std::function(std::move(function))));
  }

  /// The last one registered is called first.
  template <class... Given>
  void TriggerEvent(std::string_view name, Given... given) {
    static_assert(sizeof...(Given) <= std::tuple_size<Arguments>());
    ExecuteEvent(name, {AsAny(std::move(given))...});
  }
  void ExecuteEvent(std::string_view name, const Arguments& arguments);

  /// The oldest first.
  std::vector<int> GetRegisteredIDs(std::string_view name) const;
  /// None for a number that isn't registered.
  const EventObject* GetEventObject(int id) const;
  void RemoveEvent(std::string_view name);
  void RemoveAllEvents() { registrations.clear(); }

 private:
  template <class T>
  static std::any AsAny(T value) {
    if constexpr (std::is_convertible_v<T, std::string_view>)
      return std::string(value);
    else
      return value;
  }
  template <class T>
  static T CastToGeneric(const std::any& value) {
    const T* held = std::any_cast<T>(&value);
    return held ? *held : T();
  }
  template <class Result, class... Parameters>
  static EventDelegate Untyped(std::function<Result(Parameters...)> function) {
    static_assert(sizeof...(Parameters) <= std::tuple_size<Arguments>());
    return [function = std::move(function)](const Arguments& arguments) {
      if (!function) return false;
      const auto call = [&]<std::size_t... I>(std::index_sequence<I...>) {
        return function(CastToGeneric<std::remove_cvref_t<Parameters>>(arguments[I])...);
      };
      constexpr std::index_sequence_for<Parameters...> all;
      if constexpr (std::is_void_v<Result>) {
        call(all);
        return true;
      } else {
        return bool(call(all));
      }
    };
  }

  std::map<int, EventObject> registrations;
  int lastId = 0;
};

}  // namespace Velmora
