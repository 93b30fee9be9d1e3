/*
 * Keeps the tree of objects: places, parents, switches, look-ups and the components on each
 * object. Setters change local values and mark the object and all below it; `World()` works out a
 * marked placement when it is asked for, parents first. World setters convert to local values
 * through the parent and then use the local setters. Changes of parent, switch or components are
 * handed to the `Scene`, which wakes, enables, disables or ends what they reach.
 */
#include "engine/scene/SceneObject.h"

#include <stdexcept>

#include "engine/scene/Builder.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// Axes shorter than this count as scaled to nothing.
constexpr float NO_LENGTH = 1e-15f;

// The columns of the turn's matrix, each times its scale; without a turn only the scales remain. A
// quarter turn about y (y = w = 0.707) with scale.x 2 gives right = (0, 0, -2).
Placement LocalPlacement(Vector3 position, const Rotation& turn, Vector3 scale) {
  if (turn == Rotation()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
  const auto [x, y, z, w] = turn;
  return {Vector3(1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)) * scale.x,
          Vector3(2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)) * scale.y,
          Vector3(2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)) * scale.z, position};
}

/// The turn as it looks below an object of that scale: negative ones mirror it.
Rotation Mirrored(Rotation turn, Vector3 scale) {
  // A mirrored axis reverses the turns about the other two: with scale (-1, 1, 1), x stays while y
  // and z change sign. Doing it twice gives the first turn back, so `BelowParent` can use it to
  // undo `WorldRotation`.
  if ((scale.y < 0) != (scale.z < 0)) turn.x = -turn.x;
  if ((scale.x < 0) != (scale.z < 0)) turn.y = -turn.y;
  if ((scale.x < 0) != (scale.y < 0)) turn.z = -turn.z;
  return turn;
}

/// A turn of the world as seen by the children of `parent`; the opposite of `WorldRotation`.
Rotation BelowParent(Ref<SceneObject> parent, Rotation world) {
  // Compares the life and doesn't test the reference, because a parent that is being destroyed
  // tests as none but its turn still counts.
  if (parent.Life() == LifeId()) return world;
  // The topmost parent's turn is the outermost, so it is undone first, then each one further down.
  const Rotation above = BelowParent(parent->Parent(), world);
  return Mirrored(parent->LocalRotation().Inverse() * above, parent->LocalScale());
}

}  // namespace

Placement Placement::operator*(const Placement& child) const {
  // Axes are only turned and scaled; the origin is shifted as well. With right (2, 0, 0) and
  // origin (10, 0, 0), a child origin of (3, 0, 0) lands at 16.
  return {Direction(child.right), Direction(child.up), Direction(child.forward), Point(child.origin)};
}

Vector3 Placement::LocalPoint(Vector3 world) const {
  const Vector3 way = world - origin;
  const Vector3 upForward = Cross(up, forward), forwardRight = Cross(forward, right),
                rightUp = Cross(right, up);
  const float volume = Dot(right, upForward);
  // Solves for the three factors by Cramer's rule, which also holds when the axes are not at right
  // angles. A volume near zero means a flattened space, where this would divide by nothing.
  if (std::abs(volume) > 1e-30f)
    return {Dot(way, upForward) / volume, Dot(way, forwardRight) / volume, Dot(way, rightUp) / volume};
  // Each axis is then measured alone: scale (2, 0, 4) and a way of (6, 5, 8) give (3, 0, 2).
  const auto along = [way](Vector3 axis) {
    return axis.Length() > NO_LENGTH ? Dot(way, axis) / Dot(axis, axis) : 0;
  };
  return {along(right), along(up), along(forward)};
}

const Placement& SceneObject::World() const {
  if (!moved) return world;
  world = LocalPlacement(localPosition, localRotation, localScale);
  // Brings the parent up to date first, so an object without a mark has none above it either;
  // `Moved` relies on that.
  if (parent) world = parent->World() * world;
  moved = false;
  return world;
}

/// What is below a moved object is marked as well, always, so the walk can stop where it meets a mark.
void SceneObject::Moved() {
  if (moved) return;
  moved = true;
  for (SceneObject* child : children) child->Moved();
}

void SceneObject::SetLocalPosition(Vector3 position) {
  localPosition = position;
  Moved();
}

void SceneObject::SetLocalScale(Vector3 scale) {
  localScale = scale;
  Moved();
}

void SceneObject::SetLocalRotation(Rotation rotation) {
  localRotation = rotation.Normalized();  // each small turn on top of another adds a hair to its length
  localAngles.reset();
  Moved();
}

