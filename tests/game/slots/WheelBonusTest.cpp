/*
 * Plays the wheel bonus without a server or the page's own template. Small subclasses answer what
 * the game would look up, such as slices and stops, and note in `told` what it would report.
 * `Open` puts a wheel from the template library into a plain page, and the tests then press the
 * button, wait for the report and read the wedge on top from the wheel's angle. Two layouts are
 * covered: one turns the wheel a second time for a multiplier, the other has the multiplier among
 * its chips.
 */
#include <cmath>

#include "engine/motion/ParticleSystem.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/fx/meshes/WheelWedge.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/bonus/wheel/WheelBonusCore.h"
#include "game/slots/bonus/wheel/WheelBonusSubView.h"
#include "game/slots/bonus/wheel/WheelEffectScripts.h"
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"
#include "game/views/ScreenUtils.h"
#include "tests/game/slots/PlainPage.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

struct PlainWheel : WheelBonusCore {
  static void Describe(ClassTable& table) { WheelBonusCore::Describe(table); }

  void setWedgeIndexColors() override {
    constexpr unsigned COLORS[] = {0x9a41d6, 0x2f92ea, 0xd4262f, 0x2fae4a, 0xee7a1f};
    // Five colours go round, so wedge 7 gets the third. Wedge 0 is set back to the default colour
    // afterwards, and `updateWedgeColor` needs the list to be filled.
    for (int i = 0; i < wheelSections; ++i) wedgeIndexColors.push_back(Color::Hex(COLORS[i % 5]));
    wedgeIndexColors[0] = Color();
  }
  void updateWedgeColor(int index) override {
    GetWedge(index)->Get<WheelWedge>()->color = wedgeIndexColors[index];
  }
  Vector3 getGlintOffset() const override { return {0, 400, 0}; }
  Task<Ref<SceneObject>> GetWedgeTemplate(int) override {
    co_return The<TemplateLibrary>().Template("slots/WheelWedge");
  }
};

/// A game of either layout, which notes what it would tell the server.
template <class Layout>
struct PlainGame : Layout {
  static void Describe(ClassTable& table) { Layout::Describe(table); }

  // Messages are added in the order in which they are sent. Tests compare the whole text, so a
  // message that is repeated or comes too early fails them too.
  std::string told;
  // Slice 3 is worth 1000. Tests may change this between spins, before they press the button.
  int stop = 3;

  std::string GameName() const override { return "Plain"; }
  void SetWheelBonusState() override {
    this->CreateSpinButton(The<TemplateLibrary>().Template("ui/SpinButton"),
                           NinePointAnchor::Location::LowerRight)
        ->template Get<SpinButton>()
        ->amountText->text = "";
    this->callAddGlowEffect();
  }
  std::vector<int> GetChipWheelSlices() const override {
    return {0, 100, 200, 1000, 50, 25000, 75, 300, 10, 500};
  }
  int GetChipWheelStopIndex() const override { return stop; }
  int GetLargestValueIndex() const override { return 5; }
  void SendChipCompleteMessageToServer() override { told += "chips "; }
};

// The second turn stops at index 7, a factor of 5; the 9 at index 5 is the largest. With
// `wasBegun` set, the game takes the turn for chips as done and begins with the multiplier.
struct TwoWheels : PlainGame<WheelBonusSingleMultiplier> {
  bool wasBegun = false;
  std::vector<int> GetMultiplierWheelSlices() const override { return {2, 3, 2, 4, 2, 9, 2, 5, 2, 3}; }
  int GetMultiplierWheelStopIndex() const override { return 7; }
  bool GetHasChipWheelBeenShown() const override { return wasBegun; }
  void SendMultiCompleteMessageToServer() override { told += "multiplier "; }
  FrameTask BonusGameFinalize() override { co_return void(told += "end"); }
};

// Here slice 0, worth 0 chips, is the place of the multiplier: a stop there reports the multiplier
// and grants another spin.
struct OneWheel : PlainGame<WheelBonusSliceMultiplier> {
  std::optional<Decimal> GetMultiplier() const override { return 4; }
  void SendShowMultiplierMessageToServer() override { told += "multiplier "; }
  void End() { currentWheelState = WheelState::Complete; }
};

struct WheelBonusTest : GameTest {
  template <class Page>
  Ref<Page> Open(void (*change)(Ref<Page>) = [](Ref<Page>) {}) {
    return OpenPlainPage<Page>(*this, [&](Ref<Page> page) {
      const Ref<SceneObject> stand =
          Copy(The<TemplateLibrary>().Template("slots/Wheel"), {.parent = page->Object()});
      page->wheelCore = wheel = stand->Find("Disc")->Add<PlainWheel>();
      stand->FirstBelow<WheelBonusFlipper>()->setWheelInfo(wheel);
      // Runs after the wheel is in place but before the page prepares its view, so a test can set
      // a state that the page must find when it opens.
      change(page);
    });
  }
  // Ten wedges of 36 degrees each. The angle may be negative or beyond a full turn: -108 gives -3
  // and so wedge 7, and 360 gives wedge 0.
  int TopWedge() const { return (int(std::lround(wheel->Object()->LocalAngles().z / 36)) % 10 + 10) % 10; }

  Ref<PlainWheel> wheel;
};

