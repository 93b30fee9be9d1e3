/*
 * Lists the roads on which chips or points change hands outside the games: timed bonuses, a
 * coupon, purchases, and rewards that are bought or cancelled. What has to be true beforehand is
 * set up by prepare, on the server or by playing ahead, and act does what the buttons can't, such
 * as filling in a form. The helpers build on each other: HasBoughtCoffee starts with IsKnownBuyer
 * and then presses its way through BUY_COFFEE.
 */
#include "engine/value/Text.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/rewards/BuyerDetails.h"
#include "game/rewards/RewardsManager.h"
#include "tests/game/restless/Walker.h"
#include "tests/support/SignIn.h"
#include "testserver/Casino.h"
#include "testserver/areas/account/Loyalty.h"
#include "testserver/areas/bonuses/DailyBonus.h"

namespace Velmora {
namespace {

// Read it from right to left: the last button opens the shop, and each one before it belongs to
// the following step and is preferred as soon as it can be reached.
constexpr const char* BUY_CHIPS = "StandInSheet/Buy|$1.99|TOPNAV_BTN_Buy";
constexpr const char* BUY_COFFEE =
    "StandInSheet/Allow|RewardPurchaseDialogShell/BuyButton|AcceptTerms/Checkbox|1 RewardPreviewCard|1 "
    "RewardPropertyCard|NavRewards";

void IsKnownBuyer(Walker& walker) {
  SignIn(walker);
  BuyerDetails{"Mara", "Quill", "mara@example.com"}.Store();
  walker.Seconds(3);
}

/// Who gets it and where to ship it, a field at a time.
bool FillsInAForm(Walker& walker) {
  for (const char* field :
       {"FirstName", "LastName", "Email", "Address1", "City", "State", "Zip", "Country", "Phone"}) {
    // The same text goes into each field, so an "@" marks a field as filled. Fields out of reach
    // are passed over and may get their turn in a later call.
    if (!walker.CanTap(field) || Contains(walker.TextOf(field), "@")) continue;
    walker.Press(field);
    walker.Type("mara@example.com\n");
    // One field a call: three empty fields take three calls, and the fourth answers false.
    return true;
  }
  return false;
}

void HasBoughtCoffee(Walker& walker) {
  IsKnownBuyer(walker);
  // The coffee costs 50 points, 1000 - 950, and RewardCancelled expects the 1000 back. He goes
  // home afterwards because its act opens the wallet from there.
  walker.Seek(BUY_COFFEE, 7500, 950);
  walker.Seconds(2);
  walker.GoesHome(60);
}

/// The game was killed before the server heard of it, and he tries again.
void HasPaid(Walker& walker) {
  // Must be set before the taps, so that it already waits for the purchase. The taps go in the
  // order of the steps, unlike BUY_CHIPS, which lists them by preference.
  walker.server.Fail({.path = "purchase/google", .noRequest = true, .delaySeconds = 5});
  for (const char* button : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) walker.Tap(button);
  // He relaunches as soon as the request has left, without waiting for an answer.
  walker.Until([&] { return !walker.Sent("purchase/google").empty(); });
  walker.Relaunch();
}

}  // namespace

std::vector<Road> BonusRoads() {
  return {
      {.name = "Hourly",
       .buttons = "HourlyBonus",
       .chips = 5500,
       .player = {.level = 3, .hasBonusesDue = true}},
      {.name = "Daily",
       .buttons = "CollectButton|WatchButton|Box1|PICK NOW|CHECK IT OUT|DailyBonus",
       .chips = 6000,
       .player = {.level = 3, .hasBonusesDue = true},
       .prepare = [](Walker& walker) { walker.OnServer<ServerSide::RiggedBox>().level = 0; }},
      {.name = "Video",
       .buttons = "VideoBonusDialog/OKButton|VideoAd",
       .chips = 5650,
       .points = 25,
       .player = {.level = 3},
       .prepare = [](Walker& walker) { walker.Leave(118); }},
      {.name = "LoyaltyTimer",
       .points = 25,
       .player = {.level = 3},
       .prepare =
           [](Walker& walker) {
             // The state is replaced as a whole, with the timer due 5 seconds from now, and the
             // restart then begins a run that meets it. The road has no buttons, so the points
             // must come by themselves.
             walker.server.WithPlayer([](ServerSide::Player& player) {
               player.State<ServerSide::Loyalty>() = {.timerDueAt = WatchedPlayer::In(5), .earned = 275};
             });
             walker.Restart();
           }},
      {.name = "Coupon",
       .buttons = "CouponRedeemedSuccessfullyDialog/OKButton|COLLECT",
       .chips = 6000,
       .player = {.level = 3},
       .act = WhenAtHome([] { NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink("coupon/CHIPS"); })},
      {.name = "Purchase", .buttons = BUY_CHIPS, .chips = 10000, .player = {.level = 3}},
      {.name = "PurchaseAtATable",
       .place = "SingleDeck corvel",
       .buttons = "StandInSheet/Buy|$19.99",
       .chips = 150'005,
       .points = 5000,
       .player = {.level = 30, .chips = 5}},
      {.name = "PurchaseRecovered",
       .buttons = BUY_CHIPS,
       .chips = 10000,
       .player = {.level = 3},
       .prepare = HasPaid},
      {.name = "Reward",
       .buttons = BUY_COFFEE,
       .chips = 7500,
       .points = 950,
       .player = {.level = 10, .loyalty = 1000},
       .prepare = IsKnownBuyer},
      {.name = "RewardByPost",
       .buttons =
           "StandInSheet/Allow|RewardPurchaseDialogShell/BuyButton|RewardPurchaseDialogShell/NextButton|"
           "AcceptTerms/Checkbox|4 RewardPreviewCard|3 RewardPropertyCard|NavRewards",
       .chips = 7500,
       .points = 750,
       .player = {.level = 10, .loyalty = 1000},
       .prepare = IsKnownBuyer,
       .act = FillsInAForm},
      {.name = "RewardOfAGuest",
       .buttons = "SocialSignInBonusChipDialog/OKButton|AuthLoginDeviceSyncedDialog/OKButton|"
                  "StandInSheet/Mara Quill|Sign in with Facebook|StandInSheet/Allow|"
                  "RewardPurchaseDialogShell/BuyButton|RewardPurchaseDialogShell/NextButton|"
                  "AcceptTerms/Checkbox|1 RewardPreviewCard|1 RewardPropertyCard|NavRewards",
       .chips = 7500,
       .points = 950,
       .player = {.level = 10, .loyalty = 1000},
       .act = FillsInAForm},
      {.name = "RewardCancelled",
       .buttons = "GenericDialog/OKButton|Cancel this reward|Coffee for two RewardWalletCard",
       .chips = 7500,
       .points = 1000,
       .player = {.level = 10, .loyalty = 1000},
       .prepare = HasBoughtCoffee,
       .act = WhenAtHome([] { RewardsManager::GetInstance()->OpenWallet(); })},
  };
}

}  // namespace Velmora
