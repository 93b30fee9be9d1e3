/*
 * Turns each reported percentage into a show of needle, sounds and effects. PercentageTo decides
 * between setting the needle at once, a rise and a discharge, and chains every show but the first
 * kind behind the one before through `showing`. A discharge drives the needle to full, bursts,
 * sends a bolt to the chip meter, releases the chip claim and only then lets the needle fall. The
 * tasks run on the main view, while the idle glow is a component of its own that Awake adds.
 */
#include "game/table/controllers/BoldPlayMeter.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float ZERO_DEGREE = 110, FULL_DEGREE = -46.7f;
constexpr float BUILD_UP_SECONDS = 0.45f, TURN_SECONDS = 0.6f;
constexpr float FULL_BOLD_ANIMATE_INTERVAL = 2;
/// From the beginning of the burst: when the chip meter begins to crackle, and when the bolt leaves for it.
constexpr float CHIPS_DELAY_SECONDS = 0.5f, DOOBER_DELAY_ANIMATE_INTERVAL = 1.55f;
constexpr float DOOBER_FLY_ANIMATE_INTERVAL = 0.5f;
constexpr float VOLUME = 0.5f;

Ref<MainView> Main() { return ViewManager::GetInstance()->GetMainView(); }

/// None when the effect is missing, or its place has gone.
Task<Ref<SceneObject>> coAddEffect(std::string name, Ref<SceneObject> parent) {
  // The parent is tested only after the load, since it can go while the template is being fetched.
  const Ref<SceneObject> source = co_await coLoadTableTemplate("Prefabs/Effects/BoldMeter/" + name);
  if (!source || !parent) co_return nullptr;
  co_return CopyOnto(source, parent, Vector3());
}

}  // namespace

void BoldPlayMeter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BoldPlayMeter::Needle>();
}

// Linear between the two end angles, and the angle falls as the percentage grows: 0 gives 110, 50
// gives 110 - 156.7 / 2 = 31.65, and 100 gives -46.7. It doesn't clamp; PercentageTo does that
// beforehand.
float BoldPlayMeter::PercentageToDegrees(float percentage) {
  return ZERO_DEGREE + (FULL_DEGREE - ZERO_DEGREE) * percentage / 100;
}

void BoldPlayMeter::Awake() {
  Component::Awake();
  Object()->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [this] { ShowHelp(); });
  Object()->GetOrAdd<BoldIdleEffect>();
}

void BoldPlayMeter::OnDestroy() {
  // This effect hangs on the chip meter and not below this object, so it has to be destroyed
  // separately.
  Destroy(meterEffect);
  Component::OnDestroy();
}

void BoldPlayMeter::ShowHelp() {
  // The level's dialog has just explained it, and now the player taps into the light that shows where it is.
  if (BlackjackTutorialManager::GetInstance()->IsTutorialInProgress(TutorialStep::BoldPlay)) return;
  PlayMainSound(SoundList::SFX_game_card_click, VOLUME);
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), "prefabs/Dialogs/BoldPlayEducationDialog");
  UniversalAnalyticsManager::LogEvent(TrackingCommon::HelpDialogView, {{"st3", "boldplay"}, {"v", "1"}});
}

void BoldPlayMeter::PercentageTo(float percentage, bool isRecovering, Ref<SceneObject> marker,
                                 std::int64_t bonus) {
  percentage = std::clamp(percentage, 0.0f, 100.0f);
  // Only a fall to 0 from something else counts: 60 and then 0 discharges, but a second 0, or a 0
  // as the very first value, doesn't. Clamping comes first, so a negative value counts as 0.
  const bool discharges = percentage == 0 && lastPercentage != 0;
  lastPercentage = percentage;
  // While recovering, the needle jumps to its place without sound, effect or queue. A discharge is
  // still played in full, because its bonus has to be claimed.
  if (isRecovering && !discharges) return Needle->SetLocalAngles({0, 0, PercentageToDegrees(percentage)});
  // Sent at the call, even if earlier shows are still running; the matching end event comes from
  // coDischarge, after the burst.
  if (discharges) BlackjackEventManager::OnBoldPlayDischargeStart();
  // The claim is made at once: should a bet set the chip meter from the balance meanwhile, the bonus is in
  // that, and the claim is forgotten.
  FrameTask next = discharges ? coDischarge(bonus, Main()->AddChipClaim(bonus)) : coRise(percentage);
  // Not on the meter itself, which is switched off when the side bar slides out.
  showing = Main()->StartTask(coAfter(showing, marker, std::move(next)));
}

