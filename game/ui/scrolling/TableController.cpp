/*
 * Builds a scrolling list by copying templates for what its delegate reports, then moves the whole
 * object up and down under the finger. UpdateTable stacks titles and rows in one column and hides
 * them until ShowItemsInView decides which are near enough. Update first reads the finger, then
 * coasts, then refreshes what is shown, so visibility follows the position of that same frame.
 * Scrolling is measured from topY, which Start takes from the object's place.
 */
#include "game/ui/scrolling/TableController.h"

#include "engine/draw/Camera.h"
#include "engine/input/BoxCollider.h"
#include "engine/input/Touches.h"
#include "engine/motion/Ease.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

constexpr std::uint32_t ROW_LAYERS = 1 << 11;
constexpr float TAP_REACH = 1000;

}  // namespace

void TableTitleRow::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TableTitleRow::sectionTitle>();
}

void TableTitleRow::SetTitle(const std::string& text) {
  if (sectionTitle) sectionTitle->text = text;
}

void TableController::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = TableController;
  table.Fields<&This::rowTemplate, &This::titleRowTemplate, &This::tableRowHeight, &This::viewHeight,
               &This::visibleRows, &This::dragThreshold>();
}

void TableController::Start() {
  Component::Start();
  topY = Object()->LocalPosition().y;
}

// The list is emptied before the objects are destroyed, so `items` holds none of them while that
// goes on.
void TableController::EmptyTable() {
  for (const Item& item : std::exchange(items, {})) Destroy(item.object);
}

void TableController::UpdateTable() {
  EmptyTable();
  for (int section = 0; tableDelegate && section < tableDelegate->GetSectionCount(); ++section) {
    if (titleRowTemplate && tableDelegate->HasTitleForSection(section)) {
      const Ref<TableTitleRow> title = Copy(titleRowTemplate, {.parent = Object()});
      Append({title->Object(), section});
      title->SetTitle(tableDelegate->GetSectionTitle(section));
    }
    for (int row = 0; rowTemplate && row < tableDelegate->GetRowCountForSection(section); ++row) {
      const Ref<TableRow> made = Copy(rowTemplate, {.parent = Object()});
      // Append leaves the row inactive, so the delegate fills it in before ShowItemsInView can
      // switch it on and call EnabledRow.
      Append({made->Object(), section, row});
      tableDelegate->SetRowInfo(section, row, made);
    }
  }
  ShowItemsInView();
}

void TableController::Append(Item item) {
  items.push_back(item);
  // The count already includes this item, so with a height of 100 the first stands at -100 and the
  // second at -200.
  item.object->SetLocalPosition({0, -tableRowHeight * float(items.size())});
  item.object->SetActive(false);
}

void TableController::Update() {
  if (!tableDelegate || !tableDelegate->IsTableActive()) return;
  const float step = World::Get().clock.realStep;
  FollowFinger(step);
  if (frictionTime <= 1) {
    // The blend starts from the velocity already slowed, so the braking compounds. At frictionTime
    // 0 nothing is taken off, and past 1 the coasting ends.
    currentVelocity = Lerp(currentVelocity, 0, SmoothStep(frictionTime));
    MoveBy(currentVelocity * step);
    frictionTime += step;
  }
  ShowItemsInView();
}

void TableController::FollowFinger(float step) {
  const Touches::Pointer& pointer = The<Touches>().Primary();
  if (pointer.wentDown) {
    touchY = pointer.position.y;
    isDragging = false;
    fling.Begin();
  } else if (pointer.wentUp) {
    if (!std::exchange(isDragging, false)) return TapAt(pointer.position);
    currentVelocity = fling.Get().y;
    frictionTime = 0;
  } else if (pointer.isDown && (isDragging || std::abs(pointer.position.y - touchY) > dragThreshold)) {
    isDragging = true;
    // Until the threshold is passed touchY stays where the finger went down, so the first step
    // covers the whole way: down at 100, now at 112, moves 12.
    const float distance = pointer.position.y - std::exchange(touchY, pointer.position.y);
    fling.Add({0, distance}, step);
    MoveBy(distance);
  }
}

void TableController::MoveBy(float distance) {
  const float y = Object()->LocalPosition().y + distance;
  // Scrolling down the list raises the object. Ten items of height 100 in a view of 400 give a
  // range of 1100 - 400 = 700 above topY.
  if (distance < 0 ? y >= topY : y <= topY + TotalHeight() - viewHeight) Object()->SetLocalY(y);
}

void TableController::ShowItemsInView() {
  const float scrolled = std::abs(Object()->LocalPosition().y - topY);
  for (const Item& item : items) {
    if (!item.object) continue;
    const float depth = -item.object->LocalPosition().y;
    const bool isInView = depth >= scrolled && depth <= scrolled + tableRowHeight * visibleRows;
    // Going on when nothing changes means rows are told of a change of visibility, not of every
    // frame.
    if (isInView == item.object->IsActive()) continue;
    item.object->SetActive(isInView);
    if (const Ref<TableRow> row = item.object->Get<TableRow>())
      isInView ? row->EnabledRow() : row->DisabledRow();
  }
}

void TableController::TapAt(Vector2 point) {
  const Ref<Camera> camera = tableDelegate->GetActiveCamera();
  const std::optional<RayHit> hit =
      camera ? CastRay(camera->ScreenRay(point), TAP_REACH, ROW_LAYERS) : std::nullopt;
  const Ref<TableRow> row = hit ? hit->collider->Object()->Above<TableRow>() : nullptr;
  if (!row) return;
  // A row that is not among this table's items is ignored, and so is an item without a row number.
  const auto item = std::ranges::find(items, row->Object(), &Item::object);
  if (item != items.end() && item->row) tableDelegate->HandleTap(item->section, *item->row);
}

}  // namespace Velmora
