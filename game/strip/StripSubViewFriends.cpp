// The pins of the player's friends: on each dot one shows, and none where he stands himself.
#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/strip/FriendPinController.h"
#include "game/strip/StripSubView.h"

namespace Velmora {

// Fetches the friends, makes a hidden pin for each and sets them on their dots once the opening is
// over. Without an answer, friends or a usable template, `friendPins` stays empty, which lets
// LoginChanged try again.
FrameTask StripSubView::coShowFriends() {
  const auto friends = co_await GameServer::GetInstance()->GetStripFriends();
  if (!friends || friends->empty()) co_return;
  const Ref<SceneObject> pinTemplate = co_await GetStripTemplate("prefabs/sprites/friendPin");
  if (!pinTemplate || !pinTemplate->Get<FriendPinController>()) {
    co_return KQLog::LogError(
        "[StripSubView] - failed to find FriendPinController component on FriendPin Prefab, destroying "
        "object!");
  }

  std::vector<Ref<FriendPinController>> pins;
  for (const StripFriend& one : *friends) {
    const Ref<FriendPinController> pin = Copy(pinTemplate, {.parent = Object()})->Get<FriendPinController>();
    pin->Initialize(one, this);
    pin->Object()->SetActive(false);
    pins.push_back(pin);
  }
  // The names come separately, so a slow answer does not delay the pins.
  StartTask(coFetchFriendNames(pins));

  co_await Until([this] { return openingAnimationIsDone; });
  co_await GameSeconds(0.75f);
  // Set before placing, because PlaceFriendPins compares with it to keep friends off the player's
  // own dot, even if MovePins has not run yet.
  mePinChallengeNodeLocation = CurrentChallengeId();
  for (const Ref<FriendPinController>& pin : pins) friendPins.Add(pin->stripFriend.challengeId, pin);
  for (const int challengeId : friendPins.GetKeyList()) PlaceFriendPins(challengeId);
}

FrameTask StripSubView::coFetchFriendNames(std::vector<Ref<FriendPinController>> pins) {
  const auto idOf = [](Ref<FriendPinController> pin) { return std::to_string(pin->stripFriend.facebookId); };
  std::vector<std::string> ids;
  std::transform(pins.rbegin(), pins.rend(), std::back_inserter(ids), idOf);
  auto records = co_await FacebookManager::GetInstance()->GetFacebookFriends(ids, {"id", "name"});
  if (!records) co_return;
  for (FacebookManager::Fields& record : *records) {
    // Records are matched by id, not by position, as the answer need not hold everyone or keep the
    // order. A record without a pin is passed over.
    const auto pin = std::ranges::find(pins, record["id"], idOf);
    if (pin != pins.end()) (*pin)->stripFriend.friendName = record["name"];
  }
}

void StripSubView::PlaceFriendPins(int challengeId) {
  const Ref<SceneObject> dot = DotOf(challengeId);
  if (!dot) {
    KQLog::LogWithFilter(
        KQLog::LogFilter::PLAYER,
        "[AddFriendPins] - Null Challenge dot returned - node Id: " + std::to_string(challengeId) +
            " - deactivating FriendPins at this invalid node!!!");
    // With the key gone, PopUpBestFriend finds nobody there later; the pins themselves were made
    // inactive and stay so.
    friendPins.RemoveKey(challengeId);
    return;
  }
  for (const Ref<FriendPinController>& pin : friendPins.GetValueList(challengeId)) {
    // As siblings of the dot, the pins can take its local position. They all lie on the same spot,
    // so only one is popped up.
    pin->Object()->SetParent(dot->Parent(), Keep::Local);
    pin->Object()->SetLocalPosition({dot->LocalPosition().XY(), PIN_DEPTH});
  }
  if (challengeId != mePinChallengeNodeLocation) PopUpBestFriend(challengeId);
}

void StripSubView::PopUpBestFriend(int challengeId) const {
  const std::vector<Ref<FriendPinController>> pins = friendPins.GetValueList(challengeId);
  const auto stars = [](Ref<FriendPinController> pin) { return pin->stripFriend.starsCompleted; };
  // The check is needed because the largest of an empty range is undefined. On a tie the first
  // wins: with 3, 5 and 5 stars it is the second pin.
  if (!pins.empty()) std::ranges::max(pins, {}, stars)->PopupFriendPin();
}

}  // namespace Velmora
