/*
 * Plays a bonus in which each ball waits for a tap, flies to the hoop and scores or misses as
 * `ChooseShots` has decided beforehand. `coShow` sets the number of hits and the band colour
 * first, then runs one `coShoot` per seat side by side. These share `thrown`, which ends the wait
 * for taps, and `spawnCount`, which prices the scoring balls in the order they score. A `Ball`
 * only moves and shows itself; its `coFadeBallIn` must run before `coMiss`, which needs the depth
 * noted there.
 */
#include "game/table/variants/drelmjack/BallGame.h"

#include <algorithm>
#include <numeric>

#include "engine/draw/meshes/Trail.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/localization/Language.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/variants/drelmjack/DrelmJackSubView.h"

namespace Velmora {
namespace {

constexpr float GRAVITY = 4200, RIM_RADIUS = 100, SPIN_DEGREES_A_SECOND = 100;
constexpr float THROW_SECONDS = 1, BOUNCE_SECONDS = 0.24f, HINT_SECONDS = 5, HINT_GROWS_SECONDS = 0.2f;
/// When a ball counts: a swish after the throw, one that rolls in after the rim.
constexpr float SWISH_SECONDS = THROW_SECONDS - 0.17f, RIM_IN_SECONDS = 0.07f;
/// Until the arm strikes.
constexpr float ARM_SECONDS = 0.5f;
constexpr float HOP_SECONDS[] = {0.5f, 0.3f, 0.2f};
/// Between the backboard and the front of the net.
constexpr int IN_NET_ORDER = 505;

/// What the first, the second and the third ball that scores is worth, in halves of the price.
constexpr int HALVES[] = {1, 2, 1};
/// By the number of hits.
constexpr struct {
  const char* line;
  int takes;
} VERDICTS[] = {{"drelmjack_Lose", 5}, {"drelmOneBall", 3}, {"drelmTwoBalls", 2}, {"drelmThreeBalls", 3}};

/// To the left or the right, and a little towards the player.
Vector3 RimDirection() {
  Random& random = The<Random>();
  return Vector3(random.Chance(0.5f) ? 50 : -50, float(random.Whole(-20, 0)), 0).Normalized();
}

// `makeBasketEffect` and `dunkEffect` serve several balls and stay on after use, so they have to
// go off before they can start again.
void Restart(Ref<SceneObject> effect) {
  effect->SetActive(false);
  effect->SetActive(true);
}

}  // namespace

void BallGame::Describe(ClassTable& table) {
  TableBonusGame::Describe(table);
  table.Fields<&BallGame::Balls, &BallGame::hoop, &BallGame::netAnchor, &BallGame::netAnimator,
               &BallGame::makeBasketEffect, &BallGame::dunkEffect, &BallGame::arm>();
}

// Adds up the halves of the first `hits` balls: at a price of 100, one ball gives 50, two give 150
// and three give 200. `hits` must stay within 0 to 3, the length of `HALVES`.
std::int64_t BallGame::PrizeFor(int hits, std::int64_t price) {
  return price * std::accumulate(HALVES, HALVES + hits, 0) / 2;
}

FrameTask BallGame::coShow() {
  // Without a number from the server, no ball scores. `HALVES` and `VERDICTS` are both indexed by
  // way of this value, so more than three seats would need longer tables.
  hits = std::clamp(outcome.numberOfHits.value_or(0), 0, SEAT_COUNT);
  bandColor = table.As<DrelmJackSubView>()->bandColor;
  PlayDrelmSound("drelmjack_bonus_launch");
  ScaleTo(netAnchor, 1, 0.3f).After(0.65f);
  TurnTo(netAnchor, {360, 0, 0}, 1.2f, Ease::BackInOut).After(0.65f);
  hint = StartTask(coHint());

  const std::vector<Shot> shots = ChooseShots();
  std::vector<TaskHandle> shooting;
  for (int seat = 0; seat < SEAT_COUNT; ++seat) shooting.push_back(StartTask(coShoot(seat, shots[seat])));
  // `thrown` goes up at the tap, not at the landing, so the verdict comes 1.5 seconds after the
  // last throw, when its flight of one second is over. `WhenAll` below then waits for a ball that
  // is still on its way.
  co_await Until([this] { return thrown == SEAT_COUNT; });
  co_await GameSeconds(1.5f);
  DrelmSays(VERDICTS[hits].line, VERDICTS[hits].takes);
  if (hits == 0) ShowMessage(Localized("BONUS_NO_BASKET"), HINT_GROWS_SECONDS);
  co_await GameSeconds(2);
  co_await WhenAll(shooting);
  co_await coAnimateOut();
}

// The first `hits` places get a way to score, a swish half the time and a dunk or a roll off the
// rim a quarter each; the shuffle then spreads them over the seats.
std::vector<BallGame::Shot> BallGame::ChooseShots() const {
  Random& random = The<Random>();
  std::vector<Shot> shots(SEAT_COUNT, Shot::Miss);
  for (int i = 0; i < hits; ++i)
    shots[i] = random.Chance(0.5f) ? Shot::Swish : random.Chance(0.5f) ? Shot::Dunk : Shot::RimIn;
  random.Shuffle(shots);
  // Seat 0 scores by a swish only. This has to follow the shuffle, since an index stands for a
  // seat only from then on.
  if (shots[0] != Shot::Miss) shots[0] = Shot::Swish;
  return shots;
}

FrameTask BallGame::coHint() {
  co_await GameSeconds(HINT_SECONDS);
  ShowMessage(Localized("BONUS_TAP_A_BALL"), HINT_GROWS_SECONDS);
  DrelmSays("drelmjack_bonus_TapToScore", 0);
}

FrameTask BallGame::coShoot(int seat, Shot shot) {
  const Ref<Ball> ball = Balls[seat];
  co_await ball->coFadeBallIn();
  co_await Until([&] { return IsTapped(ball->Object()); });
  ++thrown;
  // The first tap on whichever ball ends the hint, whether it is still waiting or already on the
  // screen.
  hint.Stop();
  HideMessage();
  ball->ThrowBall();

  const Vector3 middle = hoop->WorldPosition(), rim = RimDirection() * RIM_RADIUS;
  // Runs beside the flight and waits 0.83 seconds, so the net moves and the chips appear 0.17
  // seconds before the ball arrives.
  if (shot == Shot::Swish) StartTask(coPlayNetAnimation(seat, SWISH_SECONDS));
  co_await ball->coFlyTo(shot == Shot::Swish ? middle : middle + rim, THROW_SECONDS);
  if (shot != Shot::Swish) ball->PlayHitRimEffect();
  if (shot == Shot::Miss) {
    // The direction is drawn anew, so the ball may fall off on the far side of the hoop. A miss
    // ends here, without net, chips or poof.
    co_await ball->coMiss(middle + RimDirection() * (2 * RIM_RADIUS));
    co_return;
  }
  if (shot != Shot::Swish) {
    const bool isDunk = shot == Shot::Dunk;
    StartTask(isDunk ? coPlayArmAnimation(seat) : coPlayNetAnimation(seat, RIM_IN_SECONDS));
    // A dunked ball takes as long to the middle as the arm takes to strike, so both meet there.
    co_await ball->coFlyTo(middle, isDunk ? ARM_SECONDS : BOUNCE_SECONDS);
  }
  co_await ball->coDropThroughNet();
  ball->PlayPoofEffect(bandColor.WithAlpha(0.5f));
}

FrameTask BallGame::coPlayNetAnimation(int seat, float waitTime) {
  co_await GameSeconds(waitTime);
  netAnimator->Play("swoosh02");
  Restart(makeBasketEffect);
  SpawnChips(seat);
}

FrameTask BallGame::coPlayArmAnimation(int seat) {
  DrelmSays("drelmjack_bonus_slamdunk", 3);
  PlayDrelmSound("drelmjack_bonus_slamdunk_v2");
  arm->Get<DrelmBandColorSetter>()->SetColor(bandColor);
  Restart(arm);
  co_await GameSeconds(ARM_SECONDS);
  PlayDrelmSound("drelmjack_bonus_rim_bounce");
  netAnimator->Play("ringBounce");
  table->StartTask(table->cameraController->coShakeCamera());
  co_await GameSeconds(0.15f);
  Restart(dunkEffect);
  SpawnChips(seat);
  co_await GameSeconds(2);
  arm->SetActive(false);
}

// Runs once for each scoring ball. At a wager of 100 they bring 50, 100 and 50 in the order they
// score, whichever seats they come from.
void BallGame::SpawnChips(int seat) {
  const std::int64_t chips = Wager() * HALVES[spawnCount++] / 2;
  totalWinning += chips;
  StartTask(StackOf(seat)->coInstantiateChipsInCenter(chips));
  StartTask(StackOf(seat)->coPlayBetWinningsTextEffect(chips));
}

FrameTask BallGame::coAnimateOut() {
  HideMessage();
  // Starts late so that the shrinking ends together with the turn, after one second.
  ScaleTo(netAnchor, 0, 0.3f).After(0.7f);
  co_await TurnTo(netAnchor, {270, 0, 0}, 1, Ease::SmallBackInOut);
  for (const Ref<BlackjackPlayer> seat : table->handController->players)
    table->StartTask(seat->coClear(true));
}

void BallGame::OnSettled() { PlayDrelmSound("drelmjack_bonus_finish"); }

void Ball::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Ball::hitEffect, &Ball::idleEffect, &Ball::launchEffect, &Ball::poofEffect, &Ball::Xeffect>();
}

