/*
 * Plays the reward pages from end to end against a test server: browsing the catalogue, buying,
 * the wallet, cancelling, and what the player sees when an answer is late, refused or spoilt. The
 * tests tap named elements, wait for texts, and compare the balance of the game with that of the
 * server. Server answers are replaced through server.Fail, which has to be set before the step
 * that sends the request. The fixture's helpers build on each other: a known buyer is signed in,
 * the catalogue is opened, a reward is chosen, and the test goes on from there.
 */
#include <fmt/format.h>

#include "engine/input/Touches.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/value/json/Json.h"
#include "engine/world/World.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/rewards/BuyerDetails.h"
#include "game/rewards/RewardsManager.h"
#include "game/rewards/RewardsView.h"
#include "game/rewards/RewardsWalletView.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/SignIn.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

// Cards are found by name, which is the id followed by the kind of card. Wallet cards differ: they
// carry the reward's name in place of the id.
constexpr const char *HOTEL = "1 RewardPropertyCard", *PLAYHOUSE = "2 RewardPropertyCard",
                     *MARKET = "3 RewardPropertyCard";
constexpr const char *COFFEE = "1 RewardPreviewCard", *GARDEN = "3 RewardPreviewCard",
                     *DECK = "4 RewardPreviewCard";
constexpr const char *SHELL = "RewardPurchaseDialogShell", *BUY = "RewardPurchaseDialogShell/BuyButton",
                     *NEXT = "RewardPurchaseDialogShell/NextButton";

class RewardPagesTest : public GameTest {
 protected:
  // Returns as soon as the location question is answered, without waiting for the cards. Later
  // visits in the same run tap NavRewards alone.
  void OpenCatalogue(const std::string& permission = "Allow") {
    Tap("NavRewards");
    Tap("StandInSheet/" + permission);
  }
  // With the buyer's details stored, a reward that needs no shipping offers BuyButton at once; a
  // guest has to go through NextButton first.
  void StartAsKnownBuyer(int loyalty = 1000) {
    Start({.level = 10, .loyalty = loyalty});
    SignIn(*this);
    BuyerDetails{"Mara", "Quill", "mara@example.com"}.Store();
    OpenCatalogue();
  }
  // Stops with the terms accepted and nothing bought, so the caller can still prepare the server.
  // It needs a reward that can be had, as a sold out or locked one shows no terms.
  void Choose(std::string_view partner, std::string_view reward) {
    Tap(partner);
    Tap(reward);
    Tap("AcceptTerms/Checkbox");
  }
  /// As many as one player can have of this partner.
  void BuyTwoOfTheHotels() {
    for (int i = 0; i < 2; ++i) {
      Choose(HOTEL, COFFEE);
      Tap(BUY);
      Sees("It's yours!");
      Tap("RewardPurchaseDialogShell/CloseButton");
      UntilGone(SHELL);
      // Returns to the partners, where the next round's Choose looks for the hotel. Two coffees at
      // 50 points each leave 900 of the 1000.
      Back();
    }
  }
  // Ends with the confirmation open and the reward still owned, at 950 points. The caller decides
  // how the server answers and then taps GenericDialog/OKButton.
  void BuyCoffeeAndAskToCancel() {
    StartAsKnownBuyer();
    Choose(HOTEL, COFFEE);
    for (const char* step : {BUY, "WalletButton", "Coffee for two RewardWalletCard", "Cancel this reward"})
      Tap(step);
  }
  void Fill(std::string_view field, std::string_view text) {
    Tap(field);
    Type(text);
    Frames(2);
  }
  // Looks at both balances, since a purchase or refund booked on one side only would otherwise go
  // unnoticed.
  void ExpectPoints(int points) {
    EXPECT_EQ(PlayerProgressManager::GetInstance()->LoyaltyBalance(), points);
    server.WithPlayer([&](auto& player) { EXPECT_EQ(player.loyalty, points); });
  }
};

