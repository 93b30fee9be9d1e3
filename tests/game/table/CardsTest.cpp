#include <gmock/gmock.h>

#include "engine/draw/Drawing.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundSource.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCardAnimationController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BlackjackDealer.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
using Mode = VoiceManager::VoiceMode;

/// "AH TS" as card numbers; "??" lies face down.
std::vector<int> Numbers(std::string_view cards) {
  std::vector<int> numbers;
  for (std::size_t i = 0; i < cards.size(); i += 3) {
    const auto rank = std::string_view("A23456789TJQK").find(cards[i]),
               suit = std::string_view("HSDC").find(cards[i + 1]);
    numbers.push_back(cards[i] == '?' ? FACE_DOWN : int(rank + 1 + 13 * suit));
  }
  return numbers;
}

/// The table's stage with its cards, cameras and voice, but without a swing: the test moves the hands.
class CardsTest : public GameTest {
 protected:
  void SetTable(std::string room = "Corvel") {
    BlackjackGameManager::GetInstance()->roomName = room;
    for (const char* lobby : {"ViewAnchor", "BackgroundAnchor"})
      The<Scene>().Root("Viewport")->Find(lobby)->SetActive(false);
    if (table) Destroy(table->Object());
    table = NewObject("Table")->Add<BlackjackSubView>();
    table->Object()->SetLocalZ(400);
    table->playSpeed = BlackjackSubView::PlaySpeed::Casual;
    VoiceManager::GetInstance()->SetMode(Mode::Casual);
    Play(AssetBundleManager::GetInstance()->WaitForBundle(VoiceManager::GetInstance()->Bundle()));
    const Ref<SceneObject> stage = Play(AssetBundleManager::GetInstance()->GetTemplate(
        "_games/blackjackgeneric", "Prefabs/MPF/BJMPF", {.forceBundleLoad = true}));
    table->mpf = Copy(stage, {.parent = table->Object()});
    table->shoe = table->mpf->Find("Shoe");
    table->discardPile = table->mpf->Find("DiscardPile");
    table->handMarker = table->mpf->Find("HandMarker");
    Add(table->cameraController);
    Add(table->cardAnimationController);
    Add(table->collectibleController);
    Add(table->themeController);
    isSet =
        Play(table->themeController->CoLoadTable()) && Play(table->cardAnimationController->coLoadCards());
    table->themeController->ConfigureTable("SingleDeck");
    dealer = table->mpf->Find<BlackjackDealer>("Dealer");
    dealer->InitializeCardLists(table);
    seat = PlainHand("HandMiddle");
  }
  template <class Controller>
  void Add(Ref<Controller>& controller) {
    controller = table->Object()->Add<Controller>();
    controller->Init(table);
  }
  /// One without chips in the place of a seat.
  Ref<BlackjackHand> PlainHand(std::string_view name) {
    const Ref<BlackjackHand> player = table->mpf->Find<BlackjackHand>(name);
    const Ref<BlackjackHand> hand = NewObject("Plain", table->mpf)->Add<BlackjackHand>();
    hand->Object()->SetWorldPosition(player->Object()->WorldPosition());
    player->Object()->Find("Cards")->SetParent(hand->Object());
    hand->anchor = player->anchor;
    hand->betAmount = 10;
    hand->InitializeCardLists(table);
    return hand;
  }

  /// To its end, and notes what is said meanwhile.
  template <class T>
  T Play(Task<T> task) {
    const auto playing = table->StartTask(std::move(task));
    Until([&] {
      Listen();
      return playing.IsOver();
    });
    if constexpr (!std::is_void_v<T>) return playing.Value();
  }
  void Wait(float seconds) {
    Play(After(GameSeconds(seconds), [] {}));
  }
  void Listen() {
    constexpr std::string_view VOICE = "bj_audio_voice_";
    for (const auto& source : Manager::GetManagersContainer()->AllBelow<SoundSource>()) {
      const auto at = source->clip ? source->clip->name.find(VOICE) : std::string::npos;
      if (at == std::string::npos || std::ranges::count(heardSources, source)) continue;
      heardSources.push_back(source);
      said.push_back(source->clip->name.substr(at + VOICE.size()));
    }
  }
  std::vector<std::string> Said() { return std::exchange(said, {}); }

