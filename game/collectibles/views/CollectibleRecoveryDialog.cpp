/*
 * Shows the first of the recovered cards, with a line that counts the others, and closes by itself
 * after a while. InitializeRecoveredCards keeps the list and starts coFill, which places the
 * picture and then waits. OnClose hands the whole list over for acknowledgement, while the timed
 * ForceClose goes around that.
 */
#include "game/collectibles/views/CollectibleRecoveryDialog.h"

#include "engine/text/RichText.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/CollectionDataController.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/dialogs/DialogManager.h"
#include "game/localization/Language.h"

namespace Velmora {
namespace {

constexpr Vector3 PICTURE_POSITION{0, -471, -1};
constexpr float PICTURE_SCALE = 1.3f;
/// Of play; they don't pass while the dialog pauses the game.
constexpr float FORCE_CLOSE_SECONDS = 2.5f;

FrameTask coAcknowledgeCollectibles(std::vector<PlayerCollectible> items) {
  // One after another: each request waits until the one before is done.
  for (const PlayerCollectible& item : items) co_await coAcknowledgeCollectible(item.id);
}

}  // namespace

void CollectibleRecoveryDialog::InitializeRecoveredCards(std::vector<PlayerCollectible> items) {
  recoveredItems = std::move(items);
  GetManager()->StartTask(coFill());
}

FrameTask CollectibleRecoveryDialog::coFill() {
  const Ref<SceneObject> area = Object()->Find("Body/InnerContentArea");
  const Ref<RichText> more = area->Find<RichText>("AdditionalWonText");
  // Three cards give "2 more"; for a single one the line is switched off below.
  more->text = Localized("COLLECTIBLE_RECOVERED_MORE", int(recoveredItems.size()) - 1);
  more->Object()->SetActive(recoveredItems.size() > 1);
  // A card that the inventory doesn't know leaves out only the picture; the timer runs all the
  // same.
  if (const auto first = CollectionDataUtil::GetCollectionItem(recoveredItems.front().id))
    co_await coPlaceCollectible(*first, area, PICTURE_POSITION, PICTURE_SCALE);
  co_await GameSeconds(FORCE_CLOSE_SECONDS);
  // The player may have closed the dialog during the wait.
  if (IsOpen()) ForceClose();
}

void CollectibleRecoveryDialog::OnClose(bool force) {
  Dialog::OnClose(force);
  // They take longer than the dialog does to close.
  CollectibleManager::GetInstance()->StartTask(coAcknowledgeCollectibles(std::exchange(recoveredItems, {})));
}

}  // namespace Velmora
