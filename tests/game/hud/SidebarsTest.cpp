/*
 * Tests the two sidebars of a page and the drawer that slides out of its edge. The sidebar test
 * fills both bars, then shows, disables, thins out and leaves them, comparing positions and what
 * can be tapped. The drawer tests build a small PopSlideItem by hand, move it by drags, taps and
 * calls, and follow its state from CLOSED through OPENING, OPEN and CLOSING.
 */
#include "engine/input/BoxCollider.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/hud/PopSlideItem.h"
#include "game/hud/Sidebars.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/scrolling/Slider.h"
#include "tests/game/views/TracedPages.h"

namespace Velmora {
namespace {

Ref<SceneObject> Button() { return The<TemplateLibrary>().Template("ui/RoundButton"); }

using SidebarsTest = TracedPagesTest;

TEST_F(SidebarsTest, ItemsSlideToTheirSlotsAndGoWithThePage) {
  StartAtHome();
  const Ref<SubViewController> page = View()->GetSubview();
  const auto left = page->Object()->Add<GameSidebarController>();
  const auto right = page->Object()->Add<MetaSidebarController>();
  left->Initialize(page, -300);
  right->Initialize(page, -355, 200);
  int presses = 0;
  // A slot's height is the start minus its index times the spacing, 300 on the left and 200 on the
  // right. AddSideItem takes the number of items already there as its index: the fourth on the
  // left gets 3, so -300 - 900 = -1200, the same slot as the item put at index 3.
  const std::pair<Ref<SceneObject>, Vector3> places[] = {
      {left->AddSideItem(Button(), "First", [&] { ++presses; }), {150, -300, -225}},
      {left->AddSideItem(Button(), "Second"), {150, -600, -225}},
      {left->AddSideItemToIndex(Button(), 3), {150, -1200, -225}},
      {left->AddSideItem(Button()), {150, -1200, -225}},
      {right->AddSideItemToIndex(Button(), 2, "Third"), {-140, -755, -150}},
      {right->AddSideItem(Button()), {-140, -555, -150}},
      {right->AddTopItem(Button(), "Top"), {0, -227, -10}},
  };
  Seconds(1);
  EXPECT_FALSE(CanTap("First") || CanTap("Third") || CanTap("Top"));
  left->ShowSideBar(true);
  right->ShowSideBar(true);
  Tap("First");
  EXPECT_EQ(presses, 1);
  for (const auto& [item, place] : places) EXPECT_EQ(item->LocalPosition(), place);

  // Turns off the side items but not the top item.
  right->EnableHUDButtons(false);
  EXPECT_TRUE(!CanTap("Third") && CanTap("Top"));
  // Fetched before the removal, because the name is no longer found afterwards. The object itself
  // lives on and isn't hidden with the bar.
  const Ref<SceneObject> second = left->GetSideItemByName("Second");
  left->RemoveSideItem(second);
  left->ShowSideBar(false);
  Seconds(1);
  EXPECT_TRUE(second->IsActive() && !left->GetSideItemByName("Second") && !Has("First"));

  EventManager::OnTransitionToMenu("Slots", false);
  Reaches("SlotsView");
  // The references are empty because the objects went with their page, and that includes the
  // removed "Second".
  for (const auto& [item, place] : places) EXPECT_FALSE(item);
}

/// It takes a second each way.
class SlowDrawer : public PopSlideItem {
 public:
  static void Describe(ClassTable& table) { PopSlideItem::Describe(table); }
  int closes = 0;

 private:
  // The second of game time keeps OPENING and CLOSING alive long enough for a test to act in them.
  FrameTask OnOpen() override { co_await GameSeconds(1); }
  FrameTask OnClose() override {
    ++closes;
    co_await GameSeconds(1);
  }
};

class DrawerTest : public TracedPagesTest {
 protected:
  using enum PopSlideItem::State;
  Ref<SlowDrawer> drawer;
  int presses = 0;

  void SetUp() override {
    StartAtHome();
    const Ref<SceneObject> object = NewObject("Drawer", View()->GetSubview()->Object());
    const Ref<SceneObject> slider = NewObject("Slider", object);
    NewObject("collider", slider)->Add<BoxCollider>()->size = {600, 600, 1};
    const Ref<SceneObject> content = NewObject("ui", NewObject("anchor", slider));
    const Ref<SceneObject> grip = Copy(Button(), {.parent = content, .position = Vector3(0, 0, -5)});
    grip->name = "Grip";
    grip->Get<BaseButton>()->ButtonPressedEvent.Subscribe(Listener(), [this] { ++presses; });
    // The drawer moves sideways only. With the threshold of -100 set below, a drag has to pull it
    // more than 100 units to the left to open it.
    slider->Add<Slider>()->verticalEnabled = false;
    drawer = object->Add<SlowDrawer>();
    drawer->popThreshold = -100;
    Frames();
  }

  /// By units of the interface.
  PopSlideItem::State AfterDrag(float way) {
    Drag("Grip", Pixels({way, 0}));
    // Longer than the second that opening or closing takes, so the state returned is a settled
    // one.
    Seconds(2);
    return drawer->GetState();
  }
};

TEST_F(DrawerTest, ADragMovesItAndPressesNoButton) {
  // 80 units are too few and 200 to the right is the wrong way; 130 to the left is enough. Once
  // open, a further pull changes nothing and 130 back closes it.
  EXPECT_EQ(AfterDrag(-80), CLOSED);
  EXPECT_EQ(AfterDrag(200), CLOSED);
  EXPECT_EQ(AfterDrag(-130), OPEN);
  EXPECT_EQ(AfterDrag(-200), OPEN);
  EXPECT_EQ(AfterDrag(130), CLOSED);
  EXPECT_EQ(presses, 0);

  drawer->PopOpen();
  Seconds(2);
  Tap("Grip");
  EXPECT_EQ(presses, 1);
  EXPECT_EQ(drawer->GetState(), OPEN);
  TapAt({100, 360});
  // A tap beside the drawer closes it. The state is read at once, while OnClose is still running.
  EXPECT_EQ(drawer->GetState(), CLOSING);
}

TEST_F(DrawerTest, LockedInAnyStateItClosesOnceAndStaysShut) {
  for (const PopSlideItem::State state : {CLOSED, OPENING, OPEN, CLOSING}) {
    SCOPED_TRACE(NameOf(state));
    drawer->closes = 0;
    // Reaches the state by the shortest way: PopOpen alone gives OPENING, two seconds more give
    // OPEN, and Reset from there gives CLOSING.
    if (state != CLOSED) drawer->PopOpen();
    if (state == OPEN || state == CLOSING) Seconds(2);
    if (state == CLOSING) drawer->Reset();
    ASSERT_EQ(drawer->GetState(), state);
    drawer->Lock();
    Seconds(2);
    drawer->PopOpen();
    EXPECT_EQ(AfterDrag(-200), CLOSED);
    // Lock must not start a second closing when one is already running, and has nothing to close
    // when the drawer is shut.
    EXPECT_EQ(drawer->closes, state == CLOSED ? 0 : 1);
    // Also frees the drawer for the next round, which starts from CLOSED.
    drawer->Unlock();
    EXPECT_TRUE(drawer->slider->IsSlideable());
  }
}

}  // namespace
}  // namespace Velmora
