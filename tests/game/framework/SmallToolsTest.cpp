/*
 * Gathers short tests of small tools that don't depend on each other: versions, links, maps,
 * masks, asset names, products and debug overlays. Each builds what it needs in a fresh TestWorld
 * and reads the result from return values, the log or the scene.
 */
#include <gmock/gmock.h>

#include "engine/draw/gpu/Picture.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/debug/DebugOverlays.h"
#include "game/framework/BitMask.h"
#include "game/framework/TwoWayMap.h"
#include "game/framework/config/AssetData.h"
#include "game/framework/config/DefaultProducts.h"
#include "game/framework/scene/PlatformSpecificURL.h"
#include "game/framework/text/VersionUtility.h"
#include "game/platform/NativeBridge.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using SmallToolsTest = TestWorld;

TEST_F(SmallToolsTest, AnUpgradeIsAskedForOnlyBetweenTwoValidVersions) {
  // Versions are compared number by number and not as text, so 2.10.0 is newer than 2.9.9. One
  // that can't be read, because it has two parts, a letter, a trailing blank or a number beyond 32
  // bits, asks for no upgrade and leaves one log line.
  const struct {
    const char *installed, *oldest;
    bool isRequired;
    const char* error;
  } CASES[] = {
      {"2.10.0", "2.9.9", false, ""},
      {"2.9.9", "2.10.0", true, ""},
      {"2.9.9", "2.9.9", false, ""},
      {"2.9", "2.9.0", false, "Invalid app version"},
      {"v2.9.9", "3.0.0", false, "Invalid app version"},
      {"2.9.9 ", "3.0.0", false, "Invalid app version"},
      {"1.0.0", "2.0.99999999999", false, "Invalid minimum"},
  };
  for (const auto& [installed, oldest, isRequired, error] : CASES) {
    log.clear();
    EXPECT_EQ(VersionUtility::IsUpgradeRequired(installed, oldest), isRequired) << installed;
    EXPECT_EQ(log.size(), *error ? 1u : 0u) << installed;
    if (!log.empty()) EXPECT_THAT(log[0], HasSubstr(error));
  }
}

TEST_F(SmallToolsTest, OnlyWebPagesOpenInTheBrowser) {
  // The cast isn't checked, so the browser in place must be a NoBrowser; its list shows what would
  // have been opened.
  const std::vector<std::string>& opened = static_cast<NoBrowser&>(The<Browser>()).opened;
  NativeBridge::OpenUrl("https://a.example");
  NativeBridge::OpenUrl("https://b.example");
  const auto link = NewObject("Link")->Add<PlatformSpecificURL>();
  link->IOSURL = "https://ios.example";
  link->googleURL = "market://details?id=a";
  // Takes googleURL rather than IOSURL here. Its market: scheme is let through like https:,
  // whereas the empty address and the file: address below are refused with a log line each.
  link->LaunchURL();
  EXPECT_THAT(opened, ElementsAre("https://a.example", "https://b.example", "market://details?id=a"));

  NativeBridge::OpenUrl("");
  NativeBridge::OpenUrl("file:///etc/passwd");
  EXPECT_EQ(opened.size(), 3u);
  EXPECT_EQ(log.size(), 2u);
}

TEST_F(SmallToolsTest, ATwoWayMapHoldsEachKeyOnce) {
  TwoWayMap<std::string, int> map;
  map.Add("one", 1);
  map.Add("two", 2);
  // The value 1 is already taken. Add must throw without leaving "eins" behind in the forward
  // half.
  EXPECT_THROW(map.Add("eins", 1), std::invalid_argument);
  EXPECT_FALSE(map.ContainsForward("eins"));
  EXPECT_EQ(map.Forward("two"), 2);
  EXPECT_EQ(map.Backward(1), "one");
  map.RemoveBackward(1);
  EXPECT_FALSE(map.ContainsForward("one"));
  // Removing by value has taken the pair out of both directions, so the key is unknown by now and
  // removing it throws.
  EXPECT_THROW(map.RemoveForward("one"), std::invalid_argument);
  EXPECT_EQ(map.Backwards().size(), 1u);
}

TEST_F(SmallToolsTest, AMaskTakesBitsUpToTheFirstThatIsTooHigh) {
  // Each element is the number of a bit. Bit 1 gives binary 10, 40 ends the reading, and the 2
  // behind it is no longer taken, or the text would be 110.
  EXPECT_EQ(BitMask(std::vector{1, 40, 2}).ToString(), "10");
  EXPECT_THAT(log, ElementsAre(HasSubstr("Misuse of the BitMask constructor!! Element is 40")));
  // A negative element isn't refused: -1 lands on bit 31, which is what its lowest five bits
  // amount to.
  EXPECT_TRUE(BitMask(std::vector{-1}).IsSet(31));
  // From a list of lists, each one that isn't empty sets the bit of its position: 0 and 2 here,
  // hence 101.
  EXPECT_EQ(BitMask(std::vector<std::vector<char>>{{'a'}, {}, {'b'}}).ToString(), "101");
}

