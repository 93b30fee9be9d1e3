/*
 * Builds a prize wheel from wedge templates, spins it, and brings it to rest on a chosen wedge,
 * with a flap that clicks over the pegs. A spin is a task of its own: Spin starts it, and it
 * speeds up and then turns evenly until StopSpinAtWedgeIndex stops that task and does the turning
 * itself. Both move the wheel through SetCurrentAngle, and the flap reads the resulting angle in
 * LateUpdate for its tilt and clicks. In return the flap can tell the wheel, through
 * requestRotateBackValue, how far to settle at the end.
 */
#include "game/slots/bonus/wheel/WheelBonusCore.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"

namespace Velmora {
namespace {

constexpr float GLINT_SECONDS = 5, CLICK_SECONDS = 0.045f;
/// A back-in ease ends so many times as fast as an even way.
constexpr float RAMP_END_SLOPE = 4.70158f;
// Settling across a whole gap of 9 degrees takes 1.6 seconds, a shorter way its share of that.
constexpr float SETTLE_SECONDS_PER_DEGREE = 1.6f / 9;

std::string LetterUnderLetter(std::string_view text) {
  std::string column;
  for (const char letter : text) column += column.empty() ? std::string{letter} : std::string{'\n', letter};
  return column;
}

}  // namespace

void WheelBonusCore::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = WheelBonusCore;
  table.Fields<&Self::wheelSections, &Self::rampUpTime, &Self::rampUpTargetAngle, &Self::wheelStopAnglePad,
               &Self::excessVelocityScale, &Self::DefaultAngle, &Self::wheelStartOffsetAngle,
               &Self::horizontalDisplay>();
}

FrameTask WheelBonusCore::BuildWheel() {
  setWedgeIndexColors();
  StartTask(IdlePass());
  for (int index = 0; index < wheelSections; ++index) {
    const Ref<SceneObject> source = co_await GetWedgeTemplate(index);
    const Ref<SceneObject> wedge = Copy(source, {.parent = Object(), .position = Vector3(0, 0, 5)});
    // With ten sections wedge 1 hangs at -36 degrees, so turning the wheel by +36 brings it to the
    // top.
    if (wedge) wedge->SetLocalAngles({0, 0, -360.f * float(index) / float(wheelSections)});
    // An empty wedge is kept too, so that a place in this list stays the wedge's index.
    wheelPiecesReference.push_back(wedge);
    co_await ApplyTreatmentToWedgeAtIndex(wedge, index);
  }
  co_await BuildDecor();
  Object()->SetLocalAngles({0, 0, wheelStartOffsetAngle});
}

Ref<SceneObject> WheelBonusCore::GetWedge(int index) const {
  return index >= 0 && index < std::ssize(wheelPiecesReference) ? wheelPiecesReference[index] : nullptr;
}

// The list is taken by value because the loop may wait between wedges, and the caller's own list
// need not last that long.
FrameTask WheelBonusCore::updateDisplayValues(std::vector<std::string> values, bool shouldShowEffects) {
  if (shouldShowEffects) PlayMainSound(SoundList::SFX_thld_bonuswheel_sliceflash, 0.5f);
  for (int index = 0; index < std::ssize(values); ++index) {
    if (!GetWedge(index)) continue;
    updateWedgeColor(index);
    const std::string& value = values[index];
    const Ref<RichText> label = GetWedge(index)->FirstBelow<RichText>();
    updateDisplayValue(value, index);
    label->Object()->SetLocalScale(horizontalDisplay ? 0.4f : 0.3f);
    if (Contains(value, "COLLECT")) {
      label->Object()->SetLocalScale(0.2f);
      label->Object()->SetLocalPosition({0, 350, -1});
      label->color = Color::Hex(0x000000);
    }
    if (shouldShowEffects) co_await GameSeconds(0.05f);
  }
}

void WheelBonusCore::updateDisplayValue(std::string value, int index) {
  if (!GetWedge(index)) return;
  // "5X" stays on one line, while "250" becomes 2, 5 and 0 on three lines unless the texts run
  // along the rim.
  const bool isLevel = horizontalDisplay || value.find('X') != value.npos;
  GetWedge(index)->FirstBelow<RichText>()->text = isLevel ? value : LetterUnderLetter(value);
}

// The old largest wedge takes over the colour of the new one, which turns white. Wedge 0 counts as
// the largest at first, so its own entry is overwritten as soon as another is chosen. Both indices
// must lie within wedgeIndexColors, or at() throws.
void WheelBonusCore::SetMaxWedgeColor(int largestIndex) {
  if (largestIndex == lastLargestSlice) return;
  wedgeIndexColors.at(lastLargestSlice) = std::exchange(wedgeIndexColors.at(largestIndex), Color());
  lastLargestSlice = largestIndex;
}

// Counts the time in which currentAngle stays the same from frame to frame; any turn sets it back
// to 0, and so does a glint.
FrameTask WheelBonusCore::IdlePass() {
  for (float idle = 0;;) {
    const float before = currentAngle;
    co_await NextFrame();
    idle = currentAngle == before ? idle + Object()->StepSeconds() : 0;
    if (idle <= GLINT_SECONDS) continue;
    WheelGameEffectsController::Get()->PlayGlintAnimation(getGlintOffset());
    idle = 0;
  }
}

void WheelBonusCore::SetCurrentAngle(float angle) {
  currentAngle = angle;
  Object()->SetLocalAngles({0, 0, currentAngle + offsetAngle});
}

