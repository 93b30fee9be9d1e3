/*
 * Tests how a context runs its binding modules and hands out the services, commands and mediators
 * they bind. A test gives modules to the fixture's context, starts it, and then asks its
 * Services() or looks at the scene objects. The test modules write the calls they get into one
 * diary, a string held by the world, so the order of calls can be compared as text. Modules must
 * be added before StartContext(); given false, it leaves the launch to a later LaunchContext().
 */
#include <gmock/gmock.h>

#include "engine/scene/ClassTable.h"
#include "game/framework/ioc/ModularContextView.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::HasSubstr;

struct IVoice {
  virtual ~IVoice() = default;
  virtual std::string Say() const = 0;
};
struct IListener {
  virtual ~IListener() = default;
};
struct Name {
  std::string text;
};
/// Needs another service to be made.
struct Dealer : IListener, IVoice {
  // The name is fetched while the Dealer is made, so this fails where nothing is bound as
  // "dealer". The pointer is shared, so a later change of the text shows in Say().
  explicit Dealer(const InjectionBinder& services) : name(services.GetInstance<Name>("dealer")) {}
  std::string Say() const override { return name->text; }
  const std::shared_ptr<Name> name;
};
struct Dice {};

struct Rolled : Event<int> {};
// Leaves its trace in the shared "dealer" Name, as the tests never hold the command itself:
// Execute(6) turns "Ann" into "Ann 6".
struct CountRolls {
  explicit CountRolls(const InjectionBinder& services) : name(services.GetInstance<Name>("dealer")) {}
  void Execute(int number) { name->text += " " + std::to_string(number); }
  const std::shared_ptr<Name> name;
};

struct Table : Component {
  static void Describe(ClassTable& table) { Component::Describe(table); }
};
struct TableMediator : Component {
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// Does what the test says, and writes down when it is called.
struct Module : ContextBindingModule {
  // The parameters hide the members of the same names, so each std::move takes from the parameter.
  Module(std::string& diary, std::string name, std::function<void(Module&)> bind = {})
      : diary(diary), name(std::move(name)), bind(std::move(bind)) {}
  void OnBind() override {
    diary += name + " binds, ";
    // Calling an empty std::function throws, and modules that only write the diary have none.
    if (bind) bind(*this);
  }
  void OnPostBind() override { diary += name + " is bound, "; }
  void OnLaunch() override { diary += name + " is launched, "; }
  void OnRemove() override { diary += name + " is removed, "; }
  using ContextBindingModule::Bind;
  using ContextBindingModule::BindCommand;
  using ContextBindingModule::BindMediator;
  using ContextBindingModule::GetInstance;
  using ContextBindingModule::Unbind;
  using ContextBindingModule::UnbindCommand;
  using ContextBindingModule::UnbindMediator;

  // Only a reference: the string must outlive the module, which still writes to it in OnRemove().
  std::string& diary;
  const std::string name;
  const std::function<void(Module&)> bind;
};

struct ModularContextViewTest : TestWorld {
  struct Listener : Owner {};
  std::string& diary = world.The<std::string>();
  Ref<ModularContextView> context = NewObject("Context")->Add<ModularContextView>();

