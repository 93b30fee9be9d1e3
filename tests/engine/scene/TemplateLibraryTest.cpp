/*
 * Checks how texts in braces become templates: objects with components, fields, references, events
 * and other templates inside them. Made stores a text under "test", sets up a new library over the
 * in-memory files and returns the template, which a test inspects directly or through a Copy. What
 * the first source lacks is looked for in the built-in library. Mistakes in a text do not throw;
 * they end up in the log with file, line and field, so tests compare the log as well as the
 * objects.
 */
#include <gmock/gmock.h>

#include "engine/scene/ClassList.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/SceneEvent.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/Text.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Property;

// Has no Describe, so it comes ready-made from the AssetSource, unlike Prize, whose fields are
// read from an .asset text.
struct Sound {
  std::string name;
};

NAMED_ENUM(Mood, Calm, Wild);

struct PanelState {
  static void Describe(ClassTable& table) { table.Fields<&PanelState::label, &PanelState::shown>(); }
  std::string label;
  std::vector<Ref<SceneObject>> shown;
};

struct Prize {
  static void Describe(ClassTable& table) {
    table.Fields<&Prize::title, &Prize::chips, &Prize::next, &Prize::card>();
  }
  std::string title;
  int chips = 0;
  std::shared_ptr<Prize> next;
  Ref<SceneObject> card;
};

class Panel : public Component {
 public:
  static void Describe(ClassTable& table) {
    table.Fields<&Panel::mood, &Panel::speed, &Panel::tint, &Panel::size, &Panel::closes, &Panel::states,
                 &Panel::partner, &Panel::title, &Panel::prize, &Panel::sound, &Panel::steps>();
  }
  Mood mood = Mood::Calm;
  float speed = 1;
  Color tint;
  Vector2 size{10, 10};
  bool closes = false;
  std::vector<PanelState> states;
  Ref<Panel> partner;
  Ref<SceneObject> title;
  std::shared_ptr<Prize> prize;
  std::shared_ptr<Sound> sound;
  std::vector<int> steps;
};

// Its operations can be called by name, from a template's event or from Send. lit keeps what
// arrived, in order. Press raises the lamp's own event, so one lamp can set off another.
class Lamp : public Component {
 public:
  static void Describe(ClassTable& table) {
    table.Fields<&Lamp::onPressed>();
    table.Operations<&Lamp::Shine, &Lamp::Follow, &Lamp::Press>();
  }
  SceneEvent onPressed;
  std::vector<std::string> lit;
  void Shine(const std::string& how) { lit.push_back(how); }
  void Follow(Ref<SceneObject> whom) { lit.push_back(whom->Path()); }
  void Press() { onPressed.Raise(); }
};

class Files : public AssetSource {
 public:
  std::map<std::string, std::string> texts;  // by path in small letters, with ending
  std::optional<std::string> Text(std::string_view path) override {
    // The path is lowered before the look-up, so a key with capitals would not be found.
    const auto found = texts.find(ToLower(path));
    return found == texts.end() ? std::nullopt : std::optional(found->second);
  }

 protected:
  // A shared_ptr<void> no longer tells its type, so the type asked for is checked before anything
  // is returned.
  std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) override {
    if (type != typeid(Sound) || path != "sfx/tap") return nullptr;
    return std::make_shared<Sound>("tap");
  }
};

class TemplateLibraryTest : public testing::Test {
 protected:
  // Class names in the texts are looked up in this list. The members are built before this body
  // runs, so the World is already there.
  TemplateLibraryTest() { The<ClassList>().Add<Panel, Lamp>(); }
  Ref<SceneObject> Made(const std::string& text) {
    // A new library for each text means no template built earlier is reused. Assigning it destroys
    // the old one together with its templates, so references from an earlier call go dead.
    files.texts["test.prefab"] = text;
    library = std::make_unique<TemplateLibrary>(files, &builtIn);
    return library->Template("test");
  }

  World world;
  LoggedLines logged;
  Files files, builtInFiles;
  TemplateLibrary builtIn{builtInFiles};
  std::unique_ptr<TemplateLibrary> library;
};

