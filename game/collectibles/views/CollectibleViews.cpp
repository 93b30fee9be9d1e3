/*
 * Helpers shared by the dialogs, cards and meters that show collectibles: they load and place
 * pictures, ask the server, report wins and let awards fly. The placing functions await their
 * assets first and look at the parent only afterwards, since it may be gone by then. Acknowledging
 * a card passes the server's answer on to the EventManager, from where the statistics are updated.
 */
#include "game/collectibles/views/CollectibleViews.h"

#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/CollectibleCardUtil.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/CollectionDataController.h"
#include "game/events/EventManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/menus/MenuCard.h"
#include "game/menus/MenuCardFactory.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/RoomInformation.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

// Sent to the server as the room's number when RoomInformation has none.
constexpr int UNKNOWN_ROOM = -1;

}  // namespace

Task<Ref<SceneObject>> coGetCollectionTemplate(std::string name) {
  return AssetBundleManager::GetInstance()->GetTemplate("main", "prefabs/Dialogs/Collections/" + name);
}

Task<Ref<SceneObject>> coPlaceCollectible(CollectionItem item, Ref<SceneObject> parent, Vector3 position,
                                          float scale) {
  const Ref<SceneObject> picture = co_await CollectibleCardUtil::coGetCollectibleCard(item);
  if (!picture || !parent) {
    // The picture has no parent yet, so nothing else would clear it away.
    Destroy(picture);
    co_return nullptr;
  }
  // Parent first, because the position and scale below are local to it.
  picture->SetParent(parent, Keep::Local);
  picture->SetLocalPosition(position);
  picture->SetLocalScale(scale);
  picture->SetLayerBelow(parent->layer);
  co_return picture;
}

Task<Ref<MenuCard>> coPlaceRoomCard(MenuData::Card cardData, Ref<SceneObject> parent) {
  const Owned<MenuCardFactory> factory = MakeOwned<MenuCardFactory>();
  // Has to finish before BuildCard. The factory itself lives only as long as this call.
  co_await factory->coInitMenuCardFactory();
  if (!parent) co_return nullptr;
  const Ref<MenuCard> card = factory->BuildCard(cardData, parent->layer, parent);
  if (!card) co_return nullptr;
  card->Object()->SetLocalPosition({});
  card->EnableReflection(false);
  co_return card;
}

Task<std::optional<std::vector<CollectionItem>>> coGetRoomCollectibles(std::string gameName,
                                                                       std::string roomName) {
  const int room = The<RoomInformation>().GetRoomId(gameName, roomName).value_or(UNKNOWN_ROOM);
  const auto answer = co_await GameServer::GetInstance()->CollectiblesByRoom(gameName, std::to_string(room));
  // No answer is kept apart from an empty list, which means that the player has none of the cards
  // that the inventory knows.
  if (!answer) co_return std::nullopt;
  co_return CollectionDataUtil::GetCollectionItems(answer->items);
}

FrameTask coAcknowledgeCollectible(std::string id, bool logsWin) {
  const auto answer = co_await GameServer::GetInstance()->AcknowledgeCollectibleAward(id);
  // Without an answer neither the statistics nor the analytics hear of the card, so a win isn't
  // logged before the server has confirmed it.
  if (!answer) co_return;
  EventManager::OnCollectibleStatsUpdate(answer);
  if (logsWin) LogCollectible(TrackingBlackjack::CollectibleWon, id);
}

void LogCollectible(TrackingBlackjack event, const std::string& id) {
  UniversalAnalyticsManager::LogEvent(
      event, {{"st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()},
              {"v", AnalyticsConfig::GetCollectibleIDFromString(id)}});
}

std::string SetProgressOf(const std::optional<CollectibleStatNode>& room) {
  // A room that is known but has no next awards gives an empty text as well.
  if (!room || !room->nextAwards) return "";
  return std::to_string(room->nextAwards->nextSetProgress) + '/' +
         std::to_string(room->nextAwards->nextSetRequires);
}

void FlyToMeters(const SetAwards& awards, Vector3 loyaltyFrom, Vector3 chipsFrom, Vector3 experienceFrom) {
  const auto& [loyalty, chips, experience] = awards;
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const Ref<EffectsManager> effects = EffectsManager::GetInstance();
  // The amount is first entered as a claim with the main view, and the effect gets that claim to
  // carry. The chips and the experience below work the same way. An amount of 0 makes no claim,
  // and with three zeros neither the view nor the effects are touched.
  if (loyalty > 0) effects->CreateLoyaltyChipsWithClaim(loyaltyFrom, view->AddLoyaltyClaim(loyalty));
  if (chips > 0) effects->SpawnChipDoobersWithClaim(chipsFrom, view->AddChipClaim(chips));
  if (experience > 0) effects->CreateXpIcons(experienceFrom, view->AddXpClaim(experience));
}

}  // namespace Velmora
