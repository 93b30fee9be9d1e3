#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/scene/ClassInfo.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

class InjectionBinder;

/// A service as it is made: one whose constructor takes the binder gets from it what it needs itself.
template <class T>
std::shared_ptr<T> MakeService(const InjectionBinder& binder) {
  using Made = typename MadeAs<T>::Type;
  if constexpr (std::is_constructible_v<Made, const InjectionBinder&>) {
    return std::make_shared<Made>(binder);
  } else {
    return std::make_shared<Made>();
  }
}

/// A service before anybody has asked for it, and the one of which there is only one.
struct InjectionBinding {
  /// The same service as each of its types.
  using Views = std::vector<std::shared_ptr<void>>;

  std::vector<std::string_view> types;
  std::string name;
  std::function<Views(const InjectionBinder&)> make;
  bool isSingleton = false;
  bool isWeak = false;
  bool isUnbinding = false;
  Views made;
};

/// Says what is bound: `Bind<IQuorLogger>().To<OrvaneLogger>().ToSingleton()`.
template <class... Types>
class BindingWords {
 public:
  explicit BindingWords(std::shared_ptr<InjectionBinding> binding) : binding(std::move(binding)) {
    this->binding->types = {FullNameOf<Types>()...};
  }

  /// A new one for everybody who asks, unless it is a singleton.
  template <class T>
  BindingWords& To() {
    binding->make = [](const InjectionBinder& binder) { return ViewsOf(MakeService<T>(binder)); };
    return *this;
  }
  template <class T>
  BindingWords& SetValue(std::shared_ptr<T> value) {
    binding->make = [value](const InjectionBinder&) { return ViewsOf(value); };
    return *this;
  }
  BindingWords& ToSingleton() { return binding->isSingleton = true, *this; }
  BindingWords& ToName(std::string_view name) { return binding->name = name, *this; }
  /// Only for as long as nobody binds the same in earnest, before or after.
  BindingWords& Weak() { return binding->isWeak = true, *this; }

 private:
  template <class T>
  static InjectionBinding::Views ViewsOf(const std::shared_ptr<T>& service) {
    return {std::shared_ptr<Types>(service)...};
  }
  std::shared_ptr<InjectionBinding> binding;
};

/// Hands out the services of a context by their types, and by name where several have the same type. What it
/// doesn't have itself it gets from the context around it.
class InjectionBinder {
 public:
  /// Throws when nobody has bound it.
  template <class T>
  std::shared_ptr<T> GetInstance(std::string_view name = {}) const {
    std::shared_ptr<T> found = TryGetInstance<T>(name);
    if (!found) ThrowUnbound(FullNameOf<T>(), name);
    return found;
  }
  template <class T>
  std::shared_ptr<T> TryGetInstance(std::string_view name = {}) const {
    return std::static_pointer_cast<T>(Find(FullNameOf<T>(), name));
  }

  /// At once and without a name, beside what the modules bind.
  template <class T>
  BindingWords<T> Bind() {
    const auto binding = std::make_shared<InjectionBinding>();
    const BindingWords<T> words(binding);
    Apply(binding);
    return words;
  }
  void Apply(const std::shared_ptr<InjectionBinding>& binding);
  /// Of the context around this one.
  const InjectionBinder* parent = nullptr;

 private:
  std::shared_ptr<void> Find(std::string_view type, std::string_view name) const;
  [[noreturn]] static void ThrowUnbound(std::string_view type, std::string_view name);

  std::map<std::pair<std::string_view, std::string>, std::shared_ptr<InjectionBinding>> bindings;
};

}  // namespace Velmora
