#include "game/player/bonuses/LowerRightCornerBonusController.h"

#include "game/ads/BlackjackAdManager.h"
#include "game/framework/KQLog.h"
#include "game/player/bonuses/BonusButtons.h"
#include "game/player/bonuses/HourlyBonusTickerController.h"
#include "game/views/HUDElementController.h"

namespace Velmora {

void LowerRightCornerBonusController::Initialize() {
  BlackjackAdManager::GetInstance()->AdStateChanged.Subscribe(
      *this, &LowerRightCornerBonusController::UpdateHudItems);
}

void LowerRightCornerBonusController::SetVideoAdButton(Ref<VideoAdButtonController> button) {
  videoAdHUDItem = button->Object()->Get<HUDElementController>();
  UpdateHudItems();
}

void LowerRightCornerBonusController::SetHourlyBonusButton(Ref<HourlyBonusTickerController> ticker) {
  hourlyBonus = ticker;
  hourlyBonusHUDItem = ticker->Object()->Get<HUDElementController>();
  UpdateHudItems();
}

bool LowerRightCornerBonusController::ShouldWeShowVideoAdButton() const {
  return BlackjackAdManager::GetInstance()->IsAdTriggerLocationPrimedToTriggerNextVisit(
             "RewardedVideoButton") &&
         !(hourlyBonus && hourlyBonus->CanAwardBonus());
}

void LowerRightCornerBonusController::UpdateHudItems() {
  if (!videoAdHUDItem || !hourlyBonusHUDItem) return;
  if (ShouldWeShowVideoAdButton()) {
    KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "Hiding hourly Button to show video ad button.");
    hourlyBonusHUDItem->Hide();
    videoAdHUDItem->Show(true);
  } else {
    KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, "Hiding Video Ad Button to show hourly button.");
    if (videoAdHUDItem->IsWanted()) videoAdHUDItem->Hide();
    hourlyBonusHUDItem->Show(hourlyBonus->CanAwardBonus());
  }
}

}  // namespace Velmora
