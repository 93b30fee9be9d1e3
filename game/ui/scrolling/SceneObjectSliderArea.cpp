/*
 * Builds a grid of cells on a slider and reuses them for other entries as the content moves. Awake
 * finds the slider, listens to it and may start the build, which asks the subclass for layout and
 * templates, sets the slider's bounds and then creates the cells. After that the slider's moving
 * event drives the recycling. Throughout, cell n of `objectList` stands for entry
 * `lowestRecycleDataIndex` + n, and `Show` places, switches and decorates it.
 */
#include "game/ui/scrolling/SceneObjectSliderArea.h"

#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {

void SceneObjectSliderArea::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SceneObjectSliderArea::slider, &SceneObjectSliderArea::createdObjectLayer,
               &SceneObjectSliderArea::isBuiltOnAwake>();
}

void SceneObjectSliderArea::Awake() {
  Component::Awake();
  if (!slider) slider = Object()->Find<Slider>("Slider");
  if (!slider)
    return KQLog::LogError(fmt::format("No Slider found on this SliderArea named: \"{}\".", Object()->name));
  sliderOriginalPos = slider->Object()->LocalPosition();
  slider->endDragEvent.Subscribe(*this, &SceneObjectSliderArea::OnSliderEndDrag);
  slider->OnSliderMovingEvent.Subscribe(*this, &SceneObjectSliderArea::HandleCardRecycling);
  // Stays locked until the cells are there; `coBuildSlider` unlocks it.
  SetSliderEnabled(false);
  if (isBuiltOnAwake) ReloadSliderArea();
}

void SceneObjectSliderArea::SetSliderEnabled(bool on) {
  if (slider) slider->SetSlideable(on);
}

Vector2 SceneObjectSliderArea::GetContentDimensions() const {
  // A row that is begun counts in full: 7 entries with 3 across take 3 along.
  const auto along = float((numObjectDataEntries + Across() - 1) / Across()), across = float(Across());
  return Vector2(float(columnWidth), float(rowHeight)) *
         (slider->horizontalEnabled ? Vector2(along, across) : Vector2(across, along));
}

Vector2 SceneObjectSliderArea::GetPositionForIndex(int index) const {
  // Entry 7 with 3 across is 2 along and 1 across. Rounding down, not toward zero, also gives
  // entries before the first a proper place: -1 is -1 along and 2 across.
  const float along = std::floor(float(index) / float(Across())),
              across = float(index) - along * float(Across());
  const Vector2 cell = slider->horizontalEnabled ? Vector2(along, across) : Vector2(across, along);
  return {cell.x * float(columnWidth), -(cell.y + 0.5f) * float(rowHeight)};
}

bool SceneObjectSliderArea::SetBounds() {
  if (slider->horizontalEnabled && slider->verticalEnabled) {
    KQLog::LogError("A SliderArea supports only one direction; it defaults to horizontal.");
    slider->verticalEnabled = false;
  }
  // How much of the content the window can't show; the window is the collider's size with its own
  // scale.
  const Vector2 hidden = GetContentDimensions() - slider->SliderCollider()->size.XY() *
                                                      slider->SliderCollider()->Object()->LocalScale().XY();
  const Vector2 way =
      slider->horizontalEnabled ? Vector2(std::max(0.f, hidden.x), 0) : Vector2(0, std::max(0.f, hidden.y));
  slider->GetUIAnchor()->SetLocalPosition({});
  slider->SetUIBounds(0, 0, way.x, way.y);
  // This also stops the slider's running tasks, such as automatic scrolling.
  slider->ResetUIPosToStart();
  slider->Object()->SetLocalPosition(sliderOriginalPos);
  return way != Vector2();
}

FrameTask SceneObjectSliderArea::coBuildSlider() {
  // The slider may wake after this.
  if (slider && !slider->GetUITransform()) co_await NextFrame();
  // Gives up after that one frame and leaves the slider as it was.
  if (!slider || !slider->GetUITransform() || !slider->SliderCollider()) co_return;
  SetSliderEnabled(false);
  DestroyAllObjects();
  SetupLayoutConfig();
  SetupDisplayObjectConfig();
  // Needs the cell sizes and the number of entries, which `SetupLayoutConfig` has just set.
  const bool canSlide = SetBounds();

  // More cells than this aren't made; further entries appear through recycling.
  for (int index = 0; index < std::min(numObjectDataEntries, MIN_NUM_OBJS_FOR_RECYCLE); ++index) {
    const Ref<SceneObject> source = co_await GetCardTemplateForIndex(index);
    if (!source) KQLog::LogError(fmt::format("No card template for index[{}]", index));
    // The place in the list is kept even without a template, or the later cells would stand for
    // the wrong entries.
    objectList.push_back(Copy(source, {.parent = slider->GetUITransform()}));
    Show(objectList.back(), index);
    // Spreads the work over several frames.
    if (index % 10 == 0) co_await NextFrame();
  }
  // Comes after the loop because it reaches the cells that are there by now. There are 32 layers,
  // hence the limits.
  slider->GetUITransform()->SetLayerBelow(std::clamp(createdObjectLayer, 0, 31));
  SetSliderEnabled(canSlide);
}

