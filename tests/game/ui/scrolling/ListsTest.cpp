/*
 * Scrolls two kinds of list and checks that the right entries stand in the right places. The
 * slider area has few cells for many entries and uses them again as it moves, so its cells are
 * named by entry and compared with the place computed for that entry. The table asks a delegate
 * for its sections and rows and reports taps to it, which the tests collect as "section.row". In
 * both, the finger is moved in steps with frames between them, since the lists follow it frame by
 * frame.
 */
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/ui/scrolling/SceneObjectSliderArea.h"
#include "game/ui/scrolling/Slider.h"
#include "game/ui/scrolling/TableController.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {

namespace {

/// Names each cell by its entry.
struct NumberedArea : SceneObjectSliderArea {
  static void Describe(ClassTable& table) { SceneObjectSliderArea::Describe(table); }
  // Set these before the area is reloaded, since SetupLayoutConfig copies them.
  int entries = 0, across = 1;
  // The template for all cells while it is set; once cleared, the base class loads the assets
  // named below.
  Ref<SceneObject> source = NewObject("Cell");

  void SetupLayoutConfig() override {
    columnWidth = rowHeight = 100, numObjectDataEntries = entries, numObjectsInStaticDirection = across;
  }
  void SetupDisplayObjectConfig() override {
    defaultCardData = {"main", "prefabs/widgets/NP-leftButton"};
    // Entry 1 names an asset that can't be loaded. It matters only when source is empty.
    specificCardData[1] = {.assetPath = "prefabs/widgets/Missing"};
  }
  void DecorateIndex(int index, Ref<SceneObject> cell) override { cell->name = std::to_string(index); }
  Task<Ref<SceneObject>> GetCardTemplateForIndex(int index) override {
    if (source) co_return source;
    co_return co_await SceneObjectSliderArea::GetCardTemplateForIndex(index);
  }
};

struct SliderAreaTest : UiTest {
  Ref<NumberedArea> area;

  /// A window of 400 x 400 whose upper left corner is that of the first cell.
  void Build(int entries, int across, bool horizontal) {
    const Ref<SceneObject> object = NewObject("Area"), slider = NewObject("Slider", object);
    NewObject("ui", NewObject("anchor", slider));
    const Ref<BoxCollider> window = NewObject("collider", slider)->Add<BoxCollider>();
    window->size = {400, 400, 0}, window->center = {150, -200};
    slider->Add<Slider>()->horizontalEnabled = horizontal;
    slider->Get<Slider>()->verticalEnabled = !horizontal;
    // The last round's area has to go, or two windows would lie under the same finger.
    if (area) Destroy(area->Object());
    area = object->Add<NumberedArea>();
    area->entries = entries, area->across = across;
    area->ReloadSliderArea();
    Frames(4);
  }

  /// The finger stops before it lets go.
  void DragBy(Vector2 way) {
    Press({100, -100});
    Frames();
    Move(Vector2{100, -100} + way);
    // The finger rests so that letting go gives no swing; the wait after it leaves time to come
    // back from beyond an end.
    Frames(5);
    touches.Release();
    Seconds(1.5);
  }

  // Both ends are included. Beyond them cells may be active too, but each must then stand where
  // its name says, which catches one that was used again without being moved.
  void ExpectShown(int first, int last) {
    const Ref<SceneObject> content = area->slider->GetUITransform();
    EXPECT_EQ(content->ChildCount(), 12u);
    for (int index = first; index <= last; ++index) {
      const Ref<SceneObject> cell = content->Find(std::to_string(index));
      ASSERT_TRUE(cell && cell->IsActive()) << index;
      EXPECT_EQ(cell->LocalPosition().XY(), area->GetPositionForIndex(index));
    }
    for (const Ref<SceneObject>& cell : content->Children()) {
      if (cell->IsActive())
        EXPECT_EQ(cell->LocalPosition().XY(), area->GetPositionForIndex(std::stoi(cell->name)));
    }
  }
};

TEST_F(SliderAreaTest, TheRightEntriesShowAfterScrollingBothWays) {
  for (const auto& [across, horizontal] : {std::pair{1, true}, {2, true}, {1, false}, {2, false}}) {
    SCOPED_TRACE(fmt::format("{} across, horizontal {}", across, horizontal));
    // Onward moves the content to the left, or upwards when it scrolls vertically.
    const Vector2 onward = horizontal ? Vector2{-100, 0} : Vector2{0, 100};
    Build(30 * across, across, horizontal);
    ExpectShown(0, 11);
    DragBy(onward * 10.5f);
    // After 10.5 cells the window of four shows half of column 10, all of 11 to 13 and half of 14.
    // With two across these are the entries 20 to 29.
    ExpectShown(10 * across, 15 * across - 1);
    DragBy(onward * 40);
    // 30 columns less the 4 in the window leave 26 to scroll, so a drag of 40 more must come to
    // rest there.
    EXPECT_LT((area->slider->GetUIPos().XY() - onward * 26).Length(), 1);
    ExpectShown(26 * across, 30 * across - 1);
    DragBy(onward * -50);
    ExpectShown(0, 4 * across - 1);
  }
}

TEST_F(SliderAreaTest, CellsComeRoundAlsoWhenItScrollsByItself) {
  Build(30, 1, true);
  area->slider->autoScroll({-1000, 0}, 0, false);
  // 1000 units a second for 1.55 seconds are 15.5 cells, so 15 to 19 are at least partly in view.
  Seconds(1.55);
  ExpectShown(15, 19);
}

TEST_F(SliderAreaTest, WhatFitsDoesNotSlide) {
  // Four cells of 100 fill the window of 400 exactly.
  Build(4, 1, true);
  EXPECT_FALSE(area->slider->IsSlideable());
  EXPECT_EQ(area->slider->GetUITransform()->ChildCount(), 4u);
}

TEST_F(SliderAreaTest, AnEntryWithoutATemplateIsSkippedAndAskedForAgain) {
  OpenShippedContent();
  Build(3, 1, true);
  area->source = {};
  const auto isFailedLoad = [](const std::string& line) { return line.find("widgets/Missing") != line.npos; };
  // The log is not cleared in between, so the number of failed loads equals the number of builds.
  // Entry 2 keeps its place at 200, with a gap where entry 1 would be.
  for (const int build : {1, 2}) {
    area->ReloadSliderArea();
    Frames(10);
    EXPECT_EQ(std::ranges::count_if(log, isFailedLoad), build);
    EXPECT_EQ(area->slider->GetUITransform()->ChildCount(), 2u);
    EXPECT_EQ(area->slider->GetUITransform()->Find("2")->LocalPosition().x, 200);
  }
}

/// A section of 2 rows without a title, and one of 8 with one.
struct TableOwner : Component, ITableController {
  static void Describe(ClassTable& table) { Component::Describe(table); }
  std::string tapped;

