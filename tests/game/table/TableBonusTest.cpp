/*
 * Plays the games that are offered after a swing, with a prize under one of three covers, and
 * checks their offers, chips and requests. A helper plays the swing that leads to an offer, and
 * Rig sets what the next games bring. Accepting the offer, for the tents through a dialog, pays
 * the price and starts the shuffle; only after it does a pick count, and then the win is claimed.
 * Restarts, lost answers and late balances are put between these steps. The coconut tests open
 * their page directly, without a table.
 */
#include "tests/game/table/TableBonusTest.h"

#include "engine/assets/BundleCache.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/bonus/BonusGameLaunchDialog.h"
#include "game/table/bonus/CoverGames.h"
#include "game/table/bonus/MixupPickBonusSubView.h"
#include "tests/support/AnalyticsLines.h"

namespace Velmora {
namespace {

constexpr const char *PUSH = "TS TH KD QC", *LOSS = "TS TH 8D QC";
constexpr const char *PLAY = "play/SingleDeck/1", *CLAIM = "acknowledgebonuspayout/SingleDeck/1",
                     *ACKNOWLEDGE = "AcknowledgeSwingResolution";

class CoverGameTest : public TableBonusTest {
 public:
  /// The swing is a push.
  void GetCupsOffered(Decimal chips = 5000) {
    SitDown({.level = 30, .chips = chips, .collects = true});
    SetSwings(OFFER_IS_NEXT);
    Bet(10);
    Play(PUSH, "Stand");
    Find("Bonusbtn");
  }
  /// The swing loses 100.
  void GetTentsOffered(int cards = 7) {
    SitDown({.level = 30, .collects = true});
    // This is how many of the ten cards of the set the player holds beforehand: with 7 a card won
    // makes 8, with 9 it completes the set.
    server.WithPlayer([cards](ServerSide::Player& player) {
      player.State<ServerSide::Collection>().counts["SingleDeck/1"] = cards;
    });
    Bet(100);
    Play(LOSS, "Stand");
    Find("TentGameBonusbtn");
  }
  void PlayTents() {
    Tap("TentGameBonusbtn");
    Tap("Let's Play");
  }
  // Covers that are tapped during the shuffle do nothing, so a pick has to wait for the game to
  // ask for it.
  Ref<CoverGame> UntilPick() {
    const Ref<CoverGame> game = Find<CoverGame>();
    Until([&] { return game->IsWaitingForPick(); });
    return game;
  }
  void Pick(int seat) { TapOnTable(UntilPick()->covers[seat]); }
  /// The seat on which it lies.
  int SeatOf(std::string_view name) {
    // World x beyond 300 on either side is an outer seat, with RIGHT at positive x; -120, for
    // example, is MIDDLE.
    const float x = Find(name)->WorldPosition().x;
    return x > 300 ? RIGHT : x < -300 ? LEFT : MIDDLE;
  }
};

TEST_F(CoverGameTest, TheRightCupPaysThreeTimesAndOffersAnotherGameAtThatPrice) {
  GetCupsOffered();
  Rig({Chips, Nothing});
  Seconds(1);
  Picture("cups_offer");
  EXPECT_EQ(TextOf("Bonusbtn"), "PLAY FOR | 100 | Price | Win 300");
  Tap("Bonusbtn");
  Find("pearl");
  Seconds(0.5);
  Picture("cups_intro");
  Seconds(3.1);
  Picture("cups_shuffle");
  TapOnTable(Find<CoverGame>()->covers[MIDDLE]);  // too early
  UntilPick();
  Seconds(0.5);
  Picture("cups_pick");
  EXPECT_FALSE(CanTap("BackButton"));
  Pick(RIGHT);
  Sees("You found it!");
  Seconds(0.3);
  Picture("cups_found");
  EXPECT_EQ(SeatOf("pearl"), RIGHT);
  Find("Bonusbtn");
  Seconds(0.7);
  Picture("cups_paid");
  EXPECT_EQ(ChipsAtRest(), 5200);
  // The win becomes the next price: 300 for 900. While that offer stands the swing is not
  // acknowledged; that happens once, after the second game is lost.
  EXPECT_EQ(TextOf("Bonusbtn"), "PLAY FOR | 300 | Price | Win 900");
  EXPECT_TRUE(Sent(ACKNOWLEDGE).empty());

  Tap("Bonusbtn");
  Pick(MIDDLE);
  Sees("Better Luck Next Time");
  Seconds(0.3);
  Picture("cups_lost");
  EXPECT_EQ(SeatOf("MothTop"), MIDDLE);
  EXPECT_NE(SeatOf("pearl"), MIDDLE);
  EXPECT_EQ(ChipsAtRest(), 4900);
  EXPECT_EQ(Sent(ACKNOWLEDGE).size(), 1);
  EXPECT_FALSE(Has("Bonusbtn"));
  UntilGone("CupGame");
  Play(PUSH, "Stand");
  EXPECT_EQ(ChipsAtRest(), 4900);
}

TEST_F(CoverGameTest, TheThirdWinInARowIsTheLast) {
  GetCupsOffered();
  Rig({Chips, Chips, Chips});
  // Each price is the win before it and pays three times: -100 + 300, -300 + 900, -900 + 2700.
  for (const int chips : {5200, 5800, 7600}) {
    Tap("Bonusbtn");
    Pick(LEFT);
    EXPECT_EQ(ChipsAtRest(), chips);
    // The old game has to be gone before the next round, or Pick could find it instead of the new
    // one.
    UntilGone("CupGame");
  }
  EXPECT_FALSE(Has("Bonusbtn"));
}

TEST_F(CoverGameTest, AnOfferWaitsOverARestartAndEndsWithTheNextDeal) {
  GetCupsOffered();
  Restart();
  Enter();
  Sees("PLAY FOR");
  EXPECT_EQ(TextOf("Bonusbtn"), "PLAY FOR | 100 | Price | Win 300");
  // A new deal withdraws the offer unplayed, and this second push brings no other, so the server
  // is never asked for a game.
  Deal(PUSH);
  EXPECT_FALSE(Has("Bonusbtn"));
  Tap("Stand");
  EXPECT_EQ(ChipsAtRest(), 5000);
  EXPECT_FALSE(Has("Bonusbtn"));
  EXPECT_TRUE(Sent(PLAY).empty());
}

TEST_F(CoverGameTest, LeavingAnOpenOfferIsOneDeclineAndPlayingIsNone) {
  GetCupsOffered();
  const AnalyticsLines analytics(Listener());
  Rig({Chips});
  Tap("Bonusbtn");
  Pick(LEFT);
  ChipsAtRest();
  Tap("BackButton");
  Until([&] { return !table; });
  // Leaving declines the second offer, which the win has opened; the first was played and counts
  // as a payout and a visit.
  analytics.ExpectOnce({{"BonusPayout", "v: 300"}, {"BonusVisit", "v: 300"}, {"BonusDecline", "BonusGame"}});
}

TEST_F(CoverGameTest, TheCupsCanBeLaunchedByADialogAndGoOnWithoutTheirPearl) {
  GetCupsOffered();
  Rig({Chips});
  // The 1200 handed to the dialog are only shown. The game still costs 100 and pays 300, which
  // makes 5200.
  DialogManager::GetInstance()->ShowDialogInAssetBundle<BJBonusGameLaunchDialog>(
      "_bonusgames/ballcup", "BJBonusGameLaunchDialog",
      [&](Ref<BJBonusGameLaunchDialog> dialog) { dialog->Init(table->bonusController, 1200, {}); });
  Sees("1,200");
  Seconds(1);
  Picture("cups_dialog");
  Tap("Let's Play");
  // Taken away between the start and the pick, so that the game has no pearl to show when it is
  // found.
  Find<CupGame>()->ballAsset = nullptr;
  Pick(LEFT);
  Sees("You found it!");
  EXPECT_FALSE(Has("pearl"));
  EXPECT_EQ(ChipsAtRest(), 5200);
}

TEST_F(CoverGameTest, WhoCantPayIsOfferedChipsAndKeepsTheOffer) {
  GetCupsOffered(60);
  Tap("Bonusbtn");
  Find("LowFundsDialogV2");
  EXPECT_TRUE(Sent(PLAY).empty());
  EXPECT_TRUE(Has("Bonusbtn"));
  EXPECT_EQ(ChipsAtRest(), 60);
}

TEST_F(CoverGameTest, AGameThatIsPaidForGoesOnAfterARestart) {
  GetCupsOffered();
  Rig({Chips});
  Tap("Bonusbtn");
  Find("CupGame");
  Restart();
  Enter();
  Pick(MIDDLE);
  EXPECT_EQ(ChipsAtRest(), 5200);
  EXPECT_EQ(Sent(PLAY).size(), 1);
  Restart();
  Enter();
  Sees("PLAY FOR");
  EXPECT_EQ(TextOf("Bonusbtn"), "PLAY FOR | 300 | Price | Win 900");
  EXPECT_EQ(ChipsAtRest(), 5200);
}

TEST_F(CoverGameTest, LostAnswersCostAndPayNothingTwice) {
  GetCupsOffered();
  Rig({Chips});
  // In both failures the server has booked the request and only its answer is lost. After each OK
  // the price and the win must count once: 5000 - 100 + 300.
  server.Fail({.path = PLAY, .noAnswer = true});
  server.Fail({.path = CLAIM, .noAnswer = true});
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  Tap("Bonusbtn");
  Tap("OKButton");
  Pick(MIDDLE);
  Tap("OKButton");
  EXPECT_EQ(ChipsAtRest(), 5200);
}

TEST_F(CoverGameTest, TheRightTentGivesTheCardBackWhichMayOpenARoom) {
  GetTentsOffered(9);
  Rig({Card});
  Seconds(1);
  Picture("tents_offer");
  TapAt(PointOf(Find("TentGameBonusbtn/BetCounter/Text")) - Vector2(0, 8));  // the lower half of its price
  Tap("BonusGameLaunchDialog/CloseButton");
  UntilGone("BonusGameLaunchDialog");
  Tap("TentGameBonusbtn");
  Sees("Win It Back!");
  Seconds(1);
  Picture("tents_dialog");
  Tap("Let's Play");
  Find("TentGame");
  Seconds(1.5);
  Picture("tents_intro");
  Pick(LEFT);
  Sees("Congratulations! You found it!");
  Seconds(0.4);
  Picture("tents_found");
  EXPECT_EQ(SeatOf("Collectible"), LEFT);
  Sees("Collectible!");
  // Nothing answers behind it.
  const Vector2 wayBack = PointOf(Find("BackButton"));
  // For two seconds the back key and a tap on the back button's place take turns; neither may
  // leave the table while the dialog is open.
  for (int i = 0; i < 10; ++i) {
    Seconds(0.2);
    i % 2 ? Back() : TapAt(wayBack);
  }
  Tap("UnlockRoomDialog/CloseButton");
  // 100 lost in the swing, 200 for the tents and 2000 for the tenth card, which completes the set.
  EXPECT_EQ(ChipsAtRest(), 5000 - 100 - 200 + 2000);
  EXPECT_EQ(Sent("acknowledgeaward").size(), 1);
}

TEST_F(CoverGameTest, WhatACompletedSetPaysIsThereAlsoWhenTheClaimsAnswerWasLost) {
  GetTentsOffered(9);
  Rig({Card});
  for (const char* error : {"SERVER RESPONSE FAILURE", "Internet may not be reachable"}) AllowError(error);
  server.Fail({.path = CLAIM, .noAnswer = true});
  PlayTents();
  Pick(LEFT);
  Tap("OKButton");
  Tap("UnlockRoomDialog/CloseButton");
  EXPECT_EQ(ChipsAtRest(), 5000 - 100 - 200 + 2000);
}

TEST_F(CoverGameTest, ABalanceOnItsWayWhileAGameIsPaidForDoesNotGiveItsPriceBack) {
  GetCupsOffered();
  Rig({Nothing});
  Seconds(1);
  server.Fail({.path = "balances", .delaySeconds = 0.25f});
  // Asked for before the price is paid and held up, so an answer that still says 5000 may arrive
  // after the payment. It must not overwrite the 4900.
  Listener().StartTask(coFetchBalances());
  TapAt(PointOf(Find("Bonusbtn")));
  Until([&] { return Sent(PLAY).size() == 1; });
  EXPECT_EQ(PlayerProgressManager::CreditsBalance(), 4900);
  Pick(LEFT);
  EXPECT_EQ(ChipsAtRest(), 4900);
}

TEST_F(CoverGameTest, TentsAreOfferedWhenTheirDialogIsThere) {
  // The offer has to wait for this bundle, so that the dialog is there soon after the tap.
  server.Fail({.path = "carnivelle.bundle", .delaySeconds = 4});
  GetTentsOffered();
  Tap("TentGameBonusbtn");
  Seconds(0.5);
  EXPECT_TRUE(Has("BonusGameLaunchDialog"));
}

TEST_F(CoverGameTest, TentsThatCannotBeHadAreNotOffered) {
  for (const char* error : {"carnivelle", "HTTP"}) AllowError(error);
  server.Fail({.path = "carnivelle.bundle", .refusal = 503, .times = 9});
  SitDown({.level = 30, .collects = true});
  Bet(100);
  Play(LOSS, "Stand");
  EXPECT_EQ(ChipsAtRest(), 4900);
  Seconds(5);
  EXPECT_FALSE(Has("TentGameBonusbtn"));
  Play(PUSH, "Stand");
  EXPECT_EQ(ChipsAtRest(), 4900);
}

TEST_F(CoverGameTest, TheOtherTentsHoldHalfThePriceOrNothing) {
  GetTentsOffered();
  Rig({Chips, Nothing});
  PlayTents();
  Pick(RIGHT);
  Sees("Whoa, you found chips!");
  EXPECT_NE(SeatOf("Collectible"), RIGHT);
  Seconds(0.3);
  Picture("tents_chips");
  // 4900 after the lost swing, less 200 for the game, plus half of that price.
  EXPECT_EQ(ChipsAtRest(), 4800);

  SetSwings(CARD_IS_NEXT);
  Play(LOSS, "Stand");
  PlayTents();
  Pick(MIDDLE);
  Sees("Better Luck Next Time");
  EXPECT_EQ(ChipsAtRest(), 4500);
  EXPECT_FALSE(Has("Collectible"));
  Sees("5/10");
}

TEST_F(CoverGameTest, ABalanceFromBeforeTheTentsHavePaidTakesNoChipsAway) {
  GetTentsOffered();
  Rig({Chips});
  PlayTents();
  Pick(RIGHT);
  Sees("Whoa, you found chips!");
  // Asked for while the win is on show but may not be booked yet; an answer of 4700 must not take
  // the 100 away again.
  Listener().StartTask(coFetchBalances());
  Seconds(10);
  EXPECT_EQ(ChipsAtRest(), 4800);
}

TEST_F(CoverGameTest, TheTentsSurviveRestartsBeforeAndAfterTheyArePaidFor) {
  GetTentsOffered();
  Rig({Card});
  Restart();
  Enter();
  PlayTents();
  Find("TentGame");
  Restart();
  Enter();
  Pick(MIDDLE);
  EXPECT_EQ(ChipsAtRest(), 4700);
  Sees("8/10");
}

TEST_F(CoverGameTest, TentsThatAreMissingOnThePlayersReturnWaitForHim) {
  GetTentsOffered();
  Rig({Chips});
  PlayTents();
  Find("TentGame");
  Restart();
  The<BundleCache>().Clear();  // as on another device
  for (const char* error : {"carnivelle", "HTTP"}) AllowError(error);
  // Only one load is refused, so the second Enter finds the tents. Until then no bet can be
  // placed, as a game that is paid for is still open.
  server.Fail({.path = "carnivelle.bundle", .refusal = 503});
  Enter();
  Sees("YOUR GAME WAITS");
  Seconds(0.5);
  Picture("tents_wait");
  EXPECT_FALSE(CanTap("UIEnd/Bet"));
  Tap("InformationDialog/OKButton");
  Until([&] { return !table; });
  Enter();
  Pick(RIGHT);
  EXPECT_EQ(ChipsAtRest(), 4800);
}

TEST_F(CoverGameTest, TentsThatAreLeftCountOnlyWhatTheServerHasBooked) {
  GetTentsOffered();
  Rig({Chips});
  PlayTents();
  Pick(RIGHT);
  Sees("Whoa, you found chips!");
  Tap("BackButton");
  Until([&] { return !table; });
  Sees("4,700");
  // The 100 found are not booked when the player leaves, so both sides stand at 4700. The game is
  // then picked anew, and another tent gives the same result.
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), server.Chips());
  Enter();
  Pick(LEFT);
  EXPECT_EQ(ChipsAtRest(), 4800);
}

