/*
 * Switches a text off and on by a timer, and on its end leaves both the text and its object
 * switched on.
 */
#include "game/ui/text/BlinkText.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"

namespace Velmora {

void BlinkText::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BlinkText::text, &BlinkText::Frequency>();
}

void BlinkText::Awake() {
  Component::Awake();
  if (!text) text = Object()->Get<RichText>();
}

void BlinkText::Update() {
  timer += Object()->StepSeconds();
  // Two switches make one blink, so at Frequency 1 the text changes about every half second.
  if (!text || timer * 2 * Frequency < 0.999f) return;
  timer = 0;
  // Switching its own object off would end the blinking.
  if (text->Object() == Object()) return text->SetEnabled(!text->IsEnabled());
  text->Object()->SetActive(!text->Object()->IsActive());
}

void BlinkText::OnDestroy() {
  Component::OnDestroy();
  if (!text) return;
  text->SetEnabled(true);
  text->Object()->SetActive(true);
}

}  // namespace Velmora