TEST_F(TemplateLibraryTest, ATextDescribesObjectsComponentsAndWhatTheyReferTo) {
  // "prizes/BIG" is this same text in other letters, so next must lead back to the one prize
  // instead of a second.
  files.texts["prizes/big.asset"] = R"({"title": "Big", "chips": 500, "next": "prizes/BIG"})";
  const Ref<SceneObject> top = Made(R"({
    // Comments and trailing commas are fine.
    "name": "Dialog", "position": [1, 2], "angles": [0, 0, 90], "scale": 2, "layer": 13, "tag": "Seen",
    "Panel": {"mood": "wild", "speed": 2.5, "tint": [1, 0.5, 0], "size": [3, 4], "closes": true, "enabled": false,
              "states": [{"label": "open", "shown": ["Title", "."]}, {"label": "shut"}],
              "partner": "Title", "title": "Title/Deep", "prize": "prizes/big", "sound": "sfx/tap", "steps": [1, 2]},
    "children": [
      {"name": "Title", "active": false, "Panel": [{"partner": ".."}, {"speed": 7}],
       "children": [{"name": "Deep", "layer": 5}]},
    ],
  })");
  EXPECT_THAT(logged, IsEmpty());
  const Ref<SceneObject> title = top->Find("Title");
  EXPECT_EQ(top->name, "Dialog");
  EXPECT_EQ(top->tag, "Seen");
  // Numbers left out are filled in: z is 0 here, the single scale number goes to three axes, and
  // tint below gets alpha 1.
  EXPECT_EQ(top->LocalPosition(), Vector3(1, 2, 0));
  EXPECT_EQ(top->LocalScale(), Vector3(2, 2, 2));
  EXPECT_NEAR(top->LocalAngles().z, 90, 0.01f);
  EXPECT_EQ(title->layer, 13);
  EXPECT_EQ(title->Find("Deep")->layer, 5);
  EXPECT_FALSE(title->IsActive());

  const Ref<Panel> panel = top->Get<Panel>();
  EXPECT_FALSE(panel->IsEnabled());
  EXPECT_EQ(panel->mood, Mood::Wild);
  EXPECT_EQ(panel->speed, 2.5f);
  EXPECT_EQ(panel->tint, (Color{1, 0.5f, 0, 1}));
  EXPECT_EQ(panel->size, (Vector2{3, 4}));
  EXPECT_TRUE(panel->closes);
  // Paths start at the object that has the component, so "." is Dialog itself. A field for a
  // component takes the first Panel of the object named.
  EXPECT_THAT(panel->states[0].shown, ElementsAre(title, top));
  EXPECT_EQ(panel->states[1].label, "shut");
  EXPECT_EQ(panel->partner, title->Get<Panel>());
  EXPECT_EQ(panel->title, title->Find("Deep"));
  EXPECT_EQ(panel->sound->name, "tap");
  EXPECT_THAT(panel->steps, ElementsAre(1, 2));
  EXPECT_EQ(title->All<Panel>()[0]->partner, panel);
  EXPECT_EQ(title->All<Panel>()[1]->speed, 7);
  EXPECT_EQ(panel->prize->chips, 500);
  EXPECT_EQ(panel->prize->next, panel->prize);
  EXPECT_EQ(panel->prize, library->Asset<Prize>("Prizes/Big"));
  // Cuts the ring of shared pointers, which would otherwise keep the prize alive after its last
  // user is gone.
  panel->prize->next = nullptr;

  const Ref<SceneObject> copy = Copy(top);
  // A template stays outside the running scene even when it is switched on. Its copy shares the
  // assets, while references into the tree move over.
  EXPECT_TRUE(copy->IsActiveInScene());
  EXPECT_FALSE(top->IsActiveInScene());
  EXPECT_THAT(copy->Get<Panel>()->states[0].shown, ElementsAre(copy->Find("Title"), copy));
  EXPECT_EQ(copy->Get<Panel>()->prize, panel->prize);
  // Templates belong to the library: destroying one from outside throws, and they go when it does.
  EXPECT_THROW(Destroy(top), std::logic_error);
  library.reset();
  EXPECT_FALSE(top);
  EXPECT_TRUE(copy);
}