TEST_F(RewardPagesTest, TheCatalogueIsBrowsedByPartnerCategoryPriceAndFeatured) {
  Start({.loyalty = 300});
  OpenCatalogue();
  Find(PLAYHOUSE);
  UntilGone("DownloadBacker");
  Look("partners", 2);
  Tap(HOTEL);
  Sees("Only 5 left today");
  UntilGone("DownloadBacker");
  Look("rewards", 2);
  Back();
  Find(MARKET);

  Tap("CATEGORIES");
  Sees("Restaurants");
  Look("categories", 2);
  Tap("Shows");
  Sees("Cabaret seat");
  EXPECT_FALSE(Has(COFFEE));
  Tap("PRICE");
  Sees("0-10K");
  Look("prices", 2);
  Tap("Range10kTo20k");
  Sees("Midnight table");
  Tap("FEATURED");
  Find(COFFEE);
  EXPECT_EQ(Find<RewardsView>()->Cards().size(), 2u);
  // Nobody is signed in here, so the wallet button brings up the login dialog instead. A single
  // Back then leads home, although several filters were opened on the way.
  Tap("Wallet");
  Tap("LoginBenefitsDialog/CloseButton");
  UntilGone("LoginBenefitsDialog");
  Back();
  Find("HomeView");
}

TEST_F(RewardPagesTest, ALongNameShowsWhollyBetweenThePictureAndThePrice) {
  Start({.level = 10});
  const std::string names[] = {
      "Coffee for two", "Dinner, cabaret and a ride over the bay for two",
      "Two nights in the garden suite of the old lighthouse with breakfast, a boat and a guide"};
  Json list = Json::List();
  // The ids start at 1, so the card numbered i in the checks below shows names[i - 1].
  for (int i = 0; i < std::ssize(names); ++i)
    list.Add(Json::Parse(fmt::format(
        R"({{"Id": {}, "TypeId": 2, "NameShort": "{}", "Value": 10, "PropertyId": 1,
             "ImageThumbUrl": "{}/content/rewards/coffee.png"}})",
        i + 1, names[i], server.Address())));
  // A body without a refusal replaces the content of the answer. It must be in place before the
  // catalogue is opened, because that is when the list is fetched.
  server.Fail({.path = "available", .body = list.Write()});
  OpenCatalogue();
  Tap(HOTEL);
  Seconds(2);
  Picture("rewards-long-names");
  for (int i = 1; i <= std::ssize(names); ++i) {
    const Ref<RichText> name =
        Find<RichText>(fmt::format("{} RewardPreviewCard/RewardPreviewBottomPanel/Name", i));
    EXPECT_LE(name->Layout().Lines(), 2) << name->text;
    EXPECT_LT(name->LocalBounds().Max().y, 45) << name->text;
  }
}

TEST_F(RewardPagesTest, AnalystsAndPopupsHearOfTheWayFromTheCatalogueToTheWallet) {
  StartAsKnownBuyer();
  const AnalyticsLines told(Listener());
  std::vector<std::string> locations;
  // Subscribing after the catalogue was opened is still early enough to hear RewardsViewEnter, as
  // OpenCatalogue doesn't wait for the view. The listener holds a reference to locations, so it
  // has to be declared after that list in order to be destroyed before it.
  const ScopedSubscription listening =
      PromoManager::GetInstance()->popups.AddListener(Listener(), [&](std::string location) {
        locations.push_back(location);
        return TaskHandle();
      });
  Choose(HOTEL, COFFEE);
  Tap(BUY);
  Tap("WalletButton");
  Tap("Coffee for two RewardWalletCard");
  Until([&] { return std::ranges::count(locations, "WalletViewEnter") > 0; });
  told.ExpectOnce({{"RewardsFilterSet", "st2: RewardPartner st3: 1 v: 1"},
                   {"RewardClick", "st2: 1 st3: 1 v: 1"},
                   {"RewardPurchase", "property_name: The Quillmere location_name: Port Avelune"},
                   {"WalletView", "st3: Pending"},
                   {"WalletItemClick", "st2: Pending"}});
  EXPECT_THAT(locations, testing::IsSupersetOf({"RewardsViewEnter", "LeavingRewardsView"}));
}