Task<Ref<SceneObject>> SceneObjectSliderArea::GetCardTemplateForIndex(int index) {
  std::string bundle = defaultCardData.bundleName, path = defaultCardData.assetPath;
  // An entry's own data may replace the bundle, the path or both.
  if (const auto own = specificCardData.find(index); own != specificCardData.end()) {
    if (!own->second.bundleName.empty()) bundle = own->second.bundleName;
    if (!own->second.assetPath.empty()) path = own->second.assetPath;
  }
  if (bundle.empty() || path.empty()) {
    KQLog::LogError(fmt::format("Card configuration for index[{}] missing bundleName[{}] or assetPath[{}]",
                                index, bundle, path));
    co_return {};
  }
  // One that failed, or has gone with its bundle, is loaded again.
  Ref<SceneObject>& cached = cachedCardTemplates[bundle + ":" + path];
  // The reference outlasts the wait, since a map's elements stay where they are when others are
  // added.
  if (!cached) cached = co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path);
  co_return cached;
}

void SceneObjectSliderArea::Show(Ref<SceneObject> cell, int index) {
  if (!cell) return;
  cell->SetLocalPosition(GetPositionForIndex(index));
  // Cells past either end of the entries are hidden and not decorated.
  cell->SetActive(index >= 0 && index < numObjectDataEntries);
  if (cell->IsActive()) DecorateIndex(index, cell);
}

void SceneObjectSliderArea::RedecorateShownObjects() {
  int index = lowestRecycleDataIndex;
  for (const Ref<SceneObject>& cell : objectList) Show(cell, index++);
}

void SceneObjectSliderArea::DestroyAllObjects() {
  // The list is already empty when the first cell is destroyed.
  for (const Ref<SceneObject>& cell : std::exchange(objectList, {})) Destroy(cell);
  lowestRecycleDataIndex = 0;
}

// The slider raises this before it moves the content, so the sums use the position to come, not
// the present one.
void SceneObjectSliderArea::HandleCardRecycling(Vector3 contentPosition, Vector3 before) {
  const int count = int(objectList.size());
  // With fewer cells than this, each entry already has its own. A cell without size would make no
  // headway in the loops below.
  if (count < MIN_NUM_OBJS_FOR_RECYCLE || columnWidth <= 0 || rowHeight <= 0) return;

  // All is measured along the way from the first entry to the last.
  const auto along = [this](Vector3 point) { return slider->horizontalEnabled ? point.x : -point.y; };
  const auto middleOf = [&](int index) { return along(contentPosition + GetPositionForIndex(index)); };
  const Bounds window = slider->SliderCollider()->WorldBounds();
  // The content's position is local to the anchor, so the window is brought there too. Which edge
  // comes first depends on the direction, hence the min and max below.
  const float oneEdge = along(slider->GetUIAnchor()->ToLocal(window.Min())),
              otherEdge = along(slider->GetUIAnchor()->ToLocal(window.Max()));
  const float half = float(slider->horizontalEnabled ? columnWidth : rowHeight) / 2,
              moved = along(contentPosition - before);

  // The foremost cell is out once its far edge reaches the window's near one: 100 wide with its
  // middle at -50, it ends at 0. With 12 cells from entry 0, it then shows entry 12 and the list
  // starts at 1. Looping covers moves of several cells at once.
  while (moved < 0 && middleOf(lowestRecycleDataIndex) + half <= std::min(oneEdge, otherEdge)) {
    std::ranges::rotate(objectList, objectList.begin() + 1);
    Show(objectList.back(), lowestRecycleDataIndex++ + count);
  }
  // The reverse: the last cell goes to the front and shows the entry before the lowest.
  while (moved > 0 && middleOf(lowestRecycleDataIndex + count - 1) - half >= std::max(oneEdge, otherEdge)) {
    std::ranges::rotate(objectList, objectList.end() - 1);
    Show(objectList.front(), --lowestRecycleDataIndex);
  }
}

}  // namespace Velmora