TEST_F(TemplateLibraryTest, ATemplateIsMadeOfOthersThatDifferInPlaces) {
  builtInFiles.texts["ui/button.prefab"] = R"({
    "Panel": {"speed": 3, "title": "Text"}, "children": [{"name": "Text", "Panel": {"steps": [1]}}]})";
  // Neither button is in files, so both come from builtIn. Fields add to what the template set: OK
  // keeps speed 3 though its Panel names just partner, and the renamed Text is still what title
  // points at.
  const Ref<SceneObject> top = Made(R"({"layer": 14, "children": [
    {"template": "UI/Button"},
    {"template": "ui/button", "name": "OK", "position": [5, 6], "Panel": {"partner": "../Button"},
     "change": {"Text": {"name": "Caption", "Panel": {"speed": 9}}},
     "children": [{"name": "Glow"}]}
  ]})");
  EXPECT_THAT(logged, IsEmpty());
  EXPECT_EQ(top->name, "test");
  const Ref<SceneObject> plain = top->Child(0), ok = top->Child(1);
  EXPECT_EQ(plain->name, "Button");
  EXPECT_EQ(plain->Get<Panel>()->title, plain->Find("Text"));
  EXPECT_EQ(plain->Find("Text")->layer, 14);
  EXPECT_EQ(ok->name, "OK");
  EXPECT_EQ(ok->Get<Panel>()->speed, 3);
  EXPECT_EQ(ok->Get<Panel>()->title, ok->Find("Caption"));
  EXPECT_EQ(ok->Find<Panel>("Caption")->speed, 9);
  EXPECT_THAT(ok->Find<Panel>("Caption")->steps, ElementsAre(1));
  EXPECT_TRUE(ok->Find("Glow"));
}

TEST_F(TemplateLibraryTest, EventsCallWhatTheTemplateSaysAndWhoeverSubscribed) {
  // Values under "with" reach Shine as text, so 5 becomes "5" and a missing one becomes empty. The
  // call with a wrong name is logged and left out, and the one after it stays.
  const Ref<SceneObject> top = Made(R"({"name": "Hall", "Lamp": {}, "children": [
    {"name": "Switch", "Panel": {}, "Lamp": {"onPressed": [
      {"target": "..", "call": "Shine", "with": "bright"},
      {"target": "..", "call": "Shine", "with": 5},
      {"target": "..", "call": "Shine", "with": 2.5},
      {"target": "..", "call": "Shine", "with": true},
      {"target": "..", "call": "Shine"},
      {"target": "..", "call": "Follow", "with": {"object": "."}}]}},
    {"name": "Knob", "Lamp": {"onPressed": {"target": "../Switch", "call": "Press"}}},
    {"name": "Wrong", "Lamp": {"onPressed": [{"target": "..", "call": "Shone"}, {"target": "..", "call": "Shine"}]}}
  ]})");
  EXPECT_THAT(logged, ElementsAre(HasSubstr("Lamp.onPressed[0]: /Hall has no operation \"Shone\"")));
  EXPECT_EQ(top->Find<Lamp>("Wrong")->onPressed.calls.size(), 1u);

  const Ref<SceneObject> hall = Copy(top);
  const Ref<Lamp> light = hall->Get<Lamp>(), knob = hall->Find<Lamp>("Knob");
  // Subscribers run after the calls from the template. This one is tied to light and still runs
  // once Switch is destroyed, when the call to Switch is skipped.
  knob->onPressed.Subscribe(*light.operator->(), [=] { light->lit.push_back("subscriber"); });
  Send(knob->Object(), "Press");
  EXPECT_THAT(light->lit, ElementsAre("bright", "5", "2.5", "true", "", "/Hall(Clone)/Switch", "subscriber"));
  EXPECT_THAT(top->Get<Lamp>()->lit, IsEmpty());
  Destroy(hall->Find("Switch"));
  light->lit.clear();
  knob->Press();
  EXPECT_THAT(light->lit, ElementsAre("subscriber"));
}

TEST_F(TemplateLibraryTest, TemplatesMayReferToEachOtherButNotContainThemselves) {
  // a and b point at each other, so the references must be filled although neither template can be
  // finished first. Containing is different: "test" inside "test" would have no end, so it is
  // logged, while the child itself still counts.
  files.texts["a.prefab"] = R"({"Panel": {"title": {"template": "B"}}})";
  files.texts["b.prefab"] = R"({"Panel": {"title": {"template": "a"}, "partner": {"template": "A"}}})";
  Made(R"({"children": [{"template": "test"}, {"template": "a", "name": "A"}]})");
  const Ref<SceneObject> a = library->Template("a"), b = library->Template("b");
  EXPECT_EQ(a->Get<Panel>()->title, b);
  EXPECT_EQ(b->Get<Panel>()->title, a);
  EXPECT_EQ(b->Get<Panel>()->partner, a->Get<Panel>());
  EXPECT_THAT(logged, ElementsAre("test:1: children[0].template: \"test\" contains itself"));
  EXPECT_EQ(library->Template("test")->ChildCount(), 2u);
}

