#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Decimal.h"

namespace Velmora {

/// The value by which the half chip goes.
constexpr int HALF_CHIP = 0;
/// From here on a value is a plaque.
constexpr int SMALLEST_PLAQUE = 10000;
/// A chip's object stands at its underside; up from the felt is -z.
constexpr float CHIP_HEIGHT = 29;

/// As few chips as make the amount, the largest first, with the half chip for a rest of exactly a half.
std::vector<int> ChipsFor(Decimal amount);

/// One of every chip and of all that goes with chips, kept out of sight, so that a bet never waits for a
/// load.
class ChipBox : public Component {
 public:
  enum class Prop { Shadow, Arrow, SelectedEffect, DragEffect, SnapEffect, WinningsText };
  static void Describe(ClassTable& table) { Component::Describe(table); }

  FrameTask coFill();
  // None for what couldn't be loaded.
  Ref<SceneObject> NewChip(int value, Ref<SceneObject> parent) const;
  Ref<SceneObject> New(Prop prop, Ref<SceneObject> parent) const;

 private:
  Task<Ref<SceneObject>> coKeep(std::string bundle, std::string path);

  Ref<SceneObject> shelf;
  std::map<int, Ref<SceneObject>> chips;
  std::map<Prop, Ref<SceneObject>> props;
};

/// Below a chip: it falls away from the light however the chip is turned.
class ChipShadow : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void LateUpdate() override;
};

}  // namespace Velmora
