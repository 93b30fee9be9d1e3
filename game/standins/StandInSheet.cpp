#include "game/standins/StandInSheet.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

/// Before the alerts, which begin at -100.
constexpr float FIRST_DEPTH = -250, DEPTH_STEP = -10;
constexpr int BUTTONS_IN_A_ROW = 3;
constexpr Vector2 BUTTON_STEP(470, 160);
/// Down to the inset, round the message in it, and round the rows of buttons.
constexpr float HEAD_HEIGHT = 240, ROUND_MESSAGE = 130, ROUND_BUTTONS = 100, LAST_ROW_ABOVE_EDGE = 145;
constexpr float HELD_SCALE = 0.94f;

float FreeDepth() {
  float depth = FIRST_DEPTH;
  for (const Ref<SceneObject>& root : The<Scene>().Roots()) {
    if (root->Get<StandInSheet>()) depth = std::min(depth, root->LocalPosition().z + DEPTH_STEP);
  }
  return depth;
}

}  // namespace

void StandInSheet::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&StandInSheet::paper, &StandInSheet::head, &StandInSheet::inset, &StandInSheet::title,
               &StandInSheet::message, &StandInSheet::buttonTemplate, &StandInSheet::buttonRows>();
}

Ref<StandInSheet> StandInSheet::Show(std::string_view service, std::string_view text,
                                     std::vector<Choice> choices) {
  const Ref<StandInSheet> sheet =
      Copy(The<TemplateLibrary>().Template("standins/StandInSheet"), {.position = Vector3(0, 0, FreeDepth())})
          ->Get<StandInSheet>();
  sheet->title->text = EscapeMarkup(service);
  sheet->choices = std::move(choices);
  sheet->SetText(text);
  sheet->AddButtons();
  return sheet;
}

void StandInSheet::SetText(std::string_view text) {
  message->text = EscapeMarkup(text);
  const float rows = std::ceil(float(choices.size()) / BUTTONS_IN_A_ROW);
  inset->size.y = message->Size().y + ROUND_MESSAGE;
  paper->size.y = HEAD_HEIGHT + inset->size.y + rows * BUTTON_STEP.y + ROUND_BUTTONS;
  head->SetLocalY(paper->size.y / 2);
  buttonRows->SetLocalY(LAST_ROW_ABOVE_EDGE - paper->size.y / 2);
}

/// The last row stands at the foot of the sheet, each row in its middle.
void StandInSheet::AddButtons() {
  const int count = int(choices.size()), lastRow = (count - 1) / BUTTONS_IN_A_ROW;
  for (int i = 0; i < count; ++i) {
    const int row = i / BUTTONS_IN_A_ROW;
    const int inRow = std::min(BUTTONS_IN_A_ROW, count - row * BUTTONS_IN_A_ROW);
    const Vector3 place((i % BUTTONS_IN_A_ROW - (inRow - 1) / 2.f) * BUTTON_STEP.x,
                        (lastRow - row) * BUTTON_STEP.y, 0);
    const Ref<SceneObject> button = Copy(buttonTemplate, {.parent = buttonRows, .position = place});
    button->name = choices[i].label;
    button->SetLayerBelow(Object()->layer);
    button->FirstBelow<RichText>()->text = EscapeMarkup(choices[i].label);
  }
}

Ref<SceneObject> StandInSheet::ButtonAt(Vector2 point) const {
  const std::optional<RayHit> hit = RaycastManager::GetInstance()->Raycast(point);
  return hit && hit->collider->Object()->Parent() == buttonRows ? hit->collider->Object() : nullptr;
}

void StandInSheet::Update() {
  The<Touches>().Take(Key::Back);
  const Touches::Pointer& finger = The<Touches>().Primary();
  if (finger.wentDown && GuiWidgetManager::GetInstance()->IsMeantFor(this, finger.position))
    held = ButtonAt(finger.position);
  if (!held) return;
  held->SetLocalScale(finger.isDown ? HELD_SCALE : 1);
  if (finger.isDown) return;
  const Ref<SceneObject> button = std::exchange(held, {});
  if (!finger.wentUp || button != ButtonAt(finger.position)) return;
  const Callback<> act = std::ranges::find(choices, button->name, &Choice::label)->act;
  GuiWidgetManager::GetInstance()->RememberPress({}, finger.position);
  Close();
  act();
}

}  // namespace Velmora
