/*
 * One function adds the classes of the bonus buttons, pinwheels, coupons, daily bonus and gift
 * boxes to the class list that it is given. It creates none of them itself.
 */
#include "engine/scene/ClassList.h"
#include "game/player/bonuses/BonusButtons.h"
#include "game/player/bonuses/HourlyBonusTickerController.h"
#include "game/player/bonuses/LowerRightCornerBonusController.h"
#include "game/player/bonuses/Pinwheel.h"
#include "game/player/bonuses/coupons/CouponManager.h"
#include "game/player/bonuses/coupons/CouponRedeemedSuccessfullyDialog.h"
#include "game/player/bonuses/daily/DailyBonusDialogController.h"
#include "game/player/bonuses/daily/DailyBonusDialogs.h"
#include "game/player/bonuses/daily/DailyBonusOverlay.h"
#include "game/player/bonuses/daily/DailyBonusSummary.h"
#include "game/player/bonuses/gifts/GiftBox.h"
#include "game/player/bonuses/gifts/GiftBoxReward.h"

namespace Velmora {

// The entries are in alphabetical order, which puts LegacyPinwheel before its base Pinwheel. That
// works for their fields because LegacyPinwheel::Describe calls the base's Describe itself. A new
// class here needs its header included above, since Add takes the type.
void InstallBonuses(ClassList& classes) {
  classes.Add<CouponManager>();
  classes.Add<CouponRedeemedSuccessfullyDialog>();
  classes.Add<DailyBonusButtonController>();
  classes.Add<DailyBonusChipReward>();
  classes.Add<DailyBonusDialogController>();
  classes.Add<DailyBonusOverlay>();
  classes.Add<DailyBonusPrizeHelp>();
  classes.Add<DailyBonusPrizeLevelDecorator>();
  classes.Add<DailyBonusSummary>();
  classes.Add<DailyBonusUpgradeOffer>();
  classes.Add<GiftBox>();
  classes.Add<GiftBoxReward>();
  classes.Add<HourlyBonusChipReward>();
  classes.Add<HourlyBonusTickerController>();
  classes.Add<LegacyPinwheel>();
  classes.Add<LowerRightCornerBonusController>();
  classes.Add<OfferCountdown>();
  classes.Add<Pinwheel>();
  classes.Add<TimerDisplayButtonController>();
  classes.Add<VideoAdButtonController>();
}

}  // namespace Velmora
