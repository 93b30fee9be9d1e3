/*
 * Explains how collectibles are won, with sample cards of one room and an endless animation of a
 * card flying into a chest. Awake takes game and room from the table, ShowWithoutATable may
 * replace them, and Start uses them for the prize text and the samples. The pictures and the
 * animation run as two separate tasks of the dialog's manager.
 */
#include "game/collectibles/views/CollectibleHelpDialog.h"

#include "engine/motion/Tween.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/dialogs/DialogManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"

namespace Velmora {
namespace {

constexpr float REST_SECONDS = 1.5f, FLIGHT_SECONDS = 0.65f, FLIGHT_HEIGHT = 300;

}  // namespace

void CollectibleHelpDialog::Awake() {
  Dialog::Awake();
  gameName = BlackjackGameManager::GetInstance()->gameID;
  roomName = BlackjackGameManager::GetInstance()->roomName;
}

// Belongs between Awake, which would overwrite the names, and Start, which already uses them.
void CollectibleHelpDialog::ShowWithoutATable(std::string game, std::string room) {
  gameName = std::move(game);
  roomName = std::move(room);
  for (const char* card : {"Step2/Card0", "Step2/Card1"}) Part(card)->SetActive(false);
  Part("Step2/PlainHand")->SetActive(true);
}

void CollectibleHelpDialog::Start() {
  Dialog::Start();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::HelpDialogView, {{"st3", "Collectibles"}, {"v", "1"}});
  TellPrize();
  GetManager()->StartTask(coPlaceSamples());
  GetManager()->StartTask(AnimateCollect());
}

/// A set that opens no room pays chips.
void CollectibleHelpDialog::TellPrize() {
  const auto room = CollectibleManager::GetInstance()->GetRoomStats(gameName, roomName);
  if (!room || !room->nextAwards) return;
  for (const CollectionAwardState& award : room->nextAwards->awards) {
    // Without a chip award the message stays as it was.
    if (award.awardType == CollectionAwardTypes::RoomChipAward)
      SetMessage(false, Localized("COLLECTIBLE_HELP_CHIPS", award.awardValue));
  }
}

FrameTask CollectibleHelpDialog::coPlaceSamples() {
  // Put together here and not looked up, so the samples need neither the inventory nor a card that
  // the player owns.
  const CollectionItem sample({.bundleName = "card01", .gameName = gameName, .roomName = roomName},
                              std::string());
  for (const char* place : {"Step1/Collectible", "Step2/Collectible", "Step3/Collectible"})
    co_await coPlaceCollectible(sample, Part(place), {0, 0, -5});
}

FrameTask CollectibleHelpDialog::AnimateCollect() {
  const Ref<SceneObject> card = Part("Step3/Collectible");
  const Vector3 start = card->LocalPosition(), scale = card->LocalScale();
  // Card and chest both hang from Step3, so their local positions can be used together.
  const Vector3 chest = Part("Step3/CollectibleRoundel")->LocalPosition();
  while (true) {
    // The flight ends at the chest with scale 0, so each round first puts the card back.
    card->SetLocalPosition(start);
    card->SetLocalScale(scale);
    co_await RealSeconds(REST_SECONDS);
    // Half of the chest's x and 300 above it: a chest at (200, -100) gives (100, 200).
    const Vector3 over(chest.x / 2, chest.y + FLIGHT_HEIGHT, start.z);
    co_await Together({ScaleTo(card, 0, FLIGHT_SECONDS, Ease::Linear),
                       MoveAlong(card, {start, over, chest}, FLIGHT_SECONDS, Ease::Linear)})
        .OnRealTime();
  }
}

}  // namespace Velmora
