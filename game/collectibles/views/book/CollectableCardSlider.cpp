/*
 * Moves a window along a row of cards and poses the cards by where they stand to it. Awake copies
 * the templates onto the track and notes each card's place as a fraction of the way from
 * CardsStart to CardsEnd. Update then feeds SimulateTo with a point from the running animation,
 * from a finger, or both. SimulateTo hands cards inside the window to Turn and the others to Rest,
 * whose poses meet at the window's edges for CoverFlow.
 */
#include "game/collectibles/views/book/CollectableCardSlider.h"

#include "engine/draw/Camera.h"
#include "engine/input/BoxCollider.h"
#include "engine/input/Touches.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Path.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"

namespace Velmora {
namespace {

constexpr float CARD_SPACING = 75, STEP_A_FRAME = 0.005f;

/// -1 below the range, 0 in it, 1 above.
int testRange(float value, float bottom, float top) { return (value > top) - (value < bottom); }

// The direction of the turn doesn't matter: -54 degrees is upright, -162 is not, and exactly 90
// still is.
bool IsUpright(Ref<SceneObject> card) { return std::abs(ShortAngle(card->LocalAngles().y)) <= 90; }

}  // namespace

void CollectableCardSlider::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = CollectableCardSlider;
  table.Fields<&Self::SliderSpline, &Self::TrackSpline, &Self::CardsStart, &Self::CardsEnd,
               &Self::CardTemplates, &Self::CardAnimType, &Self::ForceDir, &Self::StandupAngle,
               &Self::CoverFlowAngle, &Self::paused, &Self::SelfAnimating, &Self::NormalizedDistance,
               &Self::PlaySpeed>();
}

void CollectableCardSlider::Awake() {
  Component::Awake();
  const Path track = Path::Smooth(TrackSpline->GetSplinePointList());
  const int count = int(CardTemplates.size());
  for (int i = 0; i < count; ++i) {
    // CARD_SPACING is a length and AtLength takes a fraction, hence the division. With 1500
    // between start and end, card 3 lies at 225 / 1500 = 0.15 of the track. CardsStart and
    // CardsEnd must therefore lie apart.
    const Vector3 onTrack = track.AtLength(i * CARD_SPACING / Distance()), at = Object()->ToLocal(onTrack);
    // Of five cards, the first gets z 5 here and 0 when upright, the last 1 and 4, which reverses
    // the stack.
    const Vector3 faceDown(at.x, at.y, count - i);
    const Ref<SceneObject> card = CopyOnto(CardTemplates[i], Object(), faceDown);
    slideCards.push_back({card, (onTrack - CardsStart->WorldPosition()).Length() / Distance(), faceDown,
                          Vector3(at.x, at.y, i)});
  }
  const Ref<BoxCollider> box = Object()->GetOrAdd<BoxCollider>();
  box->size.x = count * CARD_SPACING;
  // Makes the box begin at local x 0, where Update reads a touch as point 0.
  box->center.x = box->size.x / 2;
}

void CollectableCardSlider::Update() {
  if (paused) return;
  if (SelfAnimating) {
    NormalizedDistance += PlaySpeed * (reverse ? -STEP_A_FRAME : STEP_A_FRAME);
    // The overshoot isn't cut off here: 1.005 turns the direction round, the next frame steps back
    // to 1, and SimulateTo clamps what it is given.
    if (NormalizedDistance < 0 || NormalizedDistance > 1) reverse = NormalizedDistance > 1;
    SimulateTo(NormalizedDistance);
  }
  const Touches::Pointer& pointer = The<Touches>().Primary();
  const Ref<Camera> camera = pointer.isDown ? CameraOfLayer(Object()->layer) : nullptr;
  if (!camera) return;
  // Runs after the animation's step, so a finger wins for this frame. It leaves NormalizedDistance
  // alone, and the animation goes on from its own point when the finger lifts.
  if (const auto hit = CastRay(camera->ScreenRay(pointer.position), Object()->Get<BoxCollider>()))
    SimulateTo(Object()->ToLocal(hit->point).x / Distance());
}