TEST_F(RewardPagesTest, ALogInWhileTheCardsChangeLeavesTheButtonsAlive) {
  Start({.level = 10});
  OpenCatalogue();
  Tap("CATEGORIES");
  Frames(3);
  // Raises the event alone, with no sign-in behind it, three frames after the tap that exchanges
  // the cards. The next tap shows whether the filter buttons still answer.
  EventManager::OnFacebookLoginChange(true);
  Tap("PRICE");
}

/// The finger comes down in the two frames between the reward's details and its dialog.
TEST_F(RewardPagesTest, AFingerOnTheBackButtonWhileARewardOpensLocksNothing) {
  Start({.level = 10});
  OpenCatalogue();
  Tap(HOTEL);
  Seconds(2.5);
  // The place is looked up beforehand because Press takes bare coordinates, at a moment when the
  // button may no longer be there to be found.
  const Vector2 back = PointOf(Tappable("BackButton"));
  TapAt(PointOf(Find(COFFEE)));
  // The count has to land in the short gap before the dialog. If opening a card takes longer or
  // shorter, this number must change too, or the press misses the gap and the test proves nothing.
  Frames(52);
  The<Touches>().Press(back);
  Frames(40);
  The<Touches>().Release();
  Tap("RewardPurchaseDialogShell/CloseButton");
  UntilGone(SHELL);
  Tap(COFFEE);
}

TEST_F(RewardPagesTest, WithoutALocationTheLocalPartnerIsMissing) {
  Start();
  OpenCatalogue("Deny");
  // Waiting for a card that needs no location comes first; before the cards are there, the check
  // for the missing one would pass by itself.
  Find(MARKET);
  EXPECT_FALSE(Has(PLAYHOUSE));
}

TEST_F(RewardPagesTest, AGuestSignsInBuysFindsItInHisWalletAndGetsHisPointsBackOnce) {
  // Exactly the price of the coffee, so the balance goes from 50 to 0 and the cancellation has to
  // bring back 50, not 100.
  Start({.loyalty = 50});
  OpenCatalogue();
  Tap(HOTEL);
  Tap(COFFEE);
  Sees("The Copper Pot, The Quillmere, Port Avelune");
  Look("overview", 2);
  EXPECT_FALSE(CanTap(NEXT));
  Tap("Read the full description");
  Sees("See the menu");
  Look("description");
  Tap("BackToPreviousButton");
  Find("AcceptTerms/Checkbox");
  Seconds(1);
  // A tap on the words beside the checkbox accepts the terms as well, which is what enables
  // NextButton.
  TapAt(PointOf(Find("AcceptTerms/Text")));
  Tap(NEXT);
  Tap("Sign in with Facebook");
  Tap("StandInSheet/Mara Quill");
  Tap("AuthLoginDeviceSyncedDialog/OKButton");
  Tap("SocialSignInBonusChipDialog/OKButton");
  Find(SHELL);
  EXPECT_FALSE(Has("ChipEffect")) << "the welcome's chips and rays lie over the form";

  Fill("FirstName", "Mara");
  Fill("LastName", "Quill");
  Fill("Email", "mara@example");
  Look("buyer", 2);
  EXPECT_FALSE(CanTap(BUY));
  Type(".com\n");
  Tap(BUY);
  Sees("DEMO010001");
  Sees("January 31, 2026 (30 days from now)");
  Look("bought", 2);
  ExpectPoints(0);
  EXPECT_EQ(BuyerDetails::Stored().email, "mara@example.com");
  // The details can be read back through BuyerDetails, but the email must not lie in the store
  // under this key.
  EXPECT_FALSE(The<KeyValueStore>().Has(CommonConfig::LOCAL_PREFS_REWARD_INFO_EMAIL));

  Tap("WalletButton");
  Tap("Coffee for two RewardWalletCard");
  Sees("DEMO010001");
  Look("voucher", 2);
  // A finger that scrolls by the link doesn't follow it.
  Drag("ViewPurchasedRewardDialog/Link", {0, 40});
  Seconds(1);
  ASSERT_TRUE(Has("ViewPurchasedRewardDialog"));
  Drag("ViewPurchasedRewardDialog/Slider/collider", {0, -200});
  Seconds(2);
  Tap("Cancel this reward");
  // The first request to cancel is withdrawn and must leave the reward in the wallet; only the
  // second one goes through.
  Tap("Keep Reward");
  Look("wallet", 2);
  Tap("Coffee for two RewardWalletCard");
  Tap("Cancel this reward");
  Look("cancel", 2);
  Tap("GenericDialog/OKButton");
  Find("HomeView");
  ExpectPoints(50);

  RewardsManager::GetInstance()->OpenWallet();
  Sees("You have no rewards");
  Look("empty", 2);
  Tap("REFUNDED");
  Tap("Coffee for two RewardWalletCard");
  Sees("You canceled this reward");
  EXPECT_FALSE(Shows("Cancel this reward"));

  FacebookManager::GetInstance()->Logout();
  Find("HomeView");
  // Logging out also erases the stored details, so the next player on the device doesn't find them
  // in the form.
  EXPECT_EQ(BuyerDetails::Stored().email, "");
}

