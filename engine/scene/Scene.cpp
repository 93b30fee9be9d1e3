/*
 * Drives the callbacks of all components through the phases of a frame and ends objects in two
 * stages. Activating or ending a tree first marks all of it and gathers its components on the
 * shared stack `walk`, and only then runs callbacks, which may call back into the scene. Enabled
 * components wait in `toStart` until StartNew starts them and enters them for updates. What is
 * destroyed leaves the scene at once and lands in `dying`; CleanUp tells it and frees the memory,
 * so raw pointers hold until then.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/Builder.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// What starts may make others that start in the same frame, and so on; the rest waits for the next frame.
constexpr int MOST_ROUNDS_OF_STARTS = 10;

[[gnu::cold, gnu::noinline]] void LogBroken(const Component& component, const char* callback) {
  LogCaught(component.Object()->Path() + ": " + std::string(component.Class().name) + "." + callback);
}

/// One component's fault doesn't keep the others from their turn.
template <class Callback>
void Guarded(const Component& component, const char* name, const Callback& callback) {
  try {
    callback();
  } catch (...) {
    LogBroken(component, name);
  }
}

bool IsAlive(const Target& target) { return Lives::IsAlive(target.life); }

// Compares from the last part upwards, so "Body/Title" fits a Title directly under a Body at any
// depth. For "/Viewport/Body" the parent is checked against "/Viewport", which only a root fits.
bool PathEndsWith(const SceneObject& object, std::string_view path) {
  const std::size_t slash = path.rfind('/');
  const std::string_view last = slash == path.npos ? path : path.substr(slash + 1);
  if (object.name != last) return false;
  if (slash == path.npos) return true;
  const Ref<SceneObject> parent = object.Parent();
  if (slash == 0) return !parent;  // "/Viewport"
  return parent && PathEndsWith(*parent.operator->(), path.substr(0, slash));
}

}  // namespace

Scene::Scene() {
  World& world = World::Get();
  world.At(Phase::Start, [this] { StartNew(); });
  world.At(Phase::Update, [this] {
    // Disabled components stay in the list and are passed over by `running`; CleanUp takes out the
    // dead. So switching one off and on neither moves it nor enters it twice.
    for (std::size_t i = 0; i < updating.size(); ++i) {
      Component* component = updating[i];
      if (component->running) Guarded(*component, "Update", [=] { component->Update(); });
    }
  });
  world.At(Phase::LateUpdate, [this] {
    for (std::size_t i = 0; i < updatingLate.size(); ++i) {
      Component* component = updatingLate[i];
      if (component->running) Guarded(*component, "LateUpdate", [=] { component->LateUpdate(); });
    }
  });
  world.At(Phase::Cleanup, [this] { CleanUp(); });
  world.At(Phase::Ending, [this] { EndAll(); });
}

// After the Ending phase this finds the quit notice given and no roots left, so nobody is told
// twice.
Scene::~Scene() { EndAll(); }

std::vector<SceneObject*>& Scene::Siblings(const SceneObject& object) {
  return object.parent ? object.parent->children : roots;
}

void Scene::MarkActive(SceneObject& object) {
  object.activeInScene = true;
  for (Component* component : object.components) component->SetRunsTasks(true);
  walk.insert(walk.end(), object.components.begin(), object.components.end());
  for (SceneObject* child : object.children) {
    if (child->active) MarkActive(*child);
  }
}

// Goes by `activeInScene`, not `active`, so parts that were already off get no second OnDisable.
// Tasks are left to Deactivate, which stops them one component at a time.
void Scene::MarkInactive(SceneObject& object) {
  object.activeInScene = false;
  walk.insert(walk.end(), object.components.begin(), object.components.end());
  for (SceneObject* child : object.children) {
    if (child->activeInScene) MarkInactive(*child);
  }
}

// Callbacks may change all that the walk still has before it. Each step asks anew whether it is due; nothing
// is freed before the end of the frame.

void Scene::Activate(std::span<SceneObject* const> tops) {
  if (ending) return;
  // A nested call appends behind this part of the stack and cuts it back to its own start. The
  // stack may be reallocated meanwhile, so it is read by index.
  const std::size_t first = walk.size();
  for (SceneObject* top : tops) MarkActive(*top);
  const std::size_t end = walk.size();
  for (std::size_t i = first; i < end; ++i) Wake(*walk[i]);
  // A second pass, so that each OnEnable finds the whole tree awake.
  for (std::size_t i = first; i < end; ++i) Enable(*walk[i]);
  walk.resize(first);
}

void Scene::Deactivate(SceneObject& top) {
  const std::size_t first = walk.size();
  MarkInactive(top);
  const std::size_t end = walk.size();
  for (std::size_t i = first; i < end; ++i) {
    // An earlier callback may have switched this object on again; its component then keeps
    // running.
    if (walk[i]->object->activeInScene) continue;
    // Tasks end first, so that OnDisable has the last word on what they leave behind.
    walk[i]->SetRunsTasks(false);
    if (walk[i]->running) Disable(*walk[i]);
    Enable(*walk[i]);  // an ending task may have switched its object on again
  }
  walk.resize(first);
}

void Scene::Wake(Component& component) {
  if (component.awake || !component.object->activeInScene || !IsAlive(component)) return;
  // Set before the callback, so that a nested activation, or a later one after Awake threw,
  // doesn't wake it again.
  component.awake = true;
  Guarded(component, "Awake", [&] { component.Awake(); });
}

void Scene::Enable(Component& component) {
  if (component.running || !component.enabled || !component.awake || !component.object->activeInScene ||
      !IsAlive(component))
    return;
  component.running = true;
  const ClassInfo& info = component.Class();
  // One that is switched off and on before its Start is queued twice; `started` makes StartNew
  // pass over the second entry.
  if (!component.started && (info.starts || info.updates || info.updatesLate)) toStart.push_back(&component);
  Guarded(component, "OnEnable", [&] { component.OnEnable(); });
}

void Scene::Disable(Component& component) {
  // Cleared first, so that switching the object off again inside OnDisable doesn't repeat the
  // callback.
  component.running = false;
  Guarded(component, "OnDisable", [&] { component.OnDisable(); });
}

void Scene::StartNew() {
  const double now = World::Get().clock.gameTime + Clock::SLACK_SECONDS;
  for (std::size_t i = 0; i < later.size(); ++i) {
    if (later[i].gameTime > now) continue;
    // Copied because the entry is erased, and because callbacks may add to `later`. The step back
    // makes the loop look at the entry that moved up; at index 0 it wraps round and the loop's
    // increment brings it back to 0.
    const Later due = later[i];
    later.erase(later.begin() + i--);
    Destroy(due.object);
    Destroy(due.component);
  }

  std::vector<Component*> starting;
  for (int round = 0; round < MOST_ROUNDS_OF_STARTS && !toStart.empty(); ++round) {
    // The swap leaves `toStart` empty to collect what these starts enable, while `starting` stays
    // unchanged under the loop.
    starting.swap(toStart);
    for (Component* component : starting) {
      // One that was switched off before its turn drops out here; Enable queues it again, since it
      // hasn't started.
      if (!component->running || component->started) continue;
      component->started = true;
      if (component->Class().updates) updating.push_back(component);
      if (component->Class().updatesLate) updatingLate.push_back(component);
      Guarded(*component, "Start", [=] { component->Start(); });
    }
    starting.clear();
  }
}

void Scene::CleanUp() {
  if (dying.empty()) return;
  const auto tell = [](Component* component) {
    // Whoever never got Awake gets no OnDestroy either.
    if (component->awake) Guarded(*component, "OnDestroy", [=] { component->OnDestroy(); });
  };
  // By index: whoever is told may destroy more, or put something into what is dying.
  const auto tellAll = [&tell](const auto& self, SceneObject* object) -> void {
    for (std::size_t i = 0; i < object->components.size(); ++i) tell(object->components[i]);
    for (std::size_t i = 0; i < object->children.size(); ++i) self(self, object->children[i]);
  };
  for (std::size_t i = 0; i < dying.size(); ++i) {
    if (dying[i].component) tell(dying[i].component);
    if (dying[i].object) tellAll(tellAll, dying[i].object);
  }

  const auto isGone = [](const Component* component) { return !IsAlive(*component); };
  // Must come before the deletes: the lists hold raw pointers, and the test reads each component's
  // life.
  for (auto* list : {&toStart, &updating, &updatingLate}) std::erase_if(*list, isGone);
  const std::vector<Dying> gone = std::move(dying);
  dying.clear();
  // Components that ended alone go first, while their objects still exist. End took them off their
  // object's list, so Free doesn't meet them again.
  for (const Dying& end : gone) delete end.component;
  for (const Dying& end : gone) {
    if (end.object) Free(end.object);
  }
}

void Scene::Free(SceneObject* object) {
  for (SceneObject* child : object->children) Free(child);
  for (Component* component : object->components) delete component;
  delete object;
}

// From here on Refs to the tree test as none, but `->` still works, so the callbacks that follow
// can use it.
void Scene::MarkDying(SceneObject& object) {
  Lives::Die(object.life);
  object.activeInScene = object.inScene = false;
  for (Component* component : object.components) {
    Lives::Die(component->life);
    walk.push_back(component);
  }
  for (SceneObject* child : object.children) MarkDying(*child);
}

/// The whole tree is dead before the first callback runs.
void Scene::End(SceneObject& top) {
  if (!top.inScene && !top.parent)
    throw std::logic_error(top.name + " is a template; it ends with its library");
  const std::size_t first = walk.size();
  MarkDying(top);
  // Only the list entry goes; `parent` stays set, so paths can still be told and the parent can be
  // notified below.
  std::erase(Siblings(top), &top);
  dying.push_back({&top, nullptr});
  const std::size_t end = walk.size();
  for (std::size_t i = first; i < end; ++i) Retire(*walk[i]);
  walk.resize(first);
  TellChildrenChanged(top.parent);
}

void Scene::End(Component& component) {
  Lives::Die(component.life);
  std::erase(component.object->components, &component);
  dying.push_back({nullptr, &component});
  Retire(component);
}

void Scene::Retire(Component& component) {
  // Tasks end before OnDisable, as in Deactivate. The component is already dying, so Enable can't
  // bring it back.
  component.EndTasksForGood();
  if (component.running) Disable(component);
}

void Scene::EndAll() {
  QuitApplication();
  // Set after the quit notice; from now on Activate does nothing, so objects made by the last
  // callbacks don't wake.
  ending = true;
  CleanUp();
  // The youngest first: what the others rely on stands first in the scene.
  while (!roots.empty()) {
    End(*roots.back());
    // Cleaning up after each root lets its OnDestroy run while the older roots still stand.
    CleanUp();
  }
}

void Scene::Load(Ref<SceneObject> sceneTemplate) {
  std::vector<SceneObject*> arriving;
  if (sceneTemplate) {
    // Copying comes first: if it throws, the present scene is untouched. The template's top is
    // only a shell; its children are detached before it is freed, so that they outlive it and
    // become roots.
    SceneObject* const shell = Builder::CopyOf(*sceneTemplate.operator->());
    arriving.swap(shell->children);
    for (SceneObject* object : arriving) object->parent = nullptr;
    Builder::Free(shell);
  }
  // Roots() is a copy, since Destroy changes `roots`. An earlier root's callbacks may have
  // destroyed this one, hence the test.
  for (const Ref<SceneObject>& root : Roots()) {
    if (root && !root->survivesSceneLoad) Destroy(root);
  }
  for (SceneObject* object : arriving) Builder::PutIntoScene(*object, nullptr);
  // Inactive roots are already in the scene and stay there asleep. The others are activated in one
  // call, so all of them are awake before the first OnEnable.
  std::erase_if(arriving, [](const SceneObject* object) { return !object->active; });
  Activate(arriving);
}

std::vector<Ref<SceneObject>> Scene::Roots() const { return {roots.begin(), roots.end()}; }

// Also finds inactive roots, unlike Find.
Ref<SceneObject> Scene::Root(std::string_view name) const {
  const auto found =
      std::find_if(roots.begin(), roots.end(), [name](const auto* root) { return root->name == name; });
  return found == roots.end() ? nullptr : *found;
}

// Goes depth first, parents before children, leaves out inactive branches and stops at the first
// visit that answers true. It iterates the live lists, so a visit must not change the tree.
template <class Visit>
bool Scene::VisitActive(const std::vector<SceneObject*>& objects, const Visit& visit) {
  return std::any_of(objects.begin(), objects.end(), [&visit](SceneObject* object) {
    return object->activeInScene && (visit(*object) || VisitActive(object->children, visit));
  });
}

Ref<SceneObject> Scene::Find(std::string_view nameOrPath) const {
  Ref<SceneObject> found;
  VisitActive(roots, [&](SceneObject& object) {
    if (!PathEndsWith(object, nameOrPath)) return false;
    found = &object;
    return true;
  });
  return found;
}

std::vector<Ref<SceneObject>> Scene::FindTagged(std::string_view tag) const {
  std::vector<Ref<SceneObject>> found;
  VisitActive(roots, [&](SceneObject& object) {
    if (object.tag == tag) found.push_back(&object);
    return false;
  });
  return found;
}

// Gathers Refs before it tells anyone, because callbacks may change the tree; those destroyed
// meanwhile are passed over. Disabled components are told too, if they are awake and their object
// is active.
template <class Notice>
void Scene::TellAll(const char* name, const Notice& notice) {
  std::vector<Ref<Component>> all;
  VisitActive(roots, [&](SceneObject& object) {
    all.insert(all.end(), object.components.begin(), object.components.end());
    return false;
  });
  for (const auto& component : all) {
    if (component && component->awake)
      Guarded(*component.operator->(), name, [&] { notice(*component.operator->()); });
  }
}

void Scene::PauseApplication(bool paused) {
  // A repeated notice of the same state ends here.
  if (std::exchange(isPaused, paused) == paused) return;
  TellAll("OnApplicationPause", [paused](Component& component) { component.OnApplicationPause(paused); });
}

void Scene::FocusApplication(bool focused) {
  if (std::exchange(isFocused, focused) == focused) return;
  TellAll("OnApplicationFocus", [focused](Component& component) { component.OnApplicationFocus(focused); });
}

void Scene::QuitApplication() {
  if (quit) return;
  quit = true;
  TellAll("OnApplicationQuit", [](Component& component) { component.OnApplicationQuit(); });
}

void Scene::TellChildrenChanged(SceneObject* parent) {
  if (!parent || !parent->activeInScene) return;
  for (const auto& component : parent->All<Component>()) {
    if (component && component->awake)
      Guarded(*component.operator->(), "OnChildrenChanged", [&] { component->OnChildrenChanged(); });
  }
}

void Destroy(Ref<SceneObject> object) {
  if (object) The<Scene>().End(*object.operator->());
}

void Destroy(Ref<Component> component) {
  if (component) The<Scene>().End(*component.operator->());
}

// StartNew looks at the deadlines, so even 0 seconds waits for its next run. If the target is gone
// by then, the entry has no effect.
void DestroyAfter(Ref<SceneObject> object, float gameSeconds) {
  The<Scene>().later.push_back({object, {}, World::Get().clock.gameTime + gameSeconds});
}

void DestroyAfter(Ref<Component> component, float gameSeconds) {
  The<Scene>().later.push_back({{}, component, World::Get().clock.gameTime + gameSeconds});
}

}  // namespace Velmora