  void Add(const std::string& name, std::function<void(Module&)> bind = {}) {
    context->AddBindingModule(std::make_unique<Module>(diary, name, std::move(bind)));
  }
  // Covers three kinds of binding: a ready value under a name, one shared Dealer behind two
  // interfaces, and Dice made anew for each request.
  static void BindDealer(Module& module) {
    module.Bind<Name>().SetValue(std::make_shared<Name>(Name{"Ann"})).ToName("dealer");
    module.Bind<IVoice, IListener>().To<Dealer>().ToSingleton();
    module.Bind<Dice>().To<Dice>();
  }
};

TEST_F(ModularContextViewTest, AllModulesBindThenAreBoundThenAreLaunched) {
  Add("first");
  Add("second");
  context->StartContext(false);
  EXPECT_EQ(diary, "first binds, second binds, first is bound, second is bound, ");
  diary.clear();
  context->LaunchContext();
  EXPECT_EQ(diary, "first is launched, second is launched, ");
  diary.clear();

  // Once the context has started, each of these is refused, and the diary stays empty because no
  // module is called a second time.
  EXPECT_THROW(Add("late"), std::logic_error);
  EXPECT_THROW(context->StartContext(true), std::logic_error);
  EXPECT_THROW(context->LaunchContext(), std::logic_error);
  EXPECT_EQ(diary, "");

  context->Services().GetInstance<ContextDestroyedSignal>()->Subscribe(world.The<Listener>(),
                                                                       [this] { diary += "the end, "; });
  Destroy(context->Object());
  // A frame passes before the diary is read, so the removal needn't be finished inside Destroy().
  Frames();
  EXPECT_EQ(diary, "the end, first is removed, second is removed, ");
}

TEST_F(ModularContextViewTest, ServicesAreHadByEachOfTheirTypes) {
  Add("first", BindDealer);
  context->StartContext(true);
  const InjectionBinder& services = context->Services();
  const auto voice = services.GetInstance<IVoice>();
  EXPECT_EQ(voice->Say(), "Ann");
  // IListener and IVoice are unrelated bases at different places in a Dealer, so the pointer is
  // cast back to Dealer before it can be compared with the voice.
  EXPECT_EQ(std::dynamic_pointer_cast<Dealer>(services.GetInstance<IListener>()), voice);
  EXPECT_NE(services.GetInstance<Dice>(), services.GetInstance<Dice>());
  // A binding with a name doesn't answer a request without one: TryGetInstance() comes back empty,
  // GetInstance() throws.
  EXPECT_FALSE(services.TryGetInstance<Name>());
  EXPECT_THROW(services.GetInstance<Name>(), std::logic_error);
}

TEST_F(ModularContextViewTest, ABindingWithoutAValueEndsTheStart) {
  Add("first", BindDealer);
  Add("second", [](Module& module) {
    module.Unbind<Dice>();
    module.Bind<Dice, IVoice>().ToSingleton().ToName("lost");
  });
  try {
    context->StartContext(true);
    // Returns from the test at once, so the checks below the catch run only after the expected
    // exception.
    FAIL() << "It started";
  } catch (const std::logic_error& error) {
    EXPECT_THAT(error.what(), HasSubstr("a binding has no value"));
    EXPECT_THAT(error.what(), HasSubstr("Dice"));
    EXPECT_THAT(error.what(), HasSubstr("name[lost]"));
  }
  // Both modules have bound, but the fault is found before either gets its OnPostBind().
  EXPECT_EQ(diary, "first binds, second binds, ");
  // The Dice come from the first module. The second one's Unbind() came before its faulty binding,
  // yet mustn't take effect.
  EXPECT_TRUE(context->Services().TryGetInstance<Dice>()) << "a part of the faulty module was applied";
}

TEST_F(ModularContextViewTest, AContextBelowAnotherHasItsServicesToo) {
  Add("first", BindDealer);
  context->StartContext(true);
  // "Between" has no context of its own, so the search for the parent has to pass over it.
  const auto inner = NewObject("Inner", NewObject("Between", context->Object()))->Add<ModularContextView>();
  inner->AddBindingModule(std::make_unique<Module>(diary, "inner", [](Module& module) {
    module.Bind<Name>().SetValue(std::make_shared<Name>(Name{"Bob"})).ToName("dealer");
  }));
  inner->StartContext(true);
  EXPECT_EQ(inner->Services().GetInstance<Name>("dealer")->text, "Bob");
  // The Dealer belongs to the outer context and is made with that one's services, so it says "Ann"
  // although the inner context has its own "dealer".
  EXPECT_EQ(inner->Services().GetInstance<IVoice>()->Say(), "Ann");
  // The first context may stand alone; a further one with no context above it is refused.
  EXPECT_THROW(NewObject("Alone")->Add<ModularContextView>()->StartContext(true), std::logic_error);
}

TEST_F(ModularContextViewTest, AParentIsLookedForAHundredLevelsUp) {
  context->StartContext(true);
  Ref<SceneObject> deep = context->Object();
  // After the loop, deep is 99 levels below the context. "Found" is then at level 100 and still
  // reaches it, while "Lost" is at 101 and doesn't.
  for (int level = 0; level < 99; ++level) deep = NewObject("Level", deep);
  EXPECT_THROW(NewObject("Lost", NewObject("Level", deep))->Add<ModularContextView>()->StartContext(true),
               std::logic_error);
  const auto found = NewObject("Found", deep)->Add<ModularContextView>();
  found->StartContext(false);
  EXPECT_TRUE(found->IsContextStarted() && !found->IsContextLaunched());
}

TEST_F(ModularContextViewTest, ASignalExecutesItsCommand) {
  Add("first", [](Module& module) {
    BindDealer(module);
    module.BindCommand<Rolled, CountRolls>();
  });
  context->StartContext(true);
  // No module binds Rolled as a service; binding a command to it is enough to make it available.
  context->Services().GetInstance<Rolled>()->Raise(6);
  context->Services().GetInstance<Rolled>()->Raise(1);
  EXPECT_EQ(context->Services().GetInstance<Name>("dealer")->text, "Ann 6 1");
}

TEST_F(ModularContextViewTest, ViewsGetTheirMediators) {
  Add("first", [](Module& module) { module.BindMediator<Table, TableMediator>(); });
  const auto early = NewObject("Early")->Add<Table>(), late = NewObject("Late")->Add<Table>();
  context->AddView(early);
  // A view added before the start has to wait for its mediator; one added later gets it straight
  // away.
  EXPECT_FALSE(early->Object()->Get<TableMediator>());
  context->StartContext(true);
  context->AddView(late);
  // No mediator is bound for this type of view, so adding it must change nothing.
  context->AddView(context);
  EXPECT_TRUE(early->Object()->Get<TableMediator>());
  EXPECT_TRUE(late->Object()->Get<TableMediator>());
  EXPECT_FALSE(context->Object()->Get<TableMediator>());
}

TEST_F(ModularContextViewTest, ALaterModuleTakesOffCommandsAndMediators) {
  Add("first", [](Module& module) {
    BindDealer(module);
    module.BindCommand<Rolled, CountRolls>();
    module.BindMediator<Table, TableMediator>();
  });
  Add("second", [](Module& module) {
    module.UnbindCommand<Rolled>();
    module.UnbindMediator<Table>();
  });
  // The test supplies the signal itself, so that it can ask the very instance a command would have
  // subscribed to.
  const auto rolled = std::make_shared<Rolled>();
  context->AddValueBinding(rolled);
  context->StartContext(true);
  const auto table = NewObject("Table")->Add<Table>();
  context->AddView(table);
  EXPECT_EQ(context->Services().GetInstance<Rolled>(), rolled);
  EXPECT_FALSE(rolled->HasSubscribers());
  EXPECT_FALSE(table->Object()->Get<TableMediator>());
}

TEST_F(ModularContextViewTest, AWeakBindingHoldsOnlyWhereThereIsNoOther) {
  // Run before and after the real binding, to show that the order of modules doesn't matter.
  // "guest" is bound weakly twice, which is no conflict.
  const auto standIns = [](Module& module) {
    for (const char* name : {"dealer", "guest"})
      module.Bind<Name>().SetValue(std::make_shared<Name>(Name{"Anybody"})).ToName(name).Weak();
  };
  Add("before", standIns);
  Add("first", BindDealer);
  Add("after", standIns);
  context->StartContext(true);
  EXPECT_EQ(context->Services().GetInstance<Name>("dealer")->text, "Ann");
  EXPECT_EQ(context->Services().GetInstance<Name>("guest")->text, "Anybody");
}

}  // namespace
}  // namespace Velmora
