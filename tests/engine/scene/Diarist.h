#pragma once
#include <functional>
#include <map>
#include <string>
#include <utility>

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

/// What the running World's diarists wrote, "A.Awake B.Awake A.OnEnable", and what a test wants done when a
/// line is written: `The<Diary>().On("A.Start", [] { ... })`, once.
struct Diary {
  std::string lines;
  std::multimap<std::string, std::function<void()>> deeds;

  std::string Take() { return std::exchange(lines, ""); }
  void On(const std::string& line, std::function<void()> deed) { deeds.emplace(line, std::move(deed)); }
  void Write(const std::string& line) {
    lines += (lines.empty() ? "" : " ") + line;
    while (const auto due = deeds.extract(line)) due.mapped()();
  }
};

/// Writes down every callback.
class Diarist : public Component {
 public:
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    table.Fields<&Diarist::alsoSteps, &Diarist::friendly, &Diarist::place>();
  }
  /// The frame's steps are written only when asked for.
  bool alsoSteps = false;
  Ref<Diarist> friendly;
  Ref<SceneObject> place;

  void Awake() override { Write("Awake"); }
  void OnEnable() override { Write("OnEnable"); }
  void Start() override { Write("Start"); }
  void Update() override {
    if (alsoSteps) Write("Update");
  }
  void LateUpdate() override {
    if (alsoSteps) Write("LateUpdate");
  }
  void OnDisable() override { Write("OnDisable"); }
  void OnDestroy() override { Write("OnDestroy"); }
  void OnApplicationPause(bool paused) override { Write(paused ? "Pause" : "Resume"); }
  void OnApplicationQuit() override { Write("Quit"); }

 private:
  void Write(const std::string& callback) { The<Diary>().Write(Object()->name + "." + callback); }
};

}  // namespace Velmora