  void Deal(Ref<BlackjackHand> hand, std::string_view cards) {
    if (!hand->AllCards().empty()) Play(hand->coClear(false));
    for (const int number : Numbers(cards)) hand->DrawCard(number);
    Wait(0.7f);
  }
  void Hit(std::string_view cards) {
    for (const int number : Numbers(cards)) Play(seat->coHit(number));
  }
  void Split() {
    seat->isSplit = true;
    table->StartTask(seat->Cards(true)->coAcquireCardOnSplit(seat->Cards(false)->cardList[1]));
    Play(seat->Cards(false)->coGiveOutCardOnSplit());
    Wait(0.4f);
  }

  static std::string Count(Ref<CardList> list) {
    return list->marker->IsShown() ? list->marker->Object()->Find<RichText>("CardCount/Text")->text : "";
  }
  static std::string Banners(Ref<CardList> list) {
    std::string shown;
    for (const auto& child : list->marker->Object()->Children()) {
      if (child->IsActive() && child->LocalScale().x > 0 && child->tag == "Banner") shown += child->name;
    }
    return shown;
  }
  /// Each card's place from where the hand's cards belong, in whole units.
  static std::vector<std::pair<int, int>> Places(Ref<CardList> list) {
    std::vector<std::pair<int, int>> places;
    for (const auto& card : list->cardList) {
      const Vector3 place = card->Object()->LocalPosition();
      places.emplace_back(std::lround(place.x), std::lround(place.y));
    }
    return places;
  }

  Ref<BlackjackSubView> table;
  Ref<BlackjackDealer> dealer;
  Ref<BlackjackHand> seat;
  bool isSet = false;

 private:
  std::vector<Ref<SoundSource>> heardSources;
  std::vector<std::string> said;
};

class HandsTest : public CardsTest {
 protected:
  void SetUp() override {
    Start();
    SetTable();
  }
};

TEST_F(HandsTest, ACardShowsTheFaceOfItsNumberAndNothingElse) {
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
  const Ref<BlackjackPlayingCard> card = table->CreateCard(FACE_DOWN);
  EXPECT_EQ(card->Value(), 0);
  for (const auto& face : cases) {
    EXPECT_EQ(card->ApplyValue(face.number), face.value);
    std::vector<std::string> sprites;
    for (const auto& sprite : card->Front()->AllBelow<Sprite>()) sprites.push_back(sprite->sprite);
    EXPECT_EQ(sprites, face.sprites);
    const bool isRed = face.sprites[2] == "hearts" || face.sprites[2] == "diamonds";
    EXPECT_EQ(card->Front()->AllBelow<Sprite>()[1]->color, isRed ? Color::White() : Color::Black());
  }
  EXPECT_EQ(CardNumber({Blackjack::Rank::Ace, Blackjack::Suit::Clubs, 11}), 40);
  EXPECT_EQ(CardNumber({Blackjack::Rank::King, Blackjack::Suit::Hearts, 10}), 13);
  ExpectError("0 is not a valid card value");
  EXPECT_GT(card->ApplyValue(0), 0);
}

TEST_F(HandsTest, ACardCanDoWithoutItsLargeSuitAndItsFigure) {
  const Ref<BlackjackPlayingCard> king = table->CreateCard(13);
  king->EnableLargeSuitSymbol(false);
  EXPECT_EQ(king->Front()->AllBelow<Sprite>().size(), 3);
  king->EnableLargeSuitSymbol(true);
  Seconds(1);
  const std::vector<Ref<Sprite>> shown = king->Front()->AllBelow<Sprite>();
  ASSERT_EQ(shown.size(), 5);
  EXPECT_EQ(shown.back()->color.a, 1);
}