void SceneObject::SetLocalAngles(Vector3 degrees) {
  SetLocalRotation(Rotation::FromAngles(degrees));
  // Stored last, since `SetLocalRotation` clears the angles. So 720 is still read back as 720.
  localAngles = degrees;
}

Rotation SceneObject::WorldRotation() const {
  Rotation turn = localRotation;
  for (const SceneObject* above = parent; above; above = above->parent) {
    // Goes by the turns themselves and not by the axes of `World()`, which have no direction left
    // where a scale is 0.
    turn = above->localRotation * Mirrored(turn, above->localScale);
  }
  return turn;
}

Vector3 SceneObject::WorldScale() const {
  const Rotation turn = WorldRotation();
  const Placement& place = World();
  // Measuring along the turned axes keeps the sign: an unturned top-level object with scale.x -2
  // has right (-2, 0, 0), and its product with (1, 0, 0) is -2.
  return {Dot(place.right, turn * Vector3::Right()), Dot(place.up, turn * Vector3::Up()),
          Dot(place.forward, turn * Vector3::Forward())};
}

void SceneObject::SetWorldPosition(Vector3 position) {
  SetLocalPosition(parent ? parent->World().LocalPoint(position) : position);
}

void SceneObject::SetWorldRotation(Rotation rotation) { SetLocalRotation(BelowParent(parent, rotation)); }

void SceneObject::Orbit(Vector3 worldPoint, Vector3 worldAxis, float degrees) {
  const Rotation turn = Rotation::About(worldAxis, degrees), before = WorldRotation();
  // Moves on the circle first, then turns by the same amount: half a turn about the y axis through
  // the origin takes (3, 0, 0) to (-3, 0, 0).
  SetWorldPosition(worldPoint + turn * (WorldPosition() - worldPoint));
  SetWorldRotation(turn * before);
}

void SceneObject::LookAt(Vector3 worldPoint, Vector3 worldUp) {
  SetWorldRotation(Rotation::Look(worldPoint - WorldPosition(), worldUp));
}

void SceneObject::SetActive(bool on) {
  if (active == on) return;
  active = on;
  // In a template only the switch itself is kept. The same goes for an object below an inactive
  // parent: neither call is made.
  if (!inScene) return;
  if (!on && activeInScene) The<Scene>().Deactivate(*this);
  if (on && (!parent || parent->activeInScene)) The<Scene>().Activate(*this);
}

void SetActive(Ref<SceneObject> object, bool on) {
  if (object) object->SetActive(on);
}

void SceneObject::SetLayerBelow(int layerForAll) {
  layer = layerForAll;
  for (SceneObject* child : children) child->SetLayerBelow(layerForAll);
}

Ref<SceneObject> SceneObject::Root() const {
  const SceneObject* top = this;
  while (top->parent) top = top->parent;
  return const_cast<SceneObject*>(top);
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
  SceneObject* const above = Builder::Usable(newParent);
  if (above == parent || !Lives::IsAlive(life)) return;
  // Starts at the new parent itself, so hanging an object from itself is refused too.
  for (const SceneObject* object = above; object; object = object->parent) {
    if (object == this) throw std::logic_error(Path() + " can't hang from something below itself");
  }
  // A parent that is being destroyed tests as none and passes here; it is dealt with at the end.
  if (!inScene || (above && !above->inScene && newParent))
    throw std::logic_error(Path() + ": templates are copied into the scene, nothing moves in or out");

  // Read while the old parent still counts; after the change these would give other values.
  const Vector3 position = WorldPosition(), scale = WorldScale();
  const Rotation rotation = WorldRotation();
  Scene& scene = The<Scene>();
  SceneObject* const before = parent;
  // The list of siblings depends on `parent`, so the object must leave the old one before the
  // change and join the new one, at its end, after it.
  std::erase(scene.Siblings(*this), this);
  parent = above;
  scene.Siblings(*this).push_back(this);
  Moved();

  if (keep == Keep::World) {
    SetWorldPosition(position);
    SetWorldRotation(rotation);
    // Where the new parent is scaled to nothing, no local scale gives the old one; it keeps the one it has.
    const Vector3 old = localScale;
    // With a local scale of 1 the world scale shows what one unit yields here: if that is 2 and 6
    // is wanted, the local scale becomes 3. The turn must be set by now, since the scale is
    // measured along it.
    SetLocalScale(Vector3::One());
    const Vector3 unit = WorldScale();
    SetLocalScale({std::abs(unit.x) > NO_LENGTH ? scale.x / unit.x : old.x,
                   std::abs(unit.y) > NO_LENGTH ? scale.y / unit.y : old.y,
                   std::abs(unit.z) > NO_LENGTH ? scale.z / unit.z : old.z});
  }

  if (above && !newParent) {  // what comes to a dying object goes with it
    scene.End(*this);
  } else {
    // An object active both before and after gets neither call, so the move alone doesn't switch
    // its components off and on.
    const bool shown = active && (!above || above->activeInScene);
    if (activeInScene && !shown) scene.Deactivate(*this);
    if (!activeInScene && shown) scene.Activate(*this);
  }
  Scene::TellChildrenChanged(before);
  Scene::TellChildrenChanged(above);
}

