// A won card leaves the table for a stage of the interface, so that no marker or banner lies over it.

#include "engine/draw/Renderer.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/BlackjackPlayingCard.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr float LYING_SCALE = 1.3f, ACTIVE_SCALE = 4.2f;
constexpr float HEADING_Y = 500, NAME_Y = -470;
/// The texts come from so far beyond the edge of the screen.
constexpr float TEXT_MARGIN = 100;
/// It draws back before it spins off; without a meter it leaves the screen.
constexpr Vector3 RUN_UP{-200, 0, 0}, RUN_UP_TURN{0, 0, 15}, SPIN{0, 0, -1800}, NO_METER{1600, 0, 0};

// The set fans out behind the card, on a circle around a point far below it.
constexpr int HALF_A_SET = 5, FAN_ORDER = 220;
constexpr float FAN_RADIUS = 1750, FAN_STEP_DEGREES = 40 / 9.f, FAN_BOUNCE_DEGREES = 3, SET_SECONDS = 3.5f;
constexpr float FAN_SCALE = 1.47f;

// Gives the offset from the top of the circle: 0 degrees is (0, 0), and positive angles lie to the
// left and lower. 20 degrees gives about (-599, -106).
Vector3 OnFan(float degrees) {
  const float radians = degrees * RADIANS;
  return Vector3(-std::sin(radians), std::cos(radians) - 1) * FAN_RADIUS;
}

void DimCollectible(Ref<SceneObject> card, float light) {
  for (const Ref<Renderer>& part : card->AllBelow<Renderer>()) part->color = Color(light, light, light);
}

// Whole multiples of the set count as complete: with a total of 10, counts of 10 and 20 do and 11
// doesn't. A total of 0 is handled apart because the remainder would divide by zero. Without
// statistics for the room the answer is false.
bool IsSetComplete() {
  const Ref<BlackjackGameManager> here = BlackjackGameManager::GetInstance();
  const auto room = CollectibleManager::GetInstance()->GetRoomStats(here->gameID, here->roomName);
  return room && (room->total == 0 ? room->count == 0 : room->count % room->total == 0);
}

}  // namespace

FrameTask BJCollectibleController::coWinCollectible(bool fromBonus) {
  // Held until the task ends, on early returns too, so that `ClearCollectible` doesn't send the
  // card to the discard pile meanwhile.
  const CountedLock inProgress(winning);
  // The bonus game tells the analysts itself.
  co_await coAcknowledgeCollectible(lastCollectibleID, !fromBonus);
  if (!collectibleCard) co_return KQLog::LogError("Cant play win animation, collectible card is null");
  isReserved = false;
  // Taking the card empties the member, so from here on this task has to destroy it, with or
  // without a stage.
  const Ref<SceneObject> card = std::exchange(collectibleCard, nullptr)->Object();
  const float seconds = table->COLLECTIBLE_WIN_ANIMATE_INTERVAL();

  const Ref<SceneObject> stage =
      Copy(co_await coLoadTableTemplate("Prefabs/Collectibles/CollectibleStage"), {.parent = Object()});
  // Without a stage just the effect on the meter is left. The game hasn't been paused yet, so
  // there is nothing to resume.
  if (!stage) {
    Destroy(card);
    co_await table->uiController->coPlayCollectibleHitEffect();
    co_return;
  }
  table->PauseGame();
  LiftOnto(stage, card, seconds);
  const Ref<Renderer> shade = stage->Find<Renderer>("Shade");
  FadeTo(shade, 1, 2 * seconds);
  // For a screen 1920 wide this is 1060: the heading starts at x = -1060 and the name at 1060,
  // both out of sight. At the end each moves on by 2120 in its own direction and leaves on the far
  // side.
  const float beside = ScreenUtils::WorldWidth() / 2 + TEXT_MARGIN;
  const Ref<SceneObject> heading = co_await coSlideTextIn(
      "CollectiblePresentationText", Localized("COLLECTIBLE_WON"), {-beside, HEADING_Y, 0}, stage);
  const Ref<SceneObject> name = co_await coSlideTextIn(
      "CollectibleNameText", collectionItemModel->display.title, {beside, NAME_Y, 0}, stage);
  co_await GameSeconds(2 * seconds);

  co_await coShine(stage);
  TurnBy(card, RUN_UP_TURN, seconds);
  co_await MoveBy(card, RUN_UP, seconds);

  // Shade, texts, scale and spin run alongside the card's flight, which is the one that is waited
  // for.
  FadeTo(shade, 0, 2 * seconds).Then([shade] { Destroy(shade->Object()); });
  MoveBy(heading, {2 * beside, 0, 0}, 2 * seconds);
  MoveBy(name, {-2 * beside, 0, 0}, 2 * seconds);
  ScaleTo(card, LYING_SCALE, seconds);
  TurnBy(card, SPIN, seconds);
  const Ref<SceneObject> meter = table->uiController->collectibleButton;
  // The meter's place is converted to the stage's coordinates, since the card is a child of the
  // stage; z is dropped so that it stays in the stage's plane.
  co_await MoveTo(card, meter ? Vector3(stage->ToLocal(meter->WorldPosition()).XY()) : NO_METER, seconds);
  Destroy(card);
  table->UnpauseGame();
  co_await table->uiController->coPlayCollectibleHitEffect();
  co_await GameSeconds(2 * seconds);
  // The stage goes last because the texts hang on it and need twice `seconds` to leave the screen.
  Destroy(stage);
}

