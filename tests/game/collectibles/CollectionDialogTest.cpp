/*
 * Checks the book of collections from the tap on a stamp to the cards of a room, and the sliders
 * and buttons that it is built from. Most tests open it through the menu and wait for its back
 * button, which can be tapped once a room's cards are there. Others delay, lose or refuse the
 * server's answers, to see that notices come and go and that the book stays usable. The last ones
 * build single parts from their templates and drive them directly, without the book around them.
 */
#include "engine/input/BoxCollider.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleCards.h"
#include "game/collectibles/views/book/CollectableCardSlider.h"
#include "game/collectibles/views/book/CollectibleSlider.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/events/EventManager.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/scrolling/Slider.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

class CollectionDialogTest : public TableTest {
 public:
  void OpenBook(int rooms = 1) {
    Start({.level = 30, .rooms = rooms});
    Tap("SettingsButton");
    Tap("CollectionsButton");
  }
  Ref<CollectibleSlider> UntilCards() {
    // Serves as the sign that the cards have come, since the button can't be tapped while a room
    // loads.
    Until([&] { return CanTap("CollectionDialog/BackButton"); });
    return Find<CollectibleSlider>();
  }
  /// By so many units.
  void Swipe(float way) {
    // Starts in the middle of the dialog and counts in its units, turned into pixels, so that a
    // swipe means the same at any screen size. A negative way goes left, to later pages. The pause
    // lets the page come to rest.
    const Vector2 middle = PointOf(Find("CollectionDialog"));
    Drag(middle, middle + Pixels({way, 0}));
    Seconds(0.5);
  }
};

TEST_F(CollectionDialogTest, TheBookShowsEachGamesRooms) {
  OpenBook(2);
  Until([&] { return CanTap("Stamp_tarnhold"); });
  Seconds(0.5);
  Picture("stamp_book");
  EXPECT_EQ(TextOf("Stamp_corvel"), "0/10 | 1");
  EXPECT_EQ(TextOf("Stamp_tarnhold"), "5/10");
  EXPECT_TRUE(Has("Stamp_carnivelle/Lock"));
  // A tap on a locked room must lead nowhere: the tabs of the book have to be there for the next
  // steps.
  TapAt(PointOf(Find("Stamp_carnivelle")));

  Tap("DrelmjackTab");
  // The stamp tapped next lies under the first tab, so this tap must not undo the change that is
  // running.
  Tap("FreeBetTab");  // during the change
  Tap("Stamp_alderwick");
  UntilCards();
  Picture("collection_complete");
  Sees("10 collectibles");
  EXPECT_FALSE(Has("CollectionDialog/HelpButton"));
}

TEST_F(CollectionDialogTest, BackLeadsOneStepBack) {
  OpenBook();
  Tap("Stamp_corvel");
  const Ref<CollectibleSlider> cards = UntilCards();
  Sees("5 more");
  Picture("collection_room");
  Tap("CollectionCard");
  // Going back during the zoom is ignored, so the card still ends up zoomed below. Otherwise one
  // key press could skip a step or leave the card halfway.
  Back();  // it is still on its way
  Seconds(0.6);
  Picture("collection_zoomed");
  EXPECT_TRUE(cards->HasZoomedCard());
  EXPECT_FALSE(CanTap("CollectionDialog/CloseButton"));

  // From here each step back undoes one thing: the zoom, then the room, then the book itself.
  Back();
  Until([&] { return CanTap("CollectionDialog/CloseButton"); });
  EXPECT_FALSE(cards->HasZoomedCard());
  Back();
  Find("Stamp_corvel");
  Back();
  UntilGone("CollectionDialog");
}

TEST_F(CollectionDialogTest, ALongDragTurnsOnePage) {
  OpenBook();
  Tap("Stamp_corvel");
  const Ref<CollectibleSlider> cards = UntilCards();
  // Each way is followed by the page it must lead to, starting from page 1. A drag of 140 is too
  // short and one of 170 is enough; 700 still turns just one page. At both ends, pages 1 and 4, a
  // drag outward changes nothing.
  constexpr std::pair<float, int> DRAGS[] = {{300, 1},  {-140, 1}, {-170, 2}, {-700, 3},
                                             {-300, 4}, {-300, 4}, {200, 3}};
  for (const auto& [way, page] : DRAGS) {
    Swipe(way);
    EXPECT_EQ(cards->CurrentPage(), page) << way;
    // The selector counts its groups from 0, the slider its pages from 1.
    EXPECT_EQ(Find<CoverFlowSelector>()->ActiveGroup(), page - 1);
    // A drag starts on a card, and must not be taken for the tap that zooms it.
    EXPECT_FALSE(cards->HasZoomedCard());
    if (page == 4) Picture("collection_locked");
  }
  Picture("collection_page");
  EXPECT_EQ(All("LockedCard").size(), 5);
}

