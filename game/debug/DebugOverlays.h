#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

// For developers, to be put into a scene. They are operated by its buttons.

/// Logs how much of each kind there is, lets go of built-in assets that nobody uses, and logs it again.
class DetectLeaks : public Component {
 public:
  static void Describe(ClassTable& table);
  void OnEnable() override { Unload(); }
  void Unload() { StartTask(coUnload()); }

 private:
  FrameTask coUnload();
};

/// Writes on its object how many frames a second the game draws.
class FPSCounter : public Component {
 public:
  static void Describe(ClassTable& table);
  void Start() override { StartTask(coSample()); }
  void Update() override;

  bool updateColor = true;
  float frequency = 1;  ///< seconds from one reading to the next
  int precision = 1;    ///< digits behind the point

 private:
  FrameTask coSample();

  double accum = 0;
  int frames = 0;
};

/// Changes between the scene's objects "Cards", "Charms" and "Collectables": each a set of collectible art.
class QuickGUI : public Component {
 public:
  static void Describe(ClassTable& table);
  void Start() override;
  void ShowCards() { Show(cardsCollection); }
  void ShowCharms() { Show(charmsCollection); }
  void ShowCollectables() { Show(collectablesCollection); }

 private:
  /// Its four quarters stand turned as those of the set before.
  void Show(Ref<SceneObject> collection);

  Ref<SceneObject> charmsCollection, cardsCollection, collectablesCollection;
  Ref<SceneObject> shown;
};

}  // namespace Velmora
