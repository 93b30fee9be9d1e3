/*
 * Two components for lightning effects. LightningSettings takes its starting values from the
 * renderer's material and then writes its fields back as overrides in each frame.
 * BoldMeterLightningRotateAndScale looks up a target once in Start, then turns its object towards
 * it and scales it by the distance.
 */
#include "game/fx/particles/Lightning.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

// Start and Update both walk this table, so one row covers reading and writing of a number. The
// colour is handled apart because it isn't a float.
constexpr std::pair<std::string_view, float LightningSettings::*> NUMBERS[] = {
    {"_Brightness_Min", &LightningSettings::minBrightness},
    {"_Brightness_Max", &LightningSettings::maxBrightness},
    {"_ElectricitySharpness", &LightningSettings::sharpness},
    {"_NoiseMotionRate", &LightningSettings::motionRate},
    {"_NoiseFrequency", &LightningSettings::frequency},
    {"_NoiseScale", &LightningSettings::scale},
};
// At a distance of 1000 units the object gets 0.695 times `startingScale`.
constexpr float SCALE_FOR_A_UNIT = 0.000695f;

}  // namespace

void LightningSettings::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LightningSettings::color, &LightningSettings::minBrightness,
               &LightningSettings::maxBrightness, &LightningSettings::sharpness,
               &LightningSettings::motionRate, &LightningSettings::frequency, &LightningSettings::scale>();
}

void LightningSettings::Start() {
  Component::Start();
  const Ref<Renderer> bolt = Object()->Get<Renderer>();
  if (!bolt) return;
  // What the material defines replaces the field's value; otherwise the field keeps its own.
  color = bolt->MaterialColor("_Color").value_or(color);
  for (const auto& [name, field] : NUMBERS) this->*field = bolt->MaterialNumber(name).value_or(this->*field);
}

void LightningSettings::Update() {
  const Ref<Renderer> bolt = Object()->Get<Renderer>();
  if (!bolt) return;
  bolt->overrides.Set("_Color", color);
  // Written in every frame, so a field changed at run time shows without further calls.
  for (const auto& [name, field] : NUMBERS) bolt->overrides.Set(name, this->*field);
}

void BoldMeterLightningRotateAndScale::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BoldMeterLightningRotateAndScale::startingScale>();
}

void BoldMeterLightningRotateAndScale::Start() {
  Component::Start();
  targetObject = The<Scene>().Find(TargetName());
  // Without a target, the object keeps the turn and scale that it had.
  if (!targetObject) return;
  TurnToTarget();
  const Vector3 way = targetObject->WorldPosition() - Object()->WorldPosition();
  Object()->SetLocalScale(startingScale * way.XY().Length() * SCALE_FOR_A_UNIT);
}

void BoldMeterLightningRotateAndScale::TurnToTarget() {
  if (!targetObject) return;
  const Vector3 way = targetObject->WorldPosition() - Object()->WorldPosition();
  // Only x and y count: a way of (1, 1) gives 45 degrees and (0, 5) gives 90. The angles about x
  // and y are set to 0.
  Object()->SetWorldAngles({0, 0, std::atan2(way.y, way.x) / RADIANS});
}

}  // namespace Velmora
