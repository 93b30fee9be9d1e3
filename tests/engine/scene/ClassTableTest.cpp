/*
 * Checks how classes describe their fields and operations, and how Send calls operations by name.
 * Describe fills a class's table, Send looks the operation up for the components of an object,
 * turns the argument into the type it takes and returns how many had it. The greeters write what
 * was called into said, so the tests compare text. The class list is checked for what it finds
 * wrong in a set of classes.
 */
#include <gmock/gmock.h>

#include "engine/scene/ClassList.h"
#include "engine/scene/ClassTable.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Mood {
  virtual ~Mood() = default;
  virtual void Cheer() = 0;
};

/// An interface comes first, so the component is not where the object starts.
class Greeter : public Mood, public Component {
 public:
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    // The marks m_ and _ are taken off the names, so these become greeting, times and loud;
    // companions is given its name outright.
    table.Fields<&Greeter::m_greeting, &Greeter::times_, &Greeter::_loud>();
    table.Field<&Greeter::friends>("companions");
    table.Operations<&Greeter::Cheer, &Greeter::Say, &Greeter::Repeat, &Greeter::Turn, &Greeter::Meet,
                     &Greeter::Break>();
  }
  void Cheer() override { said += "cheer;"; }
  void Say(std::string_view words) { said += std::string(words) + ";"; }
  void Repeat(int count) { said += std::to_string(count) + ";"; }
  void Turn(float angle) { said += std::to_string(static_cast<int>(angle * 10)) + ";"; }
  void Meet(Ref<Greeter> other) { said += other ? "met;" : "alone;"; }
  void Break() { throw std::runtime_error("the voice is gone"); }

  std::string m_greeting = "hello", said;
  int times_ = 1;
  bool _loud = false;
  std::vector<Ref<Greeter>> friends;
};

// Leaves out the call of Greeter::Describe on purpose, which is the mistake that Faults has to
// find.
class ForgetfulGreeter : public Greeter {
 public:
  static void Describe(ClassTable& table) { table.Fields<&ForgetfulGreeter::hat>(); }
  std::string hat;
};

class TipsyGreeter : public Greeter {
 public:
  static void Describe(ClassTable& table) {
    Greeter::Describe(table);
    // Say isn't virtual, so it has to be named again for this class; the table then calls this one
    // in place of the inherited entry.
    table.Operations<&TipsyGreeter::Say>();
  }
  void Say(std::string_view words) { said += "hic;"; }
};

class ClassTableTest : public testing::Test {
 protected:
  World world;
  LoggedLines logged;
};

TEST_F(ClassTableTest, NamesComeFromTheMembersWithoutTheirMarks) {
  std::vector<std::string_view> names;
  for (const FieldInfo& field : ClassOf<Greeter>().Table().fields) names.push_back(field.name);
  // Fields of the base come first, in the order in which Describe adds them.
  EXPECT_THAT(names, ElementsAre("enabled", "greeting", "times", "loud", "companions"));
}

TEST_F(ClassTableTest, MessagesReachEveryComponentThatHasTheOperation) {
  const Ref<SceneObject> object = NewObject("Hall");
  const Ref<Greeter> first = object->Add<Greeter>();
  const Ref<TipsyGreeter> second = object->Add<TipsyGreeter>();
  EXPECT_EQ(Send(object, "Say", "good evening"), 2);
  // Without an argument Say gets empty words, which leaves a lone semicolon after the first
  // message.
  EXPECT_EQ(Send(object, "Say"), 2);
  EXPECT_EQ(Send(object, "Dance"), 0);
  // An empty object is allowed and counts as nobody reached.
  EXPECT_EQ(Send({}, "Say"), 0);
  EXPECT_EQ(first->said, "good evening;;");
  EXPECT_EQ(second->said, "hic;hic;");
}

TEST_F(ClassTableTest, ArgumentsAreGivenAsTheOperationWantsThem) {
  const Ref<SceneObject> object = NewObject("Hall");
  const Ref<Greeter> greeter = object->Add<Greeter>();
  // Numbers become text and text becomes numbers where the operation wants it, and a missing
  // argument becomes 0 or an empty reference. An object given for a Ref to a component stands for
  // that component on it, so Meet finds the greeter.
  const struct {
    const char* operation;
    Argument argument;
    const char* said;
  } CASES[] = {
      {"Cheer", {}, "cheer;"}, {"Cheer", "ignored", "cheer;"}, {"Say", 5, "5;"},       {"Say", 2.5, "2.5;"},
      {"Repeat", 3, "3;"},     {"Repeat", "12", "12;"},        {"Repeat", {}, "0;"},   {"Turn", 1.5, "15;"},
      {"Turn", "0.5", "5;"},   {"Meet", object, "met;"},       {"Meet", {}, "alone;"},
  };
  for (const auto& [operation, argument, said] : CASES) {
    // One greeter serves the whole table, so what it said before has to go first.
    greeter->said.clear();
    Send(object, operation, argument);
    EXPECT_EQ(greeter->said, said) << operation;
  }
  EXPECT_TRUE(logged.empty());
}

TEST_F(ClassTableTest, AnOperationThatFailsIsLoggedAndTheOthersAreCalled) {
  const Ref<SceneObject> object = NewObject("Hall");
  object->Add<Greeter>();
  object->Add<Greeter>();
  // A component counts as reached even if its operation throws, and the first failure doesn't keep
  // the second greeter from being called.
  EXPECT_EQ(Send(object, "Break"), 2);
  // The text can't be read as a whole number, so the failure lies in the argument and Repeat
  // itself adds nothing.
  EXPECT_EQ(Send(object, "Repeat", "often"), 2);
  EXPECT_THAT(logged, ElementsAre("/Hall: Greeter.Break: the voice is gone",
                                  "/Hall: Greeter.Break: the voice is gone",
                                  HasSubstr("a whole number, not \"often\""), HasSubstr("a whole number")));
}

TEST_F(ClassTableTest, AForgottenCallOfTheBasesDescribeIsFound) {
  ClassList& classes = The<ClassList>();
  classes.Add<ForgetfulGreeter, TipsyGreeter, Greeter>();
  // TipsyGreeter passes because it calls its base's Describe; being derived is no fault in itself.
  EXPECT_THAT(classes.Faults(), ElementsAre(HasSubstr("ForgetfulGreeter::Describe doesn't call its base's")));
  EXPECT_EQ(classes.Find("TipsyGreeter"), &ClassOf<TipsyGreeter>());
  // Names are matched with their case.
  EXPECT_EQ(classes.Find("Tipsygreeter"), nullptr);
  // Adding a class a second time is logged as a clash of names, even though it is the same class.
  classes.Add<Greeter>();
  EXPECT_THAT(logged, ElementsAre(HasSubstr("Two classes for templates are called Greeter")));
}

}  // namespace
}  // namespace Velmora