  bool IsTableActive() const override { return true; }
  // The same layer as that of the row template, so that this camera sees the rows.
  Ref<Camera> GetActiveCamera() const override { return CameraOfLayer(11); }
  int GetSectionCount() const override { return 2; }
  bool HasTitleForSection(int section) const override { return section == 1; }
  std::string GetSectionTitle(int section) const override { return "More"; }
  int GetRowCountForSection(int section) const override { return section ? 8 : 2; }
  void SetRowInfo(int section, int row, Ref<TableRow> made) override {
    made->Object()->name = fmt::format("{}.{}", section, row);
  }
  void HandleTap(int section, int row) override { tapped += fmt::format("{}.{} ", section, row); }
};

struct SectionedTableTest : UiTest {
  Ref<SceneObject> object = NewObject("Table");
  Ref<TableController> table = object->Add<TableController>();
  Ref<TableOwner> owner = NewObject("Owner")->Add<TableOwner>();

  SectionedTableTest() {
    // Kept far outside the screen, where no tap can reach the template itself.
    table->rowTemplate = NewWidget<TableRow>({5000, 0});
    table->rowTemplate->Object()->layer = 11;
    table->titleRowTemplate = NewObject("Title")->Add<TableTitleRow>();
    // The delegate must be in place before the table is updated, as it supplies the sections and
    // rows.
    table->tableDelegate = owner.As<ITableController>();
    table->visibleRows = 4;
    Frames();
    table->UpdateTable();
  }

  // Needs a finger that is already down, and gives the table's height after one frame.
  float YAfterMoveTo(float y) {
    Move({0, y});
    Frames();
    return object->LocalPosition().y;
  }
};

TEST_F(SectionedTableTest, RowsInViewAreTapped) {
  EXPECT_EQ(table->TotalHeight(), 1200);
  // The second tap meets the title between the sections and the last one lies below the four rows
  // in view; neither is told.
  for (const float y : {-200, -300, -400, -500}) Tap({0, y});
  EXPECT_EQ(owner->tapped, "0.1 1.0 ");
}

TEST_F(SectionedTableTest, ADragMovesItWithinItsEndsAndIsNoTap) {
  Press({0, -200});
  Frames();
  // A way of 10 is not yet a drag. One more and the table follows by the whole 11.
  EXPECT_EQ(YAfterMoveTo(-190), 0);
  EXPECT_EQ(YAfterMoveTo(-189), 11);
  // 50 back would take it to -39, past its upper end, so it stays at 11. The next way counts from
  // the finger's last place: 200 more make 211.
  EXPECT_EQ(YAfterMoveTo(-239), 11);
  EXPECT_EQ(YAfterMoveTo(-39), 211);
  EXPECT_FALSE(object->Find("0.1")->IsActive());
  EXPECT_TRUE(object->Find("1.2")->IsActive());
  YAfterMoveTo(-29);
  // Let go while moving, so it glides on from 221 and must have come to rest within a second.
  touches.Release();
  Seconds(1);
  const float rest = object->LocalPosition().y;
  EXPECT_GT(rest, 260);
  Seconds(1);
  EXPECT_EQ(object->LocalPosition().y, rest);
  EXPECT_EQ(owner->tapped, "");
}

}  // namespace

}  // namespace Velmora
