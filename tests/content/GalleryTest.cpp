/*
 * Plays gallery pages, templates whose children each show one effect component, and checks that
 * every subject makes a visible difference. GalleryTest opens a page as a copy, starts what needs
 * a call through CALLS, and steps the clock through STRETCHES with a look after each. For the
 * comparison a Witness turns the drawn frames into text, and an exhibit's text with its subject is
 * held against that without it. This works only if every run starts alike, so the random numbers,
 * the particle seeds and the clock are set anew for each. A last test holds the classes named in
 * the Install files of game/fx against the galleries and the guide.
 */
#include <gmock/gmock.h>
#include <set>

#include "engine/draw/sprites/SpriteMask.h"
#include "engine/input/Touches.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/DataFolder.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/ShippedContent.h"
#include "game/framework/scene/Sprite2DUtils.h"
#include "game/fx/celebrations/Celebration.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"
#include "game/fx/celebrations/flights/DooberScripts.h"
#include "game/fx/meshes/LineRenderers.h"
#include "game/fx/motion/BezierCurve.h"
#include "game/fx/motion/BounceScript.h"
#include "game/fx/motion/Flythroughs.h"
#include "game/fx/motion/Followers.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"
#include "game/fx/motion/TweenEffects.h"
#include "game/ui/CardSnipe.h"
#include "game/ui/layout/SpriteLayouts.h"
#include "game/ui/scrolling/SceneObjectSliderArea.h"
#include "game/ui/scrolling/Slider.h"
#include "game/ui/scrolling/TableController.h"
#include "tests/support/SavePicture.h"
#include "tests/support/SourceFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using Exhibit = Ref<SceneObject>;

// Each name is a template below fx/gallery/, a part of the picture files' names and the name of a
// test, so it must consist of letters and digits only. A page that isn't listed here is seen by
// neither test.
constexpr const char* PAGES[] = {"Motion", "Colour", "Particles", "Widgets", "Called"};
/// Seconds from one look to the next; the last of them pass in a pause.
constexpr double STRETCHES[] = {0.3, 0.6, 1.2, 0.5};

// Answers for a table of three sections with two rows each, so the last row reads "Row 2.1".
struct Menu : Component, ITableController {
  static void Describe(ClassTable& table) { Component::Describe(table); }
  bool IsTableActive() const override { return true; }
  Ref<Camera> GetActiveCamera() const override { return {}; }
  int GetSectionCount() const override { return 3; }
  bool HasTitleForSection(int) const override { return true; }
  std::string GetSectionTitle(int section) const override { return fmt::format("Section {}", section); }
  int GetRowCountForSection(int) const override { return 2; }
  void SetRowInfo(int section, int row, Ref<TableRow> shown) override {
    // The text is looked for on the row's own object, not below it.
    shown->Object()->Get<RichText>()->text = fmt::format("Row {}.{}", section, row);
  }
  void HandleTap(int, int) override {}
};

// This class exists only in the test, so the page can't hold it: its entry in CALLS adds it to the
// object "Area".
struct Prizes : SceneObjectSliderArea {
  static void Describe(ClassTable& table) { SceneObjectSliderArea::Describe(table); }
  void SetupLayoutConfig() override { columnWidth = 120, rowHeight = 140, numObjectDataEntries = 100; }
  void SetupDisplayObjectConfig() override {}
  // The card to copy stands beside the area in the exhibit, and is there at once, so nothing is
  // awaited.
  Task<Ref<SceneObject>> GetCardTemplateForIndex(int) override { co_return Object()->Find("../Prize"); }
  void DecorateIndex(int index, Ref<SceneObject> cell) override {
    cell->FirstBelow<RichText>()->text = std::to_string(index);
  }
};

Ref<Renderer> Chip(Exhibit exhibit) { return exhibit->Find<Renderer>("Chip"); }

// Draws the curves as one line. They are given in the world's coordinates, but the line takes
// points in the exhibit's own.
void Trace(Exhibit exhibit, const std::vector<Path>& curves) {
  std::vector<Vector3> points;
  for (const Path& curve : curves) {
    for (int step = 0; step <= 30; ++step) points.push_back(exhibit->ToLocal(curve.At(float(step) / 30)));
  }
  exhibit->FirstBelow<MeshLineRenderer>()->DrawLine(points);
}

// Serves the cubic exhibit as well, so a search for SplineCurveQuadratic has to find that one's
// curve, too.
void TraceCurves(Exhibit exhibit) {
  Trace(exhibit, exhibit->FirstBelow<SplineCurveQuadratic>()->GetSolverList());
}