TEST_F(RewardPagesTest, AWrongClockChangesNoRewardsDays) {
  beforeFirstScene = [] {
    // The old clock is captured by value; reading World's clock inside the lambda would make it
    // call itself. With the device four days ahead, a count based on its clock would say 26 days
    // and not 30.
    World::Get().deviceClock = [now = World::Get().deviceClock] {
      return now() + TimeSpan::FromDays(4).Ticks();
    };
  };
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  Tap(BUY);
  Sees("(30 days from now)");
}

TEST_F(RewardPagesTest, AKnownBuyerIsStillAskedWhereToShip) {
  StartAsKnownBuyer();
  Choose(MARKET, DECK);
  Tap(NEXT);
  Sees("mara@example.com");
  Seconds(1);
  Tap(NEXT);
  // Each field is filled with its own name, so two fields swapped on the way to the server would
  // show in the request. The phone number is left out at first, and BuyButton stays disabled until
  // it is there.
  for (const char* field : {"Address1", "City", "State", "Zip", "Country"}) Fill(field, field);
  Look("address", 2);
  EXPECT_FALSE(CanTap(BUY));
  Fill("Phone", "5550100");
  Tap(BUY);
  Sees("It's yours!");
  const Json sent = Sent("addresspurchase").at(0);
  for (const auto& [key, value] : {std::pair("FirstName", "Mara"),
                                   {"Address", "Address1"},
                                   {"State", "State"},
                                   {"Zip", "Zip"},
                                   {"Country", "Country"},
                                   {"Phone", "5550100"}}) {
    EXPECT_EQ(sent[key].Text(), value);
  }
  ExpectPoints(750);
}

TEST_F(RewardPagesTest, WhatCannotBeHadSaysWhyAndSendsNothing) {
  // One point short of 200, which isn't enough for the garden.
  StartAsKnownBuyer(199);
  Choose(HOTEL, GARDEN);
  Sees("Use it by January 6, 2026.");
  Tap("Read the terms and conditions");
  Sees("At most 2 from Quillmere Resorts within 7 days.");
  Tap("BackToPreviousButton");
  Tap(BUY);
  Sees("Almost There!");
  Look("short", 2);
  Tap("InformationDialog/OKButton");
  UntilGone("InformationDialog");
  // Confirming that the points don't suffice closes the purchase dialog too, unlike the warning
  // about a partner's limit, which leaves it open.
  EXPECT_FALSE(Has(SHELL));

  const struct {
    const char *bracket, *reward, *reason;
  } cases[] = {{"Range10kTo20k", "5 RewardPreviewCard", "SOLD OUT"},
               {"Range20kTo50k", "6 RewardPreviewCard", "Reach this level"}};
  for (const auto& [bracket, reward, reason] : cases) {
    Tap("PRICE");
    Tap(bracket);
    Tap(reward);
    Sees(reason);
    Look(fmt::format("reward-{}", bracket), 2);
    EXPECT_FALSE(Has("AcceptTerms") || CanTap(BUY) || CanTap(NEXT)) << reason;
    Tap("RewardPurchaseDialogShell/CloseButton");
  }
  EXPECT_TRUE(Sent("/purchase").empty());
}