TEST_F(TemplateLibraryTest, WhatIsWrongIsLoggedWithItsPlaceAndTheRestIsBuilt) {
  const struct {
    const char *text, *error;
  } CASES[] = {
      {R"("Panell": {})", "test:3: Panell: there is no such class"},
      {R"("Panel": {"sped": 1})", "test:3: Panel.sped: there is no such field"},
      {R"("Panel": {"speed": "fast"})", "test:3: Panel.speed: expected a number"},
      {R"("Panel": {"size": [1]})", "test:3: Panel.size: expected"},
      {R"("Panel": {"mood": "sad"})", "test:3: Panel.mood: expected"},
      {R"("Panel": {"steps": 5})", "test:3: Panel.steps: expected a list"},
      {R"("Panel": {"steps": [1, "x"]})", "test:3: Panel.steps[1]: expected a number"},
      {R"("Panel": {"states": [{"shown": ["Nobody"]}]})",
       "test:3: Panel.states[0].shown[0]: there is no object \"Nobody\""},
      {R"("Panel": {"partner": "Plain"})", "test:3: Panel.partner: /test/Plain has no Panel"},
      {R"("Panel": {"title": {"template": "none"}})", "test:3: Panel.title: there is no template \"none\""},
      {R"("Panel": {"prize": "none"})", "test:3: Panel.prize: there is no Prize \"none\""},
      {R"("Panel": {"sound": "sfx/none"})", "test:3: Panel.sound: there is no Sound \"sfx/none\""},
      {R"("Panel": 5)", "test:3: Panel: expected fields in braces"},
      {R"("postion": [1, 2])", "test:3: postion: there is no such thing"},
      {R"("position": "here")", "test:3: position: expected"},
      {R"("template": "none")", "test:3: template: there is no template \"none\""},
      {R"("change": {"Nobody": {}})", "test:3: change.Nobody: there is no such object"},
      {R"("children": [{"name": "Child"}, 5])", "test:3: children[1]: expected an object in braces"},
  };
  for (const auto& [text, error] : CASES) {
    logged.clear();
    const Ref<SceneObject> top = Made("{\"tag\": \"before\",\n\"children\": [{\"name\": \"Plain\"}],\n" +
                                      std::string(text) + ",\n\"layer\": 7}");
    EXPECT_THAT(logged, ElementsAre(HasSubstr(error)));
    EXPECT_EQ(top->tag, "before");
    EXPECT_EQ(top->layer, 7);
    EXPECT_TRUE(top->Find("Plain"));
  }
  // No object can be made of these, so the result is empty, with one message.
  for (const char* broken : {"", "{\"name\": \n}", "[]", "5"}) {
    logged.clear();
    EXPECT_FALSE(Made(broken)) << broken;
    EXPECT_THAT(logged, ElementsAre(HasSubstr("test:")));
  }
  EXPECT_FALSE(library->Template("absent"));
}

TEST_F(TemplateLibraryTest, AFieldMayNameATemplateThatStartsFromThisOne) {
  files.texts["wild.prefab"] = R"({"template": "test", "Panel": {"mood": "Wild"}})";
  // wild starts from test, whose title names wild. speed stands after that reference, yet wild
  // must have it too, and its inherited title ends up pointing at itself.
  const Ref<SceneObject> calm = Made(R"({"Panel": {"title": {"template": "wild"}, "speed": 3}})");
  const Ref<Panel> wild = calm->Get<Panel>()->title->Get<Panel>();
  EXPECT_EQ(wild->mood, Mood::Wild);
  EXPECT_EQ(wild->speed, 3);
  EXPECT_EQ(wild->title, wild->Object());
  EXPECT_THAT(logged, IsEmpty());
}

TEST_F(TemplateLibraryTest, NestingHasAnEndInDepthAndInSize) {
  // A text contains the next one twice, so the objects double with each level; 30 levels would be
  // over a billion. A limit on depth alone is therefore not enough, and reaching a limit must
  // still leave a template.
  for (int i = 0; i < 1000; ++i) {
    const std::string next = R"({"template": ")" + std::to_string(i + 1) + R"("})";
    files.texts[std::to_string(i) + ".prefab"] = R"({"children": [)" + next + "," + next + "]}";
  }
  EXPECT_TRUE(Made(R"({"template": "0"})"));
  EXPECT_THAT(logged, testing::Contains(HasSubstr("nested too deep")));
  EXPECT_THAT(logged, testing::Contains(HasSubstr("too many objects")));
}

}  // namespace
}  // namespace Velmora