// The amount is set before the celebration is built, and it is built before it plays. Closing
// comes after two seconds, so that the look at 2.1 seconds falls just behind it.
void Celebrate(Exhibit exhibit) {
  const auto celebration = exhibit->FirstBelow<Celebration>();
  celebration->SetWinAmount(25'000);
  celebration->BuildCelebration();
  celebration->PlayCelebration();
  celebration->StartTask(After(GameSeconds(2), [=] { celebration->CloseCelebration(); }));
}

// Keyed by the exhibit's whole name with its remark, so that one subject can have several
// exhibits. An exhibit without an entry plays by itself. Where no component bears the subject's
// name, leaving out this call is all that makes the difference.
const std::map<std::string, void (*)(Exhibit)> CALLS = {
    {"BezierCurve",
     [](Exhibit e) {
       // Places are written in the exhibit's coordinates and turned into the world's, so the
       // exhibit can stand anywhere on its page.
       Chip(e)->StartTask(BezierCurve::BezierAnimation(Chip(e)->Object(), 2, e->ToWorld({150, -60}),
                                                       e->ToWorld({250, 180}), e->ToWorld({-250, 180})));
     }},
    {"BounceScript", [](Exhibit e) { e->FirstBelow<BounceScript>()->Bounce(0, 1.6f, {0, 40}, 1); }},
    {"ButtonSizer", [](Exhibit e) { e->FirstBelow<ButtonSizer>()->SetButtonSize(380, 130); }},
    {"CardSnipe",
     [](Exhibit e) {
       e->FirstBelow<CardSnipe>()->SetFillColor(Color::Hex(0xd02030));
       e->FirstBelow<CardSnipe>()->SetText("NEW");
     }},
    {"Celebration", Celebrate},
    {"ChipPurchaseEffectControllerScript",
     [](Exhibit e) {
       const auto gift = e->FirstBelow<ChipPurchaseEffectControllerScript>();
       gift->StartTask(gift->FlyChipsOff(false));
     }},
    {"GenericDooberContainer", [](Exhibit e) { e->FirstBelow<GenericDooberContainer>()->StartDoober(); }},
    {"LargeCelebration", Celebrate},
    {"SceneObjectSliderArea",
     [](Exhibit e) {
       const auto area = e->Find("Area")->Add<Prizes>();
       // The slider is read only when the task runs, not when it is started, so the area has 0.3
       // seconds to get one.
       area->StartTask(After(GameSeconds(0.3f), [=] { area->slider->autoScroll({-1000, 0}, 0, false); }));
     }},
    {"SmoothFollowProjectile",
     [](Exhibit e) {
       e->FirstBelow<SmoothFollowProjectile>()->RegisterObjectToFollow(e->Find("Arm/Hand"));
       e->FirstBelow<SmoothFollowProjectile>()->BeginFollowing();
     }},
    {"SplineCurveCatmullRom",
     [](Exhibit e) {
       Trace(e, {Path::Through(e->FirstBelow<SplineCurveCatmullRom>()->GetSplinePointList())});
     }},
    {"SplineCurveCubic", TraceCurves},
    {"SplineCurveQuadratic", TraceCurves},
    {"Sprite2DSpriteInfo",
     [](Exhibit e) {
       // What the component answers is written out as a text, since only what is drawn can be
       // compared.
       const Vector3 size = e->FirstBelow<Sprite2DSpriteInfo>()->getBounds();
       e->Find<RichText>("Text")->text = fmt::format("{} x {}", size.x, size.y);
     }},
    {"Sprite2DUtils, alpha",
     [](Exhibit e) { Chip(e)->StartTask(Sprite2DUtils::ShaderBasedAlphaTweenTo(Chip(e), 0.1f, 2)); }},
    {"Sprite2DUtils, mask",
     [](Exhibit e) { Sprite2DUtils::SetMaskInteraction(e, MaskInteraction::VisibleOutsideMask); }},
    {"TableController",
     [](Exhibit e) {
       const auto table = e->FirstBelow<TableController>();
       // The delegate has to be in place before the update, which needs it for the sections and
       // rows.
       table->tableDelegate = e->Add<Menu>();
       table->UpdateTable();
     }},
    {"TweenEffects, a bounce",
     [](Exhibit e) {
       TweenEffects::BounceTransform(Chip(e)->Object(), {100, 0}, {50, 0}, 0.9f, 1.4f, Ease::Linear,
                                     Ease::Linear, Ease::Linear);
     }},
    {"TweenEffects, a jiggle",
     [](Exhibit e) { TweenEffects::JiggleTransform(Chip(e)->Object(), {}, {150, 0}, 0.9f, Ease::Linear); }},
    {"Tweener, moving",
     [](Exhibit e) { Chip(e)->StartTask(Tweener::MoveTo(Chip(e)->Object(), {150, 0}, 5)); }},
    {"Tweener, scaling",
     [](Exhibit e) { Chip(e)->StartTask(Tweener::ScaleTo(Chip(e)->Object(), {1.2f, 1.2f}, 5)); }},
};

/// A screen that keeps what is drawn on it as a text, to compare.
struct Witness : Gpu {
  // One entry for each corner drawn, in the order of drawing. A corner at 12.4, 7.6 with the ink
  // 255, 0, 0, 255 becomes "12 8 ff0000ff,". Rounding to whole units hides tiny differences.
  std::string seen;

  void Draw(const DrawnFrame& frame) override {
    // Goes by the indices, so a corner that two triangles share is written twice: a quad of four
    // corners and six indices gives six entries.
    for (const std::uint32_t index : frame.indices) {
      const auto& [x, y, z] = frame.corners[index].position;
      const auto& [r, g, b, a] = frame.corners[index].ink;
      seen += fmt::format("{:.0f} {:.0f} {:02x}{:02x}{:02x}{:02x},", x, y, r, g, b, a);
    }
  }
};

struct GalleryTest : TestWorld {
  GalleryTest() {
    world.Provide(std::make_unique<Gpu>(1920, 1080));
    OpenShippedContent();
    const Ref<SceneObject> viewport = NewObject("Viewport");
    const Ref<Camera> camera = NewObject("MainCamera", viewport)->Add<Camera>();
    camera->Object()->SetLocalZ(-400);
    // All layers but the one of bit 1 are drawn.
    camera->cullingMask = ~2u, camera->clears = true, camera->background = Color::Hex(0x1c0c2c);
    const Ref<Camera> second = NewObject("SubViewCamera", viewport)->Add<Camera>();
    // With an empty mask this camera adds nothing to the picture.
    second->size = 450, second->cullingMask = 0;
    The<DeviceFacts>().safeArea = {.left = 300};
    // The finger stays down, as nothing here lifts it.
    The<Touches>().Press({1600, 650});
  }

  // The template itself, not a copy. It may be read as it is, but has to go through Open to be
  // played.
  static Ref<SceneObject> Page(std::string name) {
    return The<TemplateLibrary>().Template("fx/gallery/" + name);
  }
  /// An exhibit is named after what it shows, perhaps with a remark behind a comma.
  static std::string Subject(Exhibit exhibit) { return exhibit->name.substr(0, exhibit->name.find(',')); }
  static void Call(Exhibit exhibit) {
    if (CALLS.contains(exhibit->name)) CALLS.at(exhibit->name)(exhibit);
  }

  /// Some go by the game's clock: it is always just before faces blink.
  Ref<SceneObject> Open(Ref<SceneObject> source, const CopyOptions& options = {}) {
    // Goes to 0.4 past a multiple of five, and at least 5.4 seconds ahead: from 7.3 to 10 + 5.4 =
    // 15.4. It is set before the copy is made, so that the new components never see the old time.
    world.clock.gameTime = std::ceil(world.clock.gameTime / 5) * 5 + 5.4;
    return Copy(source, options);
  }

  /// Plays the page to its end.
  void Watch(Ref<SceneObject> page, const std::function<void(int moment)>& look) {
    // The looks come after 0.3, 0.9, 2.1 and 2.6 seconds. During the last half second the game's
    // clock stands still, so only what doesn't follow it goes on.
    for (int moment = 0; moment < std::ssize(STRETCHES); ++moment) {
      if (moment + 1 == std::ssize(STRETCHES)) world.clock.scale = 0;
      Seconds(STRETCHES[moment]);
      look(moment);
    }
    // Without this the next page would start in the pause. The page is gone after this method, so
    // callers must not use it again.
    world.clock.scale = 1;
    Destroy(page);
    Frames();
  }

  /// All that one exhibit draws, with its subject or without.
  std::string Seen(Ref<SceneObject> source, std::size_t number, bool hasSubject) {
    The<Random>() = Random(1);
    // Runs before any component of the copy awakes, so a subject that is taken out has done
    // nothing yet, and the other exhibits are off from the start.
    const auto prepare = [&](Ref<SceneObject> page) {
      const Exhibit shown = page->Child(number);
      for (const Exhibit& exhibit : page->Children()) exhibit->SetActive(exhibit == shown);
      for (const Ref<Component>& part : shown->AllBelow<Component>(Inactive::Include)) {
        if (const auto particles = part.As<ParticleSystem>()) particles->seed = 1;
        // Only the very class is taken out, not one derived from it. If the list knows no class of
        // that name, nothing is.
        if (!hasSubject && &part->Class() == The<ClassList>().Find(Subject(shown))) Destroy(part);
      }
    };
    const Ref<SceneObject> page = Open(source, {.beforeAwake = prepare});
    // The call would look for the component that was just taken out, so it is made only with the
    // subject in place.
    if (hasSubject) Call(page->Child(number));
    Witness witness;
    Watch(page, [&](int) { The<Drawing>().TakePicture(witness); });
    return witness.seen;
  }
};

struct GalleryPageTest : GalleryTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Gallery, GalleryPageTest, testing::ValuesIn(PAGES),
                         [](const auto& page) { return page.param; });

