/*
 * Builds and shows the parts of a card. A number is split into rank and suit, and ShowFace
 * switches off everything below the front before it lights the few paths that make up this face.
 * Backs and court figures are added from outside, and their renderers are made one-sided, so
 * turning the object decides what is seen. Sorting, attaching and flipping work on the whole card
 * and leave its rank and suit alone.
 */
#include "game/table/cards/PlayingCard.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/net/models/games/BlackjackTables.h"

namespace Velmora {
namespace {

constexpr int RANKS = 13, JACK = 11;
constexpr std::string_view COURT[] = {"jack", "queen", "king"};
constexpr float LARGE_SUIT_FADE_SECONDS = 0.5f;
/// A back is printed on the card's paper, a little inside its smooth edge.
constexpr float BACK_SCALE = 0.96f;
// Keep this below 10, because SortSpriteLayers carries over no more than the last digit.
constexpr int PRINT_ORDER = 2;

struct SuitRow {
  std::string_view name;
  /// The ranks are drawn in red.
  Color rankTint;
};
constexpr SuitRow SUITS[] = {{"hearts", Color::White()},
                             {"spades", Color::Black()},
                             {"diamonds", Color::White()},
                             {"clubs", Color::Black()}};

/// The large suit makes room for a court figure.
struct SuitPlace {
  Vector3 position;
  float scale;
};
constexpr SuitPlace SUIT_ALONE{{14, -24}, 0.88f}, SUIT_BELOW_FIGURE{{14, -54}, 0.5f};

/// Switches on each object along the path, and answers the last.
Ref<SceneObject> ShowPath(Ref<SceneObject> object, std::initializer_list<std::string_view> path) {
  // A name that isn't found leaves `object` null for the rest of the walk, and the caller gets
  // null, though the parts before it are already on.
  for (const std::string_view name : path) {
    if (object) object = object->Find(name);
    SetActive(object, true);
  }
  return object;
}

// Inactive parts are included because AddRoyals hides the figures before it calls this.
void ShowOnlyFromItsOwnSide(Ref<SceneObject> object) {
  for (const auto& renderer : object->AllBelow<Renderer>(Inactive::Include)) renderer->oneSided = true;
}

}  // namespace

int GetValueFromCard(const Blackjack::Card& card) {
  using Blackjack::Rank;
  // Without a known rank the value has to do: 11 means an ace and becomes 1, other values are
  // taken as the rank.
  const int rank = card.rank != Rank::Unknown ? int(card.rank) : card.value == 11 ? 1 : card.value;
  // Rank 12 in suit 2 gives 12 + 13 * 2 = 38, which ShowFace takes apart again as the queen of
  // diamonds.
  return rank + RANKS * int(card.suit);
}

void PlayingCard::Describe(ClassTable& table) { Component::Describe(table); }

// A card that has no face yet has suit 0 and answers "hearts", so check Rank() first.
std::string_view PlayingCard::SuitName() const { return SUITS[suit].name; }
std::string_view PlayingCard::FaceName() const { return rank >= JACK ? COURT[rank - JACK] : ""; }

void PlayingCard::AddBackFace(Ref<SceneObject> backInst) {
  if (!backInst) return;
  // The old back is looked up by its name, so it has to go before the new one takes that name and
  // place.
  Destroy(Back());
  backInst->name = "Back";
  backInst->SetParent(Faces(), Keep::Local);
  backInst->SetLocalPosition({});
  backInst->SetLocalAngles({0, 180, 0});
  backInst->SetLocalScale(BACK_SCALE);
  backInst->layer = Object()->layer;
  ShowOnlyFromItsOwnSide(backInst);
  for (const auto& picture : backInst->All<Renderer>()) picture->sortingOrder = PRINT_ORDER;
}

void PlayingCard::AddRoyals(Ref<SceneObject> royalsTemplate) {
  const Ref<SceneObject> royals = Copy(royalsTemplate, {.parent = Front(), .position = Vector3()});
  if (!royals) return;
  royals->name = "Royals";
  royals->SetLayerBelow(Object()->layer);
  // Hidden until a path through "Royals" is shown; a court card that is already face up needs
  // ShowFace again.
  royals->SetActive(false);
  ShowOnlyFromItsOwnSide(royals);
}

void PlayingCard::ShowFace(int number) {
  // Expects numbers from 1. For 38, 37 % 13 + 1 is rank 12 and 37 / 13 is suit 2; past 52 the
  // suits begin again, so 53 is the ace of hearts.
  rank = (number - 1) % RANKS + 1;
  suit = (number - 1) / RANKS % std::ssize(SUITS);
  const Ref<SceneObject> front = Front();
  // Rank and suit are set by now, so a card without a front still answers its value.
  if (!front) return;
  // This takes the front itself along, which is why it is switched on again before the paths below
  // it.
  SceneObjectUtils::SetActiveRecursively(front, false);
  front->SetActive(true);
  if (const auto index = ShowPath(front, {std::to_string(rank)}))
    index->Get<Renderer>()->color = SUITS[suit].rankTint;
  ShowPath(front, {SuitName(), "small"});
  if (const auto large = ShowPath(front, {SuitName(), "large"})) {
    const SuitPlace& place = rank >= JACK ? SUIT_BELOW_FIGURE : SUIT_ALONE;
    large->SetLocalPosition(place.position);
    large->SetLocalScale(place.scale);
  }
  if (rank >= JACK) ShowPath(front, {"Royals", SuitName(), FaceName()});
}

void PlayingCard::EnableShadow(bool enable) {
  if (const auto shadow = Shadow()) shadow->SetActive(enable);
}

void PlayingCard::EnableLargeSuitSymbol(bool enable) {
  // For "Royals" the container is enough: ShowFace has already chosen the suit and figure inside
  // it.
  for (const Ref<SceneObject> part :
       {ShowPath(Front(), {SuitName(), "large"}), rank >= JACK ? ShowPath(Front(), {"Royals"}) : nullptr}) {
    if (!part) continue;
    part->SetActive(enable);
    for (const auto& picture : part->AllBelow<Renderer>()) {
      picture->color.a = 0;
      FadeTo(picture, 1, LARGE_SUIT_FADE_SECONDS);
    }
  }
}

void PlayingCard::SortSpriteLayers(int cardIndex) {
  for (const auto& picture : Object()->AllBelow<Renderer>(Inactive::Include)) {
    const std::string name = ToLower(picture->Object()->name);
    const bool underAllCards = name == "shadow" || name == "mask";
    // Each card has ten orders of its own: with index 3, a sprite of order 2 gets 42. Keeping the
    // last digit makes repeated calls give the same result. Shadows and masks get 0, below even
    // the card with index 0.
    picture->sortingOrder = underAllCards ? 0 : cardIndex * 10 + 10 + picture->sortingOrder % 10;
  }
}

void PlayingCard::AttachToParent(Ref<SceneObject> parent, Vector3 scale, bool faceDown) {
  Object()->SetParent(parent, Keep::Local);
  Object()->SetLocalPosition({});
  Object()->SetLocalAngles({0, faceDown ? 180.f : 0, 0});
  Object()->SetLocalScale(scale);
}

FrameTask PlayingCard::Flip(float interval, bool clockwise, bool raiseDuringFlip) {
  co_await NextFrame();
  if (raiseDuringFlip) {
    // So high that its edge clears the table.
    const Vector3 lift = Vector3::Back() * (CARD_ACTIVE_SCALE.x * CARD_WIDTH / 2 + 1);
    // The rise and fall aren't awaited; together they last as long as the turn below. The lift is
    // 2.4 * 135 / 2 + 1 = 163, and the way down is its exact opposite, so the card ends at the
    // height where it began.
    InSequence({MoveBy(Object(), lift, interval / 2), MoveBy(Object(), -lift, interval / 2)});
  }
  co_await TurnWorldBy(Object(), {0, clockwise ? -180.f : 180.f, 0}, interval, Ease::SineInOut);
}

}  // namespace Velmora
