#pragma once
#include "engine/scene/Ref.h"
#include "engine/tasks/TaskHost.h"

namespace Velmora {

class ClassInfo;
class ClassTable;
class SceneObject;

/// A behaviour of a scene object. Subclasses override the callbacks they need and call the base's first; what
/// templates, buttons and animations reach by name stands in the class's `static void Describe(ClassTable&)`.
class Component : public Target, public TaskHost {
 public:
  static void Describe(ClassTable&) {}
  virtual ~Component();

  Ref<SceneObject> Object() const;
  const ClassInfo& Class() const { return *info; }
  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool on);
  /// Enabled, and its object active with all that it hangs from.
  bool IsActive() const { return running; }

  /// Once, when everything beside and below it exists: inside the call that creates the object, or that first
  /// activates it.
  virtual void Awake() {}
  virtual void OnEnable() {}
  /// Once, before the first Update; never inside the creating call.
  virtual void Start() {}
  virtual void Update() {}
  /// After everybody's Update and the frame tasks.
  virtual void LateUpdate() {}
  virtual void OnDisable() {}
  /// Once, at the end of the frame in which it was destroyed.
  virtual void OnDestroy() {}
  virtual void OnChildrenChanged() {}
  virtual void OnApplicationPause(bool paused) {}
  virtual void OnApplicationFocus(bool focused) {}
  virtual void OnApplicationQuit() {}

 protected:
  Component() = default;

 private:
  friend class ClassInfo;
  friend class Scene;
  friend class SceneObject;
  friend struct Builder;
  const ClassInfo* info = nullptr;
  SceneObject* object = nullptr;
  bool enabled = true;
  bool awake = false;
  bool running = false;
  bool started = false;
};

}  // namespace Velmora