void BJCollectibleController::LiftOnto(Ref<SceneObject> stage, Ref<SceneObject> card, float seconds) const {
  // The place is converted while the card still lies on the table, so that it seems to stay where
  // it was when it changes its parent.
  const Vector3 seen = table->cameraController->GetUIPosFromWorldPos(card->WorldPosition(), 0);
  card->SetParent(stage);
  card->SetWorldPosition({seen.x, seen.y, stage->WorldPosition().z});
  card->SetLocalScale(LYING_SCALE);
  // At 440 it lies over the fan, whose highest order is 220.
  card->Get<SortingGroup>()->sortingOrder = 2 * FAN_ORDER;
  // Has to follow the change of parent, or the card would keep the table's layer.
  stage->SetLayerBelow(stage->layer);
  card->Get<BlackjackPlayingCard>()->Glide(
      {.position = stage->WorldPosition(), .scale = {ACTIVE_SCALE, ACTIVE_SCALE, 1}, .lifted = true},
      seconds);
}

FrameTask BJCollectibleController::coShine(Ref<SceneObject> stage) {
  stage->Find("Ray")->SetActive(true);
  SoundManager::GetInstance()->playSoundEffect(
      BlackJackConfig::GetBundleForRoom(BlackjackGameManager::GetInstance()->roomName), "Audio/Collectible",
      {.volume = 0.25f});
  table->PlayCollectibleSound();
  // A complete set replaces the usual pause with the fan, which brings its own waiting time.
  if (IsSetComplete()) {
    co_await coShowSet(stage);
  } else {
    co_await GameSeconds(table->COLLECTIBLE_WIN_PAUSE_INTERVAL());
  }
  Destroy(stage->Find("Ray"));
}

// Returns while the text is still sliding to the middle; height and depth stay as in `from`. The
// caller gets null when the template is missing.
Task<Ref<SceneObject>> BJCollectibleController::coSlideTextIn(std::string path, std::string text,
                                                              Vector3 from, Ref<SceneObject> stage) {
  const Ref<SceneObject> line = CopyOnto(co_await coGetCollectionTemplate(path), stage, from);
  if (!line) co_return nullptr;
  line->Get<RichText>()->text = text;
  MoveTo(line, {0, from.y, from.z}, table->COLLECTIBLE_WIN_ANIMATE_INTERVAL());
  co_return line;
}

FrameTask BJCollectibleController::coShowSet(Ref<SceneObject> stage) {
  const Ref<BlackjackGameManager> here = BlackjackGameManager::GetInstance();
  const auto items = co_await coGetRoomCollectibles(here->gameID, here->roomName);
  if (!items) co_return;
  for (int i = 0; i < std::ssize(*items); ++i) {
    // Cards get smaller, darker and lower in order towards the edges. Index 5 has scale 1.47,
    // order 220 and full light; index 2 is three steps away and has about 1.12, 190 and 0.58.
    const int fromMiddle = std::abs(i - HALF_A_SET);
    const Ref<SceneObject> card =
        co_await coPlaceCollectible((*items)[i], stage, {}, FAN_SCALE * (1 - 0.08f * fromMiddle));
    if (!card) continue;
    card->Add<SortingGroup>()->sortingOrder = FAN_ORDER - 10 * fromMiddle;
    DimCollectible(card, 1 - 0.14f * fromMiddle);
    StartTask(coFanOut(card, i));
  }
  // The cards fan out in tasks of their own. The slowest needs about 2.7 seconds, so all have
  // folded and gone before this ends.
  co_await GameSeconds(SET_SECONDS);
}

FrameTask BJCollectibleController::coFanOut(Ref<SceneObject> card, int index) {
  const bool isLeft = index < HALF_A_SET;
  const float angle = 20 - (index + (isLeft ? -0.5f : 0.5f)) * FAN_STEP_DEGREES;
  const float bounced = angle + (isLeft ? FAN_BOUNCE_DEGREES : -FAN_BOUNCE_DEGREES);
  const int delay = isLeft ? HALF_A_SET - 1 - index : index - HALF_A_SET;
  // Place and turn use the same angle, so the card stays upright on its radius throughout the
  // swing.
  const auto swingTo = [card](float degrees, float seconds) {
    return Together({MoveTo(card, OnFan(degrees), seconds), TurnTo(card, {0, 0, degrees}, seconds)});
  };
  co_await GameSeconds(0.05f * delay);
  PlayTableSound("card_shuffle", 0.2f);
  co_await swingTo(bounced, 0.3f);
  // Not waited for, since the pause after it is much longer.
  swingTo(angle, 0.1f);
  // Outer cards wait less, so the fan closes from the outside: index 0 starts back after 2.1
  // seconds in all, index 4 after 2.3.
  co_await GameSeconds(2 - 0.1f * delay);
  co_await swingTo(bounced, 0.1f);
  PlayTableSound("card_shuffle", 0.2f);
  co_await swingTo(0, 0.3f);
  Destroy(card);
}

}  // namespace Velmora
