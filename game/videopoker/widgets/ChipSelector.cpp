/*
 * Lays out one button for each chip amount on a plate that widens to fit, and raises the amount of
 * the button pressed. Initialize has to come first, as it supplies the button template and the
 * plate's original width.
 */
#include "game/videopoker/widgets/ChipSelector.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr float BUTTON_STEP = 203, FIRST_BUTTON_INSET = 122;

}  // namespace

void ChipSelector::Initialize(Ref<SceneObject> buttonTemplate) {
  chipAmountButtonTemplate = buttonTemplate;
  // Kept from the start, because SetChipRange overwrites the plate's size and would otherwise
  // widen it further each time.
  widthForOne = Object()->Get<Sprite>()->size.x;
}

void ChipSelector::SetChipRange(const std::vector<int>& chipRange) {
  // The list is emptied here, so that buttons.size() counts from 0 again when the new ones are
  // placed.
  for (const Ref<SceneObject>& button : std::exchange(buttons, {})) Destroy(button);
  // An empty range is as wide as one button. Three chips add 2 * 203 = 406.
  const float width = widthForOne + (std::max<float>(chipRange.size(), 1) - 1) * BUTTON_STEP;
  Object()->Get<Sprite>()->size.x = width;

  for (const int amount : chipRange) {
    // On a plate 244 wide for one, three chips make it 650, and the buttons stand at -203, 0 and
    // 203.
    const float x = -width / 2 + FIRST_BUTTON_INSET + buttons.size() * BUTTON_STEP;
    const Ref<SceneObject> button =
        Copy(chipAmountButtonTemplate, {.parent = Object(), .position = Vector3(x, 0, -5)});
    button->name = "Chip" + std::to_string(amount);
    button->Find<RichText>("ChipAmountText")->text = std::to_string(amount);
    button->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(
        *this, [this, amount] { ChipAmountSelected.Raise(amount); });
    buttons.push_back(button);
  }
}

}  // namespace Velmora