TEST_F(HandsTest, AHandCountsItsCards) {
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
  EXPECT_THAT(Places(list), ElementsAre(P{0, 0}, P{48, 3}));
  Play(seat->coSetStatusActive());
  EXPECT_THAT(Places(list), ElementsAre(P{0, 120}, P{60, 120}));
  Hit("2D");
  EXPECT_THAT(Places(list), ElementsAre(P{-30, 120}, P{30, 120}, P{90, 120}));
  Hit("2C AS AD");
  EXPECT_THAT(Places(list),
              ElementsAre(P{-120, 120}, P{-60, 120}, P{0, 120}, P{60, 120}, P{120, 120}, P{170, 120}));
  Hit("AC");
  EXPECT_EQ(Places(list).front(), P(-120, 120));
  EXPECT_EQ(Places(list).back(), P(180, 120));
  EXPECT_EQ(Count(list), "10/20");
  for (const auto& card : list->cardList)
    EXPECT_EQ(card->Front()->layer, BlackJackConfig::LAYER_INDEX_CARD_ACTIVE);

  seat->AnimateCardsToInactivePosition();
  Wait(0.4f);
  EXPECT_EQ(Places(list).front(), P(-48, 0));
  EXPECT_EQ(Count(list), "20");
  for (const auto& card : list->cardList) {
    EXPECT_EQ(card->Front()->layer, BlackJackConfig::LAYER_INDEX_3D_WORLD);
    EXPECT_FALSE(card->IsFaceDown());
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
  EXPECT_THAT(Places(first), ElementsAre(P{-50, 90}));
  EXPECT_THAT(Places(second), ElementsAre(P{50, 270}));
  EXPECT_EQ(Count(first) + Count(second), "88");
  EXPECT_GT(order(first), order(second));
  Hit("KD");
  Picture("split");

  table->StartTask(first->SplitSwapToTop());
  Play(second->SplitSwapToBottom());
  seat->hasSwappedDuringSplit = true;
  seat->ResortLayersForAllCards();
  Hit("3C");  // while the hands are still on their way
  EXPECT_THAT(Places(second), ElementsAre(P{-80, 90}, P{-20, 90}));
  EXPECT_EQ(Places(first).front(), P(50, 270));
  EXPECT_LT(order(first), order(second));
  seat->AnimateCardsToInactivePosition();
  table->StartTask(first->coSetWin(false, false));
  second->SetBust();
  Wait(1);
  EXPECT_EQ(Banners(first) + Banners(second), "WinBust");
  EXPECT_GT(first->marker->Object()->Find("Win")->WorldPosition().y,
            first->marker->Object()->WorldPosition().y);
  Picture("split_results");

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
    SetTable();
    EXPECT_NEAR(table->cameraController->sceneCamera->fieldOfView, screen.fieldOfView, 0.01f);
    seat = PlainHand("HandRight");
    const auto miss = [&] {
      const Ref<SceneObject> card = seat->CurrentCards()->cardList.back()->Object();
      const Vector3 corner = card->ToWorld({PlayingCard::CARD_WIDTH / 2, PlayingCard::CARD_HEIGHT / 2});
      const Ref<SceneObject> marker = seat->CurrentCards()->marker->Object();
      Vector2 wanted = CameraOfLayer(card->layer)->WorldToScreen(corner).XY();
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
    ASSERT_EQ(heard.size(), hand.said.size());
    for (std::size_t i = 0; i < heard.size(); ++i) EXPECT_THAT(heard[i], StartsWith(hand.said[i]));
  }
}

TEST_F(HandsTest, TheDealerCallsTheValueOfTheHandThatIsPlayed) {
  Deal(seat, "AH 2S");
  Play(seat->coSetStatusActive());
  Hit("TD 8C");
  EXPECT_THAT(Said(), ElementsAre(StartsWith("soft_13_"), "13", StartsWith("player_21_")));
  Deal(seat, "2H 2S 2D 2C 3H");
  Hit("TS KS");
  EXPECT_THAT(Said(), ElementsAre("player_21_many_cards_1", StartsWith("player_bust_")));
  Deal(seat, "2H 2S");
  Play(seat->coHit(5, true));
  Wait(0.1f);
  EXPECT_THAT(Said(), ElementsAre(StartsWith("player_double_"), "9"));
  EXPECT_TRUE(seat->CurrentCards()->isEnded) << "a double takes one card";
}

TEST_F(HandsTest, AResultHasItsBannerItsColourAndInTheCasualModeItsWord) {
  const Ref<CardList> list = seat->CurrentCards();
  const struct {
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
  Wait(5);
  EXPECT_EQ(Banners(list), "Blackjack");
  EXPECT_TRUE(Has("BlackJackWinEffect"));
  table->StartTask(list->coSetPush());
  Wait(2);
  EXPECT_EQ(Banners(list), "Push");
  EXPECT_FALSE(Has("BlackJackWinEffect"));

  // Cleared before its glitter has begun.
  Deal(seat, "AH KS");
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
  const auto drawn = [&] { return table->Object()->AllBelow<Renderer>(Inactive::Include).size(); };
  const std::size_t before = drawn();
  table->StartTask(table->themeController->coPlayShuffleTextEffect());
  table->StartTask(seat->CurrentCards()->marker->coShowBonusIcon("Unknown"));
  Seconds(0.3);
  EXPECT_TRUE(Shows("SHUFFLE"));
  Picture("shuffle");
  Seconds(1);
  EXPECT_EQ(drawn(), before);
}

TEST_F(HandsTest, ABonusSignPopsUpOnTheMarkerAndGoesWithTheHand) {
  Deal(seat, "9H KS");
  const Ref<HandMarker> marker = seat->CurrentCards()->marker;
  table->StartTask(marker->coShowBonusIcon("CupGame"));
  Seconds(1);
  Picture("bonus_sign");
  EXPECT_EQ(Find("CupGame")->LocalScale().x, 1);
  marker->Clear();
  Seconds(1);
  EXPECT_EQ(marker->Object()->Find("CupGame")->LocalScale().x, 0);
}

TEST_F(HandsTest, AReplayedHandIsThereAtOnceAndInSilence) {
  table->isRecovering = true;
  for (const int number : Numbers("TH 6S")) seat->DrawCard(number);
  EXPECT_EQ(Count(seat->CurrentCards()), "16");
  EXPECT_EQ(Places(seat->CurrentCards()).back().first, 48);
  Play(seat->coSetStatusActive());
  Hit("KD");
  seat->CurrentCards()->SetBust();
  seat->AnimateCardsToInactivePosition();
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
      return AssetBundleManager::GetInstance()->IsBundleLoaded(voice->Bundle()) && !Said().empty();
    });
    for (int time = 0; time < 40; ++time) {
      for (int line = 0; line <= int(VoiceLine::InsurancePays); ++line) voice->Say(VoiceLine(line));
      for (int high = 2; high <= 20; ++high)
        voice->SayValue({time % 2 && high > 10 ? high - 10 : high, high});
    }
    Seconds(1);  // a clip that is missing is an error by now
  }
  ExpectError("no_such_line");
  const TaskHandle waiting = table->StartTask(voice->coPlayVoiceOverAndWait("Audio/no_such_line", 1));
  Frames(5);
  EXPECT_TRUE(waiting.IsOver());
}