TEST_F(WheelBonusTest, TheWheelRestsOnTheAskedWedgeFromAnyAngle) {
  Open<OneWheel>();
  const Ref<WheelBonusFlipper> flap = Find<WheelBonusFlipper>();
  for (int spin = 0; spin < 12; ++spin) {
    // Twelve spins ask for 0, 7, 4, 1, 8 and so on, which reaches all ten wedges. The angles run
    // from -582 to 485 degrees, and the first stop is asked of a wheel that was never set
    // spinning.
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
  // The largest factor on show means that the wheel now carries the multipliers, so the next press
  // belongs to the second turn.
  Sees("9X");
  Tap("SpinButton");
  Until([&] { return game->told == "chips multiplier end"; });
  Seconds(2.5);
  Picture("wheel_multiplied");
  EXPECT_EQ(TopWedge(), 7);
  EXPECT_FALSE(CanTap("SpinButton"));

  for (const Ref<SceneObject>& place : Find<WheelCalculationWindowScript>()->Wedges)
    EXPECT_TRUE(place->IsActive()) << "Both factors stand beside the total";
  // The window has no place for a third, which counts all the same.
  const Ref<WheelGameEffectsController> effects = WheelGameEffectsController::Get();
  // The amount is read from the text of the wedge: 250 is added to the 1,000 of the chips.
  wheel->GetWedge(1)->FirstBelow<RichText>()->text = "250";
  effects->CreateWedgeEffect(wheel->GetWedge(1), "", {});
  Sees("1,250");
}

TEST_F(WheelBonusTest, AMultiplierAmongTheChipsGivesOneMoreSpin) {
  const Ref<OneWheel> game = Open<OneWheel>();
  Sees("4X");
  // The first stop is the multiplier, which sends no message about chips and leaves the button
  // usable. Only the second, on the 500 of slice 9, completes the game.
  game->stop = 0;
  Tap("SpinButton");
  Until([&] { return game->told == "multiplier "; });
  game->stop = 9;
  Tap("SpinButton");
  Until([&] { return game->told == "multiplier chips "; });
  EXPECT_EQ(TopWedge(), 9);
  EXPECT_FALSE(CanTap("SpinButton"));
}

TEST_F(WheelBonusTest, AWheelThatHasBeenPlayedToItsEndIgnoresPresses) {
  const Ref<OneWheel> game = Open<OneWheel>([](Ref<OneWheel> page) { page->End(); });
  Tap("SpinButton");
  Seconds(4);
  // The button can still be pressed, so it is the state of the wheel, and not a disabled button,
  // that keeps the press without effect.
  EXPECT_TRUE(CanTap("SpinButton"));
  EXPECT_EQ(game->told, "");
}

TEST_F(WheelBonusTest, AGameThatWasBegunGoesOnWithItsMultiplierAndItsSumMayLeaveTheWindow) {
  const Ref<TwoWheels> game = Open<TwoWheels>([](Ref<TwoWheels> page) { page->wasBegun = true; });
  Sees("9X");
  Sees("1,000");
  Sees("SPIN TO MULTIPLY");
  Find("AmbientWheelIdleEffect");
  Tap("SpinButton");
  // No "chips " comes first, because the turn for chips isn't played again; its 1,000 is shown
  // from the start.
  Until([&] { return game->told == "multiplier end"; });

  const Ref<WheelGameEffectsController> effects = WheelGameEffectsController::Get();
  // Held from before the animation, since the text is then looked at in the middle of the screen
  // and, after `ClearEffects` and a frame, must no longer exist.
  const Ref<RichText> sum = Find<WheelCalculationWindowScript>()->NumberText;
  effects->SetTextValue(5000);
  effects->PlayTextAnimation();
  Seconds(5);
  EXPECT_EQ(sum->text, "5,000");
  EXPECT_EQ(sum->Object()->WorldPosition().XY(), ScreenUtils::ScreenCenterPosition().XY());
  effects->ClearEffects();
  Frames();
  EXPECT_FALSE(sum);
}

TEST_F(WheelBonusTest, TheSmallScriptsFlickerStopTheirSparksAndDrift) {
  Start();
  const Ref<Sprite> wedge = NewObject("Wedge")->Add<Sprite>();
  wedge->Object()->Add<WedgeShiningEffectScript>()->WedgeMesh = wedge->Object();
  const Ref<ParticleSystem> sparks = NewObject("Sparks")->Add<ParticleSystem>();
  sparks->Object()->Add<PaylineSparcleControllerScript>()->TimeDelay = 0.5f;
  const Ref<SceneObject> light = NewObject("Light", ScreenUtils::GetReelsCenter());
  light->Add<PortennaPickerHighLightScript>();

  // The times are added up: the first checks are made at 1.4 seconds and the others at 5. The
  // sparks are thus still on well after their delay of 0.5, and off by the end.
  Seconds(1.4);
  EXPECT_TRUE(sparks->emission);
  EXPECT_FLOAT_EQ(wedge->color.r, 0.3f * wedge->color.b);
  Seconds(3.6);
  EXPECT_FALSE(sparks->emission);
  // Once round the right edge, and back from the upper one.
  EXPECT_NEAR(light->LocalPosition().x, 3000 - 4800, 30);
  EXPECT_NEAR(light->LocalPosition().y, -200, 30);
}

}  // namespace
}  // namespace Velmora