FrameTask Ball::coFadeBallIn() {
  restingDepth = Object()->WorldPosition().z;
  co_await GameSeconds(0.65f);
  FadeTo(Picture()->Get<Renderer>(), 1, 0.65f);
  co_await GameSeconds(0.5f);
  idleEffect->SetActive(true);
}

void Ball::ThrowBall() {
  PlayDrelmSound("drelmjack_bonus_swishball");
  idleEffect->SetActive(false);
  Restart(launchEffect);
  Object()->Get<Animator>()->SetFlag("BallSelected", true);
}

FrameTask Ball::coBounce() {
  for (const float way : {50, -50, 50, -50}) co_await MoveBy(Object(), Vector3::Up() * way, 0.1f);
}

Vector3 Ball::GetOffsetFromAngle() {
  return {float(The<Random>().Whole(-100, 100)), float(The<Random>().Whole(-50, 0)), 0};
}

// Moves evenly along the straight line and adds a height that is zero at both ends. Half way
// through a throw of one second that is 2100 * 0.5 * 0.5 = 525, but only about 30 in a bounce of
// 0.24 seconds, so shorter flights are lower by themselves. The last frame rarely falls on the
// exact end, hence the final placing.
FrameTask Ball::coFlyTo(Vector3 destination, float seconds) {
  const Vector3 start = Object()->WorldPosition();
  const float spin = (destination.x < start.x ? 1 : -1) * SPIN_DEGREES_A_SECOND;
  TurnBy(Picture(), {0, 0, spin * seconds}, seconds, Ease::Linear);
  for (float t = 0; t < seconds; t += Object()->StepSeconds()) {
    const float height = GRAVITY / 2 * t * (seconds - t);
    Object()->SetWorldPosition(Lerp(start, destination, t / seconds) + Vector3::Back() * height);
    co_await NextFrame();
  }
  Object()->SetWorldPosition(destination);
}

