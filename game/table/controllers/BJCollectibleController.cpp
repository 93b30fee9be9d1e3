/*
 * Takes the swing's collectible card from the server's state through its presentation to its win
 * or loss. A draw finds the hand that holds one, loads the card, shows it large over the table and
 * lays it beside the seat. `seatWithCard` marks it as undecided until the seat's result sends it
 * to the win sequence or to the discard pile. `hasPresentedCollectible` stops a second
 * presentation and has to be cleared for the next swing. `isReserved` keeps a lost card on the
 * pile while a bonus game can still win it back.
 */
#include "game/table/controllers/BJCollectibleController.h"

#include "engine/draw/Renderer.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/TrackingIds.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/collectibles/CollectibleCardUtil.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/CollectionDataController.h"
#include "game/collectibles/views/CollectibleRecoveryDialog.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/hands/BJHandController.h"

namespace Velmora {
namespace {

constexpr Vector3 COLLECTIBLE_CARD_PRESENT_SCALE{2.8f, 3.36f, 1},
    COLLECTIBLE_CARD_INACTIVE_SCALE{1.3f, 1.3f, 1};
/// From the middle of the table, and from that of a seat's circle.
constexpr Vector3 COLLECTIBLE_CARD_ACTIVE_OFFSET{0, -60, -40}, COLLECTIBLE_CARD_INACTIVE_OFFSET{170, -65, -1};
constexpr float LYING_TURN = -60;
/// Under the chips while it lies, over all cards while it is shown.
constexpr int LYING_ORDER = -1, SHOWN_ORDER = 400;
/// As large as a playing card, and over its paper.
constexpr float PICTURE_SCALE = 0.35f;
constexpr int PICTURE_ORDER = 3;

// Works on a copy of the items, so dropping those that need no acknowledgement leaves the state as
// it is. Without a collectible event the list is empty.
std::vector<PlayerCollectible> ToAcknowledge(const GameState& state) {
  if (!state.commonBlock->collectibleEvent) return {};
  std::vector<PlayerCollectible> items = state.commonBlock->collectibleEvent->items;
  std::erase_if(items, [](const PlayerCollectible& item) { return !item.isAcknowledgeRequired; });
  return items;
}

}  // namespace

// The first match counts, in the order of seats and then of hands. `hand` points into the table's
// state, so callers read what they need from it before they wait for anything.
std::optional<BJCollectibleController::Holder> BJCollectibleController::FindHolder() const {
  if (!table->state) return std::nullopt;
  for (int i = 0; i < SEAT_COUNT; ++i) {
    for (const PlayerHand& hand : table->state->state.seats[i].hands) {
      if (hand.HasCollectible()) return Holder{i, &hand};
    }
  }
  return std::nullopt;
}

bool BJCollectibleController::IsBonusOffered() const {
  const Common& news = *table->state->commonBlock;
  return news.bonusGameEvent == BJSubviewConfig::COLLECTIBLE_BONUS_ID || news.bonusRecoveryState;
}

Task<bool> BJCollectibleController::coLoadCollectibleCard(std::string id) {
  // Set before anything can fail, so a card whose data or template is missing isn't tried again in
  // the same swing.
  hasPresentedCollectible = true;
  KQLog::Log("Player Dealt a collectible with id " + id);
  lastCollectibleID = id;
  collectibleID = AnalyticsConfig::GetCollectibleIDFromString(id);
  collectionItemModel = CollectionDataUtil::GetCollectionItem(id);
  if (!collectionItemModel) {
    KQLog::LogError("COLLECTIBLE DATA ERROR, collectionItemModel: null; the inventory has no " + id);
    co_return false;
  }
  LogCollectible(TrackingBlackjack::CollectibleDealt, id);

  const Ref<SceneObject> card =
      Copy(co_await coLoadTableTemplate("Prefabs/Collectibles/Collectible"), {.parent = Object()});
  if (!card) co_return false;
  // Hidden while its picture loads, so that no card without a picture is seen.
  card->SetActive(false);
  const Ref<SceneObject> picture =
      co_await coPlaceCollectible(*collectionItemModel, card, {0, 0, -2}, PICTURE_SCALE);
  if (!picture) {
    Destroy(card);
    co_return false;
  }
  int order = PICTURE_ORDER;
  // The card is still inactive here, so the search has to include inactive parts. They get the
  // orders 3, 4, 5 and so on as they are found, which keeps them stacked in that sequence.
  for (const Ref<Renderer>& part : picture->AllBelow<Renderer>(Inactive::Include)) {
    part->oneSided = true;
    part->sortingOrder = order++;
  }
  card->SetActive(true);
  collectibleCard = card->Get<BlackjackPlayingCard>();
  collectibleCard->AddBackFace(CardDeckManager::GetInstance()->GetCardBackInstance());
  // The shoe gives the card its starting place and scale; after that it belongs to this object,
  // and the controller moves it from there.
  collectibleCard->AttachToParent(table->shoe, BJCardAnimationController::CARD_SHOE_SCALE, true);
  card->SetParent(Object());
  card->GetOrAdd<SortingGroup>()->sortingOrder = SHOWN_ORDER;
  co_return true;
}

FrameTask BJCollectibleController::coDrawCollectibleInMiddle() { return coDraw(table->activeIndex, true); }

// Does nothing unless the card belongs to this seat and hasn't been presented yet. In the middle
// of play the hand makes room for the card itself; during the deal the game is paused instead, and
// the same condition at the end lifts that pause.
FrameTask BJCollectibleController::coDraw(int seatIndex, bool inMiddle) {
  const std::optional<Holder> holder = FindHolder();
  if (hasPresentedCollectible || !holder || holder->seatIndex != seatIndex) co_return;
  if (!co_await coLoadCollectibleCard(holder->hand->collectibleId)) co_return;
  if (inMiddle) {
    co_await table->handController->players[seatIndex]->CurrentCards()->coHitCollectible(collectibleCard);
  } else {
    // The cards before it have landed then, and their markers have come.
    co_await GameSeconds(table->DEAL_ANIMATE_INTERVAL() / 2);
    table->PauseGame();
  }
  co_await coPresentCollectible(seatIndex);
  if (!inMiddle) table->UnpauseGame();
}

FrameTask BJCollectibleController::coPresentCollectible(int seatIndex) {
  const float seconds = table->COLLECTIBLE_PRESENT_ANIMATE_INTERVAL();
  StartTask(table->cameraController->coSwitchToOrthographicModeWhenDrawing(collectibleCard->Object(), true));
  PlayTableSound("collectible_present", 0.75f);
  // The middle seat's marker would lie over it.
  const Ref<CardList> covered = table->handController->players[SEAT_COUNT / 2]->CurrentCards();
  covered->marker->HideHandMarker();
  collectibleCard->Glide({.position = Object()->WorldPosition() + COLLECTIBLE_CARD_ACTIVE_OFFSET,
                          .scale = COLLECTIBLE_CARD_PRESENT_SCALE,
                          .lifted = true},
                         seconds);
  // Covers the glide and then the time in which the player can look at the card.
  co_await GameSeconds(seconds + table->COLLECTIBLE_PRESENT_PAUSE_INTERVAL());

  // The camera goes back while the card glides to its seat, so neither waits for the other.
  StartTask(table->cameraController->coSwitchToPerspectiveModeWhenDrawing(collectibleCard->Object()));
  LayAt(seatIndex, seconds);
  // A hand without cards has no marker to bring back.
  if (covered->Count() > 0) covered->marker->ShowHandMarker();
  co_await GameSeconds(seconds);
}

// From here on the seat's result decides the card. With the table's middle at x = 0, a circle at x
// = 300 gives side -1: the card lies at x = 130, turned by 60 degrees. A circle at x = 0 gives
// side 1: the card lies at x = 170, turned by -60.
void BJCollectibleController::LayAt(int seatIndex, float seconds) {
  seatWithCard = seatIndex;
  const Vector3 circle = table->handController->players[seatIndex]->Object()->WorldPosition();
  collectibleCard->Object()->Get<SortingGroup>()->sortingOrder = LYING_ORDER;
  // At the last seat it lies on the other side, away from the table's edge.
  const float side = circle.x > Object()->WorldPosition().x ? -1 : 1;
  const Vector3 offset = COLLECTIBLE_CARD_INACTIVE_OFFSET;
  collectibleCard->Glide({.position = circle + Vector3{offset.x * side, offset.y, offset.z},
                          .turn = LYING_TURN * side,
                          .scale = COLLECTIBLE_CARD_INACTIVE_SCALE},
                         seconds);
}

FrameTask BJCollectibleController::coResolveCollectible(int seatIndex) {
  // A replay goes through the results of hands that have none yet.
  if (!collectibleCard || seatWithCard != seatIndex || table->isRecovering) co_return;
  // Reset before any wait, so a second call for this seat finds nothing to resolve.
  seatWithCard.reset();
  // The card counts as won when its id is among the items that the server wants acknowledged.
  // Otherwise it is lost, and the seat doesn't wait for that animation.
  if (!std::ranges::count(ToAcknowledge(*table->state), lastCollectibleID, &PlayerCollectible::id)) {
    StartTask(coLoseCollectible(false));
    co_return;
  }
  EventManager::OnLockView();
  co_await coWinCollectible(false);
  // Otherwise the end of the swing unlocks it.
  if (!table->state->IsSwingOver() && !CollectibleManager::GetInstance()->newRoom)
    EventManager::OnUnlockView();
}

// With a bonus on offer, the first call sends the card to the pile and keeps it there. A later
// forced call finds it reserved, leaves out the sound that was already played, and has it
// destroyed.
FrameTask BJCollectibleController::coLoseCollectible(bool forceClear) {
  if (!collectibleCard) co_return;
  seatWithCard.reset();
  const Ref<BlackjackPlayingCard> card = collectibleCard;
  if (!isReserved) PlayTableSound("collectible_lost");
  // Forced, the state isn't consulted at all, so clearing works without regard to what the last
  // answer offers.
  isReserved = !forceClear && IsBonusOffered();
  // Given up before the flight, so that further calls find no card; the local reference carries it
  // through the animation.
  if (!isReserved) collectibleCard = nullptr;
  card->Object()->Get<SortingGroup>()->sortingOrder = SHOWN_ORDER;
  StartTask(table->cardAnimationController->coClearCard(card, !isReserved));
  StartTask(coPlayCollectibleLossEffect());
  co_await GameSeconds(table->COLLECTIBLE_EXIT_ANIMATE_INTERVAL());
}

FrameTask BJCollectibleController::coPlayCollectibleLossEffect() {
  PlayCardSound();
  const Ref<SceneObject> burst = co_await coLoadTableTemplate("Prefabs/Effects/CollectibleLossBurst");
  Copy(burst, {.parent = table->discardPile, .position = Vector3()});
}

void BJCollectibleController::ClearCollectible() {
  hasPresentedCollectible = false;
  // While a win is in progress the card belongs to that sequence, which destroys it itself.
  if (!winning.IsLocked()) StartTask(coLoseCollectible(true));
}

FrameTask BJCollectibleController::coRecoverCollectible() {
  const std::optional<Holder> holder = FindHolder();
  if (!holder) co_return;
  hasPresentedCollectible = true;
  // Relies on the order of `HandResult`: whatever comes before `Busted` is still undecided.
  const bool isDecided = holder->hand->handResult >= HandResult::Busted;
  // The card was decided before the player came back and can't be won again, so none is shown. The
  // flag set above still keeps a draw from presenting it.
  if (isDecided && !IsBonusOffered()) co_return;
  if (!co_await coLoadCollectibleCard(holder->hand->collectibleId)) co_return;
  // With zero seconds the card takes its place beside the seat without a presentation.
  if (!isDecided) co_return LayAt(holder->seatIndex, 0);
  isReserved = true;
  collectibleCard->AttachToParent(table->discardPile, BJCardAnimationController::CARD_DISCARDPILE_SCALE,
                                  true);
}

// The dialog is set up later, so it captures its own copy of the items and doesn't depend on the
// state of that moment.
void BJCollectibleController::QueueRecoveryDialog() const {
  std::vector<PlayerCollectible> items = ToAcknowledge(*table->state);
  if (items.empty()) return;
  ChoreographyManager::GetInstance()->AddDialogSequence(
      "main", "prefabs/Dialogs/Collections/CollectibleRecoveryDialog",
      [items](Ref<Dialog> dialog) {
        dialog.As<CollectibleRecoveryDialog>()->InitializeRecoveredCards(items);
      },
      {.priority = PriorityConfig::GENERAL_DIALOG});
}

}  // namespace Velmora
