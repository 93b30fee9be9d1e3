/*
 * Turns a press on a button of the bar into a sound, a moved mark and a `Pressed` event, which
 * carries the name of the button's object.
 */
#include "game/rewards/SortByPopsicle.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "game/audio/SoundManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

void SortByPopsicle::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SortByPopsicle::buttons>();
}

void SortByPopsicle::Awake() {
  Component::Awake();
  for (const Ref<BaseButton>& button : buttons) {
    button->ButtonPressedEvent.Subscribe(*this, [this, name = button->Object()->name] {
      PlayMainSound(SoundList::SFX_ui_clickthru_generic2, 0.5f);
      ButtonSelected(name);
      Pressed.Raise(name);
    });
  }
}

// Moves the mark without raising `Pressed`, so a caller can set it without causing a switch. An
// unknown name leaves no button marked.
void SortByPopsicle::ButtonSelected(std::string_view name) {
  for (const Ref<BaseButton>& button : buttons) {
    button->Object()->Find("Selected")->SetActive(button->Object()->name == name);
  }
}

void SortByPopsicle::Show(bool show) { Object()->Get<Animator>()->SetFlag("In", show); }

}  // namespace Velmora
