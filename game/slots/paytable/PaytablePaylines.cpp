/*
 * Fills a page of the paytable with small pictures of paylines. Build works out how many lines are
 * left for the page, copies the template grid once for each, and places the copies column by
 * column. It then hands each copy its line, and SetPayline writes the number, stacks the rows and
 * colours the squares. The legend is shown or hidden by the same count, since it shares the room
 * of the later columns.
 */
#include "game/slots/paytable/PaytablePaylines.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"

namespace Velmora {
namespace {

constexpr float ROW_SPACING = 105;
/// More are squeezed, so that the grids stay apart.
constexpr float ROOM_IN_ROWS = 3.4f;
constexpr float PAYLINE_SPACING_X = 300, PAYLINE_SPACING_Y = 150, GRID_SCALE = 0.3f;
constexpr int GRIDS_IN_A_COLUMN = 6;

}  // namespace

void PaytablePaylineDisplay::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = PaytablePaylineDisplay;
  table.Fields<&Self::PaylineNumber, &Self::activeColor, &Self::inactiveColor>();
}

void PaytablePaylineDisplay::SetPayline(int number, const GameModels::Payline& line, int rowCount) {
  PaylineNumber->text = std::to_string(number);
  const Ref<SceneObject> rows = Object()->Find("Rows"), lowest = rows->Find("Row0");
  // With 3 rows nothing is squeezed. With 5 it is 3.4 / 5 = 0.68, and the lowest row goes to -4 *
  // 105 * 0.68 / 2 = -142.8, which keeps the stack centred.
  const float squeeze = std::min(ROOM_IN_ROWS / float(rowCount), 1.f);
  rows->SetLocalScale({1, squeeze, 1});
  rows->SetLocalY(-float(rowCount - 1) * ROW_SPACING * squeeze / 2);
  for (int height = 0; height < rowCount; ++height) {
    const Ref<SceneObject> row = height == 0 ? lowest : Copy(lowest, {.parent = rows});
    row->name = "Row" + std::to_string(height);
    // Not squeezed here, because the scale of the parent already does that.
    row->SetLocalY(float(height) * ROW_SPACING);
    for (std::size_t reel = 0; reel < line.size(); ++reel) {
      // The line counts its rows from the top but the picture is stacked from the bottom. With 3
      // rows, height 0 is therefore compared with row 2.
      row->Find<Sprite>("Square" + std::to_string(reel))->color =
          line[reel] == rowCount - 1 - height ? activeColor : inactiveColor;
    }
  }
}

void PaytablePaylines::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PaytablePaylines::legend>();
}

void PaytablePaylines::Build(const GameModels::Machine& machine, int startingPayline,
                             Ref<SceneObject> gridTemplate) {
  const GameModels::PaylineDisplayConfig& config = machine.paylineDisplayConfig;
  // The last page may be shorter: with 25 lines, 18 a page and a start at 18, this gives 7.
  const int count = std::min(config.paylinesPerPage, config.totalPaylines - startingPayline);
  SetActive(legend, count <= 2 * GRIDS_IN_A_COLUMN);
  for (int i = 0; i < count; ++i) {
    // Picture 7 is in column 1 and row 1, so it goes to x = (1 - 3) * 300 = -600 and y = (1.5 - 1)
    // * 150 = 75.
    const Vector3 place(float(i / GRIDS_IN_A_COLUMN - 3) * PAYLINE_SPACING_X,
                        (1.5f - float(i % GRIDS_IN_A_COLUMN)) * PAYLINE_SPACING_Y, -1);
    const Ref<SceneObject> grid = Copy(gridTemplate, {.parent = Object(), .position = place});
    grid->SetLocalScale(GRID_SCALE);
    grid->Get<PaytablePaylineDisplay>()->SetPayline(startingPayline + i + 1,
                                                    machine.paylines[startingPayline + i], config.rows);
  }
}

}  // namespace Velmora
