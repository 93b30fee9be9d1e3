/*
 * Fills the cards that show a room's collectibles, its next award and the tray that can be turned.
 * A collectible's card takes either the locked or the owned path, by the quantity the player has.
 * The award card reads the room's statistics, states how many cards are missing, and then shows
 * either the next room or the amounts to be paid. Templates and menus arrive through awaits, so
 * these cards fill up step by step.
 */
#include "game/collectibles/views/CollectibleCards.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/menus/MenuCard.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using enum CollectionAwardTypes;

constexpr float LOCKED_CARD_SCALE = 1.35f;
constexpr Vector3 ROOM_CARD_POSITION{310, 0, -3}, ROOM_CARD_ANGLES{0, 0, -10};
constexpr float ROOM_CARD_SCALE = 0.7f;

constexpr struct {
  CollectionAwardTypes type;
  const char* path;
  std::string_view format;
} AMOUNTS[] = {{RoomLoyaltyAward, "LP/Loyalty", CommonConfig::LOYALTY_FORMAT},
               {RoomChipAward, "ChipAndExp/Chip", CommonConfig::CHIP_FORMAT},
               {RoomXPAward, "ChipAndExp/Exp", CommonConfig::XP_FORMAT}};

// Pixels of drag for one degree of turn in each frame: held 150 pixels left of where it began, a
// drag turns the tray by half a degree a frame.
constexpr float TRAY_PIXELS_A_DEGREE = 300, TRAY_HIDDEN_FROM = 40, TRAY_HIDDEN_TO = 230;

/// Switches it on, and what it hangs from.
void ShowText(Ref<SceneObject> card, std::string_view path, std::string text) {
  const Ref<SceneObject> line = card->Find(path);
  line->Get<RichText>()->text = std::move(text);
  line->SetActive(true);
  line->Parent()->SetActive(true);
}

}  // namespace

FrameTask CollectibleCard::coInitialize(std::optional<CollectionItem> itemModel,
                                        std::optional<CollectibleStatNode> roomNode) {
  const Ref<SceneObject> top = Object()->Find("Top");
  // A quantity without a value compares as less than 1 and so gives a locked card too. Past this
  // block the quantity always has a value, which the count below relies on.
  if (!itemModel || itemModel->playerInfo.quantity < 1) {
    const Ref<SceneObject> locked = Copy(co_await coGetCollectionTemplate("LockedCard"), {.parent = top});
    if (locked) locked->SetLocalScale(LOCKED_CARD_SCALE);
    co_return Object()->SetLayerBelow(Object()->layer);
  }
  if (const auto picture = co_await coPlaceCollectible(*itemModel, top, {0, 0, -1}))
    item = picture->Find<Sprite>("Item");
  const PlayerCollectible& owned = itemModel->playerInfo;
  Object()->Find("Count/Lock")->SetActive(false);
  ShowText(Object(), "FlavorText", itemModel->display.title);
  ShowText(Object(), "UnlockedText",
           owned.dateAcquired ? Localized("COLLECTIBLE_UNLOCKED_ON", owned.dateAcquired->Text("M/d/yyyy"))
                              : Localized("COLLECTIBLE_UNLOCKED"));
  if (roomNode) {
    // Cards used up by completed sets don't count towards the current one. With 2 sets completed,
    // 3 cards of this kind per set and 7 owned, 7 - 2 * 3 = 1 is shown.
    const int inEarlierSets = roomNode->collectionsCount.value_or(0) * owned.countPerSet;
    ShowText(Object(), "Count/CountText", std::to_string(*owned.quantity - inEarlierSets));
  }
  // Comes last, so the card takes no tap before its picture and texts are in place.
  Object()->Add<BaseButton>();
}

void CollectibleAwardCard::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CollectibleAwardCard::roomCardContainer>();
}

