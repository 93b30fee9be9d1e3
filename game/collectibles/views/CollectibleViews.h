#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Collectibles.h"
#include "game/remoteconfig/MenuData.h"

// What all that show collectibles have in common.
namespace Velmora {

class MenuCard;
struct SetAwards;
enum class TrackingBlackjack : int;

/// One of "prefabs/Dialogs/Collections".
Task<Ref<SceneObject>> coGetCollectionTemplate(std::string name);

/// Its picture, on the parent's layer. None when its art can't be had, or the parent has gone meanwhile.
Task<Ref<SceneObject>> coPlaceCollectible(CollectionItem item, Ref<SceneObject> parent, Vector3 position,
                                          float scale = 1);
/// A room's card of the lobby, in the middle of the parent.
Task<Ref<MenuCard>> coPlaceRoomCard(MenuData::Card cardData, Ref<SceneObject> parent);

/// Those that the player has, by the server; none when it doesn't tell.
Task<std::optional<std::vector<CollectionItem>>> coGetRoomCollectibles(std::string gameName,
                                                                       std::string roomName);
/// Tells the server that the player has seen a won card. After a failure it is offered again at the next
/// table.
FrameTask coAcknowledgeCollectible(std::string id, bool logsWin = true);
void LogCollectible(TrackingBlackjack event, const std::string& id);

/// "7/10"; empty for a room that the server has not told of.
std::string SetProgressOf(const std::optional<CollectibleStatNode>& room);

/// Each that is above 0 flies from its place to its meter.
void FlyToMeters(const SetAwards& awards, Vector3 loyaltyFrom, Vector3 chipsFrom, Vector3 experienceFrom);

}  // namespace Velmora
