/*
 * Pins down how objects of a scene are placed, parented, searched, copied and destroyed, without
 * running a frame. The tests build small trees, change something and compare: with Near where
 * rotations bring rounding, exactly where values must be kept as they are. The fixture's World has
 * to exist first, since the diary and the scene are those of the running one. Order of waking is
 * read from the lines that Diarist components write, and changes of a child list from the numbers
 * a counter notes.
 */
#include <gmock/gmock.h>

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "tests/engine/scene/Diarist.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// Accepts a vector less than 0.001 away from the wanted one. Angles are compared as plain numbers
// too, so 359.9999 and 0 count as different.
MATCHER_P(Near, wanted, "") {
  *result_listener << "(" << arg.x << " " << arg.y << " " << arg.z << ")";
  return (arg - wanted).Length() < 1e-3f;
}

class SceneObjectTest : public testing::Test {
 protected:
  static Ref<SceneObject> Placed(Vector3 position, Vector3 angles, Vector3 scale,
                                 Ref<SceneObject> parent = {}) {
    const Ref<SceneObject> object = NewObject("Placed", parent);
    object->SetLocalPosition(position);
    object->SetLocalAngles(angles);
    object->SetLocalScale(scale);
    return object;
  }
  World world;
};

// leaf's local (1, 0, 0) is doubled by middle to (2, 0, 0), turned by 90 degrees to (0, 2, 0),
// then shifted by (0, 5, 0) and (10, 0, 0), which makes (10, 7, 0). With middle at 180 degrees it
// becomes (-2, 0, 0), hence (18, 5, 0) once top is at 20.
TEST_F(SceneObjectTest, WorldPlacementFollowsEveryChangeAbove) {
  const Ref<SceneObject> top = Placed({10, 0, 0}, {}, Vector3::One());
  const Ref<SceneObject> middle = Placed({0, 5, 0}, {0, 0, 90}, {2, 2, 2}, top);
  const Ref<SceneObject> leaf = Placed({1, 0, 0}, {}, Vector3::One(), middle);
  EXPECT_THAT(leaf->WorldPosition(), Near(Vector3(10, 7, 0)));
  top->SetLocalX(20);
  EXPECT_THAT(leaf->WorldPosition(), Near(Vector3(20, 7, 0)));
  middle->SetLocalAngles({0, 0, 180});
  EXPECT_THAT(leaf->WorldPosition(), Near(Vector3(18, 5, 0)));
  EXPECT_THAT(leaf->WorldAngles(), Near(Vector3(0, 0, 180)));
  EXPECT_THAT(leaf->WorldScale(), Near(Vector3(2, 2, 2)));
  EXPECT_THAT(leaf->ToLocal(leaf->ToWorld({3, 4, 5})), Near(Vector3(3, 4, 5)));

  // The setter works back through the parents: (0, 0, 7) less middle's place (20, 5, 0), turned
  // back by 180 degrees and halved, is a local (10, 2.5, 3.5). Setting angles afterwards must not
  // move the object.
  leaf->SetWorldPosition({0, 0, 7});
  leaf->SetWorldAngles({30, 40, 50});
  EXPECT_THAT(leaf->WorldPosition(), Near(Vector3(0, 0, 7)));
  EXPECT_THAT(leaf->WorldAngles(), Near(Vector3(30, 40, 50)));
  leaf->SetWorldY(1);
  EXPECT_THAT(leaf->WorldPosition(), Near(Vector3(0, 1, 7)));
}