// Adds one plain card with a button to whatever the base class has filled in. Built with an empty
// list it gives a single page with a known card, without data from the server.
class OneCardSlider : public CardFrontSlider {
 public:
  FrameTask FillContent(std::vector<CollectionItem> models) override {
    co_await CardFrontSlider::FillContent(models);
    // The card has to be in collectionItems, the list of the base class, and not merely hang below
    // it in the scene.
    const Ref<SceneObject> card = collectionItems.emplace_back(NewObject("OnlyCard", uiObject));
    card->Add<BoxCollider>();
    card->Add<BaseButton>();
  }
};

TEST_F(CollectionDialogTest, ADragOnASinglePageLeavesItsCardsOn) {
  Start();
  const Ref<SceneObject> row = Copy(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
      "main", "prefabs/Dialogs/Collections/CollectibleSlider"));
  const Ref<OneCardSlider> cards = row->Add<OneCardSlider>();
  cards->StartTask(cards->coBuild({}));
  const Ref<BaseButton> card = Find<BaseButton>("OnlyCard");
  Frames();
  const Ref<Slider> slider = row->Get<Slider>();
  // The events are raised by hand, so the distances are exact. At 33 the touch may still be a tap
  // and the button stays on; at 200 it is a drag, and the button goes off so that letting go
  // doesn't press it.
  slider->draggingEvent.Raise(slider, {-33, 0});
  EXPECT_TRUE(card->IsEnabled());
  slider->draggingEvent.Raise(slider, {-200, 0});
  EXPECT_FALSE(card->IsEnabled());
  slider->endDragEvent.Raise(slider, {-200, 0});
  // With one page there is no other to turn to, so the end of the drag itself has to switch the
  // button on again.
  EXPECT_TRUE(card->IsEnabled());
}

TEST_F(CollectionDialogTest, TheBookOpensWithoutALogoThatDoesNotCome) {
  // Each try for the logo takes 100 seconds, and up to nine are held back, so the logo can't
  // arrive within the test.
  server.Fail({.path = "_menus/_rooms/brennholt.bundle", .delaySeconds = 100, .times = 9});
  AllowError("brennholt");
  OpenBook();
  Sees("Loading Collectibles");
  Seconds(25);
  // After 25 seconds the book still waits for the logo. The tap that follows waits for the stamp,
  // which comes once the book goes on without it.
  EXPECT_FALSE(Has("Stamp_corvel"));
  Tap("Stamp_corvel");
  UntilCards();
  EXPECT_FALSE(Shows("Loading Collectibles"));
}

TEST_F(CollectionDialogTest, ClosedByOthersItLeavesNothingBehind) {
  OpenBook();
  Tap("Stamp_corvel");
  UntilCards();
  // A zoomed card with its mask is the hardest state to clear away: both must go when the dialog
  // is dismissed from outside and its own way back is not taken.
  Tap("CollectionCard");
  DialogManager::GetInstance()->DismissAllDialogs();
  UntilGone("CollectionDialog");
  EXPECT_FALSE(Has("CollectionCard") || Has("DialogAlphaMask"));
}

TEST_F(CollectionDialogTest, ItClosesWhileItLoads) {
  OpenBook();
  server.Fail({.path = "singledeck/1", .delaySeconds = 2});
  Tap("Stamp_corvel");
  Sees("Loading Collectibles");
  Tap("CollectionDialog/CloseButton");
  UntilGone("CollectionDialog");
  // Lets the late answer arrive after the book has closed. It must not bring the notice back, and
  // game time must run again.
  Seconds(2);
  EXPECT_FALSE(Shows("Loading Collectibles"));
  EXPECT_EQ(World::Get().clock.scale, 1);
}

TEST_F(CollectionDialogTest, ItTellsThatItLoadsUntilItHasLoaded) {
  // Waits for a notice, checks that it lies in front of the book, where a smaller z is nearer to
  // the viewer, and that the book can still be closed meanwhile.
  const auto expectNotice = [&](std::string text) {
    Sees(text);
    EXPECT_LT(Find("WaitingAlert")->WorldPosition().z, Find("CollectionDialog")->WorldPosition().z) << text;
    Until([&] { return CanTap("CollectionDialog/CloseButton"); });
  };
  server.Fail({.path = "_collectibles/dialog.bundle", .delaySeconds = 3});
  OpenBook();
  expectNotice("Loading Collectibles");
  EXPECT_FALSE(Has("StampBookContent"));

  // Long enough for the notice of loading to give way to the one about the network. WAIT must lead
  // back to the first, as the room is still on its way.
  server.Fail({.path = "singledeck/1", .delaySeconds = 28});
  Tap("Stamp_corvel");
  for (const char* text : {"Loading Collectibles", "Waiting For Network..."}) expectNotice(text);
  Tap("WAIT");
  expectNotice("Loading Collectibles");

  const Ref<Dialog> other = DialogManager::GetInstance()->ShowDialog({.title = "ANOTHER"});
  Seconds(1);
  // The notice belongs to the book, so a dialog opened later has to cover it.
  EXPECT_GT(Find("WaitingAlert")->WorldPosition().z, other->Object()->WorldPosition().z);
}

