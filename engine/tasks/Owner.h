#pragma once
#include <concepts>
#include <memory>
#include <utility>

#include "engine/tasks/TaskHost.h"
#include "engine/world/World.h"

namespace Velmora {

/// A plain class that runs frame tasks or subscribes to events without being a component. Its objects are
/// made by `MakeOwned` and kept in `Owned`, so that their tasks end before their members do.
class Owner : public TaskHost {
 public:
  virtual ~Owner() = default;

 protected:
  Owner() { SetRunsTasks(true); }

 private:
  template <class T>
  friend class Held;
  virtual void IsMadeByMakeOwned() const = 0;
};

/// What `MakeOwned` really makes: it ends the object's tasks while the object is still whole.
template <class T>
class Held final : public T {
 public:
  using T::T;
  ~Held() override { this->TaskHost::End(false); }

 private:
  void IsMadeByMakeOwned() const override {}
};

/// Owners that live in a World need nothing of this: `The<T>()`.
template <std::derived_from<Owner> T>
struct MadeAs<T> {
  using Type = Held<T>;
};

template <class T>
using Owned = std::unique_ptr<T>;

template <class T, class... Arguments>
Owned<T> MakeOwned(Arguments&&... arguments) {
  return std::make_unique<Held<T>>(std::forward<Arguments>(arguments)...);
}

}  // namespace Velmora
