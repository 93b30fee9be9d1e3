/*
 * Stores whether something is on and passes the matching colors and text to whichever of its two
 * targets is set. Toggling takes the same path.
 */
#include "game/ui/buttons/OnOffButton.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"

namespace Velmora {

void OnOffButton::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&OnOffButton::state, &OnOffButton::gradient, &OnOffButton::stateText, &OnOffButton::onString,
               &OnOffButton::offString, &OnOffButton::onColor, &OnOffButton::offColor>();
  table.Operations<&OnOffButton::SetOnOffState, &OnOffButton::ToggleOnOffState>();
}

// Setting the state it already has applies colors and text again.
void OnOffButton::SetOnOffState(bool on) {
  state = on;
  if (gradient) gradient->gradient = on ? onColor : offColor;
  if (stateText) stateText->text = on ? onString : offString;
}

}  // namespace Velmora
