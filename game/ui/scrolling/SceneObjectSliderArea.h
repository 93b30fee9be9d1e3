#pragma once
#include <deque>
#include <map>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/ui/layout/NinePointAnchor.h"

namespace Velmora {

class Slider;

/// The template of a cell.
struct SliderAreaSceneObjectData {
  std::string bundleName, assetPath;
  NinePointAnchor::Location objectPositionLocation = NinePointAnchor::Location::MiddleCenter;
};

/// Any number of entries on a slider, shown by twelve cells at most: one that leaves at one end comes back at
/// the other with the next entry. A subclass tells the layout and fills the cells.
/// The game doesn't use it yet.
class SceneObjectSliderArea : public Component {
 public:
  static void Describe(ClassTable& table);

  static constexpr int MIN_NUM_OBJS_FOR_RECYCLE = 12;

  /// That of the child "Slider", unless set. It goes one way only.
  Ref<Slider> slider;
  int createdObjectLayer = 0;
  bool isBuiltOnAwake = true;

  /// From nothing, and back at the start.
  void ReloadSliderArea() { ReplaceTask(building, coBuildSlider()); }
  void SetSliderEnabled(bool on);
  void RedecorateShownObjects();
  void DestroyAllObjects();

  Vector2 GetContentDimensions() const;
  /// Of the cell's middle, within the content.
  Vector2 GetPositionForIndex(int index) const;

  void Awake() override;

 protected:
  /// Sets the four numbers below.
  virtual void SetupLayoutConfig() = 0;
  /// Sets the cells' templates.
  virtual void SetupDisplayObjectConfig() = 0;
  virtual void DecorateIndex(int index, Ref<SceneObject> cell) = 0;
  virtual Task<Ref<SceneObject>> GetCardTemplateForIndex(int index);
  virtual void OnSliderEndDrag(Ref<Slider> dragged, Vector2 way) {}

  int columnWidth = 0, rowHeight = 0, numObjectDataEntries = 0;
  /// How many stand side by side, across the way that it slides.
  int numObjectsInStaticDirection = 1;
  SliderAreaSceneObjectData defaultCardData;
  /// By entry; what one of them leaves empty is the default's.
  std::map<int, SliderAreaSceneObjectData> specificCardData;

 private:
  FrameTask coBuildSlider();
  /// Answers whether there is more than can be seen at once.
  bool SetBounds();
  void HandleCardRecycling(Vector3 contentPosition, Vector3 before);
  void Show(Ref<SceneObject> cell, int index);
  int Across() const { return std::max(1, numObjectsInStaticDirection); }

  /// In the order of their entries, from `lowestRecycleDataIndex` on; none where a template was missing.
  std::deque<Ref<SceneObject>> objectList;
  int lowestRecycleDataIndex = 0;
  Vector3 sliderOriginalPos;
  std::map<std::string, Ref<SceneObject>> cachedCardTemplates;
  TaskHandle building;
};

}  // namespace Velmora
