/*
 * Keeps one row of cards with the marker that shows its count, and moves both between the felt and
 * a lifted row. A card joins the list before its flight starts, and the row is counted when it has
 * landed. The count can set `isEnded`, by which the seat decides after a hit whether to go on.
 * Places on the felt follow the list's own object, while a lifted row grows from `rowStart`, which
 * is forgotten when the cards are laid back or cleared. Initialize must come first, because the
 * other steps need the owner, the table and the marker.
 */
#include "game/table/hands/CardList.h"

#include "engine/scene/ClassTable.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BlackjackHand.h"

namespace Velmora {
namespace {

/// From card to card on the felt, before the cards' scale.
constexpr float INACTIVE_DISTANCE = 30;
/// Each card lies so much nearer to the viewer, and so much further turned, than the one before.
constexpr Vector3 DEPTH_STEP{0, 0, -2};
constexpr float FAN_DEGREES = -3.2f;
/// A longer row grows to the right only.
constexpr int MOST_CARDS_CENTRED = 6;
/// No lifted card is further from the table's middle, or it would reach a tablet's side meters.
constexpr float ROW_REACH = 590;
// How far a hand swings aside on the first leg of a split or swap; the sign gives the side.
constexpr float SPLIT_ANIMATION_WIDTH = 200;
constexpr float HAND_MARKER_OFFSET_Z = 200;
/// A twenty-one of so many cards earns a word of its own.
constexpr int MANY_CARDS = 6;

/// Makes a hand look as if a hand had laid it.
Vector3 GetNoise(int index) {
  // The first three cards are shifted by 0, 3.3 and 2.2, the fourth by 4.4. The shift depends on
  // the index alone, so a card keeps it when the row is laid again.
  constexpr float FIRST[] = {0, 3.3f, 2.2f};
  return {0, index < std::ssize(FIRST) ? FIRST[index] : index / 1.5f * 2.2f};
}

// The fan is even about its middle: three cards turn by 3.2, 0 and -3.2 degrees, a single one not
// at all.
float GetCardNoiseAngle(int index, int count) { return (index - (count - 1) / 2.f) * FAN_DEGREES; }

/// The start of a row whose last card lies `length` to the right of its first.
Vector3 ClearOfMeters(Vector3 start, float length, Ref<BlackjackSubView> table) {
  // With the middle at 0 and a length of 400, the start stays between -590 and 190. A row longer
  // than 1180 cannot keep both limits; the right one then wins, as it is applied last. std::clamp
  // would not allow such crossed limits.
  const float middle = table->Object()->WorldPosition().x;
  start.x = std::min(std::max(start.x, middle - ROW_REACH), middle + ROW_REACH - length);
  return start;
}

/// A hand that has been played has its second card where the deal put the first. A longer one grows to the
/// left where it would reach the meters or a bonus game's offer.
int StepsToTheLeft(BlackjackHand::PlayerAnchor anchor, int count) {
  using enum BlackjackHand::PlayerAnchor;
  // On the right, two to four cards give 1 step and five give 2. On the left, two give 1, and five
  // or more give 4.
  return anchor == RIGHT ? std::max(1, count - 3) : anchor == LEFT ? std::clamp(count - 1, 1, 4) : 1;
}

}  // namespace

void CardList::Describe(ClassTable& table) { Component::Describe(table); }

void CardList::Initialize(Ref<BlackjackHand> owner) {
  player = owner;
  table = owner->table;
  marker = HandMarker::Create(table, Object());
  // The marker's place is worked out through the camera, so each new fit needs it again. The last
  // pose is kept for this, and the marker jumps there at once.
  table->cameraController->OnFitted.Subscribe(*this, [this] { UpdateHandMarkerPos(markedCard, 0); });
}

std::optional<int> CardList::GetCardIndex(Ref<BlackjackPlayingCard> card) const {
  const auto found = std::ranges::find(cardList, card);
  return found == cardList.end() ? std::nullopt : std::optional<int>(found - cardList.begin());
}

int CardList::GetFirstHardValue() const { return cardList.empty() ? 0 : cardList[0]->HighValue(); }
// Counts the first two cards only, so later hits do not change it.
int CardList::GetInitialHardValue() const {
  return Count() < 2 ? 0 : cardList[0]->HighValue() + cardList[1]->HighValue();
}

// `isEnded` is only ever switched on here, at 21 or more; Clear switches it off. A split hand that
// starts with an ace also ends while it is soft, so after its second card the seat moves on.
void CardList::CalculateCurrentValue() {
  std::vector<int> values;
  for (const auto& card : cardList) values.push_back(card->Value());
  value = HandValue::Of(values);
  hasAPair = Count() == 2 && values[0] == values[1];
  const bool isSplitAce = player->isSplit && value.IsSoft() && cardList[0]->IsAce();
  isEnded |= value.high >= 21 || isSplitAce;
  UpdateHandMarkerText(false);
}

void CardList::UpdateHandMarkerText(bool shouldForceHardValue) {
  if (cardList.empty()) return;
  marker->SetValue(value, shouldForceHardValue || player->IsDealer() || value.high == 21);
  // The dealer's shows when his hole card does.
  if (!player->IsDealer()) marker->SetShown(true, table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
}

// The card is in the list before its pose is worked out, as the index and the fan depend on the
// new count.
FrameTask CardList::coDrawCard(int number) {
  const Ref<BlackjackPlayingCard> card = TakeFromShoe(number, Count());
  const Pose pose = OnFelt(Object()->WorldPosition(), Count() - 1);
  UpdateHandMarkerPos(pose, table->DEAL_ANIMATE_INTERVAL());
  co_await coPlayCardAnimation(card, pose, table->DEAL_ANIMATE_INTERVAL());
  // The list may have been cleared while the card was in the air. Counting then would bring back
  // what Clear has just reset.
  if (!cardList.empty()) CalculateCurrentValue();
}

// The old cards make room while the new one flies in. The remembered `rowStart` is preferred to
// the first card's real place, which may still be on its way there.
FrameTask CardList::coHit(int number, bool forDoubleDown) {
  const float distance = ActiveDistance();
  Vector3 place = rowStart.value_or(cardList.empty() ? player->GetActivePosition()
                                                     : cardList[0]->Object()->WorldPosition());
  // Half a distance to the left keeps the row centred: with cards at 0 and 100, the three lie at
  // -50, 50 and 150. From six cards on the start stays, unless the meters push it left.
  if (Count() < MOST_CARDS_CENTRED) place.x -= distance / 2;
  rowStart = place = ClearOfMeters(place, distance * Count(), table);
  for (int i = 0; i < Count(); ++i) {
    if (i > 0) place += Vector3::Right() * distance + DEPTH_STEP;
    MoveWorldTo(cardList[i]->Object(), place, HitSeconds());
  }

  // The layer counts the cards of both lists, so that the new card lies above those of a waiting
  // split hand too.
  const Ref<BlackjackPlayingCard> card = TakeFromShoe(number, int(player->AllCards().size()));
  const Pose pose = InRow(place + Vector3::Right() * ActiveDistance() + DEPTH_STEP, Count() - 1);
  UpdateHandMarkerPos(pose, HitSeconds());
  co_await coHitTo(card, pose);
  CalculateCurrentValue();
  co_await coPlayValueSound(true);
  // A doubled hand takes this one card only, whatever it counts.
  isEnded |= forDoubleDown;
}

// This card never joins the list, so it changes neither count nor value. It takes the turn of the
// last real card.
FrameTask CardList::coHitCollectible(Ref<BlackjackPlayingCard> card) {
  if (cardList.empty()) co_return;
  const Vector3 place =
      cardList.back()->Object()->WorldPosition() + Vector3::Right() * ActiveDistance() + DEPTH_STEP;
  co_await coHitTo(card, InRow(place, Count() - 1));
}

// The card hangs on the shoe first, to start from there, and then belongs to this list's object.
// Count() is one higher afterwards.
Ref<BlackjackPlayingCard> CardList::TakeFromShoe(int number, int sortIndex) {
  const Ref<BlackjackPlayingCard> card = table->CreateCard(number);
  card->SortSpriteLayers(sortIndex);
  card->AttachToParent(table->shoe, BJCardAnimationController::CARD_SHOE_SCALE, true);
  card->Object()->SetParent(Object());
  cardList.push_back(card);
  return card;
}

// A hit card is always shown face up. The camera moves alongside and is not waited for.
FrameTask CardList::coHitTo(Ref<BlackjackPlayingCard> card, Pose pose) {
  pose.faceUp = true;
  StartTask(table->cameraController->coSwitchToOrthographicModeWhenDrawing(card->Object(), false));
  co_await coPlayCardAnimation(card, pose, HitSeconds());
}

float CardList::HitSeconds() const {
  return player->IsDealer() ? table->DEALER_DEAL_ANIMATE_INTERVAL() : table->DEAL_ANIMATE_INTERVAL();
}

FrameTask CardList::coPlayCardAnimation(Ref<BlackjackPlayingCard> card, Pose pose, float seconds) {
  // A replayed swing puts the card in its place at once, with neither flight nor sound.
  if (table->isRecovering) co_return card->Place(pose);
  PlayCardSound();
  co_await card->coFly(pose, seconds, pose.faceUp ? 1 : 0);
}

// The second card is the hidden one. It is counted only after it has turned, and the marker is
// shown here because UpdateHandMarkerText leaves the dealer's hidden.
FrameTask CardList::coRevealCard(int number) {
  if (Count() < 2) co_return;
  co_await table->cardAnimationController->coRevealCard(cardList[1], 1, number);
  CalculateCurrentValue();
  marker->SetShown(true, table->HAND_MARKER_POP_ANIMATE_INTERVAL());
}

void CardList::Clear() {
  isEnded = false;
  rowStart.reset();
  const Ref<BJCardAnimationController> cards = table->cardAnimationController;
  // The list is emptied before the cards are swept away, so a draw that ends meanwhile finds it
  // empty. The sweeping runs on the animation controller.
  for (const auto& card : std::exchange(cardList, {})) cards->StartTask(cards->coClearCard(card, true));
  marker->Clear();
}

// The row runs along the object's own right side and takes on its angle, so it lies as the seat is
// turned. A card of value 0 lies face down.
CardList::Pose CardList::OnFelt(Vector3 firstPlace, int index) const {
  const Vector3 scale = InactiveScale();
  return {.position = firstPlace + Object()->Right() * (INACTIVE_DISTANCE * scale.x * index) +
                      GetNoise(index) + DEPTH_STEP * Count(),
          .turn = ShortAngle(Object()->WorldAngles().z) + GetCardNoiseAngle(index, Count()),
          .scale = scale,
          .faceUp = cardList[index]->Value() != 0};
}

Vector3 CardList::InactiveScale() const { return PlayingCard::InactiveScale(player->IsDealer()); }

// A lifted row does not take on the seat's angle; it only fans out.
CardList::Pose CardList::InRow(Vector3 position, int index) const {
  return {.position = position,
          .turn = GetCardNoiseAngle(index, Count()),
          .scale = BlackjackPlayingCard::CARD_ACTIVE_SCALE,
          .faceUp = cardList[index]->Value() != 0,
          .lifted = true};
}

// The first card is put back by the steps: five cards on the left go back four, so the last one
// lies at `position`. Once the hand has had its turn, its marker is made to show the hard value.
void CardList::AnimateCardsToInactivePosition(Vector3 position) {
  rowStart.reset();
  const int steps = StepsToTheLeft(player->anchor, Count());
  const Vector3 firstPlace = position - Object()->Right() * (INACTIVE_DISTANCE * InactiveScale().x * steps);
  for (int i = 0; i < Count(); ++i) {
    const Pose pose = OnFelt(firstPlace, i);
    cardList[i]->Glide(pose, table->HAND_ANIMATE_INTERVAL());
    if (i == Count() - 1) UpdateHandMarkerPos(pose, table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
  }
  if (player->hasBeenActivated) UpdateHandMarkerText(true);
}

void CardList::AnimateCardListToActivePos(Vector3 position, bool shouldPlaySound) {
  // The goal is noted before the cards glide, so a hit that comes meanwhile builds on where the
  // row will be.
  rowStart = position = ClearOfMeters(position, ActiveDistance() * (Count() - 1), table);
  for (int i = 0; i < Count(); ++i) {
    const Pose pose = InRow(position + (Vector3::Right() * ActiveDistance() + DEPTH_STEP) * i, i);
    cardList[i]->Glide(pose, table->HAND_ANIMATE_INTERVAL());
    cardList[i]->Object()->SetLayerBelow(BlackJackConfig::LAYER_INDEX_CARD_ACTIVE);
    if (i == Count() - 1) UpdateHandMarkerPos(pose, table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
  }
  if (shouldPlaySound) StartTask(coPlayValueSound(false));
}

// The pose is kept for the next camera fit. Lifted cards and those on the felt need different
// conversions, which is why the pose carries `lifted`.
void CardList::UpdateHandMarkerPos(const Pose& lastCard, float seconds) {
  markedCard = lastCard;
  const Ref<BJCameraController> cameras = table->cameraController;
  const Vector3 corner = lastCard.UpperRightCorner();
  marker->MoveOver(lastCard.lifted ? cameras->GetUIPosFromActivePos(corner, HAND_MARKER_OFFSET_Z)
                                   : cameras->GetUIPosFromWorldPos(corner, HAND_MARKER_OFFSET_Z),
                   seconds);
}

FrameTask CardList::coAcquireCardOnSplit(Ref<BlackjackPlayingCard> card) {
  cardList.push_back(card);
  co_await coPartFromOtherHand(SPLIT_ANIMATION_WIDTH, player->GetActivePositionSplitTop());
}

// Drops the card that coAcquireCardOnSplit has taken. This hand swings left and ends below, the
// other swings right and ends on top.
FrameTask CardList::coGiveOutCardOnSplit() {
  if (Count() < 2) co_return;
  cardList.erase(cardList.begin() + 1);
  co_await coPartFromOtherHand(-SPLIT_ANIMATION_WIDTH, player->GetActivePositionBottom());
}

// The hand must hold a card. It is counted anew because it has lost or gained one: a pair of
// eights goes from 16 to 8 in each hand. The second leg starts only after the first has had its
// time.
FrameTask CardList::coPartFromOtherHand(float way, Vector3 place) {
  AnimateCardListToActivePos(cardList[0]->Object()->WorldPosition() + Vector3::Right() * way, false);
  CalculateCurrentValue();
  co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
  AnimateCardListToActivePos(place, false);
}

FrameTask CardList::SplitSwapToTop() {
  marker->RaiseBanners(true);

  return coSwap(SPLIT_ANIMATION_WIDTH, player->GetActivePositionSplitTop());
}
FrameTask CardList::SplitSwapToBottom() {
  return coSwap(-SPLIT_ANIMATION_WIDTH, player->GetActivePositionBottom());
}

// Both hands start from the middle and swing to opposite sides, so they pass round each other. The
// cards stay the same, so nothing is counted.
FrameTask CardList::coSwap(float way, Vector3 place) {
  AnimateCardListToActivePos(player->GetActivePosition() + Vector3::Right() * way, false);
  co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
  AnimateCardListToActivePos(place, false);
}

// A bust or a 21 is waited for, while a lower count is spoken alongside. A 21 is announced only
// after a hit, and six cards or more get the other phrase.
FrameTask CardList::coPlayValueSound(bool isHit) {
  if (player->IsDealer() || table->isRecovering) co_return;
  if (value.IsBust()) {
    co_await player->coSay(VoiceLine::PlayerBust);
  } else if (value.high < 21) {
    VoiceManager::GetInstance()->SayValue(value);
  } else if (isHit) {
    co_await player->coSay(Count() < MANY_CARDS ? VoiceLine::Player21 : VoiceLine::Player21ManyCards);
  }
}

// The banner is raised for the hand that is not in play, as it lies on top. The marker runs the
// task itself, so the caller can speak at the same time.
void CardList::ShowResult(Color color, std::string bannerName) {
  marker->RaiseBanners(player->CurrentCards() != Ref<CardList>(this));
  marker->StartTask(marker->coShowResult(color, std::move(bannerName)));
}

FrameTask CardList::coSetWin(bool playVoiceOver, bool forDoubleDown) {
  ShowResult(HandMarker::COLOR_CARD_COUNT_WIN, "Win");
  if (playVoiceOver)
    co_await player->coSay(forDoubleDown ? VoiceLine::PlayerDoubleWin : VoiceLine::PlayerWin);
}

FrameTask CardList::coSetLose(bool playVoiceOver, int dealerHandValue) {
  ShowResult(HandMarker::COLOR_CARD_COUNT_LOSE, "Lose");
  if (playVoiceOver)
    co_await player->coSay(dealerHandValue <= value.high ? VoiceLine::DealerWinClose : VoiceLine::DealerWin);
}

FrameTask CardList::coSetPush(Color pushColor, std::string bannerName) {
  ShowResult(pushColor, bannerName);
  co_await player->coSay(VoiceLine::PlayerPush);
}

// The dealer's blackjack only colours his count. A seat gets the marker's blackjack display, with
// the sound left out while a swing is replayed.
FrameTask CardList::coSetBlackjack() {
  if (player->IsDealer()) {
    marker->StartTask(marker->coAnimateCardCountResult(HandMarker::COLOR_CARD_COUNT_BLACKJACK));
    co_return;
  }
  marker->ShowBlackjack();
  if (!table->isRecovering) co_await table->coPlayerBJSound();
}

void CardList::SetBust() { ShowResult(HandMarker::COLOR_CARD_COUNT_LOSE, "Bust"); }

FrameTask CardList::coShowBonusIcon() {
  // Clearing the cards ends the wait too; otherwise it would go on after a swing that named no
  // bonus game.
  co_await Until([this] { return !table->nextBonusGame.empty() || cardList.empty(); });
  co_await marker->ShowBonusIcon(table->nextBonusGame);
}

}  // namespace Velmora
