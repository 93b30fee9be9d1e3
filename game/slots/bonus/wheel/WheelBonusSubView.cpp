/*
 * Leads a wheel bonus from its set-up through one or two spins. PrepareView reads the state,
 * builds the wheel and then the layout's own view; after the opening AllowSpin frees the button,
 * and a press starts the layout's coPlaySpin. That one calls coSpinTo for the turning, reports to
 * the server, and calls AllowSpin again if a second spin follows. The flag isReadyToSpin ties
 * these together: a press uses it up, and tasks that were waiting look at it to learn whether the
 * player has already gone on.
 */
#include "game/slots/bonus/wheel/WheelBonusSubView.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/bonus/wheel/WheelBonusCore.h"
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"

namespace Velmora {
namespace {

// The minimum must outlast the wheel's rampUpTime, 1 second by default, because stopping cuts off
// the task that speeds it up.
constexpr float MIN_SPIN_TIME = 2, INVITATION_SECONDS = 4;

Ref<WheelGameEffectsController> Effects() { return WheelGameEffectsController::Get(); }

}  // namespace

void WheelBonusSubView::Describe(ClassTable& table) {
  BonusSubView::Describe(table);
  table.Fields<&WheelBonusSubView::wheelCore>();
}

FrameTask WheelBonusSubView::PrepareView() {
  // The state comes first because the layouts choose their view by it, and the wedges come before
  // the view because texts for unbuilt wedges are dropped.
  SetWheelBonusState();
  co_await wheelCore->BuildWheel();
  co_await BuildGameView();
  co_await BonusSubView::PrepareView();
}

FrameTask WheelBonusSubView::PlayOpeningAnimation() {
  co_await BonusSubView::PlayOpeningAnimation();
  // Needs the spin button, so CreateSpinButton must have run by now.
  AllowSpin();
}

Ref<SceneObject> WheelBonusSubView::CreateSpinButton(Ref<SceneObject> source,
                                                     NinePointAnchor::Location location, float xOffset,
                                                     float yOffset) {
  const Ref<SceneObject> button = InstantiateAndAnchorTemplate(source, location, {xOffset, yOffset, -150});
  spinButton = button->Get<SpinButton>();
  spinButton->ButtonPressedEvent.Subscribe(*this, [this] { SpinButtonPressed(); });
  // Stays off until AllowSpin.
  spinButton->SetButtonEnabled(false);
  return button;
}

void WheelBonusSubView::callAddGlowEffect() { spinButton->AddIdleGlow(); }

void WheelBonusSubView::AllowSpin() {
  isReadyToSpin = true;
  spinButton->SetButtonEnabled(true);
}

void WheelBonusSubView::SpinButtonPressed() {
  // Taking the permission in the same step as testing it lets one AllowSpin start no more than one
  // spin.
  if (IsComplete() || !std::exchange(isReadyToSpin, false)) return;
  spinButton->SetButtonEnabled(false);
  Effects()->ClearWheelEffects();
  PlayMainSound(SoundList::SFX_bonuswheel_spin_buttonclick, 0.5f);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::WheelBonusSpin,
                                      {{"st2", GameName()}, {"st3", "Wheel"}});
  StartTask(coPlaySpin());
}

FrameTask WheelBonusSubView::coSpinTo(int wheelIndex) {
  wheelCore->Spin();
  co_await GameSeconds(MIN_SPIN_TIME);
  co_await wheelCore->StopSpinAtWedgeIndex(wheelIndex);
  co_await GameSeconds(0.5f);
  // IsSpinning thus stays true through the half second of rest as well.
  wheelCore->SetStatusStopped();
}

void WheelBonusSubView::ShowChipWheelDisplay() {
  std::vector<std::string> values;
  for (const int chips : GetChipWheelSlices()) values.push_back(ChipLabel(chips));
  ShowValues(std::move(values), false);
}

