/*
 * Runs a shell game with three coconuts, from Start to its own removal. coPlay waits for the
 * phases in turn, and their order matters: hiding finds the pearl and hangs it and the rotator
 * from the middle coconut, the swaps carry them along, and the reveal undoes the hanging. Where a
 * coconut stands is kept in its entry's Position, which Swap updates.
 */
#include "game/table/bonus/MixupPickBonusSubView.h"

#include <algorithm>

#include "engine/draw/Renderer.h"
#include "engine/input/Touches.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/events/BlackjackEventManager.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"

namespace Velmora {
namespace {

using Self = MixupPickBonusSubView;

constexpr struct {
  int first, second;
  std::vector<Mixup> Self::* ways;
} PAIRS[] = {{0, 1, &Self::Mixup01}, {1, 2, &Self::Mixup12}, {0, 2, &Self::Mixup02}};

/// The dust rises when only this part of the speeding up is left.
constexpr float TRAIL_BELOW = 0.7f, STORM_BELOW = 0.5f;
constexpr float PEARL_HEIGHT = 38;

void SwapParentage(Ref<SceneObject> parent, Ref<SceneObject> child) {
  // The child must leave first; hanging the parent from it before that would close a circle.
  child->SetParent(parent->Parent());
  parent->SetParent(child);
}

}  // namespace

void Mixup::Describe(ClassTable& table) { table.Fields<&Mixup::SplineObject, &Mixup::MixPosition>(); }

void CoconutEntry::Describe(ClassTable& table) {
  table.Fields<&CoconutEntry::Coconut, &CoconutEntry::Position>();
}

void MixupPickBonusSubView::Describe(ClassTable& table) {
  SubViewController::Describe(table);
  table
      .Fields<&Self::GameContainer, &Self::CenterCoconut, &Self::CenterCoconutRotator, &Self::DustTrailEffect,
              &Self::DustStormEffect, &Self::GameDescriptionText, &Self::Coconuts, &Self::Mixup01,
              &Self::Mixup12, &Self::Mixup02, &Self::EaseType, &Self::TimePerCycle, &Self::MinTimePerCycle,
              &Self::ChangePerCycle, &Self::CyclesBeforeChange, &Self::IncreasePerCycle>();
}

void MixupPickBonusSubView::Start() {
  SubViewController::Start();
  StartTask(coPlay());
}

FrameTask MixupPickBonusSubView::coPlay() {
  co_await RunIntro();
  co_await HidePearl();
  co_await RunMixup();
  co_await Until([] { return The<Touches>().Primary().wentDown; });
  co_await RevealPearl();
  co_await GameSeconds(2.6f);
  Destroy(Object());
  BlackjackEventManager::OnTransitionFromTableBonus();
}

FrameTask MixupPickBonusSubView::RunIntro() {
  GameDescriptionText->SetActive(true);
  GameDescriptionText->SetLocalY(GameDescriptionText->LocalPosition().y + 1000);
  MoveBy(GameDescriptionText, {0, -1000, 0}, 0.25f);
  co_await GameSeconds(2);
  MoveBy(GameDescriptionText, {0, -2000, 0}, 0.35f);
  co_await GameSeconds(0.5f);
  GameDescriptionText->SetActive(false);
}

FrameTask MixupPickBonusSubView::HidePearl() {
  TurnTo(CenterCoconutRotator, {0, 69, 0}, 0.35f);
  co_await GameSeconds(0.5f);
  Pearl = GameContainer->Find("Pearl");
  // Brings the pearl to a local height of 38 from wherever it is: from 100 it moves by -62.
  MoveBy(Pearl, {0, PEARL_HEIGHT - Pearl->LocalPosition().y, 0}, 0.6f);
  co_await GameSeconds(0.75f);
  co_await TurnTo(CenterCoconutRotator, {}, 0.35f);
  SwapParentage(CenterCoconutRotator, CenterCoconut);
  Pearl->SetParent(CenterCoconut);
}

FrameTask MixupPickBonusSubView::RunMixup() {
  co_await GameSeconds(1);
  int swaps = CyclesBeforeChange;
  // With the default values the swaps take 1.5, 1.25, 1, 0.75, 0.5 and 0.25 s, in runs of 1, 4, 7,
  // 10, 13 and 16. The trail starts at 1 s, where 0.63 is left, and the storm at 0.75 s, where
  // 0.44 is left. ChangePerCycle must be above 0, or the loop doesn't end.
  for (float seconds = TimePerCycle; seconds > MinTimePerCycle; seconds -= ChangePerCycle) {
    const float left = (seconds - MinTimePerCycle) / (TimePerCycle - MinTimePerCycle);
    DustTrailEffect->SetActive(left < TRAIL_BELOW);
    DustStormEffect->SetActive(left < STORM_BELOW);
    for (int i = 0; i < swaps; ++i) {
      Swap(seconds);
      co_await GameSeconds(seconds);
    }
    swaps += IncreasePerCycle;
  }
}

void MixupPickBonusSubView::Swap(float seconds) {
  const auto& pair = PAIRS[The<Random>().Whole(int(std::size(PAIRS)))];
  const auto first = std::ranges::find(Coconuts, pair.first, &CoconutEntry::Position);
  const auto second = std::ranges::find(Coconuts, pair.second, &CoconutEntry::Position);
  std::vector<Mixup> ways = this->*pair.ways;
  // Without both coconuts or a way between them this swap is skipped, but RunMixup still waits its
  // time.
  if (first == Coconuts.end() || second == Coconuts.end() || ways.empty()) return;

  // Two different ones, unless there is only one.
  The<Random>().Shuffle(ways);
  const auto pointsOf = [](const Mixup& way) {
    return way.SplineObject->Get<SplineCurveCatmullRom>()->GetSplinePointList();
  };
  // The splines must run from the lower place to the higher: the first coconut follows one
  // forwards, the second follows another backwards. A single way serves both, in opposite
  // directions.
  std::vector<Vector3> back = pointsOf(ways.back());
  std::ranges::reverse(back);
  MoveWorldAlong(first->Coconut, pointsOf(ways.front()), seconds, EaseType);
  MoveWorldAlong(second->Coconut, back, seconds, EaseType);
  // Changed as soon as the moves begin; the next swap comes after the same number of seconds, so
  // it looks the coconuts up by their new places.
  std::swap(first->Position, second->Position);
}

FrameTask MixupPickBonusSubView::RevealPearl() {
  co_await NextFrame();
  // The pearl leaves the coconut before that turns, so it stays where it is while the shell opens.
  Pearl->SetParent(GameContainer);
  SwapParentage(CenterCoconut, CenterCoconutRotator);
  const Ref<SceneObject> effect = Pearl->Find("PearlRevealEffect");
  effect->SetActive(true);
  TurnTo(CenterCoconutRotator, {45, 75, 70}, 0.25f);
  co_await GameSeconds(0.5f);
  effect->Get<ParticleSystem>()->Stop();
}

}  // namespace Velmora