TEST_F(RewardPagesTest, ThePriceAndTheStockAreThoseOfNowAndNotOfTheCatalogue) {
  StartAsKnownBuyer(200);
  ExpectError("Missing Reward image");
  const std::pair<const char*, const char*> cases[] = {{R"({"Id": 3, "Value": 201})", "Almost There!"},
                                                       {R"({"Id": 3, "QuantityRemaining": 0})", "SOLD OUT"}};
  Tap(HOTEL);
  for (const auto& [now, reason] : cases) {
    // Answers the request for this single reward, made when its card is tapped, while the list
    // already loaded keeps the old values. At 201 points the garden is one point beyond the
    // balance of 200.
    server.Fail({.path = "available/3", .body = now});
    Tap(GARDEN);
    Find(SHELL);
    Seconds(1);
    // The two cases part here. Sold out is shown at once and without terms, whereas a price that
    // is too high is told only after BuyButton.
    if (Has("AcceptTerms")) {
      for (const char* step : {"AcceptTerms/Checkbox", BUY}) Tap(step);
    }
    Sees(reason);
    Tap("CloseButton");
    UntilGone(SHELL);
  }
  EXPECT_TRUE(Sent("/purchase").empty());
}

TEST_F(RewardPagesTest, EachListBeginsWithItsFirstPage) {
  StartAsKnownBuyer();
  const auto turnThePage = [this] {
    Seconds(4);
    // A quick swipe to the left, 600 units in 0.2 seconds.
    Drag({900, 360}, {300, 360}, 0.2f);
    Until([this] { return Find<CardSliderView>()->CurrentPage() == 2; });
    Seconds(1);
  };
  // Opens a card of the first page, which works only if the list has gone back to its beginning.
  const auto expectFirst = [this](const char* card) {
    Tap(card);
    Tap("CloseButton");
    UntilGone("CloseButton");
  };
  Tap(HOTEL);
  turnThePage();
  Tap("PRICE");
  Tap("Range0To10k");
  expectFirst(COFFEE);

  turnThePage();
  std::string bought;
  // Builds four pending and four refunded rewards, enough for a second page. The flag serves as
  // the name too, as in {"Name": "IsReserved 1", "IsReserved": true}.
  for (const char* fate : {"IsReserved", "IsRefunded"}) {
    for (int i = 1; i <= 4; ++i)
      bought += fmt::format(R"({}{{"Name": "{} {}", "{}": true}})", bought.empty() ? "" : ",", fate, i, fate);
  }
  server.Fail({.path = "purchased", .body = "[" + bought + "]"});
  ExpectError("Missing Reward image");
  for (const char* step : {"SettingsButton", "MT_TOPNAV_SettingsPanel/WalletButton"}) Tap(step);
  Find("IsReserved 4 RewardWalletCard");
  turnThePage();
  Tap("REFUNDED");
  expectFirst("IsRefunded 1 RewardWalletCard");

  Back();
  Find("HomeView");
  for (const char* step : {"NavRewards", "PRICE", "Range0To10k"}) Tap(step);
  expectFirst(COFFEE);
}

TEST_F(RewardPagesTest, WhoHasAllThatAPartnerAllowsIsWarnedUntilHeCancelsOne) {
  StartAsKnownBuyer();
  BuyTwoOfTheHotels();
  Choose(HOTEL, COFFEE);
  Tap(BUY);
  Sees("You have as many rewards from Quillmere Resorts as one player can have");
  Look("limit", 2);
  // Confirming the warning doesn't lift the limit: the second tap on BuyButton brings it up again.
  for (const char* step : {"InformationDialog/OKButton", BUY, "InformationDialog/OKButton"}) Tap(step);
  UntilGone("InformationDialog");
  Tap("RewardPurchaseDialogShell/CloseButton");
  UntilGone(SHELL);

  for (const char* step :
       {"Wallet", "Coffee for two RewardWalletCard", "Cancel this reward", "GenericDialog/OKButton",
        "NavRewards", HOTEL, COFFEE, "AcceptTerms/Checkbox", BUY})
    Tap(step);
  Sees("It's yours!");
}