void CollectableCardSlider::SimulateTo(float point) {
  point = std::clamp(point, 0.f, 1.f);
  const Vector3 start = CardsStart->WorldPosition();
  // Has to come before the loop, since Turn takes world coordinates from this spline.
  SliderSpline->Object()->SetWorldPosition(start + (CardsEnd->WorldPosition() - start) * point);
  const std::vector<Vector3> window = SliderSpline->GetControlPointsList();
  const float width = (window.back() - window.front()).Length() / Distance();
  for (const Card& card : slideCards) {
    // With a window 0.2 wide, a card at 0.5 gets 0 when the point is 0.4, 0.5 when it is level,
    // and 1 at 0.6. Both ends still count as inside.
    const float passed = 0.5f + (point - card.normalizedPoint) / width;
    const int side = testRange(passed, 0, 1);
    side == 0 ? Turn(card, passed) : Rest(card, side > 0);
    if (CardAnimType == CardAnimationType::ShuffleFlip)
      card.object->Find("Front")->SetActive(IsUpright(card.object));
  }
}

std::optional<int> CollectableCardSlider::BinaryCardSearchWithRange(float low, float high) const {
  // Relies on slideCards being in rising order of normalizedPoint. For cards at 0, 0.05 and 0.1,
  // the range 0.04 to 0.08 gives 1, while 0.06 to 0.08 gives nothing.
  const auto card = std::ranges::lower_bound(slideCards, low, {}, &Card::normalizedPoint);
  if (card == slideCards.end() || card->normalizedPoint > high) return std::nullopt;
  return int(card - slideCards.begin());
}

void CollectableCardSlider::Rest(const Card& card, bool isBehindWindow) const {
  bool isFaceDown = false;
  float turn = 0;
  if (CardAnimType == CardAnimationType::CoverFlow) {
    isFaceDown = isBehindWindow;
    turn = isBehindWindow ? -CoverFlowAngle : CoverFlowAngle;
  } else if (CardAnimType == CardAnimationType::ShuffleFlip) {
    // With None a card keeps the side it last showed: left at passed 0.9 it has -162 degrees and
    // settles at 180, left at 0.3 it settles at 0. A window that jumps right over a card doesn't
    // flip it.
    isFaceDown =
        ForceDir == ForceDirection::None ? !IsUpright(card.object) : ForceDir == ForceDirection::Facedown;
    turn = isFaceDown ? 180 : 0;
  }
  card.object->SetLocalPosition(isFaceDown ? card.faceDownPosition : card.uprightPosition);
  card.object->SetLocalAngles({0, turn, 0});
}

void CollectableCardSlider::Turn(const Card& card, float passed) const {
  const Path window = Path::Smooth(SliderSpline->GetSplinePointList());
  const Ref<SceneObject> object = card.object;
  switch (CardAnimType) {
    case CardAnimationType::CoverFlow: {
      // Runs against passed, so a card enters at CoverFlowAngle and leaves at -CoverFlowAngle, the
      // angles that Rest uses on those sides.
      const float ahead = Eased(Ease::CubicInOut, 1 - passed);
      object->SetWorldX(window.AtLength(ahead).x);
      object->SetWorldZ(window.AtLength(ahead).z);
      return object->SetLocalAngles({0, Lerp(-CoverFlowAngle, CoverFlowAngle, ahead), 0});
    }
    case CardAnimationType::ShuffleFlip:
      object->SetWorldZ(window.AtLength(passed).z);
      return object->SetLocalAngles({0, -180 * passed, 0});
    case CardAnimationType::Popup:
      object->SetWorldY(window.AtLength(passed).y);
      object->SetWorldZ(window.AtLength(passed).z);
      // Rises and falls evenly: with 60 degrees, passed 0.25 gives -30, 0.5 gives -60 and 0.75
      // gives -30 again.
      return object->SetLocalAngles({-2 * StandupAngle * std::min(passed, 1 - passed), 0, 0});
  }
}

}  // namespace Velmora
