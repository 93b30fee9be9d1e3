/*
 * The hourly bonus is polled in each frame, and a change between due and not due switches the
 * button, its pinwheel and the choice of the corner's button. A press starts one task that runs
 * the promo trigger, asks the server to spin, opens the celebration and then claims. While that
 * task runs, Update moves just the countdown and leaves canAward alone. Once it has ended, Update
 * compares again, so a bonus that is still due can be collected again without further handling.
 */
#include "game/player/bonuses/HourlyBonusTickerController.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/RewardCelebrationController.h"
#include "game/net/GameServer.h"
#include "game/net/models/TimedBonuses.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/bonuses/BonusButtons.h"
#include "game/player/bonuses/LowerRightCornerBonusController.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

constexpr std::string_view PINWHEEL = "Bundles/main/prefabs/widgets/HourlyBonusEffect";
constexpr std::string_view FIRST_COLLECTED_KEY = "FirstHourlyBonusCollected";

bool IsDue() { return TimedBonusManager::GetInstance()->CanShowHourlyBonus(); }

void RecordClaim(const BonusWheelResult& result) {
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::HourlyBonusCollect,
      {{"st3", result.spinResultType}, {"v", result.spinResultsValue.Text()}});
  KeyValueStore& store = The<KeyValueStore>();
  // The stored flag keeps the event for the first claim from being logged twice from the same
  // store. It is saved before that event is logged.
  if (store.GetInteger(FIRST_COLLECTED_KEY) != 0) return;
  store.SetInteger(FIRST_COLLECTED_KEY, 1);
  store.Save();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::FirstHourlyBonusCollect);
}

}  // namespace

void HourlyBonusTickerController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&HourlyBonusTickerController::collectButton, &HourlyBonusTickerController::timerCtrl,
               &HourlyBonusTickerController::effectAnchor>();
  table.Operations<&HourlyBonusTickerController::OnCollect>();
}

void HourlyBonusTickerController::Start() {
  Component::Start();
  EventManager::LockView.Subscribe(*this, [this] { SetViewLocked(true); });
  EventManager::UnlockView.Subscribe(*this, [this] { SetViewLocked(false); });
  // This comes before the registration below, which may update the corner at once and then reads
  // canAward.
  EnableCollect(IsDue());
  LowerRightCornerBonusController::GetInstance()->SetHourlyBonusButton(this);
}

// Asking in every frame also follows a change of the account, and a long stay in another application.
void HourlyBonusTickerController::Update() {
  timerCtrl->ShowTime(TimedBonusManager::GetInstance()->SecondsToHourlyBonus());
  // A running collection has switched canAward off itself; without this check a bonus that is
  // still due would be switched on again in the middle of it.
  if (collecting.IsRunning() || IsDue() == canAward) return;
  // The two differ here, so the opposite of canAward is the new state. From here on canAward holds
  // that new state.
  EnableCollect(!canAward);
  LowerRightCornerBonusController::GetInstance()->UpdateHudItems();
  if (!canAward) return;
  PlayMainSound(SoundList::SFX_hourly_bonus_shimmer_loop, 0.5f);
}

void HourlyBonusTickerController::EnableCollect(bool enable) {
  canAward = enable;
  collectButton->SetButtonEnabled(canAward && !viewLocked);
  // The old effect goes first, so that enabling twice in a row doesn't leave two pinwheels on the
  // anchor.
  Destroy(pinwheelEffect);
  if (canAward)
    pinwheelEffect = EffectsManager::GetInstance()->CreateAndAttachEffects(PINWHEEL, effectAnchor);
}

void HourlyBonusTickerController::SetViewLocked(bool isLocked) {
  // A lock touches just the button. The pinwheel and canAward stay as they are, so unlocking
  // brings back the right state, even if the bonus became due in the meantime.
  viewLocked = isLocked;
  collectButton->SetButtonEnabled(canAward && !viewLocked);
}

void HourlyBonusTickerController::OnCollect() {
  if (canAward) collecting = StartTask(coOnCollect());
}

FrameTask HourlyBonusTickerController::coOnCollect() {
  // With canAward off, a further press in OnCollect does nothing while this task is waiting.
  EnableCollect(false);
  co_await PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::HourlyBonusPress);
  // The promo step may take a while, so whether the bonus is due is asked again before the server
  // is.
  if (IsDue()) co_await coCollect();
  LowerRightCornerBonusController::GetInstance()->UpdateHudItems();
}

FrameTask HourlyBonusTickerController::coCollect() {
  const auto wheel = co_await GameServer::GetInstance()->HourlyBonusWheel_Spin();
  if (!wheel) {
    KQLog::LogError("Server messaging failure to Collect HourlyBonus");
    // The next bonus time is left as it was, so the bonus can still be due and Update can offer it
    // again.
    co_return EventManager::OnUnlockView();
  }
  // The new time is set before anyone is told, so that those who ask during the event or the
  // corner's update no longer find the old one.
  TimedBonusManager::GetInstance()->SetHourlyBonus(wheel->nextBonusWheelAt);
  EventManager::OnHourlyBonusComplete();
  LowerRightCornerBonusController::GetInstance()->UpdateHudItems();
  // The celebration runs as a task of the dialog and isn't awaited, so the claim below goes out
  // while it plays. Without a dialog the claim is made all the same.
  if (const Ref<RewardCelebrationController> dialog = RewardCelebrationController::Open())
    dialog->StartTask(dialog->LaunchCelebration(wheel->bonusWheelResult.spinResultsValue.ToInt64(), 0, 0));
  // A claim that fails leaves no analytics record and doesn't use up the flag for the first one.
  if (!co_await GameServer::GetInstance()->HourlyBonusWheel_Claim()) co_return;
  // A start-up answer from before the claim has called it due again.
  TimedBonusManager::GetInstance()->SetHourlyBonus(wheel->nextBonusWheelAt);
  RecordClaim(wheel->bonusWheelResult);
}

}  // namespace Velmora
