/*
 * Shows the frame of a chosen tab, hides the others and marks the tabs to match. Presses and
 * indexes go by the tab's object and are ignored for a tab that isn't enabled, while a request by
 * frame skips that check. Both ways end in ShowTab, which takes the whole set through
 * TransitionTab, where a subclass can put its own marking. Only the stacking transition remembers
 * earlier choices, in activeTab and inactiveTabs.
 */
#include "game/framework/scene/TabSetController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/SceneObjectUtils.h"

namespace Velmora {

void TabSetController::TabFramePair::Describe(ClassTable& table) {
  table.Fields<&TabFramePair::primaryTabObject, &TabFramePair::associatedFrame, &TabFramePair::enabled>();
}

void TabSetController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TabSetController::tabSet, &TabSetController::initialStartingTab,
               &TabSetController::transitionType, &TabSetController::activeTabColor,
               &TabSetController::inactiveTabColor, &TabSetController::stack_InactiveBasePosition,
               &TabSetController::stack_ActiveItemPosition>();
  table.Operations<&TabSetController::TabButtonPressed, &TabSetController::ShowTabFrameByTabIndex,
                   &TabSetController::ShowTabFromFrameSceneObjRef, &TabSetController::EnableAllTabButtons>();
}

void TabSetController::Start() {
  Component::Start();
  // Goes the way of a press: an index out of range or a tab that isn't enabled leaves all frames
  // as they are.
  ShowTabFrameByTabIndex(initialStartingTab);
}

void TabSetController::TabButtonPressed(Ref<SceneObject> pressedTab) {
  const TabFramePair* const tab = Find(&TabFramePair::primaryTabObject, pressedTab);
  if (tab && tab->enabled) ShowTab(&TabFramePair::primaryTabObject, pressedTab);
}

void TabSetController::ShowTabFrameByTabIndex(int index) {
  if (index >= 0 && index < int(tabSet.size())) TabButtonPressed(tabSet[std::size_t(index)].primaryTabObject);
}

void TabSetController::ShowTabFromFrameSceneObjRef(Ref<SceneObject> frame) {
  if (Find(&TabFramePair::associatedFrame, frame)) {
    ShowTab(&TabFramePair::associatedFrame, frame);
  } else {
    KQLog::LogWarning("TabSetController: ShowTabFromTag could not find Tag, aborting show");
  }
}

// Sets the flag and the tab's object together; the frame itself stays as it is, even if it is the
// one on show.
void TabSetController::ShowTabButtonForFrame(bool show, Ref<SceneObject> frame) {
  TabFramePair* const tab = Find(&TabFramePair::associatedFrame, frame);
  if (!tab) return;
  tab->enabled = show;
  tab->primaryTabObject->SetActive(show);
}

void TabSetController::EnableAllTabButtons(bool enable) {
  // Changes only whether presses count; the tabs' objects stay shown or hidden.
  for (TabFramePair& tab : tabSet) tab.enabled = enable;
}

TabSetController::TabFramePair* TabSetController::Find(Ref<SceneObject> TabFramePair::* part,
                                                       Ref<SceneObject> wanted) {
  const auto found = std::find_if(tabSet.begin(), tabSet.end(),
                                  [&](const TabFramePair& tab) { return tab.*part == wanted; });
  // An empty reference would match a tab whose part is empty, so it finds nothing. The pointer
  // leads into tabSet and holds only until that changes in size.
  return wanted && found != tabSet.end() ? &*found : nullptr;
}

void TabSetController::ShowTab(Ref<SceneObject> TabFramePair::* part, Ref<SceneObject> chosen) {
  // Walks over a copy, so that the loop stays valid if a transition or an activation changes
  // tabSet.
  for (const TabFramePair& tab : std::vector(tabSet)) {
    const bool active = tab.*part == chosen;
    if (tab.primaryTabObject) TransitionTab(tab, active);
    SetActive(tab.associatedFrame, active);
  }
}

void TabSetController::TransitionTab(const TabFramePair& tab, bool toActive) {
  switch (transitionType) {
    case TabFrameTransitionType::SceneObject_SetActive:
      tab.primaryTabObject->SetActive(toActive);
      break;
    case TabFrameTransitionType::Sprite_Color_Transition:
      if (const Ref<Sprite> sprite = tab.primaryTabObject->Get<Sprite>())
        sprite->color = toActive ? activeTabColor : inactiveTabColor;
      break;
    case TabFrameTransitionType::Movement_InactiveStack:
      Stack(tab.primaryTabObject, toActive);
      break;
  }
}

void TabSetController::Stack(Ref<SceneObject> tab, bool toActive) {
  const auto makeInactive = [this](Ref<SceneObject> other) {
    // ShowTab reports the inactive tabs anew each time; the search keeps each in the list once and
    // at its old place.
    if (other && std::find(inactiveTabs.begin(), inactiveTabs.end(), other) == inactiveTabs.end())
      inactiveTabs.push_back(other);
  };
  if (toActive) {
    // With A active and B, C inactive, choosing B first appends A, giving B, C, A; then B is
    // erased and C, A remain. Erasing comes after makeInactive because choosing the active tab
    // again has just put it in the list.
    makeInactive(activeTab);
    activeTab = tab;
    std::erase(inactiveTabs, tab);
  } else {
    makeInactive(tab);
  }

  // Runs for each tab of the set, so places in between are provisional: the old active tab can be
  // in the list and still be activeTab, until the new one is reached.
  if (activeTab) activeTab->SetLocalPosition(stack_ActiveItemPosition);
  for (std::size_t i = 0; i < inactiveTabs.size(); ++i) {
    const Ref<SceneObject> inactive = inactiveTabs[i];
    if (!inactive) continue;
    const float height = SceneObjectUtils::GetSceneObjectBounds(inactive).size.y;
    // Each tab is raised by its own height times its place: at a height of 40 the third stands 80
    // above the base. The stack is even when the tabs are equally high.
    inactive->SetLocalPosition(stack_InactiveBasePosition + Vector3(0, float(i) * height));
  }
}

}  // namespace Velmora
