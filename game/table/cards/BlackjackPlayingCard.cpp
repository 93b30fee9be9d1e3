/*
 * Shows a card's face, works out its blackjack value and moves it from pose to pose. Place, Glide
 * and coFly share Travel, which runs position, scale and turn as one tween and keeps it in `way`;
 * UntilLanded answers the latest of these. The shadow is tweened apart from it, in half the time.
 */
#include "game/table/cards/BlackjackPlayingCard.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

using Pose = BlackjackPlayingCard::Pose;

constexpr Vector3 SHADOW_OFFSET_INACTIVE{0, 0, 5}, SHADOW_OFFSET_ACTIVE{20, -10, 50};

// A card that lies on its face has its own x and z the other way round.
Vector3 AnglesOf(const Pose& pose) {
  return pose.faceUp ? Vector3(0, 0, pose.turn) : Vector3(0, 180, -pose.turn);
}
Vector3 ShadowOffset(bool faceUp, bool lifted) {
  // Half a turn about y reverses the card's own x and z, so both signs change to let the shadow
  // fall the same way on the table.
  return (lifted ? SHADOW_OFFSET_ACTIVE : SHADOW_OFFSET_INACTIVE) *
         (faceUp ? Vector3::One() : Vector3(-1, 1, -1));
}

}  // namespace

Vector3 Pose::UpperRightCorner() const {
  return position + Rotation::FromAngles({0, 0, turn}) * (Vector3(CARD_WIDTH, CARD_HEIGHT) * scale / 2);
}

void BlackjackPlayingCard::Describe(ClassTable& table) { PlayingCard::Describe(table); }

int BlackjackPlayingCard::ApplyValue(int number) {
  // A negative number such as `FACE_DOWN` answers 0 and leaves an earlier face, and so Value(), as
  // it was.
  if (number < 0) return 0;
  if (number == 0) {
    KQLog::LogError("0 is not a valid card value. Values should be 1-52");
    number = The<Random>().Whole(1, 53);
  }
  ShowFace(number);
  // Ten, jack, queen and king count 10 and are named "0"; an ace is named "1".
  Object()->name = std::to_string(Value() % 10);
  return Value();
}

void BlackjackPlayingCard::Place(const Pose& pose) { Glide(pose, 0); }

void BlackjackPlayingCard::Glide(const Pose& pose, float seconds) {
  Travel(pose, seconds, 0);
  DropShadow(pose.faceUp, pose.lifted, seconds / 2);
}

FrameTask BlackjackPlayingCard::coFly(Pose pose, float seconds, int spins) {
  Travel(pose, seconds, spins);
  DropShadow(pose.faceUp, true, seconds / 2);
  co_await GameSeconds(seconds / 2);
  DropShadow(pose.faceUp, pose.lifted, seconds / 2);
  co_await UntilLanded();
}

void BlackjackPlayingCard::Travel(const Pose& pose, float seconds, int spins) {
  const Vector3 from = ShortAngles(Object()->WorldAngles());
  Vector3 turn = ShortAngles(AnglesOf(pose) - from);
  // Half a turn can come out as 180 or -180; both become -180, so that showing and hiding the face
  // turn the same way. One extra spin makes it -540, which ends on the same side.
  if (turn.y > 179) turn.y -= 360;  // always over the same edge
  turn.y -= 360 * spins;
  way = Together({MoveWorldTo(Object(), pose.position, seconds), ScaleTo(Object(), pose.scale, seconds),
                  TurnWorldTo(Object(), from + turn, seconds)});
  if (seconds <= 0) way.Complete();
}

void BlackjackPlayingCard::DropShadow(bool faceUp, bool lifted, float seconds) {
  const Tween drop = MoveTo(Shadow(), ShadowOffset(faceUp, lifted), seconds);
  if (seconds <= 0) drop.Complete();
}

}  // namespace Velmora
