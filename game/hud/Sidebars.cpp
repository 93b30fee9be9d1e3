/*
 * Lines up HUD items in slots along a side of the screen, each with a hiding place beyond the edge
 * and a visible one inside. Initialize sets the page and the spacing; then the Add methods copy a
 * template or take an object as it is, and Place names it, wires its button and hands it to the
 * page. The page and the lists here share the same HUDItem, so a removal takes it from both.
 */
#include "game/hud/Sidebars.h"

#include "engine/motion/Tween.h"
#include "game/assets/AssetBundleManager.h"
#include "game/hud/accumulators/TextIconAccumulator.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/SubViewController.h"

namespace Velmora {
namespace {

using Location = NinePointAnchor::Location;

constexpr Vector3 TOP_HIDING{0, 400, -10}, TOP_VISIBLE{0, -227, -10};

}  // namespace

GameSidebarController::GameSidebarController()
    : Sidebar({Location::UpperLeft, {-150, 0, -150}, {150, 0, -225}}) {}

MetaSidebarController::MetaSidebarController()
    : Sidebar({Location::UpperRight, {150, 0, -150}, {-140, 0, -150}}) {}

// Must run before an item is added, as Place hands each one to `subView`. Slots count from 0
// again.
void Sidebar::Initialize(Ref<SubViewController> page, float startingY, float spacing) {
  subView = page;
  startY = startingY;
  ySpacing = spacing;
  currentSlot = 0;
  sideItems.clear();
  topItems.clear();
}

Ref<HUDItem> Sidebar::Place(Ref<SceneObject> object, Vector3 hiding, Vector3 visible, std::string itemName,
                            const Callback<>& pressed) {
  object->name = std::move(itemName);
  object->SetLocalPosition(hiding);
  if (const Ref<BaseButton> button = object->Get<BaseButton>(); button && pressed)
    button->ButtonPressedEvent.Subscribe(*this, [pressed] { pressed(); });
  const Ref<HUDItem> item = object->GetOrAdd<HUDItem>();
  item->showingPosition = item->hidingPosition = hiding;
  item->visiblePosition = visible;
  subView->AddSubViewHUDItem(item);
  return item;
}

Ref<SceneObject> Sidebar::AddSideItemToIndex(Ref<SceneObject> source, int index, std::string itemName,
                                             Callback<> pressed, bool isTemplate) {
  const Ref<SceneObject> object =
      isTemplate ? subView->InstantiateAndAnchorTemplate(source, side.corner) : source;
  if (!object) return {};
  currentSlot = index;
  // Slots go downward: with a start of -355 and a spacing of 300, slot 2 lies at -355 - 600 =
  // -955.
  const Vector3 slot{0, startY - ySpacing * float(index), 0};
  sideItems.push_back(Place(object, side.hiding + slot, side.visible + slot, std::move(itemName), pressed));
  return object;
}

Ref<SceneObject> Sidebar::AddSideItem(Ref<SceneObject> source, std::string itemName, Callback<> pressed,
                                      bool isTemplate) {
  // This also sets `currentSlot` to the slot used, so the increment below makes it the one after.
  // When there is no object, neither happens and the slot stays free.
  const Ref<SceneObject> object =
      AddSideItemToIndex(source, NextSlot(), std::move(itemName), std::move(pressed), isTemplate);
  if (!object) return {};
  sideItems.back()->Hide();
  ++currentSlot;
  return object;
}

Task<Ref<SceneObject>> GameSidebarController::BuildAccumulatorWithBaseAndDecor(
    Ref<SceneObject> accumulatorTemplate, std::string bundle, std::string iconPath,
    std::string meterEffectPath) {
  const Ref<SceneObject> item = AddSideItem(accumulatorTemplate);
  if (const Ref<AccumulatorIcon> accumulator = item ? item->Get<AccumulatorIcon>() : nullptr) {
    const Ref<SceneObject> icon = co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, iconPath);
    const Ref<SceneObject> effect =
        co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, meterEffectPath);
    // The item may have been destroyed while the templates loaded, so it is looked at again.
    // Without an icon it keeps its slot, but isn't initialized.
    if (icon && accumulator) accumulator->Initialize(icon, effect);
  }
  co_return item;
}

Ref<SceneObject> MetaSidebarController::AddTopItem(Ref<SceneObject> source, std::string itemName,
                                                   Callback<> pressed, bool isTemplate, Vector3 visiblePos) {
  const Ref<SceneObject> object =
      isTemplate ? subView->InstantiateAndAnchorTemplate(source, Location::UpperCenter) : source;
  if (!object) return {};
  object->SetActive(true);
  // The zero vector stands for no place given, so that exact spot can't be asked for.
  const Vector3 visible = visiblePos == Vector3() ? TOP_VISIBLE : visiblePos;
  topItems.push_back(Place(object, TOP_HIDING, visible, std::move(itemName), pressed));
  topItems.back()->Hide();
  return object;
}

void Sidebar::RemoveSideItem(Ref<SceneObject> object) {
  const Ref<HUDItem> item = object ? object->Get<HUDItem>() : nullptr;
  if (!std::erase(sideItems, item)) return;
  // The page lets go of the item before it is destroyed. The other items keep their places;
  // nothing moves up.
  subView->RemoveSubViewHUDItem(item);
  Destroy(item);
  MoveTo(object, {}, 0).Complete();  // in the place of a slide that is under way
}

void Sidebar::ShowSideBar(bool show) {
  // The braces copy both lists, so the loops aren't upset if showing an item changes them.
  for (const std::vector<Ref<HUDItem>>& items : {sideItems, topItems}) {
    for (const Ref<HUDItem>& item : items) {
      if (item) show ? item->Show() : void(item->Hide());
    }
  }
}

void Sidebar::EnableHUDButtons(bool enable) {
  for (const Ref<HUDItem>& item : sideItems) {
    if (const Ref<BaseButton> button = item ? item->Object()->Get<BaseButton>() : nullptr)
      button->SetButtonEnabled(enable);
  }
}

Ref<SceneObject> Sidebar::GetSideItemByName(std::string_view itemName) const {
  for (const Ref<HUDItem>& item : sideItems) {
    if (item && item->Object()->name == itemName) return item->Object();
  }
  return {};
}

}  // namespace Velmora
