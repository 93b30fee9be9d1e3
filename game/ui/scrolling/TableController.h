#pragma once
#include "engine/scene/SceneObject.h"
#include "game/ui/scrolling/FlingSpeed.h"

namespace Velmora {

class Camera;
class RichText;

/// A row of a `TableController`; it is told when it comes into view and when it leaves.
/// No template uses it yet.
class TableRow : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  virtual void EnabledRow() {}
  virtual void DisabledRow() {}
};

/// The heading of a section. No template uses it yet.
class TableTitleRow : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> sectionTitle;

  void SetTitle(const std::string& text);
};

/// The screen that owns a table, and knows what stands in it.
class ITableController {
 public:
  virtual ~ITableController() = default;

  virtual bool IsTableActive() const = 0;
  virtual Ref<Camera> GetActiveCamera() const = 0;
  virtual int GetSectionCount() const = 0;
  virtual bool HasTitleForSection(int section) const = 0;
  virtual std::string GetSectionTitle(int section) const = 0;
  virtual int GetRowCountForSection(int section) const = 0;
  virtual void SetRowInfo(int section, int row, Ref<TableRow> tableRow) = 0;
  virtual void HandleTap(int section, int row) = 0;
};

/// A list of rows in sections, which is dragged up and down and coasts to a stop. Rows are tapped by their
/// colliders on the layer "MenuTables". No template uses it yet.
class TableController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<ITableController> tableDelegate;
  Ref<TableRow> rowTemplate;
  Ref<TableTitleRow> titleRowTemplate;
  float tableRowHeight = 100, viewHeight = 400;
  /// So many rows' heights below the top are shown.
  float visibleRows = 1;
  /// In pixels.
  float dragThreshold = 10;

  /// Asks its owner anew.
  void UpdateTable();
  void EmptyTable();
  void ResetTablePosition() { Object()->SetLocalY(topY); }
  float TotalHeight() const { return tableRowHeight * float(items.size() + 1); }

  void Start() override;
  void Update() override;

 private:
  struct Item {
    Ref<SceneObject> object;
    int section;
    /// None for a title.
    std::optional<int> row;
  };

  void Append(Item item);
  void FollowFinger(float step);
  /// Not at all if that would take it beyond an end.
  void MoveBy(float distance);
  void ShowItemsInView();
  void TapAt(Vector2 point);

  std::vector<Item> items;
  float topY = 0, touchY = 0;
  FlingSpeed fling;
  float currentVelocity = 0, frictionTime = 0;
  bool isDragging = false;
};

}  // namespace Velmora
