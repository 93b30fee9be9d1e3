/*
 * Follows a coupon from its link or typed code to the balances and meters, against the test
 * server. A link is handed to the native bridge, the coupon manager takes the code out and sends
 * it, and a dialog shows the reward or the reason for a refusal. A player starts with 5,000 chips;
 * CHIPS adds 1,000 and POINTS adds 100 loyalty points, which explains the sums expected here.
 * Faults are set on the server before the request they spoil.
 */
#include "engine/text/RichText.h"
#include "game/dialogs/DialogManager.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/player/bonuses/coupons/CouponManager.h"
#include "tests/game/player/bonuses/BonusTest.h"

namespace Velmora {
namespace {

constexpr const char* DIALOG = "CouponRedeemedSuccessfullyDialog";
/// No code gets into the log.
constexpr const char* REFUSED = "POST coupon/.../analytics";

struct CouponTest : BonusTest {
  static void Open(const std::string& link) {
    NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink(link);
  }
  /// The session ends with the request, and this button begins the next.
  void ExpectPaidAfter(const char* button) {
    // The fault must be set before this helper is called, since the link is opened right after the
    // start.
    Start({.level = 3});
    Open("coupon/CHIPS");
    Tap(button);
    Sees("1,000");
    Collect();
    ExpectSettled(6000);
    EXPECT_EQ(CouponManager::CurrentCouponErrors(), 0);
  }
  void Collect() {
    // Waits for this very dialog to be destroyed; waiting for its name would run on when the next
    // coupon's dialog takes its place.
    const Ref<SceneObject> dialog = Find(DIALOG);
    Tap("COLLECT");
    Until([&] { return !dialog; });
  }
};

TEST_F(CouponTest, TheCodeFollowsTheMarker) {
  Launch();
  // A code ends at a slash or a question mark. With two markers the last one counts, so
  // coupons/first/coupon/second gives second; a link without a usable code gives an empty string.
  const std::pair<const char*, const char*> LINKS[] = {
      {"coupon/CHIPS", "CHIPS"},
      {"https://example.com/coupons/Ab12", "Ab12"},
      {"velmora://coupon/Ab12/", "Ab12"},
      {"velmora://coupon/Ab12?from=mail", "Ab12"},
      {"velmora://coupon/CHIPS-20_26/", "CHIPS-20_26"},
      {"coupons/first/coupon/second", "second"},
      {"https://example.com/redeem?a=Old1&b=2", "Old1"},
      {"https://example.com/play?a=Old1", ""},
      {"coupon/../startup", ""},
      {"coupon/", ""},
      {"", ""},
  };
  for (const auto& [link, code] : LINKS) EXPECT_EQ(CouponManager::extractDeeplinkValue(link), code) << link;
}

TEST_F(CouponTest, TheLinkThatOpensTheGamePaysOnce) {
  Launch({.level = 3});
  Open("coupon/CHIPS");
  Sees("1,000");
  Seconds(2);
  // Back must not close the dialog, as its reward is still to be collected.
  Back();
  Picture("coupon_chips");
  EXPECT_EQ(Find<RichText>("TOPNAV_ChipMeter")->text, "5,000");
  Tap("COLLECT");
  Seconds(1.3);
  Picture("coupon_flying");
  UntilGone(DIALOG);
  ExpectSettled(6000);

  ExpectError(REFUSED);
  Relaunch();
  // The code in small letters counts as the same coupon.
  Open("coupon/chips");
  Sees("ALREADY YOURS");
  Seconds(1);
  Picture("coupon_used");
  EXPECT_FALSE(Has("OKButton"));
  Tap("CloseButton");
  ExpectSettled(6000);
}

TEST_F(CouponTest, EachRefusalIsExplained) {
  Start({.level = 3});
  ExpectError(REFUSED);
  ExpectError("Invalid coupon code pattern");
  // The last two break the code pattern and are refused without a request, which is why five
  // refusals are counted but three requests sent.
  const std::pair<std::string, const char*> CASES[] = {{"OLD", "has expired"},
                                                       {"FULL", "Other players were faster"},
                                                       {"NOSUCH", "We don't know this code"},
                                                       {"CHIPS-2026", "We don't know this code"},
                                                       {std::string(65, 'A'), "We don't know this code"}};
  for (const auto& [code, explanation] : CASES) {
    Open("coupon/" + code);
    Sees(explanation);
    Tap("CloseButton");
    UntilGone("InformationDialog");
  }
  EXPECT_EQ(Sent("/analytics").size(), 3);
  EXPECT_EQ(CouponManager::CurrentCouponErrors(), 5);
}

TEST_F(CouponTest, TheDialogOfATypedCodeGivesWayToTheAnswerAndTenRefusalsAreTooMany) {
  Start({.level = 3});
  ExpectError(REFUSED);
  for (int refusals = 0; refusals < 10; ++refusals) {
    // Nine refusals are still tolerated; the tenth changes the answer.
    EXPECT_FALSE(CouponManager::TooMuchErrorTries());
    DialogManager::GetInstance()->ShowDialog({.title = "Your code"});
    const Ref<Dialog> form = Find<Dialog>();
    CouponManager::GetInstance()->RedeemCoupon("OLD", form);
    Sees("has expired");
    Tap("InformationDialog/CloseButton");
    UntilGone("InformationDialog");
    ASSERT_FALSE(form);
  }
  EXPECT_TRUE(CouponManager::TooMuchErrorTries());
}

TEST_F(CouponTest, TwoAtOnceComeInTurnAndPayAlsoWhenClosedWithoutOk) {
  Start({.level = 3});
  Open("coupon/POINTS");
  Open("coupon/CHIPS");
  Find("LoyaltyText");
  Seconds(2);
  Picture("coupon_points");
  // The second coupon is not even sent while the first one's dialog stands.
  EXPECT_EQ(Sent("/analytics").size(), 1);
  Collect();
  Find("ChipText");
  DialogManager::GetInstance()->DismissAllDialogs();
  UntilGone(DIALOG);
  Frames(2);
  ExpectSettled(6000, 100);
}

// The timer's answer tells the points but not the chips.
TEST_F(CouponTest, ItsBalancesOverwriteNoNewerOnes) {
  Start({.level = 3});
  Open("coupon/CHIPS");
  Sees("1,000");
  // The minute away lets the loyalty timer pay 25 points after the coupon's answer came, so the
  // balances in that answer are out of date when the reward is collected.
  Leave(60);
  Find("LoyaltyTimer/Banner");
  Collect();
  ExpectSettled(6000, 25);
}

TEST_F(CouponTest, ItsBalancesTakeNoPurchaseBack) {
  Start({.level = 3});
  Tap("TOPNAV_BTN_Buy");
  Tap("$1.99");
  Find("StandInSheet");
  Open("coupon/POINTS");
  Tap("StandInSheet/Buy");
  Until([&] { return server.Chips() == 10'000; });
  Seconds(10);
  // Whether the dialog is up by now is left open; either way the 10,000 chips must stay and the
  // 100 points arrive.
  if (Has(DIALOG)) Collect();
  Seconds(5);
  ExpectSettled(10'000, 100);
}

TEST_F(CouponTest, OneWhoseAnswerWasLostIsAGiftAndNoRefusal) {
  Start({.level = 3});
  // The server pays but its answer is lost, so the repeated request finds the coupon used by its
  // own first try.
  server.Fail({.path = "/analytics", .noAnswer = true});
  Open("coupon/CHIPS");
  ExpectError("SERVER RESPONSE FAILURE");
  ExpectError("Authenticated transaction");
  Tap("OKButton");
  Sees("your gift has arrived");
  Seconds(0.6);
  Picture("coupon_paid");
  Tap("CloseButton");
  Sees("6,000");
  EXPECT_EQ(CouponManager::CurrentCouponErrors(), 0);
}

/// The repetition of another request passes for no repetition of its own.
TEST_F(CouponTest, AUsedOneIsNoGiftThoughAnotherAnswerIsLost) {
  Start({.level = 3});
  Open("coupon/CHIPS");
  Collect();
  server.Fail({.path = "claimloyaltyversion2", .noAnswer = true});
  for (const char* error : {REFUSED, "claimloyaltyversion2"}) ExpectError(error);
  Leave(60);
  Until([&] { return !Sent("claimloyaltyversion2").empty(); });
  Open("coupon/CHIPS");
  Tap("OKButton");
  Sees("ALREADY YOURS");
}

TEST_F(CouponTest, OneThatFindsItsSessionTakenOverIsPaidInTheNext) {
  ExpectError(REFUSED);
  server.Fail({.path = "/analytics", .refusal = 401, .body = R"({"SessionAcquiredElsewhere": true})"});
  ExpectPaidAfter("Play");
}

TEST_F(CouponTest, OneThatARestartDropsIsPaidInTheNextSession) {
  // The request never reaches the server, and the 45 seconds keep it pending until Restart is
  // pressed.
  server.Fail({.path = "/analytics", .noRequest = true, .delaySeconds = 45});
  ExpectPaidAfter("Restart");
}

TEST_F(CouponTest, OneThatPaidBeforeTheServerFailedShowsOnTheMeter) {
  Start({.level = 3});
  ExpectError(REFUSED);
  // The coupon is paid and its answer alone turned into an error, so the meter must catch up
  // without a reward being collected.
  server.Fail({.path = "/analytics", .status = 500});
  Open("coupon/CHIPS");
  Tap("CloseButton");
  Sees("6,000");
}

}  // namespace
}  // namespace Velmora
