#pragma once
#include <vector>

#include "engine/motion/Ease.h"
#include "engine/tasks/FrameTask.h"
#include "game/views/SubViewController.h"

namespace Velmora {

NAMED_ENUM(MixupType, Upper, Over, Under);

/// A way from one place of the coconuts to another.
struct Mixup {
  static void Describe(ClassTable& table);
  /// With a `SplineCurveCatmullRom`.
  Ref<SceneObject> SplineObject;
  MixupType MixPosition = MixupType::Upper;
};

/// One of the three things that are mixed up.
struct CoconutEntry {
  static void Describe(ClassTable& table);
  Ref<SceneObject> Coconut;
  /// Where it is now, 0 to 2.
  int Position = 0;
};

/// A pearl under one of three coconuts, which change places ever faster. It is only a show: any tap finds the
/// pearl, and nothing is paid. It begins by itself, and ends with `TransitionFromTableBonus`.
class MixupPickBonusSubView : public SubViewController {
 public:
  static void Describe(ClassTable& table);

  /// The first holds "Pearl" with its "PearlRevealEffect"; the coconut hangs from its rotator.
  Ref<SceneObject> GameContainer, CenterCoconut, CenterCoconutRotator;
  Ref<SceneObject> DustTrailEffect, DustStormEffect, GameDescriptionText;
  std::vector<CoconutEntry> Coconuts;
  std::vector<Mixup> Mixup01, Mixup12, Mixup02;
  Ease EaseType = Ease::SineInOut;
  /// Seconds for a swap: at first, the least, and what it loses at each change.
  float TimePerCycle = 1.5f, MinTimePerCycle = 0.15f, ChangePerCycle = 0.25f;
  /// Swaps before the first change, and how many more before each further one.
  int CyclesBeforeChange = 1, IncreasePerCycle = 3;

  void Start() override;

 private:
  FrameTask coPlay();
  FrameTask RunIntro();
  FrameTask HidePearl();
  FrameTask RunMixup();
  void Swap(float seconds);
  FrameTask RevealPearl();

  Ref<SceneObject> Pearl;
};

}  // namespace Velmora
