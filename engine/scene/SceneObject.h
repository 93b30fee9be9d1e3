#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ClassInfo.h"
#include "engine/scene/Component.h"
#include "engine/value/geometry/Rotation.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Where something stands in the world: its own axes, scaled, and its origin.
struct Placement {
  Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

  Vector3 Point(Vector3 local) const { return origin + Direction(local); }
  Vector3 Direction(Vector3 local) const { return right * local.x + up * local.y + forward * local.z; }
  /// Back to local space; axes that are scaled to nothing answer 0.
  Vector3 LocalPoint(Vector3 world) const;
  Placement operator*(const Placement& child) const;
};

/// What stays when an object gets another parent.
enum class Keep { World, Local };
/// Whether a look-up below an object also sees what is switched off.
enum class Inactive { Skip, Include };

/// An object of the scene or of a template: a name, a place, children, and the components that make it do
/// something. Held and passed as `Ref<SceneObject>`; made by `NewObject` or `Copy`.
class SceneObject final : public Target {
 public:
  std::string name;
  /// 0 to 31; each camera draws a set of layers.
  int layer = 0;
  /// For `The<Scene>().FindTagged`; usually empty.
  std::string tag;
  /// For objects without a parent: they stay when another scene is loaded.
  bool survivesSceneLoad = false;
  /// Tweens, particles and animations on and below it go on while the game is paused.
  bool onRealTime = false;

  bool IsOnRealTime() const { return onRealTime || (parent && parent->IsOnRealTime()); }
  /// How much time passes for it in this frame.
  float StepSeconds() const;

  /// Its own switch.
  bool IsActive() const { return active; }
  /// Its own and those of all that it hangs from; never for what belongs to a template.
  bool IsActiveInScene() const { return activeInScene; }
  void SetActive(bool on);
  /// Its own, and that of all below it.
  void SetLayerBelow(int layerForAll);

  Ref<SceneObject> Parent() const { return parent; }
  Ref<SceneObject> Root() const;
  /// No parent: top level of the scene.
  void SetParent(Ref<SceneObject> newParent, Keep keep = Keep::World);
  std::size_t ChildCount() const { return children.size(); }
  Ref<SceneObject> Child(std::size_t index) const;
  /// A copy of the list, so that the loop over it may change the scene.
  std::vector<Ref<SceneObject>> Children() const;

  /// "A/B/C": each a direct child, inactive ones too, letter case counts; ".." goes up. None when a part is
  /// missing.
  Ref<SceneObject> Find(std::string_view path) const;
  template <class T>
  Ref<T> Find(std::string_view path) const;
  /// The first of that name anywhere below, depth first.
  Ref<SceneObject> FindBelow(std::string_view wantedName) const;

  /// T may be a component class, a base of it, or an interface.
  template <class T>
  Ref<T> Get() const;
  template <class T>
  std::vector<Ref<T>> All() const;
  template <class T>
  Ref<T> Add();
  template <class T>
  Ref<T> GetOrAdd();
  /// Itself first, then below it, in the order of the tree.
  template <class T>
  Ref<T> FirstBelow(Inactive inactive = Inactive::Skip) const;
  template <class T>
  std::vector<Ref<T>> AllBelow(Inactive inactive = Inactive::Skip) const;
  /// Itself first, then upward.
  template <class T>
  Ref<T> Above() const;

  const Vector3& LocalPosition() const { return localPosition; }
  const Vector3& LocalScale() const { return localScale; }
  const Rotation& LocalRotation() const { return localRotation; }
  /// The numbers that were set, -30 or 720; after any other kind of turn those from -180 to 180.
  Vector3 LocalAngles() const { return localAngles ? *localAngles : ShortAngles(localRotation.Angles()); }
  void SetLocalPosition(Vector3 position);
  void SetLocalX(float x) { SetLocalPosition({x, localPosition.y, localPosition.z}); }
  void SetLocalY(float y) { SetLocalPosition({localPosition.x, y, localPosition.z}); }
  void SetLocalZ(float z) { SetLocalPosition({localPosition.x, localPosition.y, z}); }
  void SetLocalScale(Vector3 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vector3(scale, scale, scale)); }
  void SetLocalRotation(Rotation rotation);
  void SetLocalAngles(Vector3 degrees);

  /// Always current, also in the middle of a step.
  const Placement& World() const;
  Vector3 WorldPosition() const { return World().origin; }
  Rotation WorldRotation() const;
  /// Each from 0 up to 360.
  Vector3 WorldAngles() const { return WorldRotation().Angles(); }
  Vector3 WorldScale() const;
  void SetWorldPosition(Vector3 position);
  void SetWorldX(float x) { SetWorldPosition({x, WorldPosition().y, WorldPosition().z}); }
  void SetWorldY(float y) { SetWorldPosition({WorldPosition().x, y, WorldPosition().z}); }
  void SetWorldZ(float z) { SetWorldPosition({WorldPosition().x, WorldPosition().y, z}); }
  /// Its own axes as they lie in the world, of length 1.
  Vector3 Right() const { return WorldRotation() * Vector3::Right(); }
  Vector3 Up() const { return WorldRotation() * Vector3::Up(); }
  Vector3 Forward() const { return WorldRotation() * Vector3::Forward(); }
  void SetWorldRotation(Rotation rotation);
  void SetWorldAngles(Vector3 degrees) { SetWorldRotation(Rotation::FromAngles(degrees)); }

  /// Along its own axes, in units of the parent.
  void MoveOnOwnAxes(Vector3 way) { SetLocalPosition(localPosition + localRotation * way); }
  /// On from where it is turned now, about its own axes.
  void TurnOnOwnAxes(Vector3 degrees) { SetLocalRotation(localRotation * Rotation::FromAngles(degrees)); }
  /// On a circle about a point and axis of the world; it turns along.
  void Orbit(Vector3 worldPoint, Vector3 worldAxis, float degrees);
  /// Turns its forward axis to the point.
  void LookAt(Vector3 worldPoint, Vector3 worldUp = Vector3::Up());
  Vector3 ToWorld(Vector3 localPoint) const { return World().Point(localPoint); }
  Vector3 ToLocal(Vector3 worldPoint) const { return World().LocalPoint(worldPoint); }

  /// "/Viewport/Views/Menu", for logs.
  std::string Path() const;

 private:
  friend class Scene;
  friend class Component;
  friend struct Builder;
  SceneObject() = default;
  ~SceneObject() = default;

  struct Found {
    void* as;
    LifeId life;
  };
  /// Made and put in its place; not awake yet.
  Component* NewComponent(const ClassInfo& info);
  Component* AddComponent(const ClassInfo& info);
  /// Components of the kind, here and below; only the first when `most` is 1.
  std::vector<Found> Collect(const TypeKey& kind, Inactive inactive, std::size_t most) const;
  void Collect(const TypeKey& kind, Inactive inactive, std::size_t most, std::vector<Found>& found) const;
  void Moved();

  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;
  std::vector<Component*> components;
  Vector3 localPosition, localScale = Vector3::One();
  Rotation localRotation;
  /// What `localRotation` was made from, if it was angles.
  std::optional<Vector3> localAngles;
  mutable Placement world;
  mutable bool moved = true;
  bool active = true;
  bool activeInScene = false;
  bool inScene = false;
};

