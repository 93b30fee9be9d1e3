#include "game/collectibles/views/book/CollectionContent.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/CollectibleHelpDialog.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/collectibles/views/book/CollectibleSlider.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// The help shows that table's cards.
bool IsAtATable() {
  return ViewManager::GetInstance()->GetTopViewName() ==
         BlackjackGameManager::GetInstance()->GetLocationForAnalytics();
}

/// The help takes the collection's place for a while.
void ShowHelp(Ref<CollectionDialog> dialog, std::string gameName, std::string roomName) {
  // Another game may have been asked for since the collection opened.
  if (!IsAtATable()) return;
  PlayMainSound(SoundList::SFX_message_click_vanish_generic);
  dialog->dismissedCallback = [=] {
    DialogManager::GetInstance()->ShowDialogInAssetBundle(
        std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), CollectibleHelpDialog::TEMPLATE,
        [=](Ref<Dialog> help) {
          help->dismissedCallback = [=] {
            CollectionDialog::CreateWithCollectionContent(gameName, roomName);
          };
        });
  };
  DialogManager::GetInstance()->DismissAllDialogs();
}

}  // namespace

FrameTask CollectionContent::coInitialize(Ref<CollectionDialog> dialog, std::string gameName,
                                          std::string roomName) {
  const Ref<BaseButton> help = Object()->Find<BaseButton>("Content/HelpButton");
  help->Object()->SetActive(IsAtATable());
  help->ButtonPressedEvent.Subscribe(*this, [=] { ShowHelp(dialog, gameName, roomName); });
  Object()->Find<RichText>("Content/RoomName")->text = ToUpper(roomName);

  co_await dialog->coShowLoadingAlert();
  if (const auto items = co_await coGetRoomCollectibles(gameName, roomName)) {
    const Ref<SceneObject> source = co_await coGetCollectionTemplate("CollectibleSlider");
    if (source) slider = Copy(source, {.parent = Object()->Find("Window")})->Get<CollectibleSlider>();
    if (slider) {
      slider->SetGroup(gameName, roomName);
      co_await slider->coBuild(*items);
    }
  }
  co_await dialog->coHideLoadingAlert();
  Object()->Find("Content/Failed")->SetActive(!slider);
  if (slider) co_await slider->coTransitionIn();
}

FrameTask CollectionContent::coTransitionOut() {
  if (slider) co_await slider->coTransitionOut();
}

}  // namespace Velmora
