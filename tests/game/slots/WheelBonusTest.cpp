#include <cmath>

#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/fx/meshes/WheelWedge.h"
#include "game/slots/bonus/wheel/WheelBonusCore.h"
#include "game/slots/bonus/wheel/WheelBonusSubView.h"
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"
#include "game/views/MainView.h"
#include "game/views/ScreenUtils.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

struct PlainWheel : WheelBonusCore {
  static void Describe(ClassTable& table) { WheelBonusCore::Describe(table); }

  void setWedgeIndexColors() override {
    for (int i = 0; i < wheelSections; ++i)
      wedgeIndexColors.push_back(Color::Hex(i % 2 ? 0x9a41d6 : 0x2f92ea));
    wedgeIndexColors[0] = Color();
  }
  void updateWedgeColor(int index) override {
    GetWedge(index)->Get<WheelWedge>()->color = wedgeIndexColors[index];
  }
  Vector3 getGlintOffset() const override { return {0, 400, 0}; }
  Task<Ref<SceneObject>> GetWedgeTemplate(int) override {
    const Ref<SceneObject> source = NewObject("Wedge");
    const Ref<WheelWedge> wedge = source->Add<WheelWedge>();
    wedge->collection = The<TemplateLibrary>().Asset<SpriteCollection>("art/ui");
    wedge->sprite = "white";
    wedge->angle = 36;
    wedge->radius = 560;
    wedge->interpolation = 6;
    const Ref<RichText> label = NewObject("Value", source)->Add<RichText>();
    label->Object()->SetLocalPosition({0, 400, -1});
    label->look = Look::Gold;
    label->size = 220;
    DestroyAfter(source, 0.01f);
    co_return source;
  }
};

/// A game of either layout, which notes what it would tell the server.
template <class Layout>
struct PlainGame : Layout {
  static void Describe(ClassTable& table) { Layout::Describe(table); }

  std::string told;
  int stop = 3;

  std::string GameName() const override { return "Plain"; }
  void SetWheelBonusState() override {
    this->CreateSpinButton(The<TemplateLibrary>().Template("ui/SpinButton"),
                           NinePointAnchor::Location::LowerRight);
  }
  std::vector<int> GetChipWheelSlices() const override {
    return {0, 100, 200, 1000, 50, 25000, 75, 300, 10, 500};
  }
  int GetChipWheelStopIndex() const override { return stop; }
  int GetLargestValueIndex() const override { return 5; }
  void SendChipCompleteMessageToServer() override { told += "chips "; }
};

struct TwoWheels : PlainGame<WheelBonusSingleMultiplier> {
  std::vector<int> GetMultiplierWheelSlices() const override { return {2, 3, 2, 4, 2, 9, 2, 5, 2, 3}; }
  int GetMultiplierWheelStopIndex() const override { return 7; }
  bool GetHasChipWheelBeenShown() const override { return false; }
  void SendMultiCompleteMessageToServer() override { told += "multiplier "; }
  FrameTask BonusGameFinalize() override { co_return void(told += "end"); }
};

struct OneWheel : PlainGame<WheelBonusSliceMultiplier> {
  std::optional<Decimal> GetMultiplier() const override { return 4; }
  void SendShowMultiplierMessageToServer() override { told += "multiplier "; }
};

struct WheelBonusTest : GameTest {
  /// In the place of what the lobby shows.
  template <class Page>
  Ref<Page> Open() {
    Start();
    const Ref<SceneObject> lobby = ScreenUtils::GetSubview();
    ViewManager::GetInstance()->GetMainView()->HideMainViewHUDItems();
    for (const Ref<SceneObject>& part : lobby->Children()) part->SetActive(false);
    const Ref<Page> page = NewObject("Game", lobby)->Add<Page>();
    page->wheelCore = wheel = NewObject("Wheel", page->Object())->template Add<PlainWheel>();
    page->StartTask(page->PrepareView());
    Until([&] { return page->IsInitialized(); });
    page->StartTask(page->PlayOpeningAnimation());
    return page;
  }
  int TopWedge() const { return (int(std::lround(wheel->Object()->LocalAngles().z / 36)) % 10 + 10) % 10; }

  Ref<PlainWheel> wheel;
};

TEST_F(WheelBonusTest, TheWheelRestsOnTheAskedWedgeFromAnyAngle) {
  Open<OneWheel>();
  const Ref<WheelBonusFlipper> flap = NewObject("Flap")->Add<WheelBonusFlipper>();
  for (int spin = 0; spin < 12; ++spin) {
    const int wanted = spin * 7 % 10;
    if (spin == 6) flap->setTargetWheel(wheel);
    wheel->Object()->SetLocalAngles({0, 0, 97.f * float(spin - 6)});
    if (spin > 0) wheel->Spin();
    Seconds(1.1);
    const TaskHandle stopping = wheel->StartTask(wheel->StopSpinAtWedgeIndex(wanted));
    Until([&] { return stopping.IsOver(); });
    EXPECT_EQ(TopWedge(), wanted) << "spin " << spin;
  }
}

TEST_F(WheelBonusTest, TheChipsAreCountedAndTheSameWheelMultipliesThem) {
  const Ref<TwoWheels> game = Open<TwoWheels>();
  Sees("SPIN THE WHEEL");
  Tap("SpinButton");
  Sees("1,000");
  EXPECT_EQ(TopWedge(), 3);
  Picture("wheel_chips");
  Sees("SPIN TO MULTIPLY");
  Sees("9X");
  Tap("SpinButton");
  Until([&] { return game->told == "chips multiplier end"; });
  Seconds(2.5);
  Picture("wheel_multiplied");
  EXPECT_EQ(TopWedge(), 7);
  EXPECT_FALSE(CanTap("SpinButton"));

  // The window has no place for a third, which counts all the same.
  const Ref<WheelGameEffectsController> effects = WheelGameEffectsController::Get();
  wheel->GetWedge(1)->FirstBelow<RichText>()->text = "250";
  effects->CreateWedgeEffect(wheel->GetWedge(1), "", {});
  Sees("1,250");
}

TEST_F(WheelBonusTest, AMultiplierAmongTheChipsGivesOneMoreSpin) {
  const Ref<OneWheel> game = Open<OneWheel>();
  Sees("4X");
  game->stop = 0;
  Tap("SpinButton");
  Until([&] { return game->told == "multiplier "; });
  game->stop = 9;
  Tap("SpinButton");
  Until([&] { return game->told == "multiplier chips "; });
  EXPECT_EQ(TopWedge(), 9);
  EXPECT_FALSE(CanTap("SpinButton"));
}

}  // namespace
}  // namespace Velmora