Ref<SceneObject> SceneObject::Child(std::size_t index) const {
  return index < children.size() ? children[index] : nullptr;
}

std::vector<Ref<SceneObject>> SceneObject::Children() const { return {children.begin(), children.end()}; }

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
  if (path.empty()) return {};
  const SceneObject* at = this;
  while (at && !path.empty()) {
    const std::string_view step = path.substr(0, path.find('/'));
    // The last step has no slash behind it, hence the minimum: "Tabs" removes 4 characters, not 5.
    path.remove_prefix(std::min(path.size(), step.size() + 1));
    if (step == ".") continue;
    if (step == "..") {
      // Going up from the top level leaves null, which ends the loop and answers none.
      at = at->parent;
      continue;
    }
    const auto child = std::find_if(at->children.begin(), at->children.end(),
                                    [step](const auto* c) { return c->name == step; });
    at = child == at->children.end() ? nullptr : *child;
  }
  return const_cast<SceneObject*>(at);
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view wantedName) const {
  // Begins with the children, so the object itself is not found even if it has the name.
  for (SceneObject* child : children) {
    if (child->name == wantedName) return child;
    const Ref<SceneObject> found = child->FindBelow(wantedName);
    if (found != Ref<SceneObject>()) return found;
  }
  return {};
}

std::vector<SceneObject::Found> SceneObject::Collect(const TypeKey& kind, Inactive inactive,
                                                     std::size_t most) const {
  std::vector<Found> found;
  Collect(kind, inactive, most, found);
  return found;
}

void SceneObject::Collect(const TypeKey& kind, Inactive inactive, std::size_t most,
                          std::vector<Found>& found) const {
  for (Component* component : components) {
    // `Cast` answers a pointer to the kind that was asked for, so the templates in the header may
    // cast it straight back to T.
    if (void* as = component->info->Cast(kind, component)) found.push_back({as, component->life});
    if (found.size() == most) return;
  }
  for (const SceneObject* child : children) {
    // Only switches below the start are tested; a search from an inactive object still sees its
    // own components.
    if (child->active || inactive == Inactive::Include) child->Collect(kind, inactive, most, found);
    if (found.size() == most) return;
  }
}

Component* SceneObject::NewComponent(const ClassInfo& info) {
  Component* component = info.make();
  // Set after `make`, so a component's constructor can't use its class or its object yet.
  component->info = &info;
  component->object = this;
  components.push_back(component);
  return component;
}

Component* SceneObject::AddComponent(const ClassInfo& info) {
  Component* component = NewComponent(info);
  if (!Lives::IsAlive(life)) {
    // The caller still gets the component, but it ends with its object and is not woken.
    The<Scene>().End(*component);
  } else if (activeInScene) {
    // Comes before `Wake`, so that it already holds while the component wakes. On an inactive
    // object none of the three is done here.
    component->SetRunsTasks(true);
    The<Scene>().Wake(*component);
    The<Scene>().Enable(*component);
  }
  return component;
}

float SceneObject::StepSeconds() const {
  const Clock& clock = Velmora::World::Get().clock;
  // Looks up the tree only when the two steps differ. Paused, with a game step of 0 and a real one
  // of 0.016, an object on real time gets 0.016 and others 0.
  return clock.gameStep != clock.realStep && IsOnRealTime() ? clock.realStep : clock.gameStep;
}

std::string SceneObject::Path() const { return (parent ? parent->Path() : "") + "/" + name; }

Component::~Component() = default;

Ref<SceneObject> Component::Object() const { return object; }

void Component::SetEnabled(bool on) {
  if (enabled == on) return;
  // Set before the scene is called, so the scene sees the new value.
  enabled = on;
  if (on) {
    The<Scene>().Enable(*this);
  } else if (running) {
    The<Scene>().Disable(*this);
  }
}

}  // namespace Velmora
