/*
 * Fills a bar from the last collection time to the next and claims the points when the time is up.
 * News of the timer sets the times and the availability that Update reads; Update starts one claim
 * at a time, and a claim that fails sets the time before which no other is sent. A paid one shows
 * its banner in a task of its own, so the claim itself ends at once.
 */
#include "game/hud/accumulators/LoyaltyTimerHud.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/flights/MeterClaim.h"
#include "game/net/GameServer.h"
#include "game/net/models/Loyalty.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/player/TimedBonusManager.h"
#include "game/ui/ProgressBarController.h"

namespace Velmora {
namespace {

constexpr float BANNER_SECONDS = 2.5f, SCALE_SECONDS = CommonConfig::DIALOG_SCALE_INTERVAL;
constexpr double SECONDS_AFTER_FAILURE = 60;

// The server's clock, so that the bar and the due time don't depend on how the device's is set.
DateTime Now() { return TimedBonusManager::GetInstance()->GetServerTime(); }

}  // namespace

void LoyaltyTimerHud::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LoyaltyTimerHud::lpBar, &LoyaltyTimerHud::timerBanner, &LoyaltyTimerHud::timerBannerLPText,
               &LoyaltyTimerHud::timerCheckMark>();
}

void LoyaltyTimerHud::Awake() {
  Component::Awake();
  timerBanner->SetActive(false);
  // The bar counts from now, since no earlier collection time is read here. The direct call below
  // applies what the player manager already holds, without waiting for the first event.
  lastCollectTime = Now();
  EventManager::LoyaltyTimerUpdate.Subscribe(*this, &LoyaltyTimerHud::handleLoyaltyTimerUpdate);
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  handleLoyaltyTimerUpdate(player->nextLoyalyTimerAvailable, player->loyaltyTimerIsAvailable);
}

void LoyaltyTimerHud::handleLoyaltyTimerUpdate(DateTime next, bool available) {
  retryTime = 0;
  // Only a change from unavailable to available restarts the bar; repeated news leaves its start
  // alone, so it doesn't jump back.
  if (available && !loyaltyCollectionAvailable) lastCollectTime = Now();
  loyaltyCollectionAvailable = available;
  nextCollectTime = next;
  timerCheckMark->SetActive(!available);
  lpBar->Object()->SetActive(available);
}

void LoyaltyTimerHud::Update() {
  if (!loyaltyCollectionAvailable || collecting.IsRunning() || RealTime() < retryTime) return;
  const double remaining = (nextCollectTime - Now()).TotalSeconds();
  const double period = (nextCollectTime - lastCollectTime).TotalSeconds();
  // With 600 seconds between the two times and 360 left, the bar stands at 0.4. A period of 0 or
  // less counts as full, which avoids the division.
  lpBar->SetProgressMeter(period > 0 ? float(1 - remaining / period) : 1);
  if (remaining <= 0) collecting = StartTask(coCollectLoyalty());
}

FrameTask LoyaltyTimerHud::coCollectLoyalty() {
  const auto answer = co_await GameServer::GetInstance()->LoyaltyTimer_Claim();
  if (!answer) {
    retryTime = RealTime() + SECONDS_AFTER_FAILURE;
    lastCollectTime = Now();
    // The server may have paid although its answer was lost, so the balance is fetched.
    if (answer.WhyNot().mayHaveActed) StartTask(coFetchPoints());
  } else if (!answer->claimSuccess) {
    // A refusal names its own waiting time, used in place of the fixed one.
    retryTime = RealTime() + answer->secondsRemaining;
    // It may be the repetition of one that was paid, and whose answer was lost.
    StartTask(coFetchPoints());
  } else {
    lastCollectTime = Now();
    StartTask(coShowCollectLoyalty(answer->amount.ToInt64()));
  }
}

FrameTask LoyaltyTimerHud::coShowCollectLoyalty(std::int64_t amount) {
  MeterClaim claim = MeterClaim::Add(DooberHitTarget::Loyalty, amount);
  timerBannerLPText->text = Util::formatNumber(amount);
  // Shrunk before it is switched on, so it doesn't flash at full size.
  timerBanner->SetLocalScale(0);
  timerBanner->SetActive(true);
  PlayMainSound(SoundList::SFX_generic_coin_count_loop_V2, 0.5f);
  // Real time keeps the banner moving when game time is slowed or stopped. The claim is settled
  // once the banner has grown.
  co_await ScaleTo(timerBanner, 1, SCALE_SECONDS, Ease::BackOut).OnRealTime();
  claim.Settle();
  co_await RealSeconds(BANNER_SECONDS);
  co_await ScaleTo(timerBanner, 0, SCALE_SECONDS, Ease::BackIn).OnRealTime();
  timerBanner->SetActive(false);
}

}  // namespace Velmora