// First plays all exhibits together, for the log and the optional pictures, then each one alone
// for the comparison.
TEST_P(GalleryPageTest, EachExhibitLooksDifferentWithoutItsSubject) {
  const Ref<SceneObject> source = Page(GetParam());
  const Ref<SceneObject> page = Open(source);
  for (const Exhibit& exhibit : page->Children()) Call(exhibit);
  Watch(page, [](int moment) {
    if (const char* folder = std::getenv("VELMORA_PICTURES"))
      SavePicture(fmt::format("{}/gallery_{}_{}.png", folder, GetParam(), moment));
  });
  // A line that doesn't speak of a seed fails the test.
  for (const std::string& line : log) EXPECT_THAT(line, testing::HasSubstr("seed"));

  for (std::size_t i = 0; i < source->ChildCount(); ++i) {
    const std::string name = source->Child(i)->name, without = Seen(source, i, false);
    // If the exhibit differed from itself, a difference with the subject would prove nothing. The
    // texts are long, so they are compared inside EXPECT_TRUE, which doesn't print them.
    EXPECT_TRUE(Seen(source, i, false) == without) << name << " is never the same twice";
    // "Only marks" is the exception: its components must change nothing in the picture.
    EXPECT_EQ(Seen(source, i, true) == without, name == "Only marks") << name;
  }
}