TEST_F(SceneObjectTest, MovesAndTurnsOnItsOwnAxesAndAboutPointsOfTheWorld) {
  const Ref<SceneObject> table = Placed({0, 100, 0}, {0, 0, 90}, {2, 2, 2});
  const Ref<SceneObject> ball = Placed({}, {0, 0, 90}, Vector3::One(), table);
  // The step follows the ball's own 90 degree turn and ignores the table's scale, so locally it is
  // (0, 10, 0). In the world the table doubles it, turns it to (-20, 0, 0) and adds its own place.
  ball->MoveOnOwnAxes({10, 0, 0});
  EXPECT_THAT(ball->LocalPosition(), Near(Vector3(0, 10, 0)));
  EXPECT_THAT(ball->WorldPosition(), Near(Vector3(-20, 100, 0)));
  ball->TurnOnOwnAxes({0, 0, 30});
  EXPECT_THAT(ball->LocalAngles(), Near(Vector3(0, 0, 120)));
  // The offset (-20, 0, 0) from the centre swings by -90 degrees to (0, 20, 0). The ball turns
  // along: its world angle was 90 + 120 = 210 and ends at 120.
  ball->Orbit({0, 100, 0}, Vector3::Forward(), -90);
  EXPECT_THAT(ball->WorldPosition(), Near(Vector3(0, 120, 0)));
  EXPECT_THAT(ball->WorldAngles(), Near(Vector3(0, 0, 120)));
  ball->LookAt({5, 120, 0});
  EXPECT_THAT(ball->Forward(), Near(Vector3::Right()));
  EXPECT_THAT(ball->Up(), Near(Vector3::Up()));
  EXPECT_THAT(ball->Right(), Near(Vector3::Back()));
}

TEST_F(SceneObjectTest, KeepsItsShapeHoweverLongItTurns) {
  const Ref<SceneObject> rays = NewObject("Rays");
  // So many small turns pile up rounding errors. If the rotation did not stay at unit length, the
  // axis checked below would come out longer or shorter than 1.
  for (int frame = 0; frame < 1'000'000; ++frame) rays->TurnOnOwnAxes({0, 0, -1});
  rays->TurnOnOwnAxes({0, 0, 180 - rays->LocalAngles().z});
  EXPECT_THAT(rays->World().right, Near(Vector3(-1, 0, 0)));
}

TEST_F(SceneObjectTest, AnotherParentLeavesTheWorldPlacementOrTheLocalOne) {
  // The last rows are mirrored.
  const struct {
    // Within a row the scales have the same size on the three axes. A turned child under an uneven
    // scale would be skewed, which position, angles and scale cannot express.
    Vector3 angles, scale;
  } PARENTS[] = {{{}, {1, 1, 1}},
                 {{90, 180, 0}, {2, 2, 2}},
                 {{10, 20, 30}, {0.5f, 0.5f, 0.5f}},
                 {{0, 0, 40}, {-1, 1, 1}},
                 {{0, 180, 5}, {3, 3, -3}}};
  for (const auto& from : PARENTS) {
    for (const auto& to : PARENTS) {
      const Ref<SceneObject> before = Placed({1, 2, 3}, from.angles, from.scale);
      const Ref<SceneObject> after = Placed({-4, 5, 6}, to.angles, to.scale);
      const Ref<SceneObject> chip = Placed({7, 8, 9}, {30, 0, 60}, {2, 2, 2}, before);
      const Vector3 corner = chip->ToWorld({1, 2, 3});
      chip->SetParent(after);
      EXPECT_THAT(chip->ToWorld({1, 2, 3}), Near(corner));
      const Vector3 local = chip->LocalPosition();
      chip->SetParent(before, Keep::Local);
      EXPECT_EQ(chip->LocalPosition(), local);
      chip->SetParent({});
      EXPECT_FALSE(chip->Parent());
    }
  }
}

TEST_F(SceneObjectTest, ScaleZeroGivesFiniteNumbers) {
  const Ref<SceneObject> hidden = Placed({5, 5, 5}, {0, 0, 45}, {});
  const Ref<SceneObject> flat = Placed({}, {}, {2, 2, 0});
  const Ref<SceneObject> chip = Placed({7, 8, 9}, {}, {3, 3, 3});
  // Keeping the world placement would mean dividing by the parent's zero scale. The local position
  // becomes zero instead, and the local scale stays.
  chip->SetParent(hidden);
  EXPECT_EQ(chip->LocalPosition(), Vector3());
  EXPECT_EQ(chip->LocalScale(), Vector3(3, 3, 3));  // ready for when the parent grows
  chip->SetParent({});
  EXPECT_EQ(chip->WorldPosition(), Vector3(5, 5, 5));
  EXPECT_EQ(chip->LocalScale(), Vector3());
  chip->SetLocalScale(1);
  // Axes are handled one by one: x and y give 5 / 2 = 2.5 and 1 / 2 = 0.5, while the flat z gets
  // position 0 and keeps scale 1.
  chip->SetParent(flat);
  EXPECT_THAT(chip->LocalPosition(), Near(Vector3(2.5f, 2.5f, 0)));
  EXPECT_THAT(chip->LocalScale(), Near(Vector3(0.5f, 0.5f, 1)));
  EXPECT_EQ(hidden->ToLocal({100, 100, 100}), Vector3());
}

