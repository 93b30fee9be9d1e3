/*
 * Lets the chip and loyalty meters catch up with the balances as rewards arrive. A claim is
 * entered at the meter and answered with an id; the hub's event later brings that id back, and
 * Redeem takes the claim and rolls the meter on. Adding and redeeming do nothing while the header
 * bar hasn't handed over a meter.
 */
#include <fmt/format.h>

#include "engine/tasks/FrameTask.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"

namespace Velmora {
namespace {

constexpr float CHIP_COUNT_SECONDS = 3;
constexpr SoundList CHIP_COUNT = SoundList::SFX_generic_chip_count_loop;

int AddClaim(Ref<RollUpRichTextField> meter, std::int64_t amount) {
  return meter ? meter->AddClaim(amount) : 0;
}

/// Never beyond the balance: the meter may have been set from that before the claim was even made.
void Redeem(Ref<RollUpRichTextField> meter, int claimId, Decimal balance) {
  const std::optional<std::int64_t> amount = meter ? meter->TakeClaim(claimId) : std::nullopt;
  // It adds to the target, not to the number on show, so claims that arrive during a roll add up.
  // With a target of 1000, a claim of 500 and a balance of 1300 the meter stops at 1300, not 1500.
  // An id without a claim changes nothing.
  if (amount) meter->RollOnTo(std::min(meter->GetRollupTarget() + *amount, balance));
}

void LogClaim(std::string_view what, int claimId) {
  KQLog::LogWithFilter(KQLog::LogFilter::UI, fmt::format("CLAIMING {}: claimId[{}]", what, claimId));
}

// The meter's target is read anew at each check, so a claim that raises it meanwhile is counted as
// well, up to the time limit.
FrameTask coStopCounting(Ref<RollUpRichTextField> meter) {
  const double latest = RealTime() + CHIP_COUNT_SECONDS;
  co_await Until([=] { return RealTime() > latest || meter->currentValue == meter->GetRollupTarget(); });
  SoundManager::GetInstance()->stopLoopingSoundEffect(CHIP_COUNT);
}

Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }

}  // namespace

// Experience is redeemed by the header bar: its meter shows a percentage, not the points.
void MainView::ListenToClaims() {
  EventManager::ClaimChips.Subscribe(*this, [this](int claimId, bool playSound) {
    LogClaim("chips", claimId);
    Redeem(chipsRollUp, claimId, Player()->CreditsBalance());
    if (chipsRollUp && playSound) PlayChipCountLoop();
  });
  EventManager::ClaimLoyalty.Subscribe(*this, [this](int claimId) {
    LogClaim("LOYALTY", claimId);
    Redeem(loyaltyRollUp, claimId, Player()->LoyaltyBalance());
  });
}

int MainView::AddChipClaim(std::int64_t amount) { return AddClaim(chipsRollUp, amount); }
int MainView::AddLoyaltyClaim(std::int64_t amount) { return AddClaim(loyaltyRollUp, amount); }
int MainView::AddXpClaim(std::int64_t amount) { return AddClaim(experienceRollUp, amount); }

void MainView::HoldBackChips(std::int64_t amount) {
  // With a balance of 5000 and 800 held back the meter jumps to 4200.
  if (chipsRollUp) chipsRollUp->ForceJumpToValue(Player()->CreditsBalance() - amount);
}

void MainView::AddChip(std::int64_t amount) {
  if (!chipsRollUp) return;
  // The balance must contain the amount already, since Redeem goes no further than that.
  Redeem(chipsRollUp, AddChipClaim(amount), Player()->CreditsBalance());
  if (amount > 0) PlayChipCountLoop();
}

// coStopCounting reads the meter, so both callers here make sure first that there is one.
TaskHandle MainView::PlayChipCountLoop() {
  SoundManager::GetInstance()->playSoundEffect(
      CommonConfig::BUNDLE_MAIN, CHIP_COUNT,
      {.volume = 0.5f, .delay = 0.1f, .loop = true, .onRealTime = true});
  // The earlier task is replaced, or it would silence the loop that has just been started.
  ReplaceTask(chipCounting, coStopCounting(chipsRollUp));
  return chipCounting;
}

}  // namespace Velmora
