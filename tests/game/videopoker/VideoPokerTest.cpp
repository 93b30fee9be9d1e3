/*
 * Plays video poker through the whole game against a test server whose cards are set beforehand,
 * and compares what the page shows with what the server paid. A round goes from Deal over Hold to
 * Draw; Deal waits until cards can be held, while Draw returns at once, so ChipsAtRest must follow
 * before the balance is read. Deal and Draw press the same button, whose meaning depends on the
 * state of the round. Other tests disturb this course with refused, late or lost answers, a
 * restart, or leaving the page.
 */
#include "tests/game/videopoker/VideoPokerTest.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/videopoker/VPCardAnimController.h"
#include "game/videopoker/VPPaytableEvaluator.h"
#include "game/videopoker/widgets/VPPaytableWidget.h"
#include "game/videopoker/widgets/VPWidgetLayout.h"

namespace Velmora {
namespace {

/// Of full-size cards: "AS ? ? TH 2C".
std::string Shown(Ref<VPHandBase> hand) {
  // Ranks count from 1, so the ace is at index 1, the ten at 10 and the king at 13; a ten of
  // hearts becomes "TH". A card that lies on its face is "?" whatever its rank.
  std::vector<std::string> cards;
  for (const auto& card : hand->Cards) {
    const std::string face{"?A23456789TJQK"[card->Rank()], char(std::toupper(card->SuitName()[0]))};
    cards.push_back(card->ShowsFront() ? face : "?");
  }
  return Join(cards, " ");
}

// A row counts as lit when its title has any colour but white.
bool IsLit(Ref<SceneObject> row) { return row->Find<RichText>("TitleText")->color != Color::White(); }

TEST_F(VideoPokerTest, ItsCardOpensItAndAHandIsDealtHeldDrawnAndPaid) {
  Start({.level = 30, .chips = 5000});
  Tap("NavSlots");
  Tap("VideoPoker");
  UntilSeated();
  Seconds(1);
  Picture("poker_empty");
  // Two presses lead from one coin to three, and 3 coins of 10 chips make the 30. The paytable
  // then marks the column of three coins.
  TapTimes("BetChangeButton", 2);
  Sees("TOTAL BET 30");
  EXPECT_TRUE(Has("Pay3"));
  EXPECT_FALSE(Has("Pay1"));

  Deal("QS 4D QH AC TD");
  EXPECT_EQ(Meter()->DisplayedValue(), 4970);
  EXPECT_EQ(TextOf("Deal"), "HOLD | & SWAP THE REST");
  EXPECT_FALSE(CanTap("BetChangeButton"));
  const Ref<SceneObject> dealtRow = Find("NaturalJacksOrBetter");
  // The pair of queens lights its row for a moment only; both waits are needed to see it go on and
  // off again.
  Until([&] { return IsLit(dealtRow); });
  Until([&] { return !IsLit(dealtRow); });
  // The second tap on place 1 lets the 4D go, so the queens at 0 and 2 stay held.
  Hold({0, 1, 2, 1});
  Picture("poker_held");

  int claims = 0;
  EventManager::ClaimChips.Subscribe(Listener(), [&] { ++claims; });
  // The three cards fill the free places 1, 3 and 4 in this order. Queens over kings are a full
  // house, which pays nine times the bet of 30.
  Draw({"KD QC KS"});
  Hold({3});  // too late
  EXPECT_EQ(ChipsAtRest(), 4970 + 270);
  EXPECT_EQ(Shown(page->gameplayController->mainPlayer), "QS KD QH QC KS");
  EXPECT_EQ(TextOf("WinCountText"), "270");
  EXPECT_EQ(claims, 1);
  EXPECT_TRUE(IsLit(Find("NaturalFullHouse")));
  EXPECT_FALSE(IsLit(dealtRow));
  EXPECT_FALSE(Has("PokerPayRowMulti"));
  Picture("poker_won");

  // Nothing stays held, and a loss shows no win.
  Deal("QS 4D QH AC TD");
  // With nothing held all five cards are replaced. A pair of twos is below jacks and pays nothing,
  // so there is no second claim either.
  Draw({"2S 2D 5H 7C 9D"});
  EXPECT_EQ(ChipsAtRest(), 5240 - 30);
  EXPECT_FALSE(Has("VPWinCount"));
  EXPECT_EQ(claims, 1);
}

TEST_F(VideoPokerTest, ACardIsHeldAndLetGoByItsWordsToo) {
  SitDown();
  // The first round is played with one hand; the press of handCountButton at its end gives the
  // second round three.
  for (const char* otherHands : {"none", "some"}) {
    Deal("AS AD AH 8C 9D");
    for (const auto& card : page->gameplayController->mainPlayer->Cards) {
      // Each of the two taps turns the hold over, so a card is left as it was found.
      for (const char* badge : {"Unhold", "Hold"}) {
        const bool wasHeld = card->isHold;
        TapAt(PointOf(card->Faces()->Find(badge)->Find("Text")) - Pixels({0, 15}));
        EXPECT_NE(card->isHold, wasHeld) << badge << ", other hands: " << otherHands;
      }
    }
    Draw();
    ChipsAtRest();
    Tap("handCountButton");
  }
}

TEST_F(VideoPokerTest, AChangeOfAccountLeadsHome) {
  SitDown();
  Deal("QS 4D QH AC TD");
  EventManager::AppleLoginChange.Raise(true);
  Find("HomeView");
}

TEST_F(VideoPokerTest, AFailedAcknowledgementIsNotRepeatedForTheNextHand) {
  SitDown();
  ExpectError("errorCode[500]");
  Deal("QS 4D QH AC TD");
  // Set after the deal, so that these failures meet what is sent from the draw on. The late
  // startup keeps the recovery open while the next hand is dealt.
  server.Fail({.path = "videopoker", .refusal = 500});
  server.Fail({.path = "startup", .delaySeconds = 9});
  Draw();
  Until([&] { return page->currentPlayState == VideoPokerPlayState::Deal; });
  Deal("2S 4D QH AC TD");
  Seconds(2);
}

TEST_F(VideoPokerTest, ALockedCardDoesNotOpenIt) {
  Start({.level = 12});
  Tap("NavSlots");
  Tap("VideoPoker");
  // Time for a request to go out, if the tap had opened anything.
  Seconds(4);
  EXPECT_TRUE(Sent("videopoker").empty());
}

TEST_F(VideoPokerTest, EveryHandShowsWhatIsHeldAndDrawsItsOwnCards) {
  SitDown();
  // The count goes from 1 over 3 to 5. With the chip of 5 and five coins the bet is 5 * 5 * 5 =
  // 125.
  TapTimes("handCountButton", 2);
  Tap("ChipAmountButton");
  Look("poker_chips", 1);
  Tap("Chip5");
  Deal("2H 9H KH 5H 7C", "BetMaxButton");
  EXPECT_EQ(Meter()->DisplayedValue(), 5000 - 5 * 5 * 5);
  const auto hands = page->gameplayController->hands;
  // The main hand is not in this list, so five hands give four.
  ASSERT_EQ(hands.size(), 4u);
  Hold({0, 1, 2, 3, 4, 4});
  for (const auto& hand : hands) EXPECT_EQ(Shown(hand), "2H 9H KH 5H ?");
  Seconds(0.3);
  Picture("poker_five_held");

  // The first entry is the main hand's, the rest belong to hands[0] to hands[3]. Three hearts make
  // flushes at 150, KS pairs the king for 25, and 3S wins nothing.
  Draw({"AH", "3S", "AH", "KS", "JH"});
  EXPECT_EQ(ChipsAtRest(), 4875 + 3 * 150 + 25);
  EXPECT_EQ(Shown(hands[0]), "2H 9H KH 5H 3S");
  EXPECT_EQ(Shown(hands[3]), "2H 9H KH 5H JH");
  // Four hands have won, but the main hand gets no frame.
  EXPECT_EQ(All("VPHandWinFrame").size(), 3u);
  EXPECT_EQ(TextOf("VPPaytableWidgetMulti"), "3 | Flush | 150 | 1 | Jacks or Better | 25");
  Picture("poker_five_won");

  Tap("handCountButton");
  EXPECT_FALSE(Has("VPHandWinFrame"));
  EXPECT_FALSE(Has("PokerPayRowMulti"));
}

TEST_F(VideoPokerTest, TheHandsButtonGoesRoundAndThePaytableMakesWay) {
  SitDown();
  const Ref<SceneObject> paytable = Find("PokerPaytableFull");
  // Presses the button and tells whether the paytable then stands at its place, y 0. The wait lets
  // its movement end, as the comparison is exact.
  const auto isShownAfter = [&](std::string_view button) {
    Tap(button);
    Seconds(0.3);
    return paytable->LocalPosition().y == 0;
  };
  EXPECT_TRUE(isShownAfter("PaysButton"));
  for (const std::size_t hands : {3, 5, 10, 25, 50}) {
    EXPECT_FALSE(isShownAfter("handCountButton"));
    EXPECT_EQ(TextOf("HandAmountText"), std::to_string(hands));
    EXPECT_EQ(All("Card").size(), 5 * hands);
    Look("poker_hands_" + std::to_string(hands), 0.7);
  }
  EXPECT_TRUE(isShownAfter("PaysButton"));
  Look("poker_pays", 0.7);
  EXPECT_FALSE(isShownAfter("PaysButton"));
  // After 50 the count returns to 1, and with a single hand there is room for the paytable again.
  EXPECT_TRUE(isShownAfter("handCountButton"));
  EXPECT_EQ(All("Card").size(), 5u);
}

TEST_F(VideoPokerTest, FiftyHandsArePaidToTheChip) {
  SitDown();
  TapTimes("handCountButton", 5);
  Tap("PlaySpeedButton");
  Deal("TS JS QS KS 2D", "BetMaxButton");
  Hold({0, 1, 2, 3});
  // The main hand misses, hands[0] completes the royal flush and hands[1] a straight flush. The
  // other 47 draw what the server gives them, so the sum can only be checked from below: 5000 -
  // 2500 for the bet, and 800 times 50 for the royal flush.
  Draw({"3D", "AS", "9S"});
  EXPECT_GT(ChipsAtRest(), 2500 + 40'000);
  EXPECT_EQ(page->gameplayController->hands[0]->Cards[4]->Front()->Get<Sprite>()->sprite, "Ace_Spade");
  Picture("poker_fifty");
}

TEST_F(VideoPokerTest, TheSpeedButtonGoesFromNormalToFastToSlow) {
  SitDown();
  const auto isLit = [&](const char* mark) { return Find(mark)->Get<Renderer>()->color == Color::White(); };
  // Frames from one card to the next, then whether the second and third mark are lit, in the order
  // in which the button goes through the speeds.
  const std::tuple<int, bool, bool> speeds[] = {{6, true, false}, {3, true, true}, {12, false, false}};
  for (const auto& [framesForACard, secondMark, thirdMark] : speeds) {
    EXPECT_EQ(isLit("SpeedCheckText2"), secondMark) << framesForACard;
    EXPECT_EQ(isLit("SpeedCheckText3"), thirdMark) << framesForACard;
    Tap("Deal");
    const auto cards = page->gameplayController->mainPlayer->Cards;
    // Counting starts when the first card is open and the fifth is not, which leaves four steps.
    // The ranges of 24 to 28, 12 to 16 and 48 to 52 frames don't overlap, so a wrong speed can't
    // pass.
    Until([&] { return !cards[4]->ShowsFront() && cards[0]->ShowsFront(); });
    int frames = 0;
    for (; !cards[4]->ShowsFront(); ++frames) Frames();
    EXPECT_NEAR(frames, 4 * framesForACard + 2, 2);
    Draw();
    Until([&] { return CanTap("BetMaxButton"); });
    Tap("PlaySpeedButton");
  }
}

TEST_F(VideoPokerTest, ABetThatCantBePaidGivesTheButtonsBack) {
  SitDown({.level = 30, .chips = 20});
  // Five coins of 10 cost 50, more than the 20 there are. ChipsAtRest waits until BetMaxButton can
  // be tapped again, which is the return of the buttons.
  Tap("BetMaxButton");
  Tap("LowFundsDialogV2/CloseButton");
  EXPECT_EQ(ChipsAtRest(), 20);
  EXPECT_TRUE(Sent("Deal").empty());
}

TEST_F(VideoPokerTest, TwoQuickPressesOfBetMaxSpendOnce) {
  SitDown();
  // The point is looked up once, so the second tap lands there at once, whatever the first has
  // done to the button.
  const Vector2 button = PointOf(Find("BetMaxButton"));
  TapAt(button);
  TapAt(button);
  Sees("HOLD");
  EXPECT_EQ(server.Chips(), 4950);
  EXPECT_EQ(Meter()->DisplayedValue(), 4950);
}

TEST_F(VideoPokerTest, ADealtHandComesBackWithItsBetAfterAKill) {
  SitDown();
  Tap("handCountButton");
  Tap("ChipAmountButton");
  Tap("Chip25");
  Tap("BetChangeButton");
  // 2 coins of 25 for three hands cost 150.
  Deal("AS AD 3H 8C 9D");
  Restart();
  Enter();
  EXPECT_EQ(Shown(page->gameplayController->mainPlayer), "AS AD 3H 8C 9D");
  // 5 coins of 10 would be worth the same.
  EXPECT_EQ(TextOf("BetAmountText") + " " + TextOf("ChipAmountText") + " " + TextOf("HandAmountText"),
            "2 25 3");
  Hold({0, 1});
  // The main hand gets its third ace and 3 * 50; the other two keep their pair of aces and get 50
  // each.
  Draw({"AH 2C 4D", "5H 6C JD", "5H 6C JD"});
  EXPECT_EQ(ChipsAtRest(), 5000 - 150 + 150 + 50 + 50);
}

TEST_F(VideoPokerTest, WhoLeavesDuringTheDrawHasHisWinAndAnEmptyMachine) {
  SitDown();
  TapTimes("handCountButton", 5);
  Deal("AS AD AH AC 9D");
  // Four aces are held, so no drawn card can change the result: each of the 50 hands pays 25 times
  // its bet of 10.
  Hold({0, 1, 2, 3});
  // The answer is held back so that BackButton is pressed while the draw is still under way.
  server.Fail({.path = "Draw", .delaySeconds = 3.5});
  Draw();
  Tap("BackButton");
  Until([&] { return !page && CanTap("NavSlots"); });
  EXPECT_EQ(ChipsAtRest(), 5000 - 500 + 50 * 250);
  Enter();
  // The finished round must not come back, and the balance of 17,000 must not grow a second time.
  EXPECT_EQ(Shown(page->gameplayController->mainPlayer), "? ? ? ? ?");
  EXPECT_EQ(ChipsAtRest(), 17'000);
}

TEST_F(VideoPokerTest, WhoComesBackBeforeARefusedDealIsRepeatedFindsItsHand) {
  SitDown();
  ExpectError("errorCode[500]");
  // Deal() can't be used here, as it would wait for a Hold state that the refused request doesn't
  // bring.
  server.DealNext("AS AD AH AC 9D");
  server.Fail({.path = "Deal", .refusal = 500});
  server.Fail({.path = "startup", .delaySeconds = 12});
  Tap("Deal");
  Tap("BackButton");
  Until([&] { return !page && CanTap("NavSlots"); });
  // The late startup holds back the repetition, so the player is back at the machine first. The
  // bet of 10 is taken once.
  Enter();
  EXPECT_EQ(Shown(page->gameplayController->mainPlayer), "AS AD AH AC 9D");
  Hold({0, 1, 2, 3});
  Draw();
  EXPECT_EQ(ChipsAtRest(), 5000 - 10 + 250);
}

TEST_F(VideoPokerTest, ANewLevelIsCelebratedAfterTheDraw) {
  SitDown({.level = 13, .chips = 5000, .levelsUp = true});
  ComeNearLevel(14);
  Deal("AS AD AH 8C 9D");
  Hold({0, 1, 2});
  Draw({"2C 4D"});
  // The dialog comes while the win is still on show. Three aces pay 30, and COLLECT adds the 1400.
  Find("LevelUpDialog");
  EXPECT_TRUE(Has("VPWinCount"));
  Seconds(2);
  Picture("poker_level");
  Tap("COLLECT");
  EXPECT_EQ(ChipsAtRest(), 5000 - 10 + 30 + 1400);
}

TEST_F(VideoPokerTest, LostAnswersNeitherCostNorPayTwiceAndTheirNewsIsTold) {
  SitDown({.level = 13, .chips = 5000, .levelsUp = true});
  ComeNearLevel(14);
  ExpectError("failed with no errorCode");
  ExpectError("The connection was lost");
  // The server's answers to both requests get lost. The final sum is the same as in an undisturbed
  // round with a new level, so neither the bet nor the win is counted twice.
  for (const char* path : {"Deal", "Draw"}) server.Fail({.path = path, .noAnswer = true});
  server.DealNext("AS AD AH 8C 9D");
  Tap("Deal");
  Tap("OK");
  Sees("TAP TO HOLD");
  Hold({0, 1, 2});
  Draw({"2C 4D"});
  Tap("OK");
  Tap("LevelUpDialog/OKButton");
  EXPECT_EQ(ChipsAtRest(), 5000 - 10 + 30 + 1400);
}

TEST_F(VideoPokerTest, AHandThatCantBeShownEndsTheSession) {
  SitDown();
  ExpectError("hands of five cards");
  // A hand of two cards in an otherwise readable answer.
  server.Fail({.path = "Deal", .body = R"({"State": {"InitialHand": "AS2D"}})"});
  Tap("Deal");
  Sees("CONNECTION ERROR");
}

TEST_F(VideoPokerTest, AnotherChipRangeTakesThePlaceOfTheFirst) {
  SitDown();
  page->ChipRangeChanged.Raise({10, 50, 100, 500});
  // The choice moves to 100, although the 10 chosen before is also in the new range.
  EXPECT_EQ(TextOf("ChipAmountButton"), "CHIP | 100");
  Tap("ChipAmountButton");
  EXPECT_EQ(TextOf("ChipSelector"), "10 | 50 | 100 | 500");
  // The first chip takes 244 of the width and each further one 203, which makes 853 for four.
  EXPECT_EQ(Find<Sprite>("ChipSelector")->size.x, 244 + 3 * 203);
}

TEST_F(VideoPokerTest, TheNarrowPaytableShowsThePaysOfTheBet) {
  SitDown();
  const auto narrow = NewObject("Narrow", page->mpf)->Add<VPPaytableWidgetSingle>();
  narrow->subView = page;
  // subView is set before this starts, and the rows are built by a task, so the test waits for its
  // end before it reads them.
  const TaskHandle building = narrow->StartTask(narrow->Initialize(VPPaytableEvaluator().GetPaytable()));
  Until([&] { return building.HasFinished(); });
  TapTimes("BetChangeButton", 4);
  EXPECT_EQ(TextOf("Narrow/NaturalThreeOfAKind"), "Three of a Kind | 16");
  Find("VPPaytableWidget")->SetActive(false);
  narrow->Object()->SetLocalPosition({0, 570, -200});
  Look("poker_narrow", 1);
}

TEST_F(VideoPokerTest, AHandCanBePlayedWithTheSingleHandLayout) {
  SitDown();
  // The widgets of the first layout have to go, or names such as the paytable's rows would be
  // found twice.
  for (const auto& widget : page->widgetLayout->GetWidgets<VPWidget>()) Destroy(widget->Object());
  page->widgetLayout = page->Object()->Add<SingleHandVPLayout>();
  const TaskHandle building =
      page->StartTask(page->widgetLayout->Initialize(page, VPPaytableEvaluator().GetPaytable()));
  Until([&] { return building.HasFinished(); });
  page->ChipRangeChanged.Raise({10});
  Deal("AS AD AH 8C 9D");
  Hold({0, 1, 2});
  Draw({"2C 4D"});
  EXPECT_EQ(ChipsAtRest(), 5000 - 10 + 30);
  EXPECT_TRUE(IsLit(Find("NaturalThreeOfAKind")));
  // This layout has no win counter, although the hand has won.
  EXPECT_FALSE(Has("VPWinCount"));
  Picture("poker_single_layout");
}

TEST_F(VideoPokerTest, ACardKnowsThePointerAndCanGlowAndOneForThePileIsOnlyABack) {
  SitDown();
  Deal("AS AD AH 8C 9D");
  Hold({1});
  const auto cards = page->gameplayController->mainPlayer->Cards;
  // The tap that held card 1 has left the pointer there.
  EXPECT_TRUE(cards[1]->IsMouseOverCard());
  EXPECT_FALSE(cards[2]->IsMouseOverCard());
  cards[2]->SetWin();
  EXPECT_EQ(All("Faces/Glow").size(), 1u);
  Picture("poker_glow");
  const Ref<PokerPlayingCard> ofPile = page->cardFactory->CreateCardForDeck();
  Frames();
  EXPECT_TRUE(ofPile->Back()->IsActive() && !ofPile->Front() && !ofPile->Shadow());

  const Ref<PokerPlayingCard> loose = page->cardFactory->CreateCard(1);
  const Vector3 place = cards[2]->Object()->WorldPosition() + Vector3(0, 400, -100);
  loose->Object()->SetLayerBelow(cards[2]->Object()->layer);
  // The animation is not awaited here; the wait for isHold and the last check cover its result, an
  // open card exactly at its place.
  page->StartTask(VPCardAnimController::coPlayCardDealtAnimation(loose, place));
  loose->AddButtonCollider(true);
  Frames(2);
  TapAt(PointOf(loose->Object()));
  Until([&] { return loose->isHold; });
  EXPECT_TRUE(loose->ShowsFront() && loose->Object()->WorldPosition() == place);
}

TEST_F(VideoPokerTest, TheNameplateIsThereWhereItHasRoom) {
  SitDown();
  // The third size repeats the first, to see that the plate also comes back.
  for (const auto [width, hasRoom] : {std::pair{1280, true}, {960, false}, {1280, true}}) {
    Resize(width, 720);
    Frames(2);
    EXPECT_EQ(Has("Nameplate"), hasRoom);
  }
}

TEST_F(VideoPokerTest, TheMainHandPlaysOnWhenTheGridIsDestroyed) {
  SitDown();
  Tap("handCountButton");
  page->gameplayController->DestroyAllHands();
  // Six presses are a full turn through 1, 3, 5, 10, 25 and 50, so they pass every count without
  // the destroyed hands. Five cards remain, those of the main hand.
  TapTimes("handCountButton", 6);
  Deal("AS AD AH 8C 9D");
  EXPECT_EQ(All("Card").size(), 5u);
}

TEST(VPPaytableEvaluatorTest, TheBestOfSeveralWinsCounts) {
  using enum HandWinType;
  const VPPaytableEvaluator evaluator;
  // The better win counts although it may be listed with others; a plain Pair has no pay, so
  // nothing is returned for it.
  EXPECT_EQ(evaluator.GetBestWinPayInfo({NaturalTwoPair, NaturalJacksOrBetter})->winType, NaturalTwoPair);
  EXPECT_FALSE(evaluator.GetBestWinPayInfo({Pair}));
}

}  // namespace
}  // namespace Velmora