TEST_F(SceneObjectTest, ChildrenKeepTheirOrderAndPathsFindHiddenOnes) {
  const Ref<SceneObject> body = NewObject("Body"), first = NewObject("Row", body),
                         second = NewObject("Row", body);
  const Ref<SceneObject> title = NewObject("Title", second), deep = NewObject("Row", title);
  second->SetActive(false);
  // The first "Row" is taken and not reconsidered, so "Row/Title" fails although the second one
  // has a Title. Going above a root, other capitals and an empty path give an empty reference too.
  const struct {
    const char* path;
    Ref<SceneObject> object;
  } CASES[] = {{"Row", first},   {"Row/Title", {}},     {"../Body/Row", {}}, {"row", {}}, {"", {}},
               {"Row/..", body}, {"Row/../Row", first}, {".", body},         {"..", {}}};
  for (const auto& [path, object] : CASES) EXPECT_EQ(body->Find(path), object) << path;
  EXPECT_EQ(title->Find("../../Row"), first);
  EXPECT_EQ(second->Find("Title/Row"), deep);
  EXPECT_EQ(body->FindBelow("Title"), title);
  EXPECT_EQ(second->FindBelow("Row"), deep);
  EXPECT_EQ(deep->Root(), body);

  // The list of body shrinks with each move, so the loop takes child 0 again and the old order is
  // kept.
  const Ref<SceneObject> other = NewObject("Other");
  while (body->ChildCount()) body->Child(0)->SetParent(other);
  EXPECT_THAT(other->Children(), ElementsAre(first, second));
  Destroy(first);
  EXPECT_EQ(other->Child(0), second);
  EXPECT_FALSE(other->Child(1));
  // deep is inside second, so this move would close a loop. It throws and leaves the tree as it
  // was.
  EXPECT_THROW(second->SetParent(deep), std::logic_error);
  EXPECT_EQ(deep->Path(), "/Other/Row/Title/Row");
}

class Button : public Component {
 public:
  static void Describe(ClassTable&) {}
};
struct Scales {
  virtual ~Scales() = default;
};
// With Scales as the first base, the Button part usually does not begin where the whole object
// does, so finding and comparing by either base relies on casts that adjust the pointer.
class ScaleButton : public Scales, public Button {};

TEST_F(SceneObjectTest, ComponentsAreFoundByBaseAndInterfaceInTreeOrder) {
  const Ref<SceneObject> dialog = NewObject("Dialog"), ok = NewObject("OK", dialog),
                         no = NewObject("No", dialog);
  const Ref<SceneObject> label = NewObject("Label", no);
  const Ref<ScaleButton> scaling = ok->Add<ScaleButton>();
  const Ref<Button> plain = no->Add<Button>(), second = no->Add<Button>();
  const Ref<ScaleButton> deep = label->Add<ScaleButton>();
  EXPECT_EQ(ok->Get<Button>(), scaling);
  EXPECT_EQ(ok->Get<Scales>(), scaling);
  EXPECT_EQ(ok->Get<Scales>().As<Button>(), scaling);
  EXPECT_FALSE(no->Get<ScaleButton>());
  EXPECT_THAT(dialog->AllBelow<Button>(), ElementsAre(scaling, plain, second, deep));
  no->SetActive(false);
  EXPECT_THAT(dialog->AllBelow<Button>(), ElementsAre(scaling));
  EXPECT_THAT(dialog->AllBelow<Scales>(Inactive::Include), ElementsAre(scaling, deep));
  EXPECT_EQ(no->FirstBelow<ScaleButton>(), deep);
  EXPECT_EQ(label->Above<Button>(), deep);
  Destroy(deep);
  EXPECT_EQ(label->Above<Button>(), plain);
  EXPECT_EQ(label->GetOrAdd<Button>(), label->Get<Button>());
  EXPECT_EQ(label->All<Component>().size(), 1u);
}