TEST_F(SmallToolsTest, AnAssetIsKnownByItsBundleAndName) {
  const AssetData ace{"_cards/classic/", "Ace"};
  EXPECT_EQ(ace, (AssetData{"_cards/classic/", "Ace"}));
  EXPECT_NE(ace, (AssetData{"_cards/liora/", "Ace"}));
  EXPECT_EQ(ace.Path(), "_cards/classic/Ace");
  EXPECT_EQ(ace.ToString(), R"(AssetData(Bundle: "_cards/classic/", Asset: "Ace"))");
}

TEST_F(SmallToolsTest, TheStoreSellsNothingUnderTwoPrices) {
  std::set<std::string_view> ids;
  for (const DefaultProduct& product : IAP_PRODUCTS_DEFAULT) {
    EXPECT_TRUE(ids.insert(product.shortId).second) << product.shortId;
    EXPECT_GT(product.price, 0);
  }
}

TEST_F(SmallToolsTest, TheFrameCounterKeepsItsReadingWhileTheGameIsPaused) {
  const Ref<FPSCounter> counter = NewObject("FPS")->Add<FPSCounter>();
  // 25 frames of 0.05 s make 1.25 s, enough for a first reading of 20 frames a second.
  for (int i = 0; i < 25; ++i) world.Frame(0.05f);
  const Ref<RichText> label = counter->Object()->Get<RichText>();
  EXPECT_EQ(label->text, "20.0 FPS");
  EXPECT_EQ(label->color, Color::Hex(0xff0000));
  world.clock.scale = 0;
  Seconds(3);
  EXPECT_EQ(label->text, "20.0 FPS");
}

TEST_F(SmallToolsTest, ASetOfArtTakesOverHowTheOneBeforeWasTurned) {
  for (const char* set : {"Cards", "Charms", "Collectables"}) {
    const Ref<SceneObject> object = NewObject(set);
    // Names the children "Cards 01 - Quarter" and so on. The inner parentheses are needed, since
    // set + " 0" would add two pointers and not compile.
    for (int i = 1; i <= 4; ++i) NewObject(set + (" 0" + std::to_string(i)) + " - Quarter", object);
  }
  const Scene& scene = The<Scene>();
  const Ref<SceneObject> cards = scene.Root("Cards"), charms = scene.Root("Charms");
  const Ref<QuickGUI> gui = NewObject("Gui")->Add<QuickGUI>();
  Frames();
  EXPECT_TRUE(charms->IsActive());
  EXPECT_FALSE(cards->IsActive());

  // Turns a child of the set on show. ShowCards has to carry the turn over to the child at the
  // same position in Cards.
  charms->Child(2)->SetLocalAngles({0, 0, 90});
  gui->ShowCards();
  EXPECT_FALSE(charms->IsActive());
  EXPECT_TRUE(cards->IsActive());
  EXPECT_EQ(cards->Child(2)->LocalRotation(), charms->Child(2)->LocalRotation());
}

TEST_F(SmallToolsTest, WhatIsInTheSceneIsCountedBeforeAndAfterLettingGo) {
  std::vector<std::string> lines;
  The<LogSink>().write = [&lines](LogKind, std::string_view text) { lines.emplace_back(text); };
  NewObject("Leaks")->Add<DetectLeaks>();
  // The first count has been taken by now, as DetectLeaks was added above. The texture made next
  // is therefore missing from the first count and adds one to the second.
  const int textures = Counted<Texture>::alive;
  const Texture leaked;
  Seconds(5.1);
  ASSERT_EQ(lines.size(), 14u);
  EXPECT_THAT(lines[0], HasSubstr("]: Startunloading Count"));
  EXPECT_THAT(lines[1], HasSubstr(fmt::format("]: Textures {} [", textures)));
  EXPECT_THAT(lines[5], HasSubstr("]: GameObjects 2 ["));
  EXPECT_THAT(lines[7], HasSubstr("]: stopunloading Count"));
  EXPECT_THAT(lines[8], HasSubstr(fmt::format("]: Textures {} [", textures + 1)));
}

TEST_F(SmallToolsTest, EachClassDescribesWhatItsBasesDo) {
  OpenShippedContent();
  EXPECT_THAT(The<ClassList>().Faults(), testing::IsEmpty());
}

}  // namespace
}  // namespace Velmora