void WheelBonusCore::TurnOn() {
  SetCurrentAngle(currentAngle + rotationalVelocity * Object()->StepSeconds());
}

void WheelBonusCore::Spin() {
  isSpinning = true;
  // The present tilt moves into offsetAngle, so currentAngle can start from 0 without a visible
  // jump.
  offsetAngle = WheelBonusFlipper::sanitizeAngle(Object()->LocalAngles().z);
  currentAngle = 0;
  // The ease t²(2.70158t - 1.70158) has the slope 4.70158 at its end. With 180 degrees in 1 second
  // that makes about 846 degrees per second, so the even turning goes on at the speed the ramp
  // ends with.
  rotationalVelocity = RAMP_END_SLOPE * rampUpTargetAngle / rampUpTime;
  ReplaceTask(spinning, SpinHelper());
}

FrameTask WheelBonusCore::SpinHelper() {
  co_await TweenTo(Ref<WheelBonusCore>(this), &WheelBonusCore::CurrentAngle, &WheelBonusCore::SetCurrentAngle,
                   rampUpTargetAngle, rampUpTime, Ease::BackIn);
  // Has no end of its own; it turns until the task is stopped or replaced.
  while (true) {
    co_await NextFrame();
    TurnOn();
  }
}

FrameTask WheelBonusCore::StopSpinAtWedgeIndex(int index) {
  spinning.Stop();
  const float direction = rotationalVelocity < 0 ? -1 : 1, section = 360.f / float(wheelSections);
  const float topSpeed = std::abs(rotationalVelocity);
  // Wedge 3 of ten lies at 108 degrees; less an offset of 4.5, the target is 103.5. The random
  // part moves it by up to a third of a wedge, 12 degrees here, so the rest stays clear of the
  // wedge's edges.
  float target = DefaultAngle + section * (float(index) + The<Random>().Float(-1, 1) / 3) - offsetAngle;
  const auto left = [&] { return (target - currentAngle) * direction; };
  // Adds the fewest whole turns that leave at least wheelStopAnglePad to go. At angle 1000 a
  // target of 103.5 gets three turns and becomes 1183.5, with 183.5 left.
  target += direction * 360 * std::ceil((wheelStopAnglePad - left()) / 360);

  while (topSpeed > 0 && left() > 1) {
    // Speed falls with the way that is left: at the default scale, 90 of 180 degrees left means
    // half speed. It would never quite reach the target this way, so the loop ends within 1 degree
    // of it.
    const float slowed = left() < wheelStopAnglePad ? excessVelocityScale * left() / wheelStopAnglePad : 1;
    rotationalVelocity = direction * topSpeed * std::min(slowed, 1.f);
    co_await NextFrame();
    TurnOn();
  }
  // A long frame may have carried it beyond, and one that never turned has not come at all.
  if (std::abs(left()) > 1) SetCurrentAngle(target);

  // Without a flap the wheel rolls 2 degrees on in half a second.
  const float settling = requestRotateBackValue ? requestRotateBackValue() : 2;
  co_await TweenTo(Ref<WheelBonusCore>(this), &WheelBonusCore::CurrentAngle, &WheelBonusCore::SetCurrentAngle,
                   currentAngle + settling,
                   requestRotateBackValue ? std::abs(settling) * SETTLE_SECONDS_PER_DEGREE : 0.5f,
                   Ease::BounceOut);
}

void WheelBonusFlipper::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&WheelBonusFlipper::degreesBetweenNotches, &WheelBonusFlipper::flippeMaxAngle>();
}

void WheelBonusFlipper::setTargetWheel(Ref<WheelBonusCore> wheel) {
  wheelInfo = wheel;
  // Halfway between two pegs 9 degrees apart this gives -4.51: back to the last peg and a hair
  // past it.
  wheel->requestRotateBackValue = [flap = Ref<WheelBonusFlipper>(this)] {
    return flap ? -0.01f - flap->degreesBetweenNotches * flap->flipperRatio : 0;
  };
}

// Rounding down makes it work for negative angles too: -30 becomes 330, and 725 becomes 5.
float WheelBonusFlipper::sanitizeAngle(float angle) { return angle - 360 * std::floor(angle / 360); }

void WheelBonusFlipper::LateUpdate() {
  if (!wheelInfo) return;
  const float pegs = wheelInfo->CurrentAngle() / degreesBetweenNotches;
  // At 40 degrees and 9 per notch, pegs is 4.44 and the flap tilts by 0.44 of its greatest angle.
  // Cutting toward zero gives a wheel that turns the other way a negative ratio, so the flap leans
  // to the other side.
  flipperRatio = pegs - std::trunc(pegs);
  Object()->SetLocalAngles({0, 0, flipperRatio * flippeMaxAngle});
  const int notch = int(std::floor(pegs));
  if (std::exchange(currentNotch, notch) != notch) shouldPlaySFX = true;
  // A fast wheel passes pegs quicker than clicks may follow each other. A click that comes too
  // soon stays pending, and several pegs passed meanwhile share one.
  if (shouldPlaySFX && sinceClick > CLICK_SECONDS) {
    PlayMainSound(SoundList::SFX_bonuswheel_clicker_V2, 0.6f);
    shouldPlaySFX = false;
    sinceClick = 0;
  }
  sinceClick += Object()->StepSeconds();
}

}  // namespace Velmora
