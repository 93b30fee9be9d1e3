#include <fmt/format.h>

#include "engine/tasks/FrameTask.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"

namespace Velmora {
namespace {

constexpr float CHIP_COUNT_SECONDS = 3;

int AddClaim(Ref<RollUpRichTextField> meter, std::int64_t amount) {
  return meter ? meter->AddClaim(amount) : 0;
}

void Redeem(Ref<RollUpRichTextField> meter, std::string_view what, int claimId) {
  KQLog::LogWithFilter(KQLog::LogFilter::UI, fmt::format("CLAIMING {}: claimId[{}]", what, claimId));
  if (meter) meter->RedeemRollup(claimId);
}

}  // namespace

// Experience is redeemed by the header bar: its meter shows a percentage, not the points.
void MainView::ListenToClaims() {
  EventManager::ClaimChips.Subscribe(*this, [this](int claimId, bool playSound) {
    Redeem(chipsRollUp, "chips", claimId);
    if (chipsRollUp && playSound) PlayChipCountLoop();
  });
  EventManager::ClaimLoyalty.Subscribe(*this,
                                       [this](int claimId) { Redeem(loyaltyRollUp, "LOYALTY", claimId); });
}

int MainView::AddChipClaim(std::int64_t amount) { return AddClaim(chipsRollUp, amount); }
int MainView::AddLoyaltyClaim(std::int64_t amount) { return AddClaim(loyaltyRollUp, amount); }
int MainView::AddXpClaim(std::int64_t amount) { return AddClaim(experienceRollUp, amount); }

void MainView::AddChip(std::int64_t amount) {
  if (!chipsRollUp) return;
  chipsRollUp->RedeemRollup(AddChipClaim(amount));
  if (amount > 0) PlayChipCountLoop();
}

void MainView::PlayChipCountLoop() {
  constexpr SoundList LOOP = SoundList::SFX_generic_chip_count_loop;
  SoundManager::GetInstance()->playSoundEffect(CommonConfig::BUNDLE_MAIN, LOOP,
                                               {.volume = 0.5f, .delay = 0.1f, .loop = true});
  ReplaceTask(chipCounting, After(RealSeconds(CHIP_COUNT_SECONDS),
                                  [] { SoundManager::GetInstance()->stopLoopingSoundEffect(LOOP); }));
}

}  // namespace Velmora
