/*
 * Dialogs that explain the game, and a fan of cards to illustrate them. The rules dialog leaves
 * the turning of pages to SliderDialog and logs a page view when it has opened and after each
 * press of an arrow. The help dialog closes itself and opens the rules. The fan is built once,
 * when its component starts.
 */
#include "game/table/dialogs/RulesDialogs.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/cards/BlackjackPlayingCard.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

void BlackjackRulesDialog::Describe(ClassTable& table) {
  SliderDialog::Describe(table);
  table.Operations<&BlackjackRulesDialog::CloseTarget>();
}

void BlackjackRulesDialog::OnAnimateInComplete() {
  LogPage();
  SliderDialog::OnAnimateInComplete();
}

void BlackjackRulesDialog::LeftButtonPressed() {
  // The base class goes first, so that LogPage reads cardIndex after the press has been handled.
  SliderDialog::LeftButtonPressed();
  LogPage();
}

void BlackjackRulesDialog::RightButtonPressed() {
  SliderDialog::RightButtonPressed();
  LogPage();
}

// Pages are logged from 1: a cardIndex of 0 is sent as "1".
void BlackjackRulesDialog::LogPage() const {
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::HelpDialogView,
      {{"st3", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()},
       {"v", std::to_string(cardIndex + 1)}});
}

// A forced close goes through even while input is disabled. The callback comes before the
// dismissal, and the dialog to return to is reactivated last.
void BlackjackRulesDialog::OnClose(bool force) {
  if (!force && !GuiWidgetManager::GetInstance()->IsInputEnabled()) return;
  PlayMainSound(SoundList::SFX_message_click_vanish_generic, 0.5f);
  cancelCallback(this);
  GetManager()->DismissDialog(this);
  GetManager()->ReActivateDialog(restartDialog);
}

void BlackjackHelpDialog::Awake() {
  Dialog::Awake();
  const Ref<ScalingButton> rulesButton = Object()->Find<ScalingButton>("Body/InnerContentArea/RulesButton");
  // The button is optional; without it the dialog works as plain help.
  if (!rulesButton) return;
  rulesButton->ButtonPressedEvent.Subscribe(*this, [this] {
    OnClose(false);
    DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/BlackjackRulesDialog");
  });
}

void SidebetRulesDialog::Initialize(std::shared_ptr<Texture> roomLogo) {
  const Ref<SceneObject> container = Object()->Find("Body/RoomLogoContainer");
  if (container) DynamicSpriteManager::CreateSpriteFromTexture(roomLogo, {"roomLogo", container, {0, 0, -3}});
  // Comes after the logo was added, so that the logo gets the dialog's layer too.
  Object()->SetLayerBelow(CommonConfig::LAYER_INDEX_DIALOG);
}

void ExampleCards::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ExampleCards::cards, &ExampleCards::spacing>();
}

void ExampleCards::Start() {
  Component::Start();
  constexpr float TURN_DEGREES = 5, SAG = 3;
  // The cards' own orders count only among them.
  Object()->GetOrAdd<SortingGroup>();
  for (int i = 0; i < std::ssize(cards); ++i) {
    const auto card = CardDeckManager::GetInstance()->GetCompletedCardInstance<BlackjackPlayingCard>();
    // When no card can be had, the fan ends with those already placed.
    if (!card) return;
    card->ApplyValue(cards[i]);
    card->SortSpriteLayers(i + 1);
    // Distance from the centre in cards: three cards give -1, 0 and 1, two give -0.5 and 0.5. With
    // three and a spacing of 36, the outer ones sit at x = -36 and 36, 3 lower than the middle
    // one, and are turned by 5 and -5 degrees.
    const float fromMiddle = i - (cards.size() - 1) / 2.0f;
    const Ref<SceneObject> object = card->Object();
    object->SetParent(Object(), Keep::Local);
    object->SetLayerBelow(Object()->layer);
    object->SetLocalPosition({fromMiddle * spacing, -SAG * fromMiddle * fromMiddle, 0});
    object->SetLocalAngles({0, cards[i] == FACE_DOWN ? 180.0f : 0, -fromMiddle * TURN_DEGREES});
  }
}

}  // namespace Velmora
