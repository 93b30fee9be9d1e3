#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// Tabs of a panel: a press on one shows its frame and hides the others'. The tabs' buttons call
/// `TabButtonPressed` with their own object. No template uses it yet.
class TabSetController : public Component {
 public:
  static void Describe(ClassTable& table);

  struct TabFramePair {
    static void Describe(ClassTable& table);
    Ref<SceneObject> primaryTabObject, associatedFrame;
    /// Otherwise presses on it do nothing.
    bool enabled = true;
  };
  /// In the order in which they are shown.
  std::vector<TabFramePair> tabSet;
  int initialStartingTab = 0;

  /// What tells the active tab from the others.
  NAMED_MEMBER_ENUM(TabFrameTransitionType, SceneObject_SetActive, Sprite_Color_Transition,
                    Movement_InactiveStack);
  TabFrameTransitionType transitionType = TabFrameTransitionType::SceneObject_SetActive;
  Color activeTabColor, inactiveTabColor = Color::Clear();
  /// The inactive tabs stand on each other from here upward, in the order in which they became inactive.
  Vector3 stack_InactiveBasePosition;
  Vector3 stack_ActiveItemPosition;

  void TabButtonPressed(Ref<SceneObject> pressedTab);
  void ShowTabFrameByTabIndex(int index);
  /// Also when the tab isn't enabled.
  void ShowTabFromFrameSceneObjRef(Ref<SceneObject> frame);
  void ShowTabButtonForFrame(bool show, Ref<SceneObject> frame);
  void EnableAllTabButtons(bool enable);

  void Start() override;

 protected:
  virtual void TransitionTab(const TabFramePair& tab, bool toActive);

 private:
  /// The tab whose `part` is this one.
  void ShowTab(Ref<SceneObject> TabFramePair::* part, Ref<SceneObject> chosen);
  TabFramePair* Find(Ref<SceneObject> TabFramePair::* part, Ref<SceneObject> wanted);
  void Stack(Ref<SceneObject> tab, bool toActive);

  Ref<SceneObject> activeTab;
  std::vector<Ref<SceneObject>> inactiveTabs;
};

}  // namespace Velmora
