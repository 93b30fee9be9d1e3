#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

// Small parts of dialogs and panels, each with a single purpose, put together in templates.

class RichText;

/// Shows the text of one place in others, too. No template uses it yet.
class CopyTextMesh : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> sourceTextMesh;
  std::vector<Ref<RichText>> destTextMeshes;
  void Update() override;

 private:
  std::string previousTextValue;
};

/// A value in a dialog, found by its id.
class DialogInformationElement : public Component {
 public:
  static void Describe(ClassTable& table);
  std::string elementId;
  /// None takes the text of its own object.
  Ref<RichText> textComp;
  void SetTextValue(std::string_view text);
  void Awake() override;
};

/// One that looks different while what it tells of is locked. No template uses it yet.
class DialogLockableInformationElement : public DialogInformationElement {
 public:
  static void Describe(ClassTable& table);
  std::vector<Ref<SceneObject>> visibleObjectsWhenLocked, visibleObjectsWhenUnlocked;
  bool isLocked = false;
  void SetLockStatus(bool locked);
};

/// A fact that decides what a panel shows. Subclasses answer theirs, inverted when `invertValue` is set.
class SolvantaBoolDataSource : public Component {
 public:
  static void Describe(ClassTable& table);
  bool invertValue = false;
  virtual bool GetValue() { return !invertValue; }
};

// These look at their sources when they are switched on and whenever `CheckSources` is called.

/// Shows one of two sets of objects, by one fact.
class SceneObject1to2Multiplexor : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SolvantaBoolDataSource> boolSourceA;
  std::vector<Ref<SceneObject>> sceneObjectsForAFalse, sceneObjectsForATrue;
  bool checkOnAwake = true;
  void CheckSources();
  void Awake() override;
  void OnEnable() override;
};

/// Shows one of four sets of objects, by two facts. An object may be in several. No template uses it yet.
class SceneObject2to4Multiplexor : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SolvantaBoolDataSource> boolSourceA, boolSourceB;
  std::vector<Ref<SceneObject>> sceneObjectsForAFalseBFalse, sceneObjectsForAFalseBTrue,
      sceneObjectsForATrueBFalse, sceneObjectsForATrueBTrue;
  bool checkOnAwake = true;
  void CheckSources();
  void Awake() override;
  void OnEnable() override;
};

/// Ends its object after some seconds of play.
class DestroySelf : public Component {
 public:
  static void Describe(ClassTable& table);
  float destroyTime = 3.5f;
  void Start() override;
};

/// Tells when its object ends. No template uses it yet.
class OnDestroyCallAction : public Component {
 public:
  static void Describe(ClassTable& table);
  void SetOnDestroyAction(std::function<void()> action) { onDestroyAction = std::move(action); }
  void OnDestroy() override;

 private:
  std::function<void()> onDestroyAction;
};

}  // namespace Velmora