FrameTask CollectibleAwardCard::Init(std::string gameName, std::string roomName) {
  const auto room = CollectibleManager::GetInstance()->GetRoomStats(gameName, roomName);
  if (!room || !room->nextAwards) co_return;
  const NextCollectionAwardState& next = *room->nextAwards;
  // With 10 required and 7 there, 3 are missing and the text is the one for "more"; with none
  // there yet, it is the plain goal with all 10.
  const int missing = next.nextSetRequires - next.nextSetProgress;
  // Only the first award decides this; a room unlock further down the list doesn't count.
  const bool opensRoom = !next.awards.empty() && next.awards.front().awardType == RoomUnlock;
  ShowText(Object(), opensRoom ? "TextAlt/PrizeGoal" : "Text/PrizeGoal",
           Localized(next.nextSetProgress > 0 ? "COLLECTION_GOAL_MORE" : "COLLECTION_GOAL", missing));
  if (opensRoom) {
    co_await coShowNextRoom(gameName, roomName);
  } else if (!next.awards.empty()) {
    ShowAmounts(next.awards);
  }
}

/// Chips and experience go together; otherwise only the first shows.
void CollectibleAwardCard::ShowAmounts(const std::vector<CollectionAwardState>& awards) {
  std::vector<CollectionAwardState> shown = awards;
  std::erase_if(shown, [](const CollectionAwardState& award) {
    return award.awardValue <= 0 || (award.awardType != RoomChipAward && award.awardType != RoomXPAward);
  });
  // Needs at least one award, which Init has checked. The fallback takes the first of the full
  // list, even one that was sorted out above: 100 loyalty before 5000 chips shows the loyalty
  // alone, while 5000 chips and 200 experience show together with the plus sign.
  if (shown.size() < 2) shown = {awards.front()};
  Object()->Find("ChipAndExp/PLUS")->SetActive(shown.size() > 1);
  for (const CollectionAwardState& award : shown) {
    for (const auto& [type, path, format] : AMOUNTS) {
      if (type != award.awardType || award.awardValue <= 0) continue;
      ShowText(Object(), path, Format(format, ExtensionUltilities::LetterShortened(award.awardValue)));
      // A single amount moves to the middle height; two keep the places that the template gives
      // them.
      if (shown.size() == 1) Object()->Find(path)->SetLocalY(0);
    }
  }
}

FrameTask CollectibleAwardCard::coShowNextRoom(std::string gameName, std::string roomName) {
  const auto menu = co_await LiteConfigDataController::Get()->GetMenuDataForMenu(gameName + "RoomMenu");
  if (!menu) co_return KQLog::LogError("Collectible Award Card trying to load menu failed!");
  const MenuData::Card next = menu->GetNextRoom(roomName);
  const std::string_view room = next ? next->data["RoomId"].Text() : "";
  // Without a next card the id is empty. Then, or when the room is already open, only the goal
  // text shows.
  if (room.empty() || CollectibleManager::GetInstance()->IsRoomUnlocked(gameName, room)) co_return;
  const Ref<MenuCard> card = co_await coPlaceRoomCard(next, roomCardContainer);
  if (!card) co_return;
  // Scale, position and angles have to follow coPlaceRoomCard, which itself puts the card in the
  // middle of its parent.
  roomCardContainer->SetLocalScale(ROOM_CARD_SCALE);
  card->Object()->SetLocalPosition(ROOM_CARD_POSITION);
  card->Object()->SetLocalAngles(ROOM_CARD_ANGLES);
  // The room card is a picture of the prize here and not a way into the room.
  if (card->associatedButton) card->associatedButton->SetAcceptingInput(false);
}

void CollectableTrayFunctionality::Update() {
  const Touches::Pointer& pointer = The<Touches>().Primary();
  if (pointer.wentDown && !firstClickPosition) firstClickPosition = pointer.position;
  // After the line above, so that a touch that begins and ends within one frame turns nothing.
  if (!pointer.isDown) firstClickPosition.reset();
  Vector3 angles = Object()->LocalAngles();
  if (firstClickPosition) angles.y += (firstClickPosition->x - pointer.position.x) / TRAY_PIXELS_A_DEGREE;
  // Brings the angle into 0 to 360, as the test below needs: -10 becomes 350, and 370 becomes 10.
  angles.y -= 360 * std::floor(angles.y / 360);
  Object()->SetLocalAngles(angles);
  // Both limits count as hidden: the child shows at 39 degrees, is off from 40 to 230, and shows
  // again at 231.
  if (Object()->ChildCount() > 0)
    Object()->Child(0)->SetActive(angles.y < TRAY_HIDDEN_FROM || angles.y > TRAY_HIDDEN_TO);
}

}  // namespace Velmora