TEST_F(GalleryTest, EveryEffectComponentIsShownAndStandsInTheGuide) {
  // These need the game's meters, and are played in EffectsManagerTest.
  std::set<std::string> shown = {"ChipFlyOffController",           "ChipRewardCelebrationController",
                                 "DooberFlyAnimationScript",       "RewardCelebrationController",
                                 "WinCelebrationWindowController", "XpIconsFly"};
  for (const char* page : PAGES) {
    for (const Exhibit& exhibit : Page(page)->Children()) shown.insert(Subject(exhibit));
  }
  // These components have no exhibit of their own, so their class names are taken from the object
  // that bears them.
  for (const Ref<Component>& mark : Page("Widgets")->Find("Only marks/Prize")->All<Component>())
    shown.emplace(mark->Class().name);

  const std::string guide = ReadFile(SourceFolder() / "content/README.md", 1 << 20).value();
  for (const auto& file : std::filesystem::recursive_directory_iterator(SourceFolder() / "game/fx")) {
    if (!file.path().filename().string().starts_with("Install")) continue;
    const std::string source = ReadFile(file, 1 << 20).value();
    // Finds the class in each call such as Add<BezierCurve>(); by going back from its end to the
    // nearest "<" or ":". So Add<Velmora::BezierCurve>(); gives BezierCurve, too.
    for (std::size_t end = 0; (end = source.find(">();", end + 1)) != source.npos;) {
      const std::size_t start = source.find_last_of("<:", end) + 1;
      const std::string name = source.substr(start, end - start);
      EXPECT_TRUE(shown.contains(name)) << name << " is in no gallery";
      // With its backquotes a name isn't taken for found when it is merely part of a longer one.
      EXPECT_TRUE(guide.find('`' + name + '`') != guide.npos) << name << " is not in the guide";
    }
  }
}

}  // namespace
}  // namespace Velmora