void Ball::PlayHitRimEffect() {
  PlayDrelmSound("drelmjack_bonus_ball_bounce");
  Restart(hitEffect);
}

FrameTask Ball::coMiss(Vector3 fallOff) {
  PlayDrelmSound("drelmjack_bonus_red_x");
  TrailRendererToggle();
  // As a sibling of the ball, the cross isn't carried along by the hops or switched off with the
  // ball.
  Xeffect->SetParent(Object()->Parent());
  Xeffect->SetActive(true);
  // Has to be taken before the flight, while there is still a distance to measure. The hops keep
  // this speed: after 100 units in 0.24 seconds they cover about 208, 125 and 83.
  const Vector3 speed = (fallOff - Object()->WorldPosition()) / BOUNCE_SECONDS;
  co_await coFlyTo(fallOff, BOUNCE_SECONDS);
  // The fade ends after 0.6 + 0.4 seconds, just as the three hops do, so the ball is invisible
  // when it is switched off.
  FadeTo(Picture()->Get<Renderer>(), 0, 0.4f).After(0.6f);
  for (const float seconds : HOP_SECONDS)
    co_await coFlyTo(Vector3((Object()->WorldPosition() + speed * seconds).XY(), restingDepth), seconds);
  Object()->SetActive(false);
}

FrameTask Ball::coDropThroughNet() {
  TrailRendererToggle();
  Picture()->Get<Renderer>()->sortingOrder = IN_NET_ORDER;
  co_await MoveBy(Picture(), {0, -170, 0}, 0.15f, Ease::Linear);
}

// Works one way only: the trails get no length, and nothing here gives it back.
void Ball::TrailRendererToggle() {
  for (const Ref<Trail>& trail : Object()->AllBelow<Trail>()) trail->time = 0;
}

void Ball::PlayPoofEffect(Color smoke) {
  Picture()->SetActive(false);
  launchEffect->SetActive(false);
  poofEffect->Find<Renderer>("smoke")->color = smoke;
  poofEffect->SetActive(true);
}

}  // namespace Velmora
