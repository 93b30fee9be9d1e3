/*
 * Puts the price of a bonus game on a plate that fits its digits, and asks the player whether he
 * wants to play. A dialog is filled by Init; its OK button then calls the virtual Launch, the
 * point where the two dialogs differ: the base starts the tents, the derived one the table's own
 * game. The collectible's picture is placed by a separate task.
 */
#include "game/table/bonus/BonusGameLaunchDialog.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/text/Util.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

/// What the plate is wider than its text, and how far from its left edge the chip stands.
constexpr float PLATE_MARGIN = 200, CHIP_INSET = 62;

}  // namespace

void BetAmountAutoSize::SetAmount(std::int64_t amount) {
  const Ref<SceneObject> counter = Object()->FindBelow("BetCounter");
  const Ref<RichText> text = counter->FirstBelow<RichText>(Inactive::Include);
  const Ref<Sprite> plate = counter->FirstBelow<Sprite>(Inactive::Include);
  // The text must be set before it is measured. A number 300 wide gives a plate of 500, and the
  // chip then stands at 62 - 250 = -188.
  text->text = Util::formatNumber(amount);
  plate->size.x = text->Size().x + PLATE_MARGIN;
  plate->Object()->Child(0)->SetLocalX(CHIP_INSET - plate->size.x / 2);
}

void BetAmountAutoSize::PopUp(std::int64_t amount, float scale, Ref<BlackjackSubView> table) {
  Object()->SetActive(true);
  SetAmount(amount);
  const Ref<ScalingButton> button = Object()->Get<ScalingButton>();
  button->targetObject = table->Object();
  button->SetDefaultScale(Vector3::One() * scale);
  // The object starts from 0 and grows to the same scale that the button has just been given as
  // its default.
  Object()->SetLocalScale(0);
  ScaleTo(Object(), scale, table->UI_ANIMATE_INTERVAL(), Ease::BackOut);
}

void BonusGameLaunchDialog::Init(Ref<BJBonusController> controller, std::int64_t betAmount,
                                 std::optional<CollectionItem> collectible) {
  // The controller is tested at the press, not here; if the reference is empty then, nothing is
  // launched.
  okCallback = {*this, [this, controller](Ref<Dialog>) {
                  if (controller) Launch(controller);
                }};
  Object()->GetOrAdd<BetAmountAutoSize>()->SetAmount(betAmount);
  if (collectible) DialogManager::GetInstance()->StartTask(coSetCollectible(*collectible));
}

FrameTask BonusGameLaunchDialog::coSetCollectible(CollectionItem collectible) {
  if (const Ref<SceneObject> place = Object()->Find("Body/collectible"))
    co_await coPlaceCollectible(collectible, place, {});
}

void BonusGameLaunchDialog::Launch(Ref<BJBonusController> controller) const {
  controller->LaunchCollectibleBonusGame();
}

void BJBonusGameLaunchDialog::Launch(Ref<BJBonusController> controller) const {
  controller->LaunchBJBonusGame();
}

}  // namespace Velmora