// `earlier` is the handle that `showing` held before this task replaced it, so the shows form a
// chain. The marker is looked at only after that wait, when its hand may be gone.
FrameTask BoldPlayMeter::coAfter(TaskHandle earlier, Ref<SceneObject> marker, FrameTask next) {
  co_await earlier;
  if (marker) co_await coAddEffect("BoldMoveBurst", marker);
  co_await std::move(next);
}

FrameTask BoldPlayMeter::coTurnTo(float percentage) {
  co_await TurnTo(Needle, {0, 0, PercentageToDegrees(percentage)}, TURN_SECONDS, Ease::SineOut);
}

FrameTask BoldPlayMeter::coRise(float percentage) {
  PlayTableSound("boldmeter_buildup", VOLUME);
  co_await coAddEffect("BoldMeterIncrementSmall", Object());
  co_await GameSeconds(BUILD_UP_SECONDS);
  co_await coTurnTo(percentage);
}

// The needle first goes to 100, because the reported value has already dropped to 0 and full was
// never shown. Building up and turning take 0.45 + 0.6 = 1.05 seconds before the burst is loaded.
FrameTask BoldPlayMeter::coDischarge(std::int64_t bonus, int claimId) {
  co_await GameSeconds(BUILD_UP_SECONDS);
  co_await coTurnTo(100);
  PlayTableSound("boldmeter_discharge", VOLUME);
  VoiceManager::GetInstance()->Say(VoiceLine::BoldPlay);
  if (const Ref<SceneObject> burst = co_await coAddEffect("BoldMeterBurst", Object()))
    burst->Find<RichText>("Sum")->text = "+" + Util::formatNumber(bonus);
  // Started and not awaited, so that it overlaps the 2 seconds below. The bolt leaves after 1.55
  // seconds and flies for 0.5, so it lands at about 2.05, close to the moment of the claim.
  Main()->StartTask(coJumpToChips());
  co_await GameSeconds(FULL_BOLD_ANIMATE_INTERVAL);

  BlackjackEventManager::OnBoldPlayDischargeEnd();
  UniversalAnalyticsManager::LogEvent(
      TrackingBlackjack::BoldPlayPayout,
      {{"st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()},
       {"st3", "BoldPlay"},
       {"v", std::to_string(bonus)}});
  // `claimId` stands for the claim that PercentageTo made before this show was queued.
  EventManager::OnClaimChips(claimId, true);
  co_await coTurnTo(0);
}

FrameTask BoldPlayMeter::coJumpToChips() {
  const Ref<SceneObject> chips = Main()->chipsBezierTarget;
  co_await GameSeconds(CHIPS_DELAY_SECONDS);
  // The field holds a single effect, so the one of an earlier discharge must go before it is
  // overwritten.
  Destroy(meterEffect);
  meterEffect = co_await coAddEffect("BoldTopMeterBurst", chips);
  // Both constants count from the beginning of the burst, so only the difference is left to wait:
  // 1.55 - 0.5 = 1.05 seconds.
  co_await GameSeconds(DOOBER_DELAY_ANIMATE_INTERVAL - CHIPS_DELAY_SECONDS);
  const Ref<SceneObject> bolt = co_await coAddEffect("ElectricJump", Object());
  // Tested again after the waits; without a target the bolt stays where it was made.
  if (chips) MoveWorldTo(bolt, chips->WorldPosition() + Vector3(0, 0, -250), DOOBER_FLY_ANIMATE_INTERVAL);
}

void BoldIdleEffect::Start() {
  Component::Start();
  StartTask(coAddEffect("BoldMeterIdle", Object()));
}

}  // namespace Velmora
