// What the bases do for a machine or a bonus game that brings little of its own.
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/slots/BonusGameTransition.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/bonus/PickBonusSubView.h"
#include "game/slots/freespins/FreeSpinDoobers.h"
#include "game/slots/freespins/FreeSpinEffectsController.h"
#include "game/slots/machines/rurezozu/RurezozuSlotsSubView.h"
#include "game/slots/paytable/PaytableDialog.h"
#include "game/slots/paytable/PaytablePaylines.h"
#include "game/slots/reels/SlotReel.h"
#include "tests/game/slots/PlainPage.h"
#include "tests/game/slots/SlotsTest.h"

namespace Velmora {
namespace {

/// The frontier town's reels, with the usual free spins and paytable, and a backdrop that isn't there.
struct PlainMachine : RurezozuSlotsSubView {
  static void Describe(ClassTable& table) { RurezozuSlotsSubView::Describe(table); }
  // Goes past the town's own version to the general one, which brings the usual free spins.
  Ref<SpinCompleteHandler> InitializeSpinControllers() override {
    return SlotsSubView::InitializeSpinControllers();
  }
  FrameTask BuildMPF() override { co_await coPlaceBackdrop("prefabs/Slots/MPF/Gone"); }
  std::string PaytablePath() const override { return SlotsSubView::PaytablePath(); }
};

/// Over after two picks.
struct PlainPicks : PickBonusSubView {
  static void Describe(ClassTable& table) { PickBonusSubView::Describe(table); }
  int picks = 0;
  std::string GameName() const override { return "Rurezozu"; }
  bool isGameOver() const override { return picks == 2; }
  void OnCardSelected(Ref<PickBonusCard> card) override {
    // Counted before the base acts on the card, so that isGameOver already includes this pick when
    // the base asks.
    ++picks;
    PickBonusSubView::OnCardSelected(card);
  }
  using PickBonusSubView::WaitAndLoadNextView;
};

using PlainGamesTest = SlotsTest;

TEST_F(PlainGamesTest, AMachineWithoutItsBackdropOpensAndPlaysItsFreeSpins) {
  patienceSeconds = 60;
  Open();
  // The machine's template gets PlainMachine in place of its own class, and Enter then builds the
  // page from it. The first Open is needed to have a page that knows its bundle.
  const Ref<SceneObject> source = TemplateOf(page->Bundle(), "prefabs/subviews/RurezozuSubView");
  Destroy(source->Get<SlotsSubView>());
  source->Add<PlainMachine>();
  ExpectError("MPF/Gone");
  Enter();
  EXPECT_FALSE(page->mpf);

  Spin("1A2 3X4 C1X 2F3 4B1");
  Find<DooberFlyScript>();
  Sees("3X PAYOUTS");
  // Only the stake of 150 is gone: the free spins cost nothing and win nothing here.
  EXPECT_EQ(ChipsAtRest(), 4850);
  page->ShowPaytable();
  Find<PaytablePaylines>();
  EXPECT_EQ(Find<PaytableDialog>()->cards.size(), 1);
  Look("paytable_plain", 1);
  Tap("CloseButton");

  // A reel created with nothing in its second argument reports an error that names the machine it
  // belongs to.
  ExpectError("ParentSubviewName: Rurezozu");
  NewObject("Reel")->Add<SlotReel>()->CreateReel({.parentSubView = page}, {});
}

TEST_F(PlainGamesTest, AMachinesHelpTellsHowALineWins) {
  Open();
  // The warning about the bet has to be gone before the help is tapped.
  UntilGone("NotQualified");
  Tap("HelpButton");
  Sees("How to Play");
  Seconds(0.5);
  Picture("slots_help");
}

TEST_F(PlainGamesTest, ABonusOfAnotherThemeIsAnnouncedByItsNameAndKind) {
  Open();
  // The part before the underscore gives the name in capitals, whatever its case, and the part
  // after it the kind. This machine's own theme gets the default words instead.
  for (const auto& [game, words] : {std::pair{"Ombrea_PickBonus", "OMBREA PICKS: PICK YOUR PRIZES"},
                                    {"portenna_WheelBonus", "PORTENNA WHEEL: SPIN FOR A PRIZE"},
                                    {"Rurezozu_PickBonus", "DEFAULT TITLE: DEFAULT HINT"}})
    EXPECT_EQ(BonusText::GetTitleText(game) + ": " + BonusText::GetHintText(game), words);
}

TEST_F(PlainGamesTest, ATitlesTwoLinesMayHaveTemplatesOfTheirOwn) {
  Open();
  page->StartTask(
      EffectsManager::GetInstance()->Controller<FreeSpinEffectsController>()->coCreateFreeSpinText(
          "ABOVE", "BELOW", 1, 1, FreeSpinEffectsController::TITLE, "prefabs/widgets/ChipWinSmall"));
  Seconds(1);
  EXPECT_EQ(TextOf("ChipWinTitleText"), "ABOVE");
  EXPECT_EQ(TextOf("ChipWinSmall"), "BELOW");
  EXPECT_GT(Find("ChipWinTitleText")->WorldPosition().y, Find("ChipWinSmall")->WorldPosition().y);
  // The plate is fitted to the width of the text, with 170 to spare.
  EXPECT_EQ(Find<Sprite>("ChipWinSmall/Plate")->size.x,
            Find<RichText>("ChipWinSmall/Amount")->Size().x + 170);
  UntilGone("BELOW");
}

TEST_F(PlainGamesTest, APlainTokenFliesStraightAndBetMaxWaitsForIt) {
  Open("Rurezozu", Regular(500'000));
  const Ref<DooberFlyScript> token = NewObject("Token", page->Object())->Add<DooberFlyScript>();
  token->Object()->SetWorldPosition({0, 0, 7});
  // It flies from the origin to (600, 300), so on a straight path y is half of x. After 1.2
  // seconds it should be about halfway, at an x of 300, with 110 allowed either way for the
  // timing.
  token->InitParams({600, 300, 0}, NewObject("Burst"), page->popsicle);
  Seconds(1.2);
  const Vector3 place = token->Object()->WorldPosition();
  EXPECT_NEAR(place.x, 300, 110);
  EXPECT_NEAR(place.y, place.x / 2, 0.1);
  // While the token is under way the tap has no effect and the bet stays at the minimum. Once it
  // has landed the same call stakes 120,000, which leaves 380,000.
  page->popsicle->OnBetMax();
  EXPECT_EQ(page->popsicle->GetWagerPerLine(), Popsicle::GetMinimumBet());

  Until([&] { return !token; });
  // The object handed over and the copy made from it at the landing.
  EXPECT_EQ(All("Burst").size(), 2);
  page->popsicle->OnBetMax();
  EXPECT_EQ(ChipsAtRest(), 380'000);
}

TEST_F(PlainGamesTest, AGameWithoutATokenOfItsOwnSendsTheGeneralOne) {
  Open();
  page->StartTask(
      EffectsManager::GetInstance()->Controller<FreeSpinDooberController>()->CreateFreeSpinDooberEffect(
          Find("TOPNAV_ChipMeter"), {page->Object()}, "", page->popsicle));
  Find("DooberFsGeneric");
  UntilGone("DooberFsGeneric");
}

TEST_F(PlainGamesTest, APickGameLaysOutItsCardsHintsWhileItLastsAndLeavesForItsMachine) {
  const Ref<PlainPicks> game = OpenPlainPage<PlainPicks>(*this, [](Ref<PlainPicks> page) {
    const Ref<SceneObject> card = Copy(The<TemplateLibrary>().Template("ui/RoundButton"));
    page->CardBackTemplate = card->Add<PickBonusCard>();
    page->GameBackgroundTemplate = NewObject("Background");
  });
  // First and last card have mirrored x positions, so the columns are centred.
  EXPECT_EQ(game->cards.front()->Object()->LocalPosition(), Vector3(-634, 343, -1));
  EXPECT_EQ(game->cards.back()->Object()->LocalPosition(), Vector3(634, -403, -3));

  const Ref<SceneObject> prize = NewObject("Prize");
  PickBonusCard::PositionOnParent(prize, game->cards[9]->Object());
  EXPECT_EQ(Find("Card9/Prize")->WorldPosition(), game->cards[9]->Object()->WorldPosition());

  game->cards[5]->Deactivate();
  // The second tap on the same card and the tap on the deactivated one don't count, which leaves
  // one pick. The hint appears because the game still lasts.
  for (const char* card : {"Card3", "Card3", "Card5"}) Tap(card);
  EXPECT_EQ(game->picks, 1);
  Sees("KEEP PICKING!");
  Tap("Card4");
  // With the second pick the game is over, and the hint must not come back.
  Seconds(7);
  EXPECT_FALSE(Shows("KEEP PICKING!"));

  PlainPicks::ShowFacebookShareDialog(12500);
  Sees("HUGE WIN:");
  Sees("12,500");
  Seconds(1);
  // The game's clock stands still while the dialog is open.
  EXPECT_EQ(World::Get().clock.scale, 0);
  Picture("bonus_share");
  Tap("OKButton");
  // A real one has come from its machine, whose bundle is still there.
  TemplateOf("_games/rurezozu", "Prefabs/Transitions/BonusTransition");
  game->StartTask(game->WaitAndLoadNextView());
  Find<SlotsSubView>();
}

TEST_F(PlainGamesTest, ThePlainTransitionSoundsFromItsMachinesBundleHasItsOwnPanelAndMayWaitToBeShared) {
  Open("Rizazed");
  const Ref<SceneObject> holder = NewObject("Holder", ViewManager::GetInstance()->transitionAnchor);
  const Ref<BonusGameTransition> transition =
      Copy(TemplateOf("_bonusgames/dicebonus", "Prefabs/Transitions/BonusTransition"), {.parent = holder})
          ->Get<GenericBonusGameTransition>();
  // The transition gets a blocking panel of its own before it starts. It must use that one and not
  // bring another, hence the count of 1 below.
  Copy(The<TemplateLibrary>().Template("Prefabs/Effects/BlockingPanelTransition"),
       {.parent = transition->Object()})
      ->name = "BlockingPanelTransition";
  transition->type = ViewTransitionType::BONUSGAME_OUT;
  transition->gameName = "Rizazed_DiceBonus";
  transition->shouldShowShareButton = true;
  // Set before the start, because the transition reads the sum to show from here.
  BlackjackGameManager::GetInstance()->lastBonusGameWinnings = 2400;
  int completions = 0;
  transition->StartTransition({.completion = [&] { ++completions; }});
  Until([&] { return Hears("bonus_game_inout"); });
  Sees("YOU WON! 2,400");
  Seconds(1);
  // Ending it is not enough while the share button is shown: three seconds later the words are
  // still there. Cancelling the share lets it go, and its holder is destroyed with it.
  transition->EndTransition();
  Seconds(3);
  Picture("bonus_plain");
  EXPECT_EQ(All("BlockingPanelTransition").size(), 1);
  EXPECT_TRUE(Shows("BONUS COMPLETE!"));

  transition->Share();
  transition->CancelShare();
  Until([&] { return !holder; });
  // Ending, sharing and cancelling together must report completion once.
  EXPECT_EQ(completions, 1);
}

}  // namespace
}  // namespace Velmora
