/*
 * Fills one room's page: it loads the set, builds a slider for it and swaps it in under the
 * matching tab. coInitialize shows the loading alert, fetches the cards and the slider template,
 * and passes both to coSelectCollection, which takes the alert down once the slider is built. If
 * either is missing, the page shows its failure text instead. The help button closes the
 * collection and arranges for it to open again afterwards.
 */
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

constexpr Color BUTTON_TEXT_SELECTED = Color::Hex(0x65004a), BUTTON_TEXT_UNSELECTED = Color::Hex(0xd19742);

/// The help takes the collection's place for a while. It and the collection after it show the table's room;
/// away from a table, where the current game may have no cards, the room that was looked at.
void ShowHelp(Ref<CollectionDialog> dialog, std::string gameName, std::string roomName) {
  // Settled now and copied into the callbacks, which run later, when another view may be on top.
  const bool isAtATable = ViewManager::GetInstance()->GetTopViewName() ==
                          BlackjackGameManager::GetInstance()->GetLocationForAnalytics();
  PlayMainSound(SoundList::SFX_message_click_vanish_generic);
  // Set before DismissAllDialogs, whose dismissal sets off the chain. The lambdas copy the names,
  // because the page that holds them goes away with its dialog.
  dialog->dismissedCallback = [=] {
    DialogManager::GetInstance()->ShowDialogInAssetBundle<CollectibleHelpDialog>(
        std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), CollectibleHelpDialog::TEMPLATE,
        [=](Ref<CollectibleHelpDialog> help) {
          if (isAtATable) {
            help->dismissedCallback = [] { CollectionDialog::CreateWithCurrentRoom(); };
            return;
          }
          help->ShowWithoutATable(gameName, roomName);
          help->dismissedCallback = [=] {
            CollectionDialog::CreateWithCollectionContent(gameName, roomName);
          };
        });
  };
  DialogManager::GetInstance()->DismissAllDialogs();
}

}  // namespace

FrameTask CollectionContent::coInitialize(Ref<CollectionDialog> owner, std::string game, std::string room) {
  dialog = owner;
  gameName = std::move(game);
  roomName = std::move(room);
  const Ref<BaseButton> help = Object()->Find<BaseButton>("Content/HelpButton");
  help->Object()->SetActive(
      !EqualIgnoringCase(ViewManager::GetInstance()->GetTopViewName(), BlackJackConfig::VIEW_HOME));
  help->ButtonPressedEvent.Subscribe(*this, [this] { ShowHelp(dialog, gameName, roomName); });
  Object()->Find<RichText>("Content/RoomName")->text = ToUpper(roomName);

  const Ref<SceneObject> tab = Object()->Find("Content/CollectiblesTab");
  // The tab starts unselected and lights up in coSelectCollection, so after a failure it stays
  // dark.
  ActivateTab(tab, false);

  co_await dialog->coShowLoadingAlert();
  const auto items = co_await coGetRoomCollectibles(gameName, roomName);
  const Ref<SceneObject> source = co_await coGetCollectionTemplate("CollectibleSlider");
  if (!items || !source) {
    // The alert has to go here, as coSelectCollection, which otherwise hides it, isn't reached.
    co_await dialog->coHideLoadingAlert();
    co_return Object()->Find("Content/Failed")->SetActive(true);
  }
  // Held even if the answers came at once, and in real seconds; the loading alert is still up
  // meanwhile.
  co_await RealSeconds(CommonConfig::DIALOG_SCALE_INTERVAL);
  co_await coSelectCollection(CollectionType::Collectibles, source, tab, *items);
}

FrameTask CollectionContent::coSelectCollection(CollectionType collection, Ref<SceneObject> sliderTemplate,
                                                Ref<SceneObject> tab, std::vector<CollectionItem> models) {
  // The new kind is recorded before the first wait, so a second call for it returns at once, even
  // while the change is under way.
  if (std::exchange(activeCollection, collection) == collection) co_return;
  // On the first call there is no old tab, and ActivateTab passes over null. The old one goes dark
  // before the new one lights up, so the order also holds if both are the same.
  ActivateTab(std::exchange(activeTab, tab), false);
  ActivateTab(tab, true);
  // The old slider has to finish flying out before it is destroyed.
  co_await coTransitionOut();
  if (slider) Destroy(slider->Object());
  slider = Copy(sliderTemplate, {.parent = Object()->Find("Window")})->Get<CollectionSlider>();
  // Must precede coBuild, since the slider reads the names while it fills itself. Other kinds of
  // slider need no group here.
  if (const auto collectibles = slider.As<CollectibleSlider>()) collectibles->SetGroup(gameName, roomName);
  co_await slider->coBuild(std::move(models));
  co_await dialog->coHideLoadingAlert();
  co_await slider->coTransitionIn();
}

void CollectionContent::ActivateTab(Ref<SceneObject> tab, bool activate) {
  if (!tab) return;
  tab->Find<RichText>("Text")->color = activate ? BUTTON_TEXT_SELECTED : BUTTON_TEXT_UNSELECTED;
  tab->Find("Background/Active")->SetActive(activate);
  tab->Find("Background/Inactive")->SetActive(!activate);
}

FrameTask CollectionContent::coTransitionOut() {
  if (slider) co_await slider->coTransitionOut();
}

}  // namespace Velmora
