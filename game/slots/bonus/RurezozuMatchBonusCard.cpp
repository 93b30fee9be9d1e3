/*
 * Shows one pick card as a pair of doors that swing by switching among five pictures, with a
 * bottle behind them. Once the server has named the bottle, showBottle makes it visible and
 * openDoors uncovers it; closeDoors undoes both. The doors are found in Initialize, which
 * therefore comes first.
 */
#include "game/slots/bonus/RurezozuMatchBonusCard.h"

#include "game/slots/bonus/RurezozuBonus.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

constexpr int CLOSED = 1, OPEN = 5, DUSTY = 4;
constexpr float FRAME_SECONDS = 0.02f;

}  // namespace

void RurezozuMatchBonusCard::Initialize(Callback<Ref<PickBonusCard>> onCardSelected, int index) {
  PickBonusCard::Initialize(std::move(onCardSelected), index);
  doors = Object()->Find("Doors");
  ShowDoors(CLOSED);
  Object()->Find("Bottles")->SetActive(true);
}

void RurezozuMatchBonusCard::SetInteractive(bool takesTaps) {
  PickBonusCard::SetInteractive(takesTaps);
  // A card that is open stays off even when the view enables them all.
  Object()->Get<BaseButton>()->SetButtonEnabled(takesTaps && !revealed);
}

void RurezozuMatchBonusCard::showBottle(std::string_view id) {
  revealed = true;
  SetInteractive(false);
  // The plain bottle is the choice unless a child bears the name asked for.
  bottle = Object()->Find("Bottles/Plain");
  for (const Ref<SceneObject>& known : Object()->Find("Bottles")->Children()) {
    if (known->name == id) bottle = known;
  }
  bottle->SetActive(true);
}

void RurezozuMatchBonusCard::ShowDoors(int frame) {
  doors->Find("Pick")->SetActive(frame == CLOSED);
  for (int each = CLOSED; each <= OPEN; ++each) {
    for (const char* side : {" Left", " Right"})
      doors->Find("Door " + std::to_string(each) + side)->SetActive(each == frame);
  }
}

FrameTask RurezozuMatchBonusCard::openDoors() {
  for (int frame = CLOSED + 1; frame <= OPEN; ++frame) {
    ShowDoors(frame);
    // The dust rises beside the animation, which would otherwise pause while the effect loads.
    if (frame == DUSTY) StartTask(coRaiseDust());
    co_await GameSeconds(FRAME_SECONDS);
  }
}

FrameTask RurezozuMatchBonusCard::coRaiseDust() {
  co_await RurezozuBonus::coAdd("Prefabs/PickBonus/DoorDustEffect", doors);
}

FrameTask RurezozuMatchBonusCard::closeDoors() {
  for (int frame = OPEN - 1; frame > CLOSED; --frame) {
    ShowDoors(frame);
    co_await GameSeconds(FRAME_SECONDS);
  }
  ShowDoors(CLOSED);
  // The bottle vanishes only behind closed doors. Clearing `revealed` doesn't switch the button
  // on; the view's next SetInteractive does.
  bottle->SetActive(false);
  revealed = false;
}

}  // namespace Velmora