TEST_F(SceneObjectTest, ACopyHasItsOwnReferencesAndTheValuesOfTheMoment) {
  const Ref<SceneObject> outside = NewObject("Outside"), chip = NewObject("Chip"),
                         glow = NewObject("Glow", chip);
  const Ref<Diarist> diarist = chip->Add<Diarist>(), other = glow->Add<Diarist>();
  diarist->friendly = other;
  diarist->place = outside;
  other->friendly = diarist;
  other->place = glow;
  glow->Add<Diarist>()->SetEnabled(false);
  chip->SetLocalPosition({1, 2, 3});
  glow->layer = 16;
  glow->tag = "Shine";

  // References into the copied tree move over to the copy, while those pointing elsewhere stay. No
  // position is given, so the original's is kept.
  const Ref<SceneObject> copy = Copy(chip, {.parent = outside, .rotation = Rotation::FromAngles({0, 0, 90})});
  EXPECT_EQ(copy->name, "Chip(Clone)");
  EXPECT_EQ(copy->Parent(), outside);
  EXPECT_EQ(copy->LocalPosition(), Vector3(1, 2, 3));
  EXPECT_THAT(copy->LocalAngles(), Near(Vector3(0, 0, 90)));
  const Ref<SceneObject> itsGlow = copy->Find("Glow");
  EXPECT_EQ(itsGlow->layer, 16);
  EXPECT_EQ(itsGlow->tag, "Shine");
  EXPECT_FALSE(itsGlow->All<Diarist>()[1]->IsEnabled());
  EXPECT_EQ(copy->Get<Diarist>()->friendly, itsGlow->Get<Diarist>());
  EXPECT_EQ(copy->Get<Diarist>()->place, outside);
  EXPECT_EQ(itsGlow->Get<Diarist>()->friendly, copy->Get<Diarist>());
  EXPECT_EQ(itsGlow->Get<Diarist>()->place, itsGlow);

  // By a component, and what referred into an earlier copy still does.
  const Ref<Diarist> third = Copy(other);
  // Copying a component copies its whole object and returns the matching component. chip is not
  // part of this copy, so friendly stays with the original.
  EXPECT_EQ(third->Object()->name, "Glow(Clone)");
  EXPECT_EQ(third->place, third->Object());
  EXPECT_EQ(third->friendly, diarist);
  EXPECT_FALSE(Copy(Ref<SceneObject>()));
}

TEST_F(SceneObjectTest, ACopyMayTakeItsComponentAwayWhenItWakes) {
  const Ref<Diarist> shy = NewObject("Shy")->Add<Diarist>();
  // The deed runs inside Copy, so the component is already destroyed when Copy returns its
  // reference.
  The<Diary>().On("Shy(Clone).Awake", [] { Destroy(The<Scene>().Root("Shy(Clone)")->Get<Diarist>()); });
  EXPECT_FALSE(Copy(shy));
}

TEST_F(SceneObjectTest, AHookSeesTheCopyBeforeAnythingInItWakes) {
  const Ref<SceneObject> source = NewObject("Dialog");
  source->Add<Diarist>();
  The<Diary>().Take();
  std::string atHook = "not called";
  // The row made inside the hook waits with the rest: both Awake lines come before both OnEnable
  // lines.
  const Ref<SceneObject> copy = Copy(source, {.beforeAwake = [&](Ref<SceneObject> made) {
                                       made->name = "Rules";
                                       NewObject("Row", made)->Add<Diarist>();
                                       atHook = The<Diary>().Take();
                                     }});
  EXPECT_EQ(atHook, "");
  EXPECT_EQ(The<Diary>().Take(), "Rules.Awake Row.Awake Rules.OnEnable Row.OnEnable");
  EXPECT_TRUE(copy);
}

class ChildCounter : public Component {
 public:
  std::vector<int> counts;
  void OnChildrenChanged() override { counts.push_back(static_cast<int>(Object()->ChildCount())); }
};

TEST_F(SceneObjectTest, ParentsHearOfChildrenThatComeAndGo) {
  const Ref<SceneObject> list = NewObject("List");
  const Ref<ChildCounter> counter = list->Add<ChildCounter>();
  const Ref<SceneObject> row = NewObject("Row", list);
  // The counts are 1 for the new row, 2 for its copy, 1 when the row leaves, and 0 when the copy,
  // by then child 0, is destroyed.
  Copy(row, {.parent = list});
  row->SetParent({});
  Destroy(list->Child(0));
  EXPECT_THAT(counter->counts, ElementsAre(1, 2, 1, 0));
}

}  // namespace
}  // namespace Velmora