TEST_F(CollectionDialogTest, ARoomComesAfterALostAnswer) {
  OpenBook();
  server.Fail({.path = "singledeck/1", .noAnswer = true});
  ExpectError("collectibles/singledeck/1");
  Tap("Stamp_corvel");
  Tap("InformationDialog/OKButton");
  // The failed room leaves the reader on an empty page. Going back and tapping the stamp again
  // must ask the server anew instead of keeping the failure.
  Tap("CollectionDialog/BackButton");
  Tap("Stamp_corvel");
  Sees("Lucky Horseshoe");
}

TEST_F(CollectionDialogTest, ARefusedRoomLeavesNoAlert) {
  OpenBook();
  server.Fail({.path = "singledeck/1", .refusal = 403});
  ExpectError("collectibles/singledeck/1");
  Tap("Stamp_corvel");
  Sees("Loading Collectibles");
  Sees("CONNECTION ERROR");
  // The error dialog has its own text; the notice of loading has to go although no cards came.
  UntilGone("Loading Collectibles");
}

TEST_F(CollectionDialogTest, TheMeterOpensItsRoomAndTheHelpLeadsBackThere) {
  SitDown(Regular(5000, 3), "carnivelle");
  Bet(100);
  Play("TS 9H KD 8C", "Stand");
  Tap("collectibleAccumulator");
  UntilCards();
  // The book stops the game while it lies over a table. The hand played after closing shows that
  // time runs again: two wins of 100 make 5,200.
  EXPECT_EQ(World::Get().clock.scale, 0);
  Tap("CollectionDialog/HelpButton");
  Sees("to win 2,000 chips");
  Look("collectible_help_last_room", 1);
  Tap("GOT IT");
  UntilCards();
  Tap("CollectionDialog/CloseButton");
  UntilGone("CollectionDialog");
  Play("TS 9H KD 8C", "Stand");
  EXPECT_EQ(ChipsAtRest(), 5200);
}

TEST_F(CollectionDialogTest, AtAMachineTheHelpShowsTheRoomThatWasLookedAt) {
  Start({.level = 30});
  EventManager::OnTransitionToGame("Rurezozu", {}, ViewTransitionType::GAME, true);
  Until([&] { return CanTap("SpinButton"); });
  CollectionDialog::CreateWithStampBookContent();
  Until([&] { return CanTap("Stamp_corvel"); });
  Seconds(0.5);
  Tap("DrelmjackTab");
  Tap("Stamp_alderwick");
  UntilCards();
  Picture("collection_at_a_machine");
  Tap("CollectionDialog/HelpButton");
  Find("Step3/Item");
  Look("collectible_help_at_a_machine", 1);
  Tap("GOT IT");
  // At a machine there is no table whose room could be used, so the book must remember the room
  // that was open when the help was called.
  Sees("ALDERWICK");
}

TEST_F(CollectionDialogTest, TheAwardCardTellsWhatIsMissingAndWhatItPays) {
  using enum CollectionAwardTypes;
  // The goal is what is missing of 10: a progress of 8 gives "2 more". The first row names chips
  // before experience although they are given the other way round. In the second the loyalty
  // points stand alone and the chips are left out. Without awards the text ends at "get".
  const struct {
    int progress;
    std::vector<CollectionAwardState> awards;
    const char *goal, *amounts;
  } CASES[] = {
      {9, {{RoomXPAward, 500}, {RoomChipAward, 700}}, "1 more |", "700 | + | 500"},
      {8, {{RoomLoyaltyAward, 30}, {RoomChipAward, 700}}, "2 more", "get | 30"},
      {8, {}, "2 more", "get"},
  };
  Start();
  for (const auto& [progress, awards, goal, amounts] : CASES) {
    const auto news = std::make_shared<PlayerCollectiblesResponse>();
    // Starts from the statistics that the manager already has and changes just the promise of the
    // first room, so that the answer still fits a known game.
    news->stats = {*CollectibleManager::GetInstance()->GetGameStats("SingleDeck")};
    news->stats[0].nodes[0].nextAwards = {awards, progress, 10};
    EventManager::OnCollectibleStatsUpdate(news);
    const Ref<SceneObject> card = Copy(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
        "main", "prefabs/Dialogs/Collections/CollectibleAwardCard"));
    Listener().StartTask(card->Get<CollectibleAwardCard>()->Init("SingleDeck", "corvel"));
    std::string text = TextOf("CollectibleAwardCard");
    // Turns each run of spaces into one, so that the comparison doesn't depend on the spacing of
    // the labels. The range that unique returns begins where the shortened text ends.
    text.erase(std::ranges::unique(text, [](char a, char b) { return a == ' ' && b == ' '; }).begin(),
               text.end());
    EXPECT_NE(text.find(goal), std::string::npos) << text;
    EXPECT_TRUE(text.ends_with(amounts)) << text;
    // Goes before the next row, whose card has the same name and would otherwise be hard to tell
    // apart.
    Destroy(card);
  }
}