/// The partner refunds it, of which nobody tells the catalogue.
TEST_F(RewardPagesTest, WhoIsWarnedThoughHeHasRoomAgainCanBuyAtOnce) {
  StartAsKnownBuyer();
  // Two different rewards of one partner, as the limit counts by partner and not by reward.
  for (const char* reward : {GARDEN, COFFEE}) {
    Choose(HOTEL, reward);
    Tap(BUY);
    Sees("It's yours!");
    Tap("RewardPurchaseDialogShell/CloseButton");
    UntilGone(SHELL);
    Back();
  }
  // Time for the refund to happen on the server. The game still counts two rewards and warns at
  // the first tap; after that the second tap has to buy without another warning.
  Seconds(140);
  Choose(HOTEL, COFFEE);
  for (const char* step : {BUY, "InformationDialog/OKButton", BUY}) Tap(step);
  Sees("It's yours!");
}

TEST_F(RewardPagesTest, WhoSignsInToBuyIsWarnedOfHisAccountsLimits) {
  StartAsKnownBuyer();
  BuyTwoOfTheHotels();
  // The limit is used up by the account, not by the guest who now chooses the coffee, so the
  // warning can only come once he has signed in during the purchase.
  SignOut(*this);
  Tap("NavRewards");
  Choose(HOTEL, COFFEE);
  for (const char* step : {NEXT, "Sign in with Facebook", "StandInSheet/Mara Quill", "YES, PLAY"}) Tap(step);
  Sees("LIMIT REACHED");
  Look("limit-signed-in", 2);
}

TEST_F(RewardPagesTest, ARefusalIsToldInTheServersWordsAndCostsNothing) {
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  // Lowers the balance on the server only. The game still believes in 1000 points and sends the
  // purchase, which makes the refusal come from the server.
  server.WithPlayer([](auto& player) { player.loyalty = 10; });
  ExpectError("rewards/purchase");
  Tap(BUY);
  Sees("You don't have enough loyalty points.");
  Look("refused", 2);
  EXPECT_EQ(PlayerProgressManager::GetInstance()->LoyaltyBalance(), 1000);
  Tap("OKButton");
  Tap(COFFEE);
  Find(SHELL);
}

TEST_F(RewardPagesTest, ARefusalWithoutWordsIsToldToo) {
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  ExpectError("rewards/purchase");
  // A list has no place for a message, so the game has to fall back on its own words.
  server.Fail({.path = "/purchase", .refusal = 400, .body = "[]"});
  Tap(BUY);
  Sees("An unknown error occurred.");
}

TEST_F(RewardPagesTest, APurchaseThatIsAnsweredWithNothingIsFoundInTheWallet) {
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  ExpectError("rewards/purchase");
  // The purchase itself is carried out and only its answer is empty. The voucher's code must
  // therefore come from the wallet, and 50 points are gone on both sides.
  server.Fail({.path = "/purchase", .body = "{}"});
  Tap(BUY);
  Sees("DEMO010001");
  ExpectPoints(950);
}

TEST_F(RewardPagesTest, APurchaseWhoseAnswerIsSpoiltIsPaidOnceAlsoWhenPointsComeMeanwhile) {
  StartAsKnownBuyer();
  AllowError("");
  Choose(HOTEL, COFFEE);
  // Claims may have been sent already, so the wait below is for one more than this. Its answer is
  // held back for three seconds, and the purchase falls into that time.
  const std::size_t claims = Sent("claimloyaltyversion2").size();
  server.Fail({.path = "claimloyaltyversion2", .delaySeconds = 3});
  patienceSeconds = 400;
  Until([&] { return Sent("claimloyaltyversion2").size() > claims; });
  // A status spoils the answer after the server has done the work, whereas a refusal keeps it from
  // being done.
  server.Fail({.path = "/purchase", .status = 500});
  Tap(BUY);
  Sees("DEMO010001");
  Seconds(3);
  // The claim adds an amount the test doesn't fix, so the server is compared with whatever the
  // game shows. Points paid twice, or a claim lost, would make them differ.
  ExpectPoints(PlayerProgressManager::LoyaltyBalance().ToInt());
}

