#pragma once
#include <span>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// All that is in the running game: `The<Scene>()`. It calls the components' functions in their order and
/// takes down what was destroyed.
class Scene {
 public:
  Scene();
  ~Scene();
  Scene(const Scene&) = delete;
  Scene& operator=(const Scene&) = delete;

  /// The objects without a parent, the oldest first.
  std::vector<Ref<SceneObject>> Roots() const;
  /// The first of them with that name, switched off ones too.
  Ref<SceneObject> Root(std::string_view name) const;
  /// The first active object of that name, anywhere; or whose path ends so, "Body/StripCard"; or with exactly
  /// that path when it begins with a slash, "/Viewport/MainCamera".
  Ref<SceneObject> Find(std::string_view nameOrPath) const;
  /// All active objects with that tag.
  std::vector<Ref<SceneObject>> FindTagged(std::string_view tag) const;

  /// Takes down every top-level object but those that survive it, and puts copies of the template's children
  /// in their place, under their own names. All of them exist before the first wakes.
  void Load(Ref<SceneObject> sceneTemplate);

  // Told to every component on an active object, when it changes.
  void PauseApplication(bool paused);
  void FocusApplication(bool focused);
  /// Once; a World that ends does it by itself.
  void QuitApplication();

 private:
  friend class SceneObject;
  friend class Component;
  friend struct Builder;
  friend void Destroy(Ref<SceneObject> object);
  friend void Destroy(Ref<Component> component);
  friend void DestroyAfter(Ref<SceneObject> object, float gameSeconds);
  friend void DestroyAfter(Ref<Component> component, float gameSeconds);

  /// An object with all that is below it, or a single component.
  struct Dying {
    SceneObject* object;
    Component* component;
  };
  struct Later {
    Ref<SceneObject> object;
    Ref<Component> component;
    double gameTime;
  };

  void Activate(std::span<SceneObject* const> tops);
  void Activate(SceneObject& top) {
    SceneObject* const only = &top;
    Activate({&only, 1});
  }
  void Deactivate(SceneObject& top);
  void Wake(Component& component);
  void Enable(Component& component);
  void Disable(Component& component);
  void End(SceneObject& top);
  void End(Component& component);
  void Retire(Component& component);
  static void Free(SceneObject* object);
  void MarkActive(SceneObject& object);
  void MarkInactive(SceneObject& object);
  void MarkDying(SceneObject& object);
  std::vector<SceneObject*>& Siblings(const SceneObject& object);
  static void TellChildrenChanged(SceneObject* parent);
  template <class Visit>
  static bool VisitActive(const std::vector<SceneObject*>& objects, const Visit& visit);
  template <class Notice>
  void TellAll(const char* name, const Notice& notice);

  void StartNew();
  void CleanUp();
  void EndAll();

  std::vector<SceneObject*> roots;
  std::vector<Component*> toStart, updating, updatingLate;
  std::vector<Component*> walk;  // those that a change reaches; changes inside changes add theirs at the end
  std::vector<Dying> dying;
  std::vector<Later> later;
  bool isPaused = false, isFocused = true, quit = false;
  bool ending = false;
};

}  // namespace Velmora
