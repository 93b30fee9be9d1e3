/*
 * Two buttons share one corner, and this manager decides which is seen. Each button registers
 * itself, in either order, and the second to do so brings about the first choice. After that a
 * change in the ads or in the hourly bonus asks for the choice again. It rests on two questions:
 * whether a video is primed, and whether the hourly bonus can be awarded.
 */
#include "game/player/bonuses/LowerRightCornerBonusController.h"

#include "engine/value/Format.h"
#include "game/ads/BlackjackAdManager.h"
#include "game/framework/KQLog.h"
#include "game/player/bonuses/BonusButtons.h"
#include "game/player/bonuses/HourlyBonusTickerController.h"
#include "game/views/HUDElementController.h"

namespace Velmora {

namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::VIDEOADS};

bool IsVideoPrimed() {
  return BlackjackAdManager::GetInstance()->IsAdTriggerLocationPrimedToTriggerNextVisit(
      "RewardedVideoButton");
}

}  // namespace

void LowerRightCornerBonusController::Initialize() {
  BlackjackAdManager::GetInstance()->AdStateChanged.Subscribe(*this, [this] {
    if (hourlyBonus) UpdateHudItems();  // the ads are there before the corner is
  });
}

void LowerRightCornerBonusController::SetVideoAdButton(Ref<VideoAdButtonController> button) {
  videoAdHUDItem = button->Object()->Get<HUDElementController>();
  // While the hourly button is missing there is nothing to choose between, and UpdateHudItems
  // would just log a warning. SetHourlyBonusButton makes the same check the other way round.
  if (hourlyBonusHUDItem) UpdateHudItems();
}

void LowerRightCornerBonusController::SetHourlyBonusButton(Ref<HourlyBonusTickerController> ticker) {
  hourlyBonus = ticker;
  hourlyBonusHUDItem = ticker->Object()->Get<HUDElementController>();
  if (videoAdHUDItem) UpdateHudItems();
}

bool LowerRightCornerBonusController::CanAward() const { return hourlyBonus && hourlyBonus->CanAwardBonus(); }

bool LowerRightCornerBonusController::ShouldWeShowVideoAdButton() const {
  // The video needs both conditions. With a video primed and no award due it is shown; with an
  // award due, or no video, the hourly button is. A reward in progress is logged below but has no
  // part in the decision.
  if (IsVideoPrimed() && !CanAward()) return true;
  Trace(Format(
      "Lower Right Corner Button is not showing Video ad button because-- Ready to show rewarded video? {0} "
      "(true desired)? Hourly Can Award (false desired)? {1} Reward in Progress (false desired?) {2}",
      IsVideoPrimed(), CanAward(), hourlyBonus && hourlyBonus->IsRewardInProgress()));
  return false;
}

bool LowerRightCornerBonusController::ShouldWeShowHourlyBonusButton() const {
  // This is the exact negation of the test for the video, so with the same answers one button is
  // chosen and not both. Change the two together.
  if (!IsVideoPrimed() || CanAward()) return true;
  Trace(
      Format("Lower Right Corner Button is not showing Hourly Bonus button because-- Ready to show rewarded "
             "video? {0} (false desired)? Hourly Can Award (true desired)? {1}",
             IsVideoPrimed(), CanAward()));
  return false;
}

void LowerRightCornerBonusController::UpdateHudItems() {
  if (!videoAdHUDItem || !hourlyBonusHUDItem)
    return KQLog::LogWarning("Trying to update hud items when video/hourly bonus is null.");
  if (ShouldWeShowVideoAdButton()) {
    Trace("Hiding hourly Button to show video ad button.");
    hourlyBonusHUDItem->Hide();
    videoAdHUDItem->Show(true);
  }
  if (ShouldWeShowHourlyBonusButton()) {
    Trace("Hiding Video Ad Button to show hourly button.");
    if (videoAdHUDItem->IsWanted()) videoAdHUDItem->Hide();
    // The argument tells whether the bonus is due: the hourly button also stands here while it
    // counts down, when there is no video.
    hourlyBonusHUDItem->Show(CanAward());
  }
}

}  // namespace Velmora