TEST_F(RewardPagesTest, CancellingAGiftLeavesTheWalletToo) {
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  Tap(BUY);
  Sees("It's yours!");
  // A gift costs 0, so there are no points to give back, and the way home must not depend on a
  // refund.
  server.Fail(
      {.path = "purchased",
       .body =
           R"([{"TransactionId": 1, "Name": "Gift", "Cost": 0, "IsReserved": true, "UserCanCancel": true}])"});
  ExpectError("Missing Reward image");
  Tap("WalletButton");
  Tap("Gift RewardWalletCard");
  Tap("Cancel this reward");
  Tap("GenericDialog/OKButton");
  Find("HomeView");
  UntilGone("GenericDialog");
}

TEST_F(RewardPagesTest, ARewardThatWasNotUsedInTimeIsFoundAmongTheExpired) {
  StartAsKnownBuyer();
  Choose(HOTEL, COFFEE);
  Tap(BUY);
  Sees("It's yours!");
  // Thirty days in seconds, the whole time that the voucher is valid.
  Leave(30 * 86400);
  Tap("WalletButton");
  Tap("EXPIRED");
  Tap("Coffee for two RewardWalletCard");
  Sees("The time to use this reward has run out.");
  EXPECT_FALSE(Shows("Contact number"));
  EXPECT_FALSE(Shows("Cancel this reward"));
}

TEST_F(RewardPagesTest, AnEmptyCatalogueSaysSoAndLeavesTheWayBack) {
  Start();
  server.Fail({.path = "available", .body = "[]"});
  OpenCatalogue("Deny");
  Sees("There are no rewards to show");
  UntilGone("Loading Rewards");
  Back();
  Find("HomeView");
}

TEST_F(RewardPagesTest, ACatalogueThatIsRefusedBlocksNothingAndComesTheNextTime) {
  const std::pair<const char*, const char*> cases[] = {{"properties", "Reward Property fetch"},
                                                       {"available", "Rewards List failed"}};
  for (const auto& [path, error] : cases) {
    SCOPED_TRACE(path);
    Start();
    // Two refusals in a row are prepared, yet the visit after the error dialog has to succeed
    // without a restart.
    server.Fail({.path = path, .refusal = 500, .times = 2});
    ExpectError(std::string("rewards/") + path);
    ExpectError(error);
    OpenCatalogue("Deny");
    Sees("CONNECTION ERROR");
    Look("catalogue-refused");
    Tap("OKButton");
    Tap("NavRewards");
    Find(HOTEL);
    UntilGone("Loading Rewards");
  }
}

TEST_F(RewardPagesTest, ACancellationThatIsRefusedKeepsTheRewardAndGivesNoPoints) {
  BuyCoffeeAndAskToCancel();
  // The server refuses before cancelling, so the reward stays in the wallet and the balance at
  // 950.
  server.Fail({.path = "purchased/1", .refusal = 400, .body = R"({"DisplayMessage": "It is used up."})"});
  ExpectError("rewards/purchased/1");
  ExpectError("Cancel reward failed");
  Tap("GenericDialog/OKButton");
  Sees("It is used up.");
  Look("cancel-refused", 2);
  Tap("OKButton");
  ExpectPoints(950);
  Tap("Coffee for two RewardWalletCard");
  Sees("Cancel this reward");
}

TEST_F(RewardPagesTest, ACancellationWhoseAnswerIsSpoiltIsRefundedOnce) {
  BuyCoffeeAndAskToCancel();
  server.Fail({.path = "purchased/1", .status = 500});
  ExpectError("rewards/purchased/1");
  Tap("GenericDialog/OKButton");
  Find("HomeView");
  ExpectPoints(1000);
  // Leaves time for a second refund to reach the meter, which would then read 1,050.
  Seconds(3);
  EXPECT_EQ(TextOf("TOPNAV_LoyaltyMeter"), "1,000");
}