TEST_F(CollectionDialogTest, TheSplineSliderTurnsTheCardsThatItsWindowHasPassed) {
  using Type = CollectableCardSlider::CardAnimationType;
  Start();
  const Ref<SceneObject> row = Copy(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
      "main", "prefabs/Dialogs/Collections/CollectableCardSlider"));
  const Ref<CollectableCardSlider> slider = row->Get<CollectableCardSlider>();
  const Ref<SceneObject> first = row->Find("1(Clone)"), last = row->Find("10(Clone)");
  // Gives the slider time to settle: the first and the last card then lean the same way off the
  // middle, by 40 degrees to either side.
  Frames(100);
  EXPECT_EQ(first->LocalAngles().y, -40);
  EXPECT_EQ(last->LocalAngles().y, 40);

  slider->CardAnimType = Type::ShuffleFlip;
  Frames(100);
  // Card 7 has been passed by now and shows its back, while card 1 still shows its front.
  EXPECT_FALSE(row->Find("7(Clone)/Front")->IsActive());
  EXPECT_TRUE(first->Find("Front")->IsActive());
  Frames(50);
  EXPECT_NEAR(slider->NormalizedDistance, 0.75f, 0.03f);

  slider->CardAnimType = Type::Popup;
  // Sets the position directly instead of waiting for it, so the angles can be compared at the
  // very start of the way.
  slider->SimulateTo(0);
  EXPECT_NEAR(ShortAngle(first->LocalAngles().x), -60, 0.1f);
  EXPECT_EQ(last->LocalAngles(), Vector3());

  EXPECT_EQ(slider->BinaryCardSearchWithRange(0.3f, 0.4f), 3);
  // The card found above lies below 0.35. With none between there and 0.4 the result must be
  // empty, not the nearest card.
  EXPECT_FALSE(slider->BinaryCardSearchWithRange(0.35f, 0.4f));
  first->Add<CollectibleCard>();
  // Only the first card was given the old component here, yet the last must have the new one as
  // well: the swap covers the whole row.
  slider->SwapComponents<CollectibleCard, CollectibleAwardCard>();
  Frames();
  EXPECT_TRUE(!first->Get<CollectibleCard>() && last->Get<CollectibleAwardCard>());
}

TEST_F(CollectionDialogTest, ADragTurnsTheTrayUntilItsFaceIsHidden) {
  Start();
  const Ref<SceneObject> tray = NewObject("Tray"), face = NewObject("Face", tray);
  tray->Add<CollectableTrayFunctionality>();
  Drag({700, 200}, {400, 200}, 0.5f);
  const float turned = tray->LocalAngles().y;
  EXPECT_GT(turned, 5);
  // The tray must stay where it was let go and not drift on.
  Seconds(0.5);
  EXPECT_EQ(tray->LocalAngles().y, turned);
  EXPECT_TRUE(face->IsActive());
  // The same way drawn out over a longer time turns the tray further, far enough to hide the face.
  Drag({700, 200}, {400, 200}, 2);
  EXPECT_FALSE(face->IsActive());
}

TEST_F(CollectionDialogTest, ACardBackSelectorAnnouncesItsBack) {
  Start();
  const Ref<SceneObject> button = NewObject("Selector"), back = NewObject("Back");
  button->Add<BoxCollider>();
  button->Add<BaseButton>();
  button->Add<CardBackSelector>()->CardBackTemplate = back;
  Ref<SceneObject> announced;
  BlackjackEventManager::UpdateCardBack.Subscribe(Listener(), [&](Ref<SceneObject> it) { announced = it; });
  // Raises the press directly, so the test needs neither a place on the screen nor a touch.
  button->Get<BaseButton>()->ButtonPressedEvent.Raise(button->Get<BaseButton>());
  EXPECT_EQ(announced, back);
}

}  // namespace
}  // namespace Velmora
