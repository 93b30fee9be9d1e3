/*
 * Puts hands on the bare stage and checks what they show and say: faces, counts, places, layers,
 * banners, markers and voice lines. SetUp builds the table, so seat and dealer are ready; a test
 * deals written cards, runs the hand's tasks and compares places in whole units. The hands are
 * told their results by the test and do not work them out against a dealer. Tests that start a
 * task without playing it let time pass before they look.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "game/framework/config/BlackJackConfig.h"
#include "tests/game/table/CardsTest.h"
#include "tests/support/CountObjects.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
using Mode = VoiceManager::VoiceMode;

class HandsTest : public CardsTest {
 protected:
  void SetUp() override {
    Start();
    SetTable();
  }
};

TEST_F(HandsTest, ACardShowsTheFaceOfItsNumberAndNothingElse) {
  // The numbers follow 13 * suit + rank: 37 is 26 + 11, the jack of diamonds, and 51 is 39 + 12,
  // the queen of clubs. Pictures count 10 and an ace 1; the hand decides later whether it may be
  // 11.
  const struct {
    int number, value;
    std::vector<std::string> sprites;
  } cases[] = {
      {1, 1, {"paper", "ace_red", "hearts", "hearts"}},
      {13, 10, {"paper", "king_red", "hearts", "hearts", "figure_king_red"}},
      {23, 10, {"paper", "ten_red", "spades", "spades"}},
      {37, 10, {"paper", "jack_red", "diamonds", "diamonds", "figure_jack_red"}},
      {51, 10, {"paper", "queen_red", "clubs", "clubs", "figure_queen_black"}},
      {40, 1, {"paper", "ace_red", "clubs", "clubs"}},
  };
  // One card goes through all the faces, so a sprite left over from the face before would show up
  // in the list.
  const Ref<BlackjackPlayingCard> card = table->CreateCard(FACE_DOWN);
  EXPECT_EQ(card->Value(), 0);
  for (const auto& face : cases) {
    EXPECT_EQ(card->ApplyValue(face.number), face.value);
    std::vector<std::string> sprites;
    for (const auto& sprite : card->Front()->AllBelow<Sprite>()) sprites.push_back(sprite->sprite);
    EXPECT_EQ(sprites, face.sprites);
    const bool isRed = face.sprites[2] == "hearts" || face.sprites[2] == "diamonds";
    // The rank is drawn in red for black suits too and gets its colour by tinting: white leaves it
    // as it is, black darkens it.
    EXPECT_EQ(card->Front()->AllBelow<Sprite>()[1]->color, isRed ? Color::White() : Color::Black());
  }
  // The way back from the server's card goes by rank and suit. The 11 it sends for an ace has no
  // part in it: 3 * 13 + 1 = 40.
  EXPECT_EQ(GetValueFromCard({Blackjack::Rank::Ace, Blackjack::Suit::Clubs, 11}), 40);
  EXPECT_EQ(GetValueFromCard({Blackjack::Rank::King, Blackjack::Suit::Hearts, 10}), 13);
  ExpectError("0 is not a valid card value");
  // A number that is no card is reported, and the card still ends up with a value to count.
  EXPECT_GT(card->ApplyValue(0), 0);
}

TEST_F(HandsTest, ACardCanDoWithoutItsLargeSuitAndItsFigure) {
  const Ref<BlackjackPlayingCard> king = table->CreateCard(13);
  king->EnableLargeSuitSymbol(false);
  // Of the king's five sprites the large suit and the figure go; paper, rank and small suit stay.
  EXPECT_EQ(king->Front()->AllBelow<Sprite>().size(), 3);
  king->EnableLargeSuitSymbol(true);
  Seconds(1);
  const std::vector<Ref<Sprite>> shown = king->Front()->AllBelow<Sprite>();
  ASSERT_EQ(shown.size(), 5);
  // The figure is last in the list and must be fully opaque again after its return.
  EXPECT_EQ(shown.back()->color.a, 1);
}

TEST_F(HandsTest, AHandCountsItsCards) {
  // Two totals are shown while an ace may still count 11 without passing 21: A + 6 is "7/17", but
  // A + 5 + 7 is 13, as 23 would be too much. 21 or more ends the hand. A pair goes by value, so T
  // K is one, and needs exactly two cards. A card that lies face down is not counted.
  const struct {
    std::string_view cards, count;
    bool isEnded, isPair, isBlackjack;
  } cases[] = {
      {"AH 6S", "7/17", false, false, false}, {"AH KS", "21", true, false, true},
      {"AH AS", "2/12", false, true, false},  {"AH AS AD", "3/13", false, false, false},
      {"AH AS 9D", "21", true, false, false}, {"AH 5S 7D", "13", false, false, false},
      {"KH QS 5D", "25", true, false, false}, {"TH KS", "20", false, true, false},
      {"7H 7S 7D", "21", true, false, false}, {"9H ??", "9", false, false, false},
  };
  for (const auto& hand : cases) {
    SCOPED_TRACE(hand.cards);
    Deal(seat, hand.cards);
    seat->CheckBlackjack();
    EXPECT_EQ(Count(seat->CurrentCards()), hand.count);
    EXPECT_EQ(seat->CurrentCards()->isEnded, hand.isEnded);
    EXPECT_EQ(seat->CurrentCards()->hasAPair, hand.isPair);
    EXPECT_EQ(seat->isBlackjack, hand.isBlackjack);
  }
}

TEST_F(HandsTest, CardsLieInAFanAndArePlayedInARowThatStaysCentredUpToSix) {
  const Ref<CardList> list = seat->CurrentCards();
  using P = std::pair<int, int>;
  Deal(seat, "AH 2S");
  // In the fan a card lies 48 to the right of the one before and 3 higher.
  EXPECT_THAT(Places(list), ElementsAre(P{0, 0}, P{48, 3}));
  Play(seat->coSetStatusActive());
  EXPECT_THAT(Places(list), ElementsAre(P{0, 95}, P{60, 95}));
  Hit("2D");
  // Cards in the row are 60 apart. A third one moves the others 30 to the left, so the middle
  // stays at 30.
  EXPECT_THAT(Places(list), ElementsAre(P{-30, 95}, P{30, 95}, P{90, 95}));
  Hit("2C AS AD");
  EXPECT_THAT(Places(list),
              ElementsAre(P{-120, 95}, P{-60, 95}, P{0, 95}, P{60, 95}, P{120, 95}, P{170, 95}));
  // The seventh card no longer pushes the row to the left. It still begins at -120, and the cards
  // move closer together to end at 180.
  Hit("AC");
  EXPECT_EQ(Places(list).front(), P(-120, 95));
  EXPECT_EQ(Places(list).back(), P(180, 95));
  // Three twos and four aces make 10 or 20. Once the hand is put aside, the higher total alone is
  // left.
  EXPECT_EQ(Count(list), "10/20");
  for (const auto& card : list->cardList)
    EXPECT_EQ(card->Front()->layer, BlackJackConfig::LAYER_INDEX_CARD_ACTIVE);

  // This only starts the movement, so the test waits for it. The cards go back to the layer of the
  // table, from the one that is drawn for the active hand.
  seat->AnimateCardsToInactivePosition();
  Wait(0.4f);
  EXPECT_EQ(Places(list).front(), P(-48, 0));
  EXPECT_EQ(Count(list), "20");
  for (const auto& card : list->cardList) {
    EXPECT_EQ(card->Front()->layer, BlackJackConfig::LAYER_INDEX_3D_WORLD);
    EXPECT_FALSE(card->IsFaceDown());
  }
}

TEST_F(HandsTest, ALongRowAtAnOuterSeatGrowsAwayFromTheSideMeters) {
  for (const char* name : {"HandRight", "HandLeft"}) {
    seat = PlainHand(name);
    Deal(seat, "2H 2S");
    Play(seat->coSetStatusActive());
    // The low cards come to 14 and never reach 21, so the hand takes all eight and the row gets as
    // long as the test needs.
    Hit("2D 2C 3S AS AD AC");
    for (const auto& card : seat->AllCards())
      EXPECT_LT(std::abs(card->Object()->WorldPosition().x), 600) << name;
  }
}

TEST_F(HandsTest, ASplitPutsTheHandThatIsPlayedBelowAndBeforeTheOther) {
  using P = std::pair<int, int>;
  const auto order = [](Ref<CardList> list) {
    return list->cardList[0]->Front()->Get<Sprite>()->sortingOrder;
  };
  const Ref<CardList> first = seat->Cards(false), second = seat->Cards(true);
  Deal(seat, "8H 8S");
  Play(seat->coSetStatusActive());
  Split();
  seat->ResortLayersForAllCards();
  // The hand in play lies low and to the left with the higher sorting order, and the waiting one
  // high and to the right.
  EXPECT_THAT(Places(first), ElementsAre(P{-50, -40}));
  EXPECT_THAT(Places(second), ElementsAre(P{50, 140}));
  EXPECT_EQ(Count(first) + Count(second), "88");
  EXPECT_GT(order(first), order(second));
  Hit("KD");

  // Both movements run together; the test waits for the second. The swap is noted before the
  // layers are sorted again, so that the order follows the new places.
  table->StartTask(first->SplitSwapToTop());
  Play(second->SplitSwapToBottom());
  seat->hasSwappedDuringSplit = true;
  seat->ResortLayersForAllCards();
  Hit("3C");  // while the hands are still on their way
  // The 3 goes to the second hand, which is now in play. Its two cards stand 60 apart around -50,
  // the place where the first hand began.
  EXPECT_THAT(Places(second), ElementsAre(P{-80, -40}, P{-20, -40}));
  EXPECT_EQ(Places(first).front(), P(50, 140));
  EXPECT_LT(order(first), order(second));
  seat->AnimateCardsToInactivePosition();
  table->StartTask(first->coSetWin(false, false));
  // The second hand holds 8 + 3 = 11; the bust is simply set, to see a banner on either hand at
  // once.
  second->SetBust();
  Wait(1);
  EXPECT_EQ(Banners(first) + Banners(second), "WinBust");
  EXPECT_GT(first->marker->Object()->Find("Win")->WorldPosition().y,
            first->marker->Object()->WorldPosition().y);

  // Dealing again clears both hands and takes back the split before the aces are parted.
  Deal(seat, "AH AS");
  Split();
  EXPECT_TRUE(first->isEnded && second->isEnded) << "split aces get one card each";
}

TEST_F(HandsTest, TheMarkerSitsOnTheLastCardsCornerOnEveryScreenButNeverUnderTheMeters) {
  const struct {
    int width, height;
    float fieldOfView;
  } screens[] = {{1024, 768, 39.02f}, {1440, 960, 35.58f}, {1920, 1080, 36.04f}};
  for (const auto& screen : screens) {
    Resize(screen.width, screen.height);
    // The stage is built anew for each size, so that the camera is set up for this screen, and the
    // seat has to be fetched again after it.
    SetTable();
    EXPECT_NEAR(table->cameraController->sceneCamera->fieldOfView, screen.fieldOfView, 0.01f);
    seat = PlainHand("HandRight");
    // Tells how many pixels the marker is from its place. Card and marker may lie on layers with
    // different cameras, so both are taken to the screen before they are compared.
    const auto miss = [&] {
      const Ref<SceneObject> card = seat->CurrentCards()->cardList.back()->Object();
      const Vector3 corner = card->ToWorld({PlayingCard::CARD_WIDTH / 2, PlayingCard::CARD_HEIGHT / 2});
      const Ref<SceneObject> marker = seat->CurrentCards()->marker->Object();
      Vector2 wanted = CameraOfLayer(card->layer)->WorldToScreen(corner).XY();
      // The meters take 305 of 1536 units of height, scaled to the screen: at 1920 by 1080 that is
      // about 214 pixels, so the marker may go no further right than about 1706.
      const float leftOfTheMeters = float(screen.width) - 305 * float(screen.height) / 1536;
      wanted.x = std::min(wanted.x, leftOfTheMeters);
      return (wanted - CameraOfLayer(marker->layer)->WorldToScreen(marker->WorldPosition()).XY()).Length();
    };
    Deal(seat, "2H 3S");
    EXPECT_LT(miss(), 1);
    Play(seat->coSetStatusActive());
    Hit("4D");
    EXPECT_LT(miss(), 1);
  }
}

TEST_F(HandsTest, TheDealerShowsWhatTheServerHasDealt) {
  const Ref<CardList> list = dealer->CurrentCards();
  const struct {
    std::string_view up, others;
    HandResult result;
    bool insured;
    std::string_view count, banner;
    std::vector<std::string> said;
  } cases[] = {
      {"AH", "6S", HandResult::Win, false, "17", "", {}},
      {"6H", "TS 9D", HandResult::Busted, false, "25", "Bust", {"dealer_bust_"}},
      {"AH", "KS", HandResult::Blackjack, false, "21", "", {"dealer_blackjack_"}},
      {"AH", "KS", HandResult::Blackjack, true, "21", "", {"dealer_blackjack_", "insurance_pays"}},
      {"9H", "", HandResult::Win, false, "", "", {}},
  };
  for (const auto& hand : cases) {
    SCOPED_TRACE(hand.others);
    Deal(dealer, std::string(hand.up) + " ??");
    // Looking at the hidden card must not give it away, even when it makes a blackjack. Neither
    // does becoming active; the hit turns it over.
    Play(dealer->coDealerCheckCard());
    EXPECT_TRUE(list->cardList[1]->IsFaceDown());
    EXPECT_EQ(Count(list), "");
    Play(dealer->coSetStatusActive());
    EXPECT_TRUE(list->cardList[1]->IsFaceDown());
    Play(dealer->coDealerHit(Numbers(hand.others), hand.result, hand.insured));
    Wait(1);
    EXPECT_TRUE(dealer->isEnded);
    EXPECT_EQ(list->cardList[1]->IsFaceDown(), hand.others.empty());
    EXPECT_EQ(Count(list), hand.count);
    EXPECT_EQ(Banners(list), hand.banner);
    const std::vector<std::string> heard = Said();
    // An assertion, because the loop below reads both lists by the same index.
    ASSERT_EQ(heard.size(), hand.said.size());
    for (std::size_t i = 0; i < heard.size(); ++i) EXPECT_THAT(heard[i], StartsWith(hand.said[i]));
  }
}

TEST_F(HandsTest, TheDealerCallsTheValueOfTheHandThatIsPlayed) {
  Deal(seat, "AH 2S");
  Play(seat->coSetStatusActive());
  Hit("TD 8C");
  // A + 2 is called as soft 13 when the hand becomes active. The ten makes a hard 13, as the ace
  // now counts 1, and the 8 makes 21.
  EXPECT_THAT(Said(), ElementsAre(StartsWith("soft_13_"), "13", StartsWith("player_21_")));
  Deal(seat, "2H 2S 2D 2C 3H");
  Hit("TS KS");
  // 2 + 2 + 2 + 2 + 3 + 10 is 21 with six cards, which has a line of its own. The king then takes
  // the hand to 31.
  EXPECT_THAT(Said(), ElementsAre("player_21_many_cards_1", StartsWith("player_bust_")));
  Deal(seat, "2H 2S");
  // Number 5 is the five of hearts, so the hand doubles to 2 + 2 + 5 = 9.
  Play(seat->coHit(5, true));
  Wait(0.2f);
  EXPECT_THAT(Said(), ElementsAre(StartsWith("player_double_"), "9"));
  EXPECT_TRUE(seat->CurrentCards()->isEnded) << "a double takes one card";
}

TEST_F(HandsTest, AResultHasItsBannerItsColourAndInTheCasualModeItsWord) {
  const Ref<CardList> list = seat->CurrentCards();
  const struct {
    // A function and not a task, since each case runs once per mode and a task can be played only
    // once.
    std::function<FrameTask()> result;
    std::string_view banner;
    Color color;
    std::string word;
  } cases[] = {
      {[=] { return list->coSetWin(true, false); }, "Win", HandMarker::COLOR_CARD_COUNT_WIN, "player_win_"},
      {[=] { return list->coSetWin(true, true); }, "Win", HandMarker::COLOR_CARD_COUNT_WIN,
       "player_double_win_"},
      {[=] { return list->coSetLose(true, 20); }, "Lose", HandMarker::COLOR_CARD_COUNT_LOSE, "dealer_win_"},
      {[=] { return list->coSetLose(true, 19); }, "Lose", HandMarker::COLOR_CARD_COUNT_LOSE,
       "dealer_win_close_1"},
      {[=] { return list->coSetPush(); }, "Push", HandMarker::COLOR_CARD_COUNT_PUSH, "player_push_"},
  };
  // The mode changes what is heard, not what is seen: in Fast the banner and colour are the same
  // but nothing is said.
  for (const Mode mode : {Mode::Casual, Mode::Fast}) {
    VoiceManager::GetInstance()->SetMode(mode);
    for (const auto& hand : cases) {
      Deal(seat, "TH 9S");
      EXPECT_EQ(Banners(list), "");
      table->StartTask(hand.result());
      Wait(1);
      EXPECT_EQ(Banners(list), hand.banner);
      EXPECT_EQ(list->marker->Object()->Find<Sprite>("CardCount/Fill")->color, hand.color);
      if (mode == Mode::Casual)
        EXPECT_THAT(Said(), ElementsAre(StartsWith(hand.word)));
      else
        EXPECT_THAT(Said(), IsEmpty());
    }
  }
}

TEST_F(HandsTest, ABlackjacksBannerStaysUntilAnotherResultOrTheNextSwing) {
  const Ref<CardList> list = seat->CurrentCards();
  Deal(seat, "AH KS");
  Play(list->coSetBlackjack());
  // Five seconds are long enough to tell a banner that stays from one that goes by itself.
  Wait(5);
  EXPECT_EQ(Banners(list), "Blackjack");
  EXPECT_TRUE(Has("BlackJackWinEffect"));
  // Another result takes away the banner and the effect that came with it.
  table->StartTask(list->coSetPush());
  Wait(2);
  EXPECT_EQ(Banners(list), "Push");
  EXPECT_FALSE(Has("BlackJackWinEffect"));

  // Cleared before its glitter has begun.
  Deal(seat, "AH KS");
  // Shown without a wait and cleared at once by the next deal. An effect that begins with a delay
  // must not turn up on the new hand.
  list->marker->ShowBlackjack();
  Deal(seat, "2H 3S");
  EXPECT_EQ(Banners(list), "");
  EXPECT_FALSE(Has("BlackJackWinEffect"));
  EXPECT_EQ(list->marker->Object()->Find<Sprite>("CardCount/Fill")->color,
            HandMarker::COLOR_CARD_COUNT_DEFAULT);
  EXPECT_EQ(table->mpf->AllBelow<PlayingCard>().size(), 4u)
      << "the hand's, and the top cards of shoe and pile";
}

TEST_F(HandsTest, TheShuffleAndABonusSignLeaveNothingBehind) {
  Deal(seat, "AH KS");
  // Hidden renderers are counted too, so something merely switched off would be noticed.
  const auto drawn = [&] { return table->Object()->AllBelow<Renderer>(Inactive::Include).size(); };
  const std::size_t before = drawn();
  table->StartTask(table->themeController->coPlayShuffleTextEffect());
  // A name without a sign must add nothing that stays either.
  table->StartTask(seat->CurrentCards()->marker->ShowBonusIcon("Unknown"));
  Seconds(0.3);
  EXPECT_TRUE(Shows("SHUFFLE"));
  Seconds(1);
  EXPECT_EQ(drawn(), before);
}

TEST_F(HandsTest, ABonusSignPopsUpOnTheMarkerAndGoesWithTheHand) {
  Deal(seat, "9H KS");
  const Ref<HandMarker> marker = seat->CurrentCards()->marker;
  table->StartTask(seat->CurrentCards()->coShowBonusIcon());
  // The task is started before a bonus game is named and goes on waiting; the sign appears once
  // nextBonusGame is set.
  Seconds(1);
  EXPECT_FALSE(Has("CupGame"));
  table->nextBonusGame = "CupGame";
  Seconds(1);
  EXPECT_EQ(Find("CupGame")->LocalScale().x, 1);
  marker->Clear();
  Seconds(1);
  // The sign shrinks to nothing but stays below the marker, so it is looked for there and its
  // scale is read.
  EXPECT_EQ(marker->Object()->Find("CupGame")->LocalScale().x, 0);
}

TEST_F(HandsTest, TheMarkerStepsAsideAndBack) {
  Deal(seat, "9H KS");
  const Ref<CardList> cards = seat->CurrentCards();
  const float x = cards->marker->Object()->WorldPosition().x;
  // The first pass moves the marker 67.5 aside and the second brings it back to where it was.
  for (const bool moveBack : {false, true}) {
    table->StartTask(seat->MoveHandMarker(moveBack));
    Seconds(0.5);
    EXPECT_NEAR(cards->marker->Object()->WorldPosition().x - x, moveBack ? 0 : 67.5, 0.01);
  }
  EXPECT_EQ(cards->GetCardIndex(cards->cardList.back()), 1);
  // A card that lies in the other list has no index here, not even 0.
  EXPECT_FALSE(seat->Cards(true)->GetCardIndex(cards->cardList.back()));
}

TEST_F(HandsTest, AReplayedHandIsThereAtOnceAndInSilence) {
  table->isRecovering = true;
  // No time passes before the count and the place are read: in a recovery a card has to be at its
  // place as soon as it is drawn.
  for (const int number : Numbers("TH 6S")) seat->DrawCard(number);
  EXPECT_EQ(Count(seat->CurrentCards()), "16");
  EXPECT_EQ(Places(seat->CurrentCards()).back().first, 48);
  Play(seat->coSetStatusActive());
  Hit("KD");
  // 10 + 6 + 10 is a bust, but the replay shows no banner for it and says nothing.
  seat->CurrentCards()->SetBust();
  seat->AnimateCardsToInactivePosition();
  // Half the usual time or less must do, as movements are shortened in a recovery.
  Wait(0.15f);
  EXPECT_EQ(Banners(seat->CurrentCards()), "");
  EXPECT_THAT(Said(), IsEmpty());
  for (const auto& card : seat->AllCards())
    EXPECT_EQ(card->Object()->layer, BlackJackConfig::LAYER_INDEX_3D_WORLD);
}

TEST_F(HandsTest, BothVoicesHaveEveryLineAndAMissingOneHoldsNobodyUp) {
  const Ref<VoiceManager> voice = VoiceManager::GetInstance();
  for (const auto type : {VoiceManager::VoiceType::Female, VoiceManager::VoiceType::Male}) {
    voice->SetVoice(type);
    Until([&] {
      voice->Say(VoiceLine::Exit);  // fetches the voice
      Listen();
      // What was said is looked at only once the bundle is there, so the loop ends with a line
      // really heard in the voice just chosen.
      return AssetBundleManager::GetInstance()->IsBundleLoaded(voice->Bundle()) && !Said().empty();
    });
    for (int time = 0; time < 40; ++time) {
      // InsurancePays is taken as the last line; one added after it would not be tried here.
      for (int line = 0; line <= int(VoiceLine::InsurancePays); ++line) {
        voice->Say(VoiceLine(line));
        voice->StopAllTasks();  // he would say one after the other
      }
      // The value runs from 2 to 20 and comes round again after 19 times, when odd and even have
      // changed places. So those above 10 are said both ways: time 11 gives 3 or 13, a soft hand,
      // and time 30 gives a hard 13.
      const int high = 2 + time % 19;
      voice->SayValue({time % 2 && high > 10 ? high - 10 : high, high});
      Seconds(0.12);
    }
    Seconds(1);  // a clip that is missing is an error by now
  }
  ExpectError("no_such_line");
  // The task waits for the end of a clip that does not exist. It must be over within a few frames,
  // or a table waiting for the voice would stand still.
  const TaskHandle waiting = table->StartTask(voice->coPlayVoiceOverAndWait("Audio/no_such_line", 1));
  Frames(5);
  EXPECT_TRUE(waiting.IsOver());
}

}  // namespace
}  // namespace Velmora