TEST_F(CardsTest, TheChosenVoiceIsRememberedAndAnUnknownOneIsNot) {
  using Type = VoiceManager::VoiceType;
  const std::pair<std::string_view, Type> cases[] = {
      {"Female", Type::Female}, {"None", Type::None}, {"../x", Type::Male}, {"7", Type::Male}};
  Start();
  for (const auto& [stored, type] : cases) {
    The<KeyValueStore>().SetText("VoiceType", stored);
    VoiceManager::GetInstance()->Initialize();
    EXPECT_EQ(VoiceManager::GetInstance()->GetVoice(), type);
    EXPECT_EQ(VoiceManager::GetInstance()->IsVoiceEnabled(), type != Type::None);
  }
}

TEST_F(CardsTest, EachRoomHasItsTableInItsColour) {
  Start();
  RoomTakeOverController::GetInstance()->processConfigData({});
  int blackjacks = 0;
  for (const std::string room : {"corvel", "tarnhold", "carnivelle", "alderwick", "brennholt"}) {
    BlackjackGameManager::GetInstance()->gameID = blackjacks < 3 ? "SingleDeck" : "DrelmJack";
    SetTable(room);
    ASSERT_TRUE(isSet);
    EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, BlackJackConfig::GetRoomColors(room).felt);
    table->themeController->UpdateBJCounterText(1, 0);
    const auto score = [&](std::string_view name) {
      return table->mpf->FindBelow(name)->Get<RichText>()->text;
    };
    EXPECT_EQ(score("PlayerScore"), std::to_string(++blackjacks));
    EXPECT_EQ(score("DealerScore"), "0");

    const Ref<BlackjackHand> left = PlainHand("HandLeft"), right = PlainHand("HandRight");
    Deal(left, "AS QH");
    Deal(seat, "AH 3D");
    Deal(right, "TD TS");
    Deal(dealer, "KS ??");
    left->CurrentCards()->marker->ShowBlackjack();
    Play(seat->coSetStatusActive());
    Hit("4C");
    table->StartTask(right->CurrentCards()->coSetWin(false, false));
    Wait(1);
    Picture(room);
  }
  ExpectError("nowhere");
  SetTable("nowhere");
  EXPECT_FALSE(isSet);
}

