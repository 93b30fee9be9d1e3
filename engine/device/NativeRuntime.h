#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Velmora {

class NativeObject;
using NativeRef = std::shared_ptr<NativeObject>;
/// What crosses between the game and the phone's own runtime. The first is "none".
using NativeValue =
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string, NativeRef>;
using NativeValues = std::vector<NativeValue>;

/// The value if it is of this kind, and else the kind's zero.
template <class T>
T NativeAs(const NativeValue& value) {
  const T* const found = std::get_if<T>(&value);
  return found ? *found : T();
}

/// Something whose methods are called by name: an object or class over there, or a listener of ours that is
/// handed over and then called on any thread. This one ignores all calls.
class NativeObject {
 public:
  virtual ~NativeObject() = default;
  virtual NativeValue Call(std::string_view method, const NativeValues& arguments = {}) { return {}; }
  /// Of a listener of ours: the interface over there that it stands for.
  virtual std::string_view Interface() const { return {}; }
};

/// The runtime in which a phone's own libraries live. They can also `Send` a text to a scene object. In this
/// form there is none: its classes and objects do nothing.
class NativeRuntime {
 public:
  virtual ~NativeRuntime() = default;
  virtual bool Exists() const { return false; }
  /// For its static methods.
  virtual NativeRef Class(std::string_view name) { return std::make_shared<NativeObject>(); }
  virtual NativeRef New(std::string_view className, const NativeValues& arguments = {}) {
    return std::make_shared<NativeObject>();
  }
};

}  // namespace Velmora