class CoconutTest : public GameTest {
 public:
  Ref<MixupPickBonusSubView> Open() {
    Start({.level = 30});
    const Ref<SceneObject> source =
        TemplateOf("_bonusgames/common", "prefabs/subviews/MixupPickBonusSubView");
    Find("HomeView")->SetActive(false);
    return Copy(source)->Get<MixupPickBonusSubView>();
  }
};

TEST_F(CoconutTest, ASingleWayServesBothCoconuts) {
  const auto page = Open();
  // With one way for each pair of places, both coconuts of a swap have to share it.
  for (auto* ways : {&page->Mixup01, &page->Mixup12, &page->Mixup02}) ways->resize(1);
  page->MinTimePerCycle = 1.4f;  // one swap
  std::vector<float> places;
  for (const CoconutEntry& entry : page->Coconuts) places.push_back(entry.Coconut->WorldPosition().x);
  Seconds(8);
  // The swap has to leave the order changed; otherwise the check of the places below would hold
  // without any move.
  EXPECT_FALSE(std::ranges::is_sorted(page->Coconuts, {}, &CoconutEntry::Position));
  // Position is an index into the places noted before the shuffle.
  for (const CoconutEntry& entry : page->Coconuts)
    EXPECT_NEAR(entry.Coconut->WorldPosition().x, places[entry.Position], 1);
}

TEST_F(CoconutTest, OnlyATapAfterTheShuffleShowsThePearl) {
  const auto page = Open();
  bool isOver = false;
  BlackjackEventManager::TransitionFromTableBonus.Subscribe(Listener(), [&] { isOver = true; });
  Seconds(1);
  Picture("coconuts");
  Seconds(10);
  // After 11 seconds the shuffle has not ended, and this tap must start nothing.
  TapAt({640, 360});
  EXPECT_FALSE(Has("DustTrail"));
  Find("DustTrail");
  EXPECT_FALSE(Has("DustStorm"));
  // Without a further tap the storm comes, but the pearl stays hidden at the centre coconut.
  Seconds(27);
  EXPECT_TRUE(Has("DustStorm"));
  EXPECT_FALSE(Has("PearlRevealEffect"));
  EXPECT_NEAR(Find("Pearl")->WorldPosition().x, page->CenterCoconut->WorldPosition().x, 1);
  TapAt({640, 360});
  Find("PearlRevealEffect");
  Seconds(0.4);
  Picture("coconuts_pearl");
  Until([&] { return isOver; });
  // By the time the event arrives the page is gone, so its Ref tests false.
  EXPECT_FALSE(page);
}

}  // namespace
}  // namespace Velmora