/// A new object with nothing on it, at the top level of the scene or at its parent's place.
Ref<SceneObject> NewObject(std::string_view name, Ref<SceneObject> parent = {});

/// Where and how `Copy` puts its copy.
struct CopyOptions {
  /// Without one the copy stands at the top level.
  Ref<SceneObject> parent;
  /// Local values, if they differ from the source's.
  std::optional<Vector3> position;
  std::optional<Rotation> rotation;
  /// Sees the whole copy before anything in it wakes.
  std::function<void(Ref<SceneObject>)> beforeAwake;
};
/// A copy of a template or of a live object with all that is on and below it, with the described fields as
/// they are now; references inside the tree lead into the copy. Named like the source with "(Clone)" behind.
/// None gives none.
Ref<SceneObject> Copy(Ref<SceneObject> source, const CopyOptions& options = {});
/// Copies the component's whole object and answers the component in the copy.
template <class T>
Ref<T> Copy(Ref<T> source, const CopyOptions& options = {});

/// A copy below the parent, all of it on the parent's layer.
Ref<SceneObject> CopyOnto(Ref<SceneObject> source, Ref<SceneObject> parent,
                          std::optional<Vector3> position = {});

/// For an object that may be none.
void SetActive(Ref<SceneObject> object, bool on);

/// From now on the target tests as none and look-ups skip it; it ends with the frame. None is left alone.
void Destroy(Ref<SceneObject> object);
void Destroy(Ref<Component> component);
/// After so many seconds of play.
void DestroyAfter(Ref<SceneObject> object, float gameSeconds);
void DestroyAfter(Ref<Component> component, float gameSeconds);

template <class T>
Ref<T> SceneObject::Get() const {
  for (Component* component : components) {
    if (T* found = component->Class().template Cast<T>(component)) return {found, component->life};
  }
  return {};
}

template <class T>
std::vector<Ref<T>> SceneObject::All() const {
  std::vector<Ref<T>> all;
  for (Component* component : components) {
    if (T* found = component->Class().template Cast<T>(component)) all.push_back({found, component->life});
  }
  return all;
}

template <class T>
Ref<T> SceneObject::Add() {
  return static_cast<T*>(AddComponent(ClassOf<T>()));
}

template <class T>
Ref<T> SceneObject::GetOrAdd() {
  const Ref<T> found = Get<T>();
  return found ? found : Add<T>();
}

template <class T>
Ref<T> SceneObject::Find(std::string_view path) const {
  const Ref<SceneObject> object = Find(path);
  return object ? object->template Get<T>() : Ref<T>();
}

template <class T>
Ref<T> SceneObject::FirstBelow(Inactive inactive) const {
  const std::vector<Found> found = Collect(KeyOf<T>(), inactive, 1);
  return found.empty() ? Ref<T>() : Ref<T>(static_cast<T*>(found[0].as), found[0].life);
}

template <class T>
std::vector<Ref<T>> SceneObject::AllBelow(Inactive inactive) const {
  const std::vector<Found> collected = Collect(KeyOf<T>(), inactive, SIZE_MAX);
  std::vector<Ref<T>> all;
  all.reserve(collected.size());
  for (const Found& found : collected) {
    all.push_back({static_cast<T*>(found.as), found.life});
  }
  return all;
}

template <class T>
Ref<T> SceneObject::Above() const {
  for (const SceneObject* object = this; object; object = object->parent) {
    if (const Ref<T> found = object->Get<T>()) return found;
  }
  return {};
}

template <class T>
Ref<T> Copy(Ref<T> source, const CopyOptions& options) {
  if (!source) return {};
  const std::vector<Ref<T>> beside = source->Object()->template All<T>();
  const auto index = std::find(beside.begin(), beside.end(), source) - beside.begin();
  Ref<T> twin;
  CopyOptions withTwin = options;
  withTwin.beforeAwake = [&](Ref<SceneObject> copy) {
    twin = copy->template All<T>()[index];
    if (options.beforeAwake) options.beforeAwake(copy);
  };
  Copy(source->Object(), withTwin);
  return twin;
}

}  // namespace Velmora
