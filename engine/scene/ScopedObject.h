#pragma once
#include <utility>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// An object that goes with the task that shows it, however that ends. For whatever hangs outside its own
/// page, so that no cover stays when the page has gone:
///
///     const ScopedObject cover(NewObject("Cover", transitionAnchor));
class [[nodiscard("It is gone again at once unless it has a name")]] ScopedObject {
 public:
  ScopedObject() = default;
  explicit ScopedObject(Ref<SceneObject> object) : object(std::move(object)) {}
  ScopedObject(ScopedObject&& other) noexcept : object(std::exchange(other.object, {})) {}
  ScopedObject& operator=(ScopedObject other) noexcept {
    std::swap(object, other.object);
    return *this;
  }
  ~ScopedObject() { Destroy(object); }

  Ref<SceneObject> Get() const { return object; }

 private:
  Ref<SceneObject> object;
};

}  // namespace Velmora
