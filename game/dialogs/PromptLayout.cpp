/*
 * Fits a general dialog to its texts. Awake gathers the parts and the texts' original sizes, which
 * Arrange needs, so it has to come first. OnEnable and LateUpdate then call Arrange, which does
 * nothing until a text or the set of visible buttons has changed. It shrinks the texts, derives
 * the panel's height from the message, places the parts around the panel's middle and leaves the
 * row of buttons to ArrangeButtons.
 */
#include "game/dialogs/PromptLayout.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr float LEAST_HEIGHT = 640;
/// From the panel's upper edge down to the message, and from there to its lower edge.
constexpr float ABOVE_MESSAGE = 190, BELOW_MESSAGE = 330, BELOW_LONE_MESSAGE = 150;
/// From the message to the edge of its inset.
constexpr float INSET_MARGIN = 60;
constexpr float MOST_MESSAGE = 600;
constexpr float BUTTON_ABOVE_EDGE = 155;

constexpr float WIDEST_TITLE = 720, LEAST_RIBBON = 620, CAPITAL_TITLE_SIZE = 78;
/// The ribbon's ends, and the gaps between them and the title.
constexpr float BESIDE_TITLE = 300;

constexpr float ALL_BUTTONS = 1070, LABEL_SIZE = 72;
constexpr float LEAST_BUTTON = 360, BESIDE_LABEL = 150, BETWEEN_BUTTONS = 40;

/// Smaller, until it has room; no text becomes smaller than can be read.
void Shrink(Ref<RichText> text, float size, float width, float height) {
  constexpr float SMALLEST = 32, STEP = 4;
  // Starts from the full size each time, so a text that has become shorter grows again. From 78
  // the steps can go down to 34, as the next would be below 32.
  text->size = size;
  while (text->size - STEP >= SMALLEST && (text->Size().x > width || text->Size().y > height))
    text->size -= STEP;
}

}  // namespace

void PromptLayout::Describe(ClassTable& table) { Component::Describe(table); }

void PromptLayout::Awake() {
  Component::Awake();
  const Ref<SceneObject> body = Object()->Find("Body");
  panel = body->Find<Sprite>("Panel");
  inset = body->Find<Sprite>("Inset");
  ribbon = body->Find<Sprite>("Ribbon");
  title = body->Find<RichText>("Title");
  message = body->Find<RichText>("Message");
  closeButton = body->Find("CloseButton");
  // The order here is the order on the screen; a button that the body lacks is left out.
  for (const std::string_view name : {"CancelButton", "OKButton"}) {
    if (const Ref<ScalingButton> button = body->Find<ScalingButton>(name)) buttons.push_back(button);
  }
  // Kept because Shrink overwrites the sizes of the texts themselves.
  titleSize = title->size;
  messageSize = message->size;
}

void PromptLayout::OnEnable() {
  Component::OnEnable();
  Arrange();
}

void PromptLayout::LateUpdate() { Arrange(); }

void PromptLayout::Arrange() {
  std::string shown = title->text + '\n' + message->text;
  for (const Ref<ScalingButton>& button : buttons) {
    // An active button adds at least the line break, so showing or hiding one counts as a change
    // even when its label is empty.
    shown += button->Object()->IsActive() ? '\n' + button->Object()->Find<RichText>("Text")->text : "";
  }
  // Stores the new state and compares the old. The first call gets through, since `shown` holds at
  // least one line break and `arranged` is still empty.
  if (std::exchange(arranged, shown) == shown) return;

  // The titles' script is not made for capitals only.
  const bool isInCapitals = title->text == ToUpper(title->text);
  title->look = isInCapitals ? Look::Label : Look::Title;
  Shrink(title, isInCapitals ? CAPITAL_TITLE_SIZE : titleSize, WIDEST_TITLE, titleSize * 2);
  Shrink(message, messageSize, message->width, MOST_MESSAGE);
  const bool hasButton =
      std::ranges::any_of(buttons, [](Ref<ScalingButton> button) { return button->Object()->IsActive(); });
  const float below = hasButton ? BELOW_MESSAGE : BELOW_LONE_MESSAGE;
  // A message 200 high gives 190 + 200 + 330 = 720 with buttons and 190 + 200 + 150 = 540 without.
  // The least height falls along with the space below, from 640 to 460.
  const float height =
      std::max(LEAST_HEIGHT - (BELOW_MESSAGE - below), ABOVE_MESSAGE + message->Size().y + below);
  const float top = height / 2;
  panel->size.y = height;
  ribbon->size.x = std::max(LEAST_RIBBON, title->Size().x + BESIDE_TITLE);
  ribbon->Object()->SetActive(!title->text.empty());
  ribbon->Object()->SetLocalY(top - 15);
  title->Object()->SetLocalY(top + 2);
  closeButton->SetLocalY(top - 30);
  // The middle of the space left for the message, measured from the panel's middle: 70 with
  // buttons, -20 without.
  message->Object()->SetLocalY((below - ABOVE_MESSAGE) / 2);
  inset->Object()->SetLocalY((below - ABOVE_MESSAGE) / 2);
  inset->size.y = height - ABOVE_MESSAGE - below + 2 * INSET_MARGIN;
  ArrangeButtons(BUTTON_ABOVE_EDGE - top);
}

/// Side by side, all as wide as the longest label needs, and with letters of its size.
void PromptLayout::ArrangeButtons(float y) {
  std::vector<Ref<ScalingButton>> shown = buttons;
  std::erase_if(shown, [](const auto& button) { return !button->Object()->IsActive(); });
  // Solved from the whole row, gaps included: two buttons may be (1070 + 40) / 2 - 40 = 515 wide
  // each, a single one 1070.
  const float widest = (ALL_BUTTONS + BETWEEN_BUTTONS) / float(shown.size()) - BETWEEN_BUTTONS;
  float width = LEAST_BUTTON, size = LABEL_SIZE;
  for (const auto& button : shown) {
    const Ref<RichText> label = button->Object()->Find<RichText>("Text");
    Shrink(label, LABEL_SIZE, widest - BESIDE_LABEL, LABEL_SIZE);
    // The first pass only finds the common width and letter size; they are applied in the second,
    // when all labels have been measured.
    width = std::max(width, label->Size().x + BESIDE_LABEL);
    size = std::min(size, label->size);
  }
  const float step = width + BETWEEN_BUTTONS;
  // Centres the row: two buttons 450 wide are 490 apart and stand at -245 and 245.
  float x = -step * float(shown.size() - 1) / 2;
  for (const auto& button : shown) {
    const Ref<SceneObject> object = button->Object();
    object->Find<Sprite>("Base")->size.x = width;
    object->Find<RichText>("Text")->size = size;
    object->SetLocalPosition({x, y, object->LocalPosition().z});
    // Has to follow the new width of the base, so that the bounds fit what is shown.
    button->UpdateColliderBounds();
    x += step;
  }
}

}  // namespace Velmora