std::string WheelBonusSubView::ChipLabel(int chips) const {
  return ConcatNumbers::formatNumberShort(chips, 10'000, 1'000'000, false);
}

void WheelBonusSubView::ShowValues(std::vector<std::string> values, bool shouldShowEffects) {
  // The colour must change before the texts, since each wedge is recoloured as its text is set.
  // GetLargestValueIndex has to fit the values shown now, chips or multipliers.
  wheelCore->SetMaxWedgeColor(GetLargestValueIndex());
  StartTask(wheelCore->updateDisplayValues(std::move(values), shouldShowEffects));
}

FrameTask WheelBonusSubView::coInviteToMultiply() {
  co_await GameSeconds(INVITATION_SECONDS);
  // The player may have pressed during the wait, and then the hint would come too late.
  if (isReadyToSpin) Effects()->DisplayHintText(Localized("WHEEL_MULTIPLY"), true);
}

// When the chip spin is already done, the chip values still go on first, so that the effect is
// made while the won wedge bears its chips; the multipliers replace them afterwards.
FrameTask WheelBonusSingleMultiplier::BuildGameView() {
  multiplies = GetHasChipWheelBeenShown();
  ShowChipWheelDisplay();
  if (!multiplies) co_return Effects()->DisplayHintText(Localized("WHEEL_SPIN"), false);
  Effects()->CreateWedgeEffect(wheelCore->GetWedge(GetChipWheelStopIndex()), "", {.instant = true});
  ShowMultiWheelDisplay(false);
  StartTask(coInviteToMultiply());
}

void WheelBonusSingleMultiplier::ShowMultiWheelDisplay(bool shouldShowEffects) {
  // Set before the texts because it decides their size and direction; it stays set from here on.
  wheelCore->horizontalDisplay = true;
  std::vector<std::string> values;
  for (const int multiplier : GetMultiplierWheelSlices()) values.push_back(std::to_string(multiplier) + "X");
  ShowValues(std::move(values), shouldShowEffects);
}

FrameTask WheelBonusSingleMultiplier::coPlaySpin() {
  if (multiplies) {
    // A player who presses early spins before the first run has put the multipliers on, so they
    // are set here at once.
    ShowMultiWheelDisplay(false);
    co_await coSpinTo(GetMultiplierWheelStopIndex());
    Effects()->CreateWedgeEffect(wheelCore->GetWedge(GetMultiplierWheelStopIndex()), GameName(),
                                 {.shouldAdd = false});
    SendMultiCompleteMessageToServer();
    co_await BonusGameFinalize();
    co_return;
  }
  co_await coSpinTo(GetChipWheelStopIndex());
  // Must precede AllowSpin, or a quick press would spin for chips a second time.
  multiplies = true;
  SendChipCompleteMessageToServer();
  AllowSpin();
  Effects()->CreateWedgeEffect(wheelCore->GetWedge(GetChipWheelStopIndex()), "", {});
  co_await coInviteToMultiply();
  co_await GameSeconds(0.1f);
  // After an early press the second spin is already under way, and its wedges are left alone.
  if (isReadyToSpin) ShowMultiWheelDisplay(true);
}

FrameTask WheelBonusSliceMultiplier::BuildGameView() {
  ShowChipWheelDisplay();
  if (currentWheelState == WheelState::Chip)
    co_return Effects()->DisplayHintText(Localized("WHEEL_SPIN"), false);
  Effects()->CreateWedgeEffect(wheelCore->GetWedge(0), "", {.instant = true});
  StartTask(coInviteToMultiply());
}

// A slice of 0 chips stands for a multiplier: 5 gives "5X". While the bonus has none, each such
// wedge shows a random number instead. The X also keeps the text on one line.
std::string WheelBonusSliceMultiplier::ChipLabel(int chips) const {
  if (chips != 0) return WheelBonusSubView::ChipLabel(chips);
  return GetMultiplier().value_or(The<Random>().Whole(3, 10)).Text() + "X";
}

// Without a multiplier the state goes from Chip straight to Complete; with one it passes through
// Froggy, which allows a second spin. Either way the chip message goes out once, after the last
// spin.
FrameTask WheelBonusSliceMultiplier::coPlaySpin() {
  const int stop = GetChipWheelStopIndex();
  co_await coSpinTo(stop);
  const bool hasMultiplier = GetMultiplier().has_value();
  Effects()->CreateWedgeEffect(wheelCore->GetWedge(stop), "",
                               {.shouldShowAnimation = hasMultiplier, .shouldAdd = !hasMultiplier});
  if (!hasMultiplier || currentWheelState == WheelState::Froggy) {
    currentWheelState = WheelState::Complete;
    co_return SendChipCompleteMessageToServer();
  }
  // Set before the button is freed, so that the next spin is taken as the last one.
  currentWheelState = WheelState::Froggy;
  SendShowMultiplierMessageToServer();
  AllowSpin();
  co_await coInviteToMultiply();
}

}  // namespace Velmora
