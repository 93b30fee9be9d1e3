/*
 * Shows a playing card that flips by being squeezed in height, spins through random faces and
 * lands on a given value. Everything turns on cardFlip, counted in quarter turns, and SetCardFlip
 * chooses the face at the moment the front comes up. init must run first, as it finds the two
 * sides and lays the card face down.
 */
#include "game/slots/bonus/CardController.h"

#include <cmath>
#include <numbers>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/slots/bonus/RurezozuBonus.h"

namespace Velmora {
namespace {

using enum SoundList;

/// For each place, from the two to the ace.
constexpr std::string_view SUITS_BY_INDEX_AND_VALUE[CardController::PLACES] = {
    "cchschcdcdhdd", "sdcsdcdhdcdsh", "dhddhsdddshdc", "ddchddshhsdhc", "shddhcsdhdsds", "cdscdhdsdhcdd"};
// Same order as SUITS, with the black suits first: setFront takes an index below 2 as black.
constexpr std::string_view SUIT_LETTERS = "csdh";
constexpr const char* SUITS[] = {"clubs", "spades", "diamonds", "hearts"};
constexpr const char* RANKS[CardController::VALUES] = {
    "two", "three", "four", "five", "six", "seven", "eight", "nine", "ten", "jack", "queen", "king", "ace"};
// Values start at 1 for the two, so the jack is 10, the king 12 and the ace 13.
constexpr int JACK = 10, KING = 12;
constexpr float LEAST_SPIN_SECONDS = 2, TURN_SECONDS = 0.4f;

bool IsCard(int value) { return value >= 1 && value <= CardController::VALUES; }

}  // namespace

void CardController::init(int index) {
  cardIndex = index;
  cardBack = Object()->Find("Back");
  cardFront = Object()->Find("Front");
  SetCardFlip(3);
}

void CardController::setCard(int value) {
  if (!IsCard(value)) return;
  cardValue = value;
  SetCardFlip(1);
}

// The height is the sine of the quarter turns: 1 is face up, 3 face down, 0 and 2 edge on. A
// negative height shows the back. The face is set only when the front was hidden before, so a
// value changed while it is up doesn't show until the next turn.
void CardController::SetCardFlip(float flip) {
  cardFlip = flip;
  const float height = std::sin(flip * std::numbers::pi_v<float> / 2);
  Object()->SetLocalScale({1, height, 1});
  const bool showsFront = height >= 0, hasTurnedUp = showsFront && !cardFront->IsActive();
  cardFront->SetActive(showsFront);
  cardBack->SetActive(!showsFront);
  if (!hasTurnedUp) return;
  // Without a value the card is still spinning, and each turn brings up another random face.
  if (!cardValue) {
    setFront(The<Random>().Whole(1, VALUES + 1), SUIT_LETTERS[The<Random>().Whole(4)]);
  } else if (IsCard(*cardValue)) {
    setFront(*cardValue, SUITS_BY_INDEX_AND_VALUE[cardIndex][*cardValue - 1]);
  } else {
    cardFront->Find("Face")->SetActive(false);
  }
}

void CardController::setFront(int value, char suit) {
  const std::size_t suitIndex = SUIT_LETTERS.find(suit);
  const std::string rank = RANKS[value - 1] + std::string(suitIndex < 2 ? "_black" : "_red");
  const bool isCourt = value >= JACK && value <= KING;
  const Ref<SceneObject> face = cardFront->Find("Face");
  face->Find<Sprite>("Rank")->sprite = rank;
  for (const char* pip : {"SmallSuit", "LargeSuit", "Court/Suit"})
    face->Find<Sprite>(pip)->sprite = SUITS[suitIndex];
  face->Find("LargeSuit")->SetActive(!isCourt);
  face->Find("Court")->SetActive(isCourt);
  if (isCourt) face->Find<Sprite>("Court/Figure")->sprite = "figure_" + rank;
}

void CardController::spinCard() { ReplaceTask(spinning, CardSpinning()); }

FrameTask CardController::CardSpinning() {
  while (true) {
    // Four quarters are a whole turn, so the card ends each round as it began. The tween is kept
    // in a member so that FinalizeSpin can let it finish after the loop has been stopped.
    spinTween = TweenTo(Ref<CardController>(this), &CardController::CardFlip, &CardController::SetCardFlip,
                        cardFlip + 4, TURN_SECONDS, Ease::Linear);
    co_await Tween(spinTween);
  }
}

FrameTask CardController::FinalizeSpin(int value, bool success) {
  co_await GameSeconds(LEAST_SPIN_SECONDS);
  spinning.Stop();
  co_await Tween(spinTween);
  // Set after the last full turn and before the final half turn, which brings up this face: a card
  // that started at 3 goes, say, from 7 to 9, where the sine is 1 again.
  cardValue = value;
  co_await TweenTo(Ref<CardController>(this), &CardController::CardFlip, &CardController::SetCardFlip,
                   cardFlip + 2, TURN_SECONDS / 2);

  RurezozuBonus::StopLoop(SFX_rurezozu_hilo_cardspin);
  RurezozuBonus::Play(success ? SFX_rurezozu_bonus_right_answer : SFX_rurezozu_bonus_wrong_answer);
  if (success) co_await RurezozuBonus::coAdd("Prefabs/HiloBonus/CardWinEffectFF", Object());
  co_await ScaleTo(Object(), 0.6f, 0.1f);
  ScaleTo(Object(), 1, 0.4f, Ease::ElasticOut);
}

FrameTask CardController::coBurn() {
  const Ref<SceneObject> fire = co_await RurezozuBonus::coAdd("Prefabs/HiloBonus/CardLoseEffectFF", Object());
  // A card that lies face down is upside down, and its flames are not.
  if (fire && cardBack->IsActive()) fire->SetLocalScale({1, -1, 1});
  // The flames burn for a second before both sides vanish beneath them.
  co_await GameSeconds(1);
  cardFront->SetActive(false);
  cardBack->SetActive(false);
  if (fire) FadeTo(fire->Find<Sprite>("Burnt"), 0, 0.5f);
}

}  // namespace Velmora