TEST_F(CardsTest, ATakeOverDressesTheTableThoughOneOfItsPicturesIsMissing) {
  Start();
  RoomTakeOverController::GetInstance()->processConfigData(Json::Parse(R"({"RoomTakeOver": [
      {"RoomId": "corvel", "Bundle": "corvel", "FeltColor": "0,0,255", "TableFontColor": "255,0,0", "Decorators": [
        {"Type": "Sprite", "Label": "Lost", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "nothing"}},
        {"Type": "Sprite", "Label": "Sponsor", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "logo"}}]}]})"));
  ExpectError("nothing");
  SetTable();
  ASSERT_TRUE(isSet);
  EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, (Color{0, 0, 1}));
  EXPECT_EQ(table->mpf->FindBelow("DealerScore")->Get<RichText>()->top, (Color{1, 0, 0}));
  Find("Table/Sponsor");
}

TEST_F(TableTest, AFullTableTakesFewDrawCallsAndSwingsLeaveNothingBehind) {
  SitDown(Regular(20'000));
  Tap("BetMax");
  std::vector<int> objects;
  for (int swing = 0; swing < 5; ++swing) {
    Deal("8S TH AS 6C 8D 6D QH TC 3H TD KS 9H");  // a split, a bust and a blackjack; the dealer busts
    Moves("Split Stand Stand");
    UntilAsked();
    The<Drawing>();
    Frames();
    EXPECT_THAT(The<Gpu>().drawCalls, testing::AllOf(testing::Gt(0u), testing::Lt(60u)));
    Moves("Hit");
    Until([&] { return table->mpf->Find<BlackjackDealer>("Dealer")->CurrentCards()->value.IsBust(); });
    if (swing == 0) Picture("dealer_draws");
    ChipsAtRest();
    objects.push_back(ObjectsAtRest());
  }
  EXPECT_EQ(objects.back(), objects[2]);
}

}  // namespace
}  // namespace Velmora