TEST_F(RewardPagesTest, ACardOfAnUnknownPriceRangeIsLeftOut) {
  Start();
  // The menu names two cards, but "Gratis" is no known price range, so one card remains and the
  // other is reported as an error.
  server.Fail({.path = "RewardPriceRangeMenuConfig.json", .body = R"({"MenuOrder": ["Odd", "Cheap"],
      "CardDefinitions": [{"CardID": "Odd", "Data": {"pricerange": "Gratis"}, "Decorators": []},
                          {"CardID": "Cheap", "Data": {"pricerange": "Range0To10k"}, "Decorators": []}]})"});
  OpenCatalogue();
  ExpectError("Price range not found:Gratis");
  Tap("PRICE");
  Until([this] { return Find<RewardsView>()->Cards().size() == 1; });
}

TEST_F(RewardPagesTest, AWalletThatDoesNotComeBlocksNothingAndIsNotOpenedLater) {
  Start();
  SignIn(*this);
  server.Fail({.path = "purchased", .refusal = 404, .times = 2});
  ExpectError("rewards/purchased");
  RewardsManager::GetInstance()->OpenWallet();
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  // The wait gives a late wallet the chance to open by itself, which it must not do after the
  // error was confirmed.
  Seconds(5);
  EXPECT_FALSE(Shows("Getting Purchased Rewards") || Has("RewardsWalletView"));
  RewardsManager::GetInstance()->OpenWallet();
  Find<RewardsWalletView>();
}

TEST_F(RewardPagesTest, OfTwoOverlappingFetchesOnlyTheNewerCounts) {
  Start();
  const Ref<RewardsManager> rewards = RewardsManager::GetInstance();
  rewards->FetchRewardsData(Vector2(1, 2), false);
  // Starts before the first fetch is answered and asks without a location. If the first one still
  // counted, the local partner would raise the number of properties from two to three.
  rewards->FetchRewardsData({}, false);
  Seconds(2);
  EXPECT_EQ(rewards->Catalogue().GetPropertyList(false).size(), 2u);
  EXPECT_EQ(rewards->Catalogue().GetRewardsListSortedByPrice().size(), 5u);
}

TEST_F(RewardPagesTest, TheFirstVisitBeginsWithWhatPointsAreAndNotWithAQuestion) {
  hasPopups = true;
  Start();
  PlayerProgressManager::GetInstance()->loyaltyIsAvailable = false;  // he has earned what a day allows
  Tap("NavRewards");
  Sees("The more you play, the more points you earn");
  Look("education_first_visit");
  EXPECT_FALSE(Has("StandInSheet"));
  Tap("SEE REWARDS");
  Tap("StandInSheet/Deny");
  Find(HOTEL);
  // The explanation belongs to the first visit only: after the restart, NavRewards leads straight
  // to the location question.
  Restart();
  OpenCatalogue();
  Find(HOTEL);
}

TEST_F(RewardPagesTest, TheExplanationOfPointsLeadsToTheCatalogueAndKnowsWhatTheTimerHasPaid) {
  Start();
  ViewManager::GetInstance()->GetMainView()->OpenRewardsEducationDialog();
  Sees("Loyalty Points");
  Look("education", 2);
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  Tap("RewardTimeEducationDialog/CloseButton");
  // Set while the dialog is closed, so that opening it again has to pick up the new amount and the
  // daily limit.
  player->loyaltyTimerAmount = 25;
  player->loyaltyIsAvailable = false;
  ViewManager::GetInstance()->GetMainView()->OpenRewardsEducationDialog();
  Sees("daily bonus lets you earn more!");
  EXPECT_EQ(TextOf("RewardTimeEducationDialog/Body/Timer/Amount"), "25");
  Look("education-paid", 2);
  Tap("SEE REWARDS");
  Tap("StandInSheet/Deny");
  Find(HOTEL);
}

}  // namespace
}  // namespace Velmora
